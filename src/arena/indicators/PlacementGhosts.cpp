/*
 * Builds previews of units from their actor templates, freezes and colours them, and gives some of
 * them a range ring. Two maps connect a preview with the actor that follows it: rings are filed by
 * card id, registered ghosts by data id and tile. Taking an entry removes it from its map, so a
 * ghost or ring is handed over only once. The maps hold handles, which can turn null while their
 * entries remain.
 */
#include "arena/indicators/PlacementGhosts.h"

#include "arena/actors/KrelActor.h"
#include "arena/actors/UnitTemplates.h"
#include "arena/animation/KrelAnimator.h"
#include "arena/indicators/UnitRangeIndicatorController.h"
#include "audio/AudioManager.h"
#include "battle/Coordinates.h"
#include "battle/game/KrelGame.h"
#include "engine/scene/ComponentClass.h"
#include "json/Find.h"

namespace Krel {

using namespace Tzor::Simulation;
using GameplayCommon::MovementTypes;

namespace {

const Engine::ComponentClasses<PlacementGhosts> ghostsClass;

std::string GhostKey(const std::string& dataId, IntVector2 position)
{
    // A data id "a" at tile (3, 7) gives "a_3_7". CreateProxyActor files the ghost under this key
    // and TakeGhost looks it up, so both must pass the same tile.
    return fmt::format("{}_{}_{}", dataId, position.x, position.y);
}

float FirstAboveZero(std::initializer_list<int> diameters)
{
    // The order of the list sets the precedence, not the size: {0, 4, 6} gives 4. Without a value
    // of at least 1, the result is 0.
    const auto* found = Json::FindRowIf(diameters, [](int diameter) { return diameter >= 1; });
    return found ? static_cast<float>(*found) : 0;
}

} // namespace

std::vector<Engine::SceneObject*>
PlacementGhosts::CreateProxyActorsFromCard(const Tzor::Client::Gamedata::CardData& card, int team)
{
    std::vector<Engine::SceneObject*> ghosts;
    if (!card.model)
        return ghosts;
    const AISystem& simulation = KrelGame::Instance().Simulation();
    const IntVector2 middle = WorldToPosition({0, 0, 0});
    const auto layout = simulation.GetLayout(card.model->layout, middle.x, middle.y, simulation.TeamToSlot(team));
    for (size_t i = 0; i < card.units.size(); ++i) {
        // Without a layout, all units stand on the middle tile. If the layout has fewer places
        // than the card has units, the surplus goes to the first place: with three places, the
        // unit at index 3 gets layout[0].
        const IntVector2 position = layout.empty() ? middle : layout[i < layout.size() ? i : 0];
        if (Engine::SceneObject* ghost = CreateProxyActor(*card.units[i].data, position, false, team))
            ghosts.push_back(ghost);
    }
    return ghosts;
}

Engine::SceneObject* PlacementGhosts::CreateProxyActor(const AgentData& data, IntVector2 position, bool addToDict,
                                                       int team)
{
    const auto unit = KrelGame::Instance().Simulation().GameDataProvider().GetUnitModel(data.dataID);
    Engine::SceneObject* ghost = unit ? GrabActor(*unit, PositionToWorld(position), nullptr) : nullptr;
    if (!ghost)
        return nullptr;
    ghost->name = GhostKey(data.dataID, position);
    // Speed 0 holds the pose of an Animator. A keyframe animator has to be initialized with the
    // unit's id before it is stopped.
    if (auto* animator = ghost->Get<Engine::Animator>()) {
        animator->speed = 0;
    } else if (auto* keyframes = ghost->Get<KrelKeyframeAnimator>()) {
        keyframes->Initialize(data.dataID);
        keyframes->Stop();
    }
    KrelActor::InitializeActorRenderer(*ghost, team, ghost->Get<KrelAnimator>());
    // A size of 0 means that the template keeps its own scale.
    if (data.actorSize != 0)
        ghost->SetScale(glm::vec3(data.actorSize));
    // The ring hangs on the else branch: a ghost of team 1 that is turned round gets none, while
    // one that always faces the player can still get one.
    if (team == 1 && data.alwaysFacePlayer == 0)
        ghost->SetEulerAngles({0, 180, 0});
    else if (data.agentType != AgentData::SPECIAL)
        AddRangeIndicator(*ghost, data, unit->rangeIndicatorPrefab);
    // try_emplace keeps a ghost that is already registered under this key. The new one is still
    // returned, but TakeGhost won't find it, and no sound is played.
    if (addToDict && proxyActors.try_emplace(ghost->name, ghost).second && team == 0)
        AudioManager::PlayIdFromAudioBank("ui_plop");
    return ghost;
}

void PlacementGhosts::AddRangeIndicator(Engine::SceneObject& ghost, const AgentData& data, const std::string& name)
{
    const float diameter = GetRangeDiameter(data);
    if (diameter == 0)
        return;
    // The units of a card share one ring. A further unit with a reach resizes it and draws it to
    // its own ghost, so the ring ends up below the last of them.
    UnitRangeIndicatorController* ring = Indicator(data.cardID);
    if (!ring)
        ring = UnitRangeIndicatorController::Create(name, 0);
    if (!ring)
        return;
    indicatorsByCardId[data.cardID] = ring;
    ring->Init(diameter, false);
    ring->Follow(ghost);
}

float PlacementGhosts::GetRangeDiameter(const AgentData& data)
{
    const float area = FirstAboveZero({data.deathDamageDiameter, data.spawnDamageDiameter, data.splashDiameter});
    // For a building, a range of 6 and a size of 3 give 7.5; without a range, its damage area
    // counts. A spell uses its area first and its transformation diameter only if there is none.
    // Other kinds of movement give 0.
    if (data.GetMoveType() == MovementTypes::BUILDING)
        return data.range > 0 ? static_cast<float>(data.range) + static_cast<float>(data.size) / 2 : area;
    if (data.GetMoveType() == MovementTypes::SPELL)
        return area > 0 ? area : FirstAboveZero({data.transformationDiameter});
    return 0;
}

UnitRangeIndicatorController* PlacementGhosts::Indicator(const std::string& cardId) const
{
    const auto* found = Json::FindValue(indicatorsByCardId, cardId);
    // The handle is null once the ring has destroyed itself. Callers then treat the card as one
    // without a ring, and AddRangeIndicator makes a new one.
    return found ? found->Get() : nullptr;
}

void PlacementGhosts::ToggleProxyIndicator(const std::string& cardId, bool on)
{
    if (UnitRangeIndicatorController* ring = Indicator(cardId))
        ring->Toggle(on);
}

bool PlacementGhosts::GetProxyIndicatorActive(const std::string& cardId) const
{
    return Indicator(cardId) && Indicator(cardId)->IsShown();
}

void PlacementGhosts::CancelUnitPlacement(const std::string& cardId)
{
    if (UnitRangeIndicatorController* ring = TakeIndicator(cardId))
        ring->CleanUp();
}

void PlacementGhosts::CancelAllUnitPlacements()
{
    // The map is emptied before the first ring is cleaned up, so the loop walks over a separate
    // copy and no entry outlives the call.
    for (const auto& [cardId, ring] : std::exchange(indicatorsByCardId, {}))
        if (ring)
            ring.Get()->CleanUp();
}

Engine::SceneObject* PlacementGhosts::TakeGhost(const std::string& dataId, IntVector2 position)
{
    // extract gives an empty node for an unknown key. A known key can still yield null, if the
    // ghost has been destroyed in the meantime.
    const auto registered = proxyActors.extract(GhostKey(dataId, position));
    return registered ? registered.mapped().Get() : nullptr;
}

UnitRangeIndicatorController* PlacementGhosts::TakeIndicator(const std::string& cardId)
{
    const auto kept = indicatorsByCardId.extract(cardId);
    return kept ? kept.mapped().Get() : nullptr;
}

} // namespace Krel
