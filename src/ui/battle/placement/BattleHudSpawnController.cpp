/*
 * Lets the player place cards in the arena, with one entry in spawnInfo for each card id.
 * StartUnitPlacement creates the entry with its preview and label, UpdateUnitPosition moves them
 * with the finger, and ProcessClick sends the order or CancelPlacement drops it. Once isSpawning
 * is set, the entry ignores moves, clicks and single cancels until the answer removes it.
 * Meanwhile OnUpdate marks the units that each previewed card would affect.
 */
#include "ui/battle/placement/BattleHudSpawnController.h"

#include "arena/actors/ActorRegistry.h"
#include "arena/indicators/PlacementGhosts.h"
#include "battle/Coordinates.h"
#include "battle/game/KrelGame.h"
#include "camera/SuperCamManager.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "graphics/cameras/Camera.h"
#include "model/gamedata/Cards.h"
#include "render/RenderGlobals.h"
#include "simulation/agents/TargetSearch.h"
#include "simulation/match/AIWorld.h"
#include "ui/battle/hud/BattleCallouts.h"
#include "ui/common/callouts/ClampIntoView.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/windows/WindowsManager.h"
#include "json/Find.h"

namespace Krel::UI {

using GameplayCommon::CardTypes;
using Tzor::Client::Gamedata::CardData;
using Tzor::Simulation::AIWorld;
using Tzor::Simulation::IntVector2;
using Tzor::Simulation::TargetSearch;

static const Engine::ComponentClasses<BattleHudSpawnController, BattleHudSpawnUnitPreviewController> spawnClasses;

namespace {

constexpr float CELL_CENTER = 0.5f;

// The tile under the finger. None if the finger is below the arena, where the player's cards are. If it points above
// the horizon, the tile is far beyond the arena.
std::optional<IntVector2> CellUnderFinger(glm::vec2 finger)
{
    const Engine::Camera* camera = SuperCamManager::BattleCamera();
    if (!camera)
        return std::nullopt;
    const glm::vec3 ground = camera->ScreenPointToRay(finger).HitPlane({0, 0, 0}, {0, 1, 0}).value_or(glm::vec3(500));
    const IntVector2 cell = WorldToGrid(ground);
    return cell.y >= 0 ? std::optional(cell) : std::nullopt;
}

IntVector2 LandingCell(const CardData& card, IntVector2 cell)
{
    return KrelGame::Instance().Simulation().SnapInSpawnableArea(cell, static_cast<int>(card.model->cardType),
                                                                 card.model->freeSpawn);
}

// A card may be dropped shortly before there is enough mana: at most half the time that a point of mana takes.
bool IsAffordableSoon(const CardData& card)
{
    // If a point of mana takes 40 ticks, a card that is 20 ticks short passes and one that is 21
    // ticks short doesn't.
    KrelGame& game = KrelGame::Instance();
    return game.Simulation().GetTicksUntilEnoughEnergy(game.Player().slot, card.model->cost, false) <=
           game.Player().ManaThreshold() / 2;
}

void TellAt(glm::vec2 finger, std::string_view textId)
{
    BattleCallouts::ShowAt(BattleCallouts::TEXT, Tzor::Trevane::Localize(textId),
                           WindowsManager::ScreenPointToUIRect({finger, 0}));
}

// Searches depth first, and an object is tested before its children. The name only has to contain
// the text, and the first match wins.
Engine::SceneObject* FindBarAnchor(Engine::SceneObject& object)
{
    if (object.name.find("HealthBarLocation") != std::string::npos)
        return &object;
    for (Engine::SceneObject* child : object.Children())
        if (Engine::SceneObject* found = FindBarAnchor(*child))
            return found;
    return nullptr;
}

} // namespace

void BattleHudSpawnUnitPreviewController::Init(const CardData& card)
{
    // A spell has no tile marker. A building's marker is scaled to the size of its first unit.
    SafeSetActive(gridPositionPreview, card.model->cardType != CardTypes::SPELL);
    if (gridPositionPreview && card.model->cardType == CardTypes::BUILDING && !card.units.empty())
        gridPositionPreview.Get()->SetScale(glm::vec3(card.units.front().data->buildingSize));
}

void BattleHudSpawnController::OnStart()
{
    dropZoneController = UIPrefabsManager::Load<DropZoneController>(DROP_ZONE);
    if (KrelGame* game = KrelGame::Existing())
        game->Clock().onFastUpdate.Add({this, &BattleHudSpawnController::OnFastUpdate});
}

void BattleHudSpawnController::OnDestroy()
{
    if (dropZoneController)
        dropZoneController.Get()->Object().Destroy();
    CancelAllPlacement();
}

void BattleHudSpawnController::OnFastUpdate(bool begins)
{
    using Tzor::Simulation::AISystem;
    const int felled = KrelGame::Instance().Player().Objective();
    // Objective() is a set of bits, one for each side tower, so the two sides open independently.
    if (!begins && dropZoneController)
        dropZoneController.Get()->SetOpenSides(felled & AISystem::LEFT_TOWER_OBJECTIVE,
                                               felled & AISystem::RIGHT_TOWER_OBJECTIVE);
}

// An entry whose preview has been destroyed counts as missing, so StartUnitPlacement builds a new
// one in its place.
BattleHudSpawnController::SpawnInfo* BattleHudSpawnController::Find(const std::string& unitId)
{
    auto* found = Json::FindValue(spawnInfo, unitId);
    return found && found->unitPreview ? found : nullptr;
}

void BattleHudSpawnController::StartUnitPlacement(const CardData& card, std::optional<glm::vec2> finger)
{
    SpawnInfo* info = Find(card.model->id);
    if (!info)
        info = CreateSpawnViewForCard(card);
    // An order for the same card is still waiting for its answer, and its entry can't serve a
    // second placement.
    if (!info || info->isSpawning)
        return;
    if (finger)
        UpdateUnitPosition(card, *finger);
    else
        MovePreview(*info, std::nullopt, 0);
    ToggleDropZone(!card.model->freeSpawn, true);
}

BattleHudSpawnController::SpawnInfo* BattleHudSpawnController::CreateSpawnViewForCard(const CardData& card)
{
    auto* preview = UIPrefabsManager::Load<BattleHudSpawnUnitPreviewController>(UNIT_PREVIEW);
    if (!preview)
        return nullptr;
    preview->Init(card);
    const std::vector<Engine::SceneObject*> ghosts = PlacementGhosts::Instance().CreateProxyActorsFromCard(card, 0);
    // As children of the preview, the ghosts move, hide and disappear along with it.
    for (Engine::SceneObject* ghost : ghosts)
        ghost->SetParent(&preview->Object(), Engine::Placement::LOCAL);
    Engine::SceneObject* anchor = ghosts.empty() ? nullptr : FindBarAnchor(*ghosts.front());

    auto* label = UIPrefabsManager::Load<PreSpawnTextController>(UNIT_NAME, WindowsManager::GetLayer(UILayer::BATTLE));
    if (label)
        label->Init(card);
    // The entry keeps the address of the card, and so does the pending answer in SpawnUnit. The
    // card must therefore outlive both. Without an anchor in the first ghost, the label is placed
    // above the preview itself.
    return &(spawnInfo[card.model->id] = {&card, &preview->Object(), anchor ? anchor : &preview->Object(), label, {}});
}

void BattleHudSpawnController::UpdateUnitPosition(const CardData& card, glm::vec2 finger)
{
    SpawnInfo* info = Find(card.model->id);
    if (!info || info->isSpawning)
        return;
    const std::optional<Cell> cell = CellUnderFinger(finger);
    if (!cell)
        MovePreview(*info, std::nullopt, 0);
    else if (card.model->spawnAt.empty())
        MovePreview(*info, LandingCell(card, *cell), CELL_CENTER);
    else
        MovePreview(*info, AIWorld::OverrideSnap(LandingCell(card, *cell), card.model->spawnAt), 0);
}

// Without a cell this hides the preview, the label and the ghosts, and the cleared info.cell also
// keeps OnUpdate from marking targets. With a cell, the preview has to move first, because
// AboveUnit reads the label's place from it.
void BattleHudSpawnController::MovePreview(SpawnInfo& info, std::optional<Cell> cell, float offset)
{
    info.cell = cell;
    if (cell)
        info.unitPreview.Get()->SetPosition(GridToWorld(*cell, offset));
    SafeSetActive(info.unitPreview, cell.has_value());
    SafeSetActive(info.unitPreSpawnText, cell.has_value());
    PlacementGhosts::Instance().ToggleProxyIndicator(info.cardData->model->id, cell.has_value());
    if (cell && info.unitPreSpawnText) {
        Engine::SceneObject& label = info.unitPreSpawnText.Get()->Object();
        label.SetWorldPosition(WindowsManager::SuperCamToUICam(AboveUnit(info)));
        PlaceInView(Engine::RectTransform::Of(label), label.Position());
    }
}

glm::vec3 BattleHudSpawnController::AboveUnit(const SpawnInfo& info) const
{
    const auto& anchor = info.unitUIPosition ? info.unitUIPosition : info.unitPreview;
    return anchor.Get()->WorldPosition() + glm::vec3(0, worldUnitUIYOffset, 0);
}

void BattleHudSpawnController::ProcessClick(const CardData* card, glm::vec2 finger, Answer inputAccepted)
{
    SpawnInfo* info = card ? Find(card->model->id) : nullptr;
    if (info && info->isSpawning)
        return;
    const std::optional<Cell> cell = CellUnderFinger(finger);
    if (cell && info && IsAffordableSoon(*card)) {
        // The click may be elsewhere than the last move, and SpawnUnit sends whatever info.cell
        // holds.
        MovePreview(*info, LandingCell(*card, *cell), CELL_CENTER);
        return SpawnUnit(*info, std::move(inputAccepted));
    }

    // A click without a card gets a hint. A card that is too expensive gets another and loses its
    // placement. A finger below the arena gets no hint, and the placement goes on.
    if (cell && !card) {
        TellAt(finger, "ID_BATTLE_HUD_NOCARDSELECTED");
    } else if (cell && info) {
        TellAt(finger, "ID_BATTLE_HUD_NOTENOUGHENERGY");
        CancelPlacement(*card);
    }
    if (inputAccepted)
        inputAccepted(false);
}

void BattleHudSpawnController::SpawnUnit(SpawnInfo& info, Answer inputAccepted)
{
    // Set before the order is sent: from here on CancelPlacement leaves the entry alone, and
    // CleanUpSpawnInfo is allowed to remove it.
    info.isSpawning = true;
    if (info.unitPreSpawnText)
        info.unitPreSpawnText.Get()->OnUnitPlaced();
    ToggleDropZone(false, false);

    // The position above the unit is worked out now, because the preview is gone by the time the
    // callout appears.
    const auto onResult = [living = Engine::Handle(this), card = info.cardData, above = AboveUnit(info),
                           inputAccepted = std::move(inputAccepted)](bool tookPlace) {
        BattleHudSpawnController* self = living.Get();
        if (!self)
            return;
        self->CleanUpSpawnInfo(card->model->id);
        if (inputAccepted)
            inputAccepted(tookPlace);
        // A refused order shows the connection warning. A successful one shows the mana spent, for
        // example "-4" for a cost of 4, unless the match is catching up.
        if (!tookPlace)
            KrelGame::Instance().Clock().ShowLowConnectivityIndicator();
        else if (!ActorManager::IsCatchingUp())
            BattleCallouts::ShowAt(BattleCallouts::MANA_USED, fmt::format("-{}", card->model->cost),
                                   WindowsManager::SuperCamToUIRect(above) + glm::vec2(0, self->manaUsedYOffset));
    };
    // info.cell must be set here, as ProcessClick has just done. Don't use info after this call:
    // an answer that came at once would have erased it.
    KrelGame::Instance().SendSpawnCardAction(*info.cardData, AIWorld::SnapToGrid(*info.cell), onResult);
}

void BattleHudSpawnController::Remove(std::string unitId)
{
    if (PlacementGhosts* ghosts = PlacementGhosts::Existing())
        ghosts->CancelUnitPlacement(unitId);
    // The entry leaves the map before its objects are destroyed, and the extracted node keeps it
    // alive until the end of the method. For an unknown id the node is empty and nothing is
    // destroyed.
    const auto removed = spawnInfo.extract(unitId);
    if (removed && removed.mapped().unitPreSpawnText)
        removed.mapped().unitPreSpawnText.Get()->Object().Destroy();
    if (removed && removed.mapped().unitPreview)
        removed.mapped().unitPreview.Get()->Destroy();
}

void BattleHudSpawnController::CleanUpSpawnInfo(const std::string& unitId)
{
    // The entry may have been cancelled and the same card picked up again before the answer came.
    // The new entry isn't spawning, so the late answer leaves it alone.
    if (const SpawnInfo* info = Find(unitId); info && info->isSpawning)
        Remove(unitId);
}

void BattleHudSpawnController::CancelPlacement(const CardData& card)
{
    if (const SpawnInfo* info = Find(card.model->id); info && !info->isSpawning)
        Remove(card.model->id);
    // Another card may still be in placement, and then the zone stays. Orders that have been sent
    // don't count.
    if (!IsPlacing())
        ToggleDropZone(false, false);
}

bool BattleHudSpawnController::IsPlacing() const
{
    return std::ranges::any_of(spawnInfo, [](const auto& entry) { return !entry.second.isSpawning; });
}

void BattleHudSpawnController::CancelAllPlacement()
{
    // This also removes entries whose order has been sent. Remove erases the first entry each
    // time, so the loop has to fetch begin() again.
    while (!spawnInfo.empty())
        Remove(spawnInfo.begin()->first);
    ToggleDropZone(false, false);
}

void BattleHudSpawnController::OnUpdate()
{
    if (ActorManager::IsCatchingUp())
        return;
    // MarkTargets reads the cell and the first unit without checking, so entries that lack either
    // are left out here.
    for (const auto& [id, info] : spawnInfo)
        if (info.cell && !info.cardData->units.empty())
            MarkTargets(info);
}

// Lights up the units that the card would hit, and marks those that would notice its unit.
void BattleHudSpawnController::MarkTargets(const SpawnInfo& info) const
{
    const Tzor::Simulation::AISystem& match = KrelGame::Instance().Simulation();
    const Tzor::Simulation::AgentData& unit = *info.cardData->units.front().data;
    const CardTypes type = info.cardData->model->cardType;
    const IntVector2 center = AIWorld::SnapToGrid(*info.cell);
    const int slot = match.LocalPriority();
    const auto mark = [](const std::vector<Tzor::Simulation::AgentView>& agents, void (KrelActor::*start)()) {
        for (const auto& agent : agents)
            if (KrelActor* actor = ActorRegistry::Instance().GetActor(agent.AgentIndex()))
                (actor->*start)();
    };

    if (type != CardTypes::SPELL)
        mark(match.GetAgentsFromAgentSight(center, slot, unit.moveType, unit.size), &KrelActor::StartAgro);
    else if (TargetSearch::ActsOnTeam(slot, unit.targetFriendly, 1 - slot))
        mark(match.GetAgentsFromRange(center, slot, unit.splashDiameter, 0, unit.targetType),
             &KrelActor::StartHighlight);
    // A building gets both kinds of mark: units that would notice it from the branch above, and
    // here those within its own range.
    if (type == CardTypes::BUILDING)
        mark(match.GetAgentsFromRange(center, slot, unit.range, unit.size, unit.targetType),
             &KrelActor::StartHighlight);
}

void BattleHudSpawnController::ToggleDropZone(bool enemyZone, bool grid)
{
    // The grid is a global render setting, so it has to be switched off even if the drop zone
    // failed to load.
    if (auto* globals = RenderGlobals::Existing())
        globals->SetGridMix(grid ? 1 : 0);
    if (dropZoneController)
        dropZoneController.Get()->Toggle(enemyZone, grid);
}

void BattleHudSpawnController::IncreaseDropZone(bool left)
{
    if (dropZoneController && !ActorManager::IsCatchingUp())
        dropZoneController.Get()->IncreaseDropZone(left);
}

} // namespace Krel::UI
