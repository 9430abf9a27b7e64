// How actors are created and removed. How the registry reacts to the simulation's events is in ActorRegistryEvents.cpp.

#include "arena/actors/ActorRegistry.h"

#include "arena/actors/ActorEffects.h"
#include "arena/actors/ActorSpacing.h"
#include "arena/actors/UnitTemplates.h"
#include "arena/animation/KrelAnimator.h"
#include "arena/indicators/PlacementGhosts.h"
#include "arena/indicators/UnitRangeIndicatorController.h"
#include "arena/levels/LevelInfoList.h"
#include "battle/Coordinates.h"
#include "battle/game/KrelGame.h"
#include "canvas/CanvasGroup.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "foundation/ConstantWrapper.h"
#include "foundation/FindObject.h"
#include "fx/FXManager.h"
#include "fx/components/QuickLerp.h"
#include "graphics/cameras/MeshRenderer.h"
#include "render/RenderGlobals.h"
#include "simulation/agents/AIAgent.h"
#include "ui/framework/windows/WindowsManager.h"
#include "json/Find.h"

namespace Krel {

using namespace Tzor::Simulation;
using GameplayCommon::CardTypes;

namespace {

const Engine::ComponentClasses<ActorRegistry> registryClass;

bool IsKingTower(const KrelActor& actor)
{
    return actor.Objective() == AISystem::KING_TOWER_OBJECTIVE;
}

// Hides the layer by its opacity. If it were switched off, its countdowns would stop, and old callouts would still be
// there when it is shown again.
void ShowBattleLayer(bool show)
{
    if (UI::WindowsManager::Existing())
        if (Engine::SceneObject* layer = UI::WindowsManager::GetLayer(UI::UILayer::BATTLE))
            Engine::CanvasGroup::Of(*layer).SetAlpha(show ? 1 : 0);
}

// Swaps only the meshes and materials of the base that the tower already has, so its position and
// parent stay as they are. Without such a base, or without one for the level's theme, the tower
// keeps its look.
void GiveTowerTheBaseOfTheLevel(Engine::SceneObject& tower)
{
    Engine::SceneObject* base = Tzor::Trevane::Utils::FindGameObject("towerbase_pirate", &tower);
    auto* shown = base ? base->Get<Engine::MeshRenderer>() : nullptr;
    if (!shown)
        return;
    const auto original = Tzor::AssetManager::Instance().LoadAsset<Engine::Template>(
        fmt::format("Characters_Bundle/Tower_Base/Towerbase_{}.prefab", LevelInfoList::Theme()),
        Tzor::AssetStorage::TEMPORARY);
    if (const auto* wanted = original ? original->Root().GetBelow<Engine::MeshRenderer>() : nullptr) {
        shown->mesh = wanted->mesh;
        shown->lowDetailMesh = wanted->lowDetailMesh;
        shown->materials = wanted->materials;
    }
}

} // namespace

Engine::Routine ActorRegistry::Init()
{
    KrelGame& game = KrelGame::Instance();
    // Has to be set before the towers are created below, because CreateActor reads the agents and
    // game data from it.
    simulation = &game.Simulation();
    hidesWhileCatchingUp = Tzor::Client::Gamedata::ConstantWrapper().ShowsActorsOnResimulation();
    game.onAIEvent.Add({this, &ActorRegistry::OnAIEvent});
    game.Clock().onTickClient.Add({this, &ActorRegistry::TickClient});
    game.Clock().onFastUpdate.Add({this, &ActorRegistry::OnFastUpdate});
    game.Clock().onRollBack.Add({this, &ActorRegistry::Clear});
    Engine::World::Instance().At(Engine::FramePhase::ANIMATION).Add({this, &ActorRegistry::UpdateActors});

    for (const KrelPlayer* side : {&game.Player(), &game.Opponent()})
        for (const auto& card : side->Hand().Cards())
            for (const std::string& unitId : card.model->unit)
                PreloadUnit(simulation->GameDataProvider(), unitId);
    // Agents that exist by now get their actors here, in their present state, without waiting for
    // an event.
    for (const AgentView& agent : simulation->Agents())
        if (KrelActor* tower = CreateActor(agent.AgentIndex()))
            tower->ShowPresentState();
    // If a catch-up is already under way, its start was announced before the handler was added
    // above, so it is made up for here.
    if (game.Clock().IsFastUpdating())
        OnFastUpdate(true);
    co_return;
}

void ActorRegistry::OnCleanUp(bool)
{
    Clear();
    simulation = nullptr;
}

void ActorRegistry::OnDestroy()
{
    // The battle layer and FXManager don't belong to the registry. If it goes in the middle of a
    // catch-up, they would otherwise stay switched off.
    if (!isHidden)
        return;
    ShowBattleLayer(true);
    if (FXManager* effects = FXManager::Existing())
        effects->Enable(true);
}

void ActorRegistry::Clear()
{
    // Each map is emptied before its actors are killed, so a call of RemoveActor on the way finds
    // nothing and can't disturb the loop. The ruins are kept; SetUpTower finds them again by agent
    // index.
    for (Actors* group : {&actors, &transformedPool})
        for (const auto& [index, actor] : std::exchange(*group, {}))
            if (actor)
                actor.Get()->Kill();
    hitEffects.clear();
}

KrelActor* ActorRegistry::GetActor(int agentIndex) const
{
    const auto* found = Json::FindValue(actors, agentIndex);
    return found ? found->Get() : nullptr;
}

KrelActor* ActorRegistry::GetKingTowerActor(int team) const
{
    for (const auto& [index, actor] : actors)
        if (actor && IsKingTower(*actor.Get()) && actor.Get()->Team() == team)
            return actor.Get();
    return nullptr;
}

void ActorRegistry::RemoveActor(const KrelActor& actor)
{
    // The index alone isn't enough: an actor that has been replaced under the same index must not
    // remove its successor.
    if (GetActor(actor.AgentIndex()) == &actor)
        actors.erase(actor.AgentIndex());
}

// Null if the agent already has an actor, or game data doesn't know its unit.
KrelActor* ActorRegistry::CreateActor(int agentIndex)
{
    const AgentView agent = simulation->GetAgentFromID(agentIndex);
    const auto unit =
        agent && !GetActor(agentIndex) ? simulation->GameDataProvider().GetUnitModel(agent.DataID()) : nullptr;
    if (!unit)
        return nullptr;
    PlacementGhosts* ghosts = PlacementGhosts::Existing();
    // A ghost that matches the unit and its position becomes the body of the actor; only without
    // one is a new body fetched.
    Engine::SceneObject* body = ghosts ? ghosts->TakeGhost(agent.DataID(), agent.GetPosition()) : nullptr;
    if (body)
        body->SetParent(&Object());
    else
        body = GrabActor(*unit, PositionToWorld(agent.GetPosition()), &Object());
    if (!body) {
        Engine::LogError("the unit {} has no template", unit->id);
        const auto standIn = LoadActor("pf_chr_unknown");
        body = standIn ? &standIn->Instantiate(&Object()) : &Engine::World::Instance().Create(unit->id, &Object());
    }

    auto& actor = body->Add<KrelActor>();
    actors[agentIndex] = &actor;
    // The steps below ask the actor for its agent, team and objective, so they have to come after
    // Init.
    actor.Init(agent);
    TurnNewActor(actor);
    if (actor.Objective() > 0)
        SetUpTower(actor);
    if (actor.Team() == 0)
        TakeOverIndicator(actor);
    // A unit created during a hidden catch-up has missed ShowAllActors, so it is hidden here. King
    // towers stay visible throughout, as they do there.
    if (isHidden && !IsKingTower(actor))
        actor.ToggleRenders(false);
    return &actor;
}

void ActorRegistry::SetUpTower(KrelActor& tower)
{
    GiveTowerTheBaseOfTheLevel(tower.Object());
    const KrelAnimator* rules = tower.AnimControl();
    // A tower can be created again under the same index, for example after Clear. Its new body
    // needs the level's base each time, but the ruin from the first time is still there.
    if (ruins.contains(tower.AgentIndex()))
        return;
    PreloadUnit(simulation->GameDataProvider(), tower.Data().dataID);
    if (!rules || !rules->remains)
        return;
    Engine::SceneObject& ruin = rules->remains.Get()->Instantiate(&Object());
    ruin.SetPosition(tower.Object().Position());
    KrelActor::InitializeActorRenderer(ruin, tower.Team(), nullptr);
    // Created in advance and kept inactive until ShowRuins finds the tower dying or gone.
    ruin.SetActive(false);
    ruins[tower.AgentIndex()] = &ruin;
}

// A new unit that is linked to another faces it, in one of eight directions; others face the enemy's side.
void ActorRegistry::TurnNewActor(KrelActor& actor)
{
    const AgentView& agent = actor.Agent();
    if (agent.LinkedParentAgentID() != 0 && actor.Data().agentType == 0) {
        // sign() reduces the offset to the parent to -1, 0 or 1 on each axis: (-3.2, 0, 0.5)
        // becomes (-1, 0, 1), a diagonal.
        if (const AgentView parent = simulation->GetAgentFromID(agent.LinkedParentAgentID()))
            actor.Object().SetRotation(Engine::LookRotation(
                glm::sign(glm::vec3(parent.PosX() - agent.PosX(), 0, parent.PosY() - agent.PosY()))));
    } else if (actor.Team() == 1 && actor.Data().alwaysFacePlayer == 0) {
        // Team 1 gets a half turn, while team 0 keeps the rotation it came with. Units whose data
        // sets alwaysFacePlayer aren't turned.
        actor.Object().SetEulerAngles({0, 180, 0});
    }
}

void ActorRegistry::TakeOverIndicator(KrelActor& actor)
{
    const auto card = simulation->GameDataProvider().GetCardModel(actor.Data().cardID);
    if (!card || (card->cardType != CardTypes::BUILDING && card->cardType != CardTypes::SPELL) ||
        !PlacementGhosts::Existing())
        return;
    // The ring is for the card's own unit, not for those that it spawns later.
    if (actor.Agent().ProgramIndex() != AIAgent::DEPLOY)
        return;
    // A spell's ring is handed to the actor and goes on from there; a building's ring has done its
    // work once the building exists.
    if (UnitRangeIndicatorController* ring = PlacementGhosts::Existing()->TakeIndicator(card->id)) {
        if (card->cardType == CardTypes::SPELL)
            ring->RegisterRangeIndicator(actor);
        else
            ring->CleanUp();
    }
}

// Runs after the frame's ticks, and before bars and effects are placed at the actors.
void ActorRegistry::UpdateActors()
{
    const auto dt = static_cast<float>(Engine::Clock::Instance().FrameTime());
    for (const auto& [index, actor] : actors)
        if (actor)
            actor.Get()->UpdateActor(dt);
}

// Brings the actors in line with the simulation after a tick: removes those whose agents are gone,
// lets the others follow their status, and then, outside a catch-up, updates spacing, occlusion
// and ruins.
void ActorRegistry::TickClient()
{
    if (!simulation)
        return;
    // Collected first and killed after the loop, since removing an actor erases it from the map
    // that is being walked.
    vanished.clear();
    for (const auto& [index, handle] : actors) {
        KrelActor* actor = handle.Get();
        if (!actor)
            continue;
        const AgentView& agent = actor->Agent();
        // A king tower stays even when its agent is destroyed or hidden, and goes only when there
        // is no agent at all.
        if (!agent || ((agent.Destroy() || agent.Hidden()) && !IsKingTower(*actor)))
            vanished.push_back(handle);
        else
            actor->FollowStatus();
    }
    for (const auto& actor : vanished) {
        // An actor set aside under the same index goes along with it, or it would be left in the
        // pool without an owner.
        if (const auto setAside = transformedPool.extract(actor.Get()->AgentIndex()); setAside && setAside.mapped())
            setAside.mapped().Get()->Kill();
        actor.Get()->Kill();
    }
    // Skips the work that matters only for the picture. hasMoved isn't reset on this path, so
    // movement during the catch-up is still handled by the first tick after it.
    if (ActorManager::IsCatchingUp())
        return;
    if (std::exchange(hasMoved, false)) {
        // Spacing comes first, so that occlusion takes its outlines from the positions that
        // result.
        KeepFightersApart(actors);
        occlusion.Update(actors);
    }
    ShowRuins();
}

void ActorRegistry::ShowRuins()
{
    for (const auto& [index, ruin] : ruins) {
        const KrelActor* tower = GetActor(index);
        // Checked anew each time, so a ruin also disappears again when its tower is back alive, as
        // after a roll-back.
        if (ruin)
            ruin.Get()->SetActive(!tower || tower->Agent().ProgramIndex() == AIAgent::DEATH);
    }
}

void ActorRegistry::OnFastUpdate(bool begins)
{
    // OnCleanUp resets the simulation, but the clock's handlers stay registered and may still be
    // called.
    if (!simulation)
        return;
    // At the end the renderers come back before the loop below, which removes dying units and sets
    // the others to their present state. That loop walks a copy, since Kill may change the map.
    if (hidesWhileCatchingUp)
        ShowAllActors(!begins);
    if (begins)
        return;
    // Units that began to die during the catch-up are removed at once, or they would be shown standing for a moment.
    for (const auto& [index, actor] : Actors(actors))
        if (actor && (!actor.Get()->Agent() || actor.Get()->Agent().ProgramIndex() == AIAgent::DEATH))
            actor.Get()->Kill();
        else if (actor)
            actor.Get()->ShowPresentState();
}

void ActorRegistry::ShowAllActors(bool show)
{
    // Remembered for actors created while everything is hidden, and for OnDestroy, which has to
    // undo the hiding.
    isHidden = !show;
    ShowBattleLayer(show);
    FXManager::Instance().Enable(show);
    for (const auto& [index, actor] : actors)
        if (actor && !IsKingTower(*actor.Get()))
            actor.Get()->ToggleRenders(show);
    if (RenderGlobals::Existing() && !show)
        RenderGlobals::Existing()->ResetAllOverrideMixers();
}

void ActorRegistry::FreezePlayfield()
{
    for (const auto& [index, actor] : actors)
        if (actor && actor.Get()->AnimControl())
            actor.Get()->AnimControl()->PauseAnimator();
}

void ActorRegistry::RunGameEnd(int winningTeam)
{
    // Applies the last state of the simulation first, so that units which have already vanished
    // aren't treated as survivors below.
    TickClient();
    for (const auto& [index, handle] : Actors(actors)) {
        KrelActor* actor = handle.Get();
        if (!actor)
            continue;
        // Without further ticks, dropping units would never land and dying ones never disappear.
        if (auto* drop = actor->Object().Get<QuickLerp>())
            drop->FlightFinished();
        const bool isDying = actor->Agent().ProgramIndex() == AIAgent::DEATH;
        // With winningTeam 0, each actor of team 1 that has an objective falls. With -1 nobody
        // falls and no animation is frozen, but units that are already dying are still removed.
        const bool falls = winningTeam != -1 && actor->Objective() != 0 && actor->Team() != winningTeam;
        if (winningTeam != -1)
            actor->FreezeAnimation();
        // No event comes from the simulation for these towers, so their animator is given a death
        // by hand. One that is already dying has had its own.
        if (falls && !isDying && actor->AnimControl())
            actor->AnimControl()->OnAIEvent({index, AIEventTypes::DEATH, 0});
        if (falls || isDying)
            actor->Kill();
    }
    // The call within TickClient came before the towers fell, and is skipped altogether during a
    // catch-up.
    ShowRuins();
}

} // namespace Krel
