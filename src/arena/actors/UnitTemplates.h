#pragma once
// Finds, copies and preloads the templates of units.

#include "data/simulation/CardData.h"
#include "engine/scene/Singleton.h"
#include "engine/scene/Template.h"
#include "model/match/KrelData.h"

#include <map>

namespace Krel {

// The template of a unit: "pf_chr_unit_" and the unit's character. For a king tower that is named like
// "building_king_oak", the level's theme replaces the last word.
std::string GetPrefabFromCharacter(const Tzor::Simulation::AIUnitModel& unit);

// Null if the template is missing.
std::shared_ptr<Engine::Template> LoadActor(const std::string& id);

// Puts a copy of the unit's template at `position`. Null if the unit has no template.
Engine::SceneObject* GrabActor(const Tzor::Simulation::AIUnitModel& unit, const glm::vec3& position,
                               Engine::SceneObject* parent);

// Loads the unit's template, effects and sounds, and those of all units that it can spawn or turn others into.
void PreloadUnit(const Tzor::Simulation::IGameDataProvider& gamedata, const std::string& unitId);

// Keeps the units' templates loaded from one battle to the next. Start-up adds it for the whole run.
class UnitObjectRefManager : public Engine::Singleton<UnitObjectRefManager>
{
public:
    void RegisterObject(const std::string& id, std::shared_ptr<Engine::Template> object);

    // To be called before a battle. Releases the templates that neither deck needs.
    void Initialize(const Tzor::Client::Model::UserCards& playerCards,
                    const Tzor::Client::Model::UserCards& opponentCards);

    const auto& References() const { return references; }

private:
    std::map<std::string, std::shared_ptr<Engine::Template>> references;
};

} // namespace Krel
