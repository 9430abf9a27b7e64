#pragma once
// Previews of a dragged card: a motionless ghost of each of its units, and a ring that shows its reach. Lives on the
// battle's object. The ghosts belong to the caller that requests them; the rings are kept here, one for each card,
// until they are cancelled or the card's actor takes them over.

#include "data/simulation/CardData.h"
#include "engine/scene/Singleton.h"

#include <map>

namespace Krel {

class UnitRangeIndicatorController;

class PlacementGhosts : public Engine::Singleton<PlacementGhosts>
{
public:
    // Makes a ghost for each unit of the card, in the card's formation around the origin. The caller puts them below
    // its preview and keeps their local positions.
    std::vector<Engine::SceneObject*> CreateProxyActorsFromCard(const Tzor::Client::Gamedata::CardData& card, int team);

    // Makes one ghost; null for a unit without a template. With `addToDict`, the ghost becomes the body of the actor
    // that appears in its place.
    Engine::SceneObject* CreateProxyActor(const Tzor::Simulation::AgentData& data,
                                          Tzor::Simulation::IntVector2 position, bool addToDict, int team);

    // These do nothing for a card without a ring.
    void ToggleProxyIndicator(const std::string& cardId, bool on);
    bool GetProxyIndicatorActive(const std::string& cardId) const;
    void CancelUnitPlacement(const std::string& cardId);
    void CancelAllUnitPlacements();

    static float GetRangeDiameter(const Tzor::Simulation::AgentData& data); // in tiles; 0: the unit gets no ring

    // These return the ghost or the ring for the actor that replaces it, and forget it. Null if there is none.
    Engine::SceneObject* TakeGhost(const std::string& dataId, Tzor::Simulation::IntVector2 position);
    UnitRangeIndicatorController* TakeIndicator(const std::string& cardId);

private:
    void OnCreate() override { BecomeInstance(); }
    void OnDestroy() override { CancelAllUnitPlacements(); }
    void AddRangeIndicator(Engine::SceneObject& ghost, const Tzor::Simulation::AgentData& data,
                           const std::string& name);
    UnitRangeIndicatorController* Indicator(const std::string& cardId) const;

    std::map<std::string, Engine::Handle<UnitRangeIndicatorController>> indicatorsByCardId;
    std::map<std::string, Engine::Handle<Engine::SceneObject>> proxyActors;
};

} // namespace Krel
