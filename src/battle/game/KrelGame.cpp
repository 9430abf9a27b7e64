/*
 * Builds one battle from its start record, leads it through the intro to the running state, and
 * tears it down. Init makes the simulation, then the two sides, then the towers or recorded
 * commands, because each step reads what the one before it has made; the clock comes last.
 * InitManagers and StartIntro may follow only if Init returned true. A null simulation means that
 * there is no battle to run, and CleanUp copes with that, so it also serves after a refusal.
 */
#include "battle/game/KrelGame.h"

#include "battle/events/EventManager.h"
#include "battle/game/IBattleHud.h"
#include "battle/game/MatchService.h"
#include "data/gamedata/BattleModes.h"
#include "data/gamedata/Gamedata.h"
#include "data/gamedata/TableLookup.h"
#include "data/simulation/MatchSetUp.h"
#include "engine/Log.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/SceneObject.h"
#include "foundation/Neighbour.h"
#include "foundation/ServiceLocator.h"
#include "foundation/events/GameEventsManager.h"
#include "net/client/ClientManager.h"
#include "net/match/KrelPVPService.h"
#include "net/match/SpectateService.h"
#include "net/neighbours/IDownloads.h"

namespace Krel {

using namespace Tzor::Client;
using namespace Tzor::Simulation;
using Model::GameTypes;
using Tzor::Trevane::GameEventsManager;
using Tzor::Trevane::Services::ServiceLocator;

static const Engine::ComponentClasses<KrelGame> battleClass;

// Not done in the constructor, since that also runs for the component in the template.
void KrelGame::OnCreate()
{
    BecomeInstance();
    ServiceLocator::Register<IBattle>(*this);
}

// CleanUp unregisters too; this covers an object that is destroyed without that call.
KrelGame::~KrelGame()
{
    ServiceLocator::Unregister<IBattle>(*this);
}

bool KrelGame::Init(KrelData record)
{
    gameData = std::move(record);
    // Must come before CreateSimulation, which is built from the record's seed and players.
    TakeCurrentMatch();
    if (CreateSimulation()) {
        CreateSides();
        LoadCommands();
    }
    // SetUpError is read again after LoadCommands, so that an error that turns up while towers or
    // commands are added also refuses the battle.
    if (!simulation || !simulation->SetUpError().empty()) {
        Engine::LogError("the battle can't take place: {}",
                         simulation ? simulation->SetUpError() : "there is no game data");
        // Without a simulation, IsRunning is false, LocalSlot is 0, and CleanUp skips the
        // simulation's part.
        simulation.reset();
        return false;
    }
    if (GameType() != GameTypes::SPECTATE)
        simulation->Tick(); // places the towers; a watched match first needs the plays so far

    clock = &Object().Add<ActorManager>();
    clock->Init(*this);
    if (GameType() == GameTypes::SPECTATE)
        for (const Model::KrelMatchAction& action : ClientManager::Instance().Get<SpectateService>().MissedActions())
            clock->ProcessPvpAction(action, {});
    GameEventsManager::Instance().RegisterListener(KrelPVPService::EMOTE_MESSAGE,
                                                   GameEventsManager::PayloadListener(this, &KrelGame::OnEmote));
    return true;
}

// Gives handles rather than pointers, since InitManagers and EndMatch wait between managers and
// one may be gone by the time its turn comes. Callers test each handle before using it.
std::vector<Engine::Handle<KrelManager>> KrelGame::Managers() const
{
    const auto managers = Object().GetAll<KrelManager>();
    return {managers.begin(), managers.end()};
}

Engine::Routine KrelGame::InitManagers()
{
    for (const auto& manager : Managers())
        if (manager)
            co_await manager.Get()->Init();
    player.SendManaUpdate();
    opponent.SendManaUpdate();
}

// Completes a record that names the current match but has no cards for the player yet. A record
// with another match's id, or with cards of its own, stays as it is.
void KrelGame::TakeCurrentMatch()
{
    const Model::KrelMatchFoundResponse* match = MatchService().CurrentMatch();
    if (!match || match->matchId != gameData.matchId || !gameData.player.cards.empty())
        return;
    gameData.player = match->pc;
    gameData.opponent = match->opponent;
    gameData.seed = match->seed;
    gameData.isAsync = match->isAsync;
}

// False has two causes: without game data the simulation stays null, and with a set-up error it
// exists, so that Init can log the error.
bool KrelGame::CreateSimulation()
{
    const auto gamedata = Gamedata::CurrentGamedata();
    if (!gamedata)
        return false;
    battleModeData = Gamedata::Keep(gamedata, Gamedata::FindByPK(gamedata->battleModes, gameData.battleMode));
    const Model::UserStat* stat = ClientManager::Instance().UserStat();
    // A slot forced by the record wins over the match service's. Whatever isn't 1 is passed on as
    // 0, so -1 would give 0.
    const int slot = gameData.forceClientSlot ? gameData.clientSlot : MatchService().ClientSlot();
    simulation = Gamedata::CreateMatch(*gamedata, Neighbour<IDownloads>().Version(), gameData, slot == 1 ? 1 : 0,
                                       stat ? stat->totalWins : 0);
    simulation->Events().RegisterForAllEvents(*this);
    // Added before the managers are initialised, so that the battle handles an event ahead of
    // listeners that they add then.
    onAIEvent.Add({this, &KrelGame::AnswerAIEvent});
    return simulation->SetUpError().empty();
}

void KrelGame::CreateSides()
{
    // With local slot 1, the opponent gets slot 0. Slots aren't the teams in events: there, team 0
    // is the local player whatever the slot (see SideOfTeam).
    const int slot = simulation->LocalPriority();
    player = KrelPlayer(PlayerTags::PLAYER, slot, gameData.player.nickname, *simulation);
    opponent = KrelPlayer(PlayerTags::OPPONENT, 1 - slot, gameData.opponent.nickname, *simulation);
}

int KrelGame::GetOverrideLevelForRarity(int originalLevel, int rarity) const
{
    return Gamedata::GetOverrideLevelForRarity(BattleModeData(), originalLevel, rarity);
}

// Two players must make the same towers, so those depend only on what the server tells both. Against the bot, the own
// towers have the account's level, and those of a bot with fewer than two tower cards have level 0 in every mode.
void KrelGame::CreateTowerAgents()
{
    const bool isAgainstBot = GameType() == GameTypes::PVE;
    const Model::UserStat* stat = ClientManager::Instance().UserStat();
    // Goes by slot rather than own side first, so that both players' devices add the towers in the
    // same order.
    for (const int slot : {0, 1}) {
        const bool isOwn = slot == player.slot;
        const Model::UserCards& towers = (isOwn ? gameData.player : gameData.opponent).towers;
        int level = Gamedata::GetTowerLevel(BattleModeData(), towers);
        if (isAgainstBot && isOwn)
            level = GetOverrideLevelForRarity(stat ? stat->level : 0, Gamedata::TOWER_RARITY);
        else if (isAgainstBot && towers.size() < 2)
            level = 0;
        Gamedata::AddTowers(*simulation, slot, towers, level);
    }
}

// A replay or a watched match loads its recorded commands and adds no towers here. A record
// without commands counts as an empty list.
void KrelGame::LoadCommands()
{
    if (GameType() == GameTypes::REPLAY || GameType() == GameTypes::SPECTATE)
        simulation->LoadSerializedCommands(gameData.serializedCommands.value_or(AISystemCommands()));
    else
        CreateTowerAgents();
}

void KrelGame::StartIntro()
{
    StartRoutine(Intro());
}

Engine::Routine KrelGame::Intro()
{
    if (GameType() == GameTypes::SPECTATE || gameData.forceClientSlot) {
        ChangeState(GameStates::RUNNING);
        // The exchange clears the flag, so the recovery is done only once.
        if (std::exchange(gameData.forceReconnect, false)) {
            clock->RestoreOnMissedAction();
            clock->OnConnectionRecovered();
        }
        co_return;
    }
    ChangeState(GameStates::INTRO);
    // If the match has begun while this battle was loading, the opponent's plays until now haven't reached it.
    if (MatchService().Ready())
        clock->RestoreToServerCommandList({});
    // Without managers the condition holds from the start, as all_of is true for an empty list.
    co_await Engine::Wait::IfNot(
        [this] { return std::ranges::all_of(Object().GetAll<KrelManager>(), &KrelManager::IntroFinished); });
    if (!gameData.matchId.empty())
        MatchService().SendReady(simulation->GetSerializedCommands());
    if (GameType() == GameTypes::PVP) // against the bot there is nobody to wait for
        co_await Engine::Until([] { return MatchService().Ready(); });
    ChangeState(GameStates::RUNNING);
}

void KrelGame::ChangeState(GameStates state)
{
    if (state == gameState)
        return;
    // Set before the post, because the event doesn't carry the state and listeners have to ask
    // GameState for it.
    gameState = state;
    EventManager::Instance().Post(KrelGameEvent{KrelGameEvent::EventTypes::GAME_STATE_CHANGE});
}

void KrelGame::UpdateSpectators(int count)
{
    Neighbour<IBattleHud>().UpdateSpectators(count);
}

void KrelGame::PauseAI()
{
    if (simulation)
        simulation->PauseAI();
}

void KrelGame::CleanUp(bool redirectAfterCleanUp)
{
    ServiceLocator::Unregister<IBattle>(*this); // the next battle may begin before this one's object is gone
    if (clock)
        clock->CleanUp();
    const auto managers = Managers();
    for (auto manager = managers.rbegin(); manager != managers.rend(); ++manager)
        if (*manager)
            manager->Get()->OnCleanUp(redirectAfterCleanUp);
    // Comes after the managers, which may still use the simulation in OnCleanUp. The battle stops
    // listening first, so that events raised by the clean-up don't reach it.
    if (simulation) {
        simulation->Events().UnRegisterForAllEvents(*this);
        simulation->CleanUp();
    }
    if (GameType() == GameTypes::SPECTATE)
        ClientManager::Instance().Get<SpectateService>().LeaveMatch();
    // Has to be last, as this component goes with its object.
    Object().Destroy();
}

} // namespace Krel
