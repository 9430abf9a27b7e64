#pragma once
// Turns a card of the hand into a play: shows where it would land, decides whether a drop is allowed, and sends the
// play to the battle. The card's ghosts, which preview its units, stay where they were dropped until the play has run
// or failed. Part of the live HUD. Screen positions are in pixels. All cards are from the local side's hand.

#include "simulation/maths/IntVector2.h"
#include "ui/battle/placement/DropZoneController.h"
#include "ui/battle/placement/PreSpawnTextController.h"

#include <functional>
#include <map>

namespace Krel::UI {

// Holds the ghosts of a card that is being placed, and marks the ground that it will take.
class BattleHudSpawnUnitPreviewController : public Engine::Component
{
public:
    void Init(const Tzor::Client::Gamedata::CardData& card);

    template <class F> static void Fields(F& f)
    {
        f("footprint", &BattleHudSpawnUnitPreviewController::gridPositionPreview);
    }

private:
    Engine::Handle<Engine::SceneObject> gridPositionPreview;
};

class BattleHudSpawnController : public Engine::Component
{
public:
    using CardData = Tzor::Client::Gamedata::CardData;
    using Answer = std::function<void(bool accepted)>;

    static constexpr char UNIT_PREVIEW[] = "Krel/1.0_Battle/UnitPlacementPreview";
    static constexpr char UNIT_NAME[] = "Krel/1.0_Battle/Callouts/UnitName";
    static constexpr char DROP_ZONE[] = "Krel/1.0_Battle/Indicators/DropZone_v2";

    float worldUnitUIYOffset = 4; // tiles from the units up to the label
    float manaUsedYOffset = 1;    // canvas units from the label up to the callout for the mana

    // If `finger` is empty, the card is only selected, and its preview stays hidden.
    void StartUnitPlacement(const CardData& card, std::optional<glm::vec2> finger);
    void UpdateUnitPosition(const CardData& card, glm::vec2 finger);

    // Drops the card where the finger was lifted; the card is null if none is selected. The callback may be empty. It
    // is called once the play has run or failed, and not at all for a card that has already been dropped.
    void ProcessClick(const CardData* card, glm::vec2 finger, Answer inputAccepted);

    void CancelPlacement(const CardData& card); // does nothing if the card has already been dropped
    void CancelAllPlacement();
    void CleanUpSpawnInfo(const std::string& unitId); // removes the ghosts of a dropped card; ignores any other card
    void ToggleDropZone(bool enemyZone, bool grid);
    void IncreaseDropZone(bool left);

    template <class F> static void Fields(F& f)
    {
        f("worldUnitUIYOffset", &BattleHudSpawnController::worldUnitUIYOffset);
        f("manaUsedYOffset", &BattleHudSpawnController::manaUsedYOffset);
    }

private:
    using Cell = Tzor::Simulation::IntVector2;

    struct SpawnInfo
    {
        const CardData* cardData = nullptr;
        Engine::Handle<Engine::SceneObject> unitPreview;
        Engine::Handle<Engine::SceneObject> unitUIPosition; // the point over which the label floats
        Engine::Handle<PreSpawnTextController> unitPreSpawnText;
        std::optional<Cell> cell; // the tile on which the card would land; none while the finger isn't over the arena
        bool isSpawning = false;
    };

    void OnStart() override;
    void OnUpdate() override;
    void OnDestroy() override;
    void OnFastUpdate(bool begins);

    SpawnInfo* Find(const std::string& unitId); // null if the card isn't being placed
    bool IsPlacing() const;                     // whether a card is selected and not yet dropped
    SpawnInfo* CreateSpawnViewForCard(const CardData& card);
    void MovePreview(SpawnInfo& info, std::optional<Cell> cell, float offset);
    glm::vec3 AboveUnit(const SpawnInfo& info) const;
    void SpawnUnit(SpawnInfo& info, Answer inputAccepted);
    void Remove(std::string unitId);
    void MarkTargets(const SpawnInfo& info) const;

    Engine::Handle<DropZoneController> dropZoneController;
    std::map<std::string, SpawnInfo> spawnInfo; // by the card's id
};

} // namespace Krel::UI
