/*
 * Sets up a battle from its record, plays its opening and takes it down again. Init builds the
 * simulation, then the two sides in it, then loads the towers or the recorded commands, and adds
 * the ActorManager as the clock at the end; each step uses what the one before has made.
 * StartIntro then leads the state to RUNNING, in a PVP match after the match service is ready.
 * CleanUp undoes the registrations before it destroys the scene object.
 */
#include "battle/KrelGame.h"

#include "data/gamedata/Gamedata.h"
#include "data/gamedata/Tables.h"
#include "data/simulation/AISystemClientGameDataProvider.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "foundation/GameEventsManager.h"
#include "foundation/Providers.h"
#include "foundation/ServiceLocator.h"
#include "net/ClientManager.h"
#include "net/match/KrelPVPService.h"
#include "net/match/SpectateService.h"
#include "net/neighbours/IConstants.h"
#include "net/neighbours/Neighbour.h"

#include <algorithm>

namespace Krel {

using namespace Tzor::Client;
using namespace Tzor::Simulation;
using Model::GameTypes;
using Tzor::Trevane::GameEventsManager;
using Tzor::Trevane::Services::ServiceLocator;

namespace {

constexpr int TOWERS = -1; // as a rarity

KrelPVPService& MatchService()
{
    return ClientManager::Instance().Get<KrelPVPService>();
}

} // namespace

KrelGame::KrelGame()
{
    ServiceLocator::Register<IBattle>(*this);
}

KrelGame::~KrelGame()
{
    ServiceLocator::Unregister<IBattle>(*this);
}

// On failure there is neither a simulation nor a clock, which is why PauseAI and CleanUp test for
// them.
bool KrelGame::Init(KrelData record)
{
    gameData = std::move(record);
    spawnDelayTicks = Neighbour<IConstants>().GetIntConstant("battle_spawn_delay_ticks", 30);
    TakeCurrentMatch();
    // The order counts: CreateSides and SetUpError need the simulation, which stays empty if
    // CreateSimulation finds no game data.
    if (!CreateSimulation() || !CreateSides() || !simulation->SetUpError().empty()) {
        Engine::LogError("the battle can't take place: {}",
                         simulation ? simulation->SetUpError() : "there is no game data");
        simulation.reset();
        return false;
    }
    LoadCommands();
    // LoadCommands has run, so this tick already finds the towers among the commands.
    if (GameType() != GameTypes::SPECTATE)
        simulation->Tick();

    clock = &Object().Add<ActorManager>();
    clock->Init(*this);
    GameEventsManager::Instance().RegisterListener(KrelPVPService::EMOTE_MESSAGE,
                                                   GameEventsManager::PayloadListener(this, &KrelGame::OnEmote));
    return true;
}

// Fills a record that names the current match but has no cards for the player. A record with its
// own cards, or of another match, stays as it is.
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

bool KrelGame::CreateSimulation()
{
    const auto* provider = ServiceLocator::Get<Tzor::Trevane::Services::IGamedataProvider>();
    const auto gamedata = provider ? provider->Gamedata() : nullptr;
    if (!gamedata)
        return false;
    if (const auto* mode = Gamedata::FindByPK(gamedata->battleModes, gameData.battleMode))
        battleModeData = *mode;
    const Model::UserStat* stat = ClientManager::Instance().UserStat();
    const auto rules = std::make_shared<Gamedata::AISystemClientGameDataProvider>(
        *gamedata, gameData.gamedataVersion, gameData.battleMode, stat ? stat->totalWins : 0);
    // The match id goes before the number: without an id a seed of 42 becomes "42", and with one
    // the number isn't used.
    const std::string seed = gameData.matchId.empty() ? std::to_string(gameData.seed) : gameData.matchId;
    simulation = std::make_unique<AISystem>(rules, GameType() == GameTypes::REPLAY, false, seed,
                                            gameData.battleMode == Gamedata::DataBattleMode::FTE);
    const int slot = gameData.forceClientSlot ? gameData.clientSlot : MatchService().ClientSlot();
    // The simulation knows slots 0 and 1; whatever isn't 1 counts as 0.
    simulation->SetLocalPriority(slot == 1 ? 1 : 0);
    simulation->Events().RegisterForAllEvents(*this);
    return true;
}

// Both slots follow from the local priority set in CreateSimulation: a player in slot 1 has an
// opponent in slot 0.
bool KrelGame::CreateSides()
{
    player.owner = PlayerTags::PLAYER;
    player.slot = simulation->LocalPriority();
    opponent.owner = PlayerTags::OPPONENT;
    opponent.slot = 1 - player.slot;
    if (GameType() == GameTypes::PVE)
        simulation->AddBotForSlot(opponent.slot);
    const auto levels = [this](int level, int rarity) { return GetOverrideLevelForRarity(level, rarity); };
    const bool randomizeHand = gameData.battleMode != Gamedata::DataBattleMode::FTE;
    return player.Init(*simulation, gameData.player, levels, randomizeHand) &&
           opponent.Init(*simulation, gameData.opponent, levels, randomizeHand);
}

// The level at which a card fights in this battle mode. A fixed level wins over a highest one, and
// 0 in either table means no rule. With no fixed level and a highest of 9, a card of level 11
// fights at 9 and one of level 7 stays at 7.
int KrelGame::GetOverrideLevelForRarity(int originalLevel, int rarity) const
{
    // Column 0 belongs to the towers, whose rarity is -1, so rarity 2 is in column 3. A rarity
    // below -1 wraps to a huge column and finds no limit.
    const size_t column = static_cast<size_t>(rarity + 1);
    const auto limit = [&](const std::vector<int>& levels) {
        return levels.size() == 5 && column < levels.size() ? levels[column] : 0;
    };
    if (!battleModeData)
        return originalLevel;
    if (const int fixed = limit(battleModeData->cardLevelOverride); fixed >= 1)
        return fixed;
    const int highest = limit(battleModeData->cardLevelMax);
    return highest >= 1 ? std::min(originalLevel, highest) : originalLevel;
}

// The first card is the king's tower and the next ones the arena towers. With two cards the index
// stops at 1, so both arena towers use the second. With fewer than two, or where a card is null,
// the standard ids stay.
void KrelGame::CreateTowers(const KrelPlayer& side, const Model::UserCards& towers, int level)
{
    std::string ids[] = {"card_tower_king", "card_tower_arena", "card_tower_arena"};
    if (towers.size() > 1)
        for (size_t i = 0; i < std::size(ids); ++i)
            if (const auto& tower = towers[std::min(i, towers.size() - 1)])
                ids[i] = tower->id;
    constexpr int objectives[] = {AISystem::KING_TOWER_OBJECTIVE, AISystem::RIGHT_TOWER_OBJECTIVE,
                                  AISystem::LEFT_TOWER_OBJECTIVE};
    for (size_t i = 0; i < std::size(ids); ++i)
        simulation->AddAISystemCommand(simulation->NewTowerCommand(side.slot, ids[i], level, objectives[i]));
}

// Both clients must make the same towers, so the server sends tower cards with the level of each player's account.
void KrelGame::CreateTowerAgents()
{
    // The opponent's account isn't known here, so the level comes from the first tower card, or is
    // 0 without such cards.
    const auto towersLevel = [&](const Model::UserCards& towers) {
        return towers.size() > 1 && towers.front() ? GetOverrideLevelForRarity(towers.front()->level, TOWERS) : 0;
    };
    const Model::UserStat* stat = ClientManager::Instance().UserStat();
    const auto create = [&](const KrelPlayer& side) {
        if (side.owner == PlayerTags::PLAYER)
            CreateTowers(side, gameData.player.towers, GetOverrideLevelForRarity(stat ? stat->level : 0, TOWERS));
        else
            CreateTowers(side, gameData.opponent.towers, towersLevel(gameData.opponent.towers));
    };
    // Slot 0 goes first on either client: the one in slot 1 makes its opponent's towers before its
    // own. Thus both give the simulation the same order of commands.
    create(player.slot == 0 ? player : opponent);
    create(player.slot == 0 ? opponent : player);
}

// A replay or a watched match gets no towers of its own here; it runs on the commands it was
// given.
void KrelGame::LoadCommands()
{
    if (GameType() != GameTypes::REPLAY && GameType() != GameTypes::SPECTATE) {
        CreateTowerAgents();
        return;
    }
    AISystemCommands commands = gameData.serializedCommands.value_or(AISystemCommands());
    if (GameType() == GameTypes::SPECTATE) {
        for (const Model::KrelMatchAction& action : ClientManager::Instance().Get<SpectateService>().MissedActions()) {
            const std::string id = action.actionId.value_or("");
            // Compared with the growing list, so a play that is missed twice is added once.
            const bool isKnown = std::ranges::any_of(commands, [&](const AISystemCommand& command) {
                const auto* play = std::get_if<std::shared_ptr<UseCardAISystemCommand>>(&command);
                return play && (*play)->actionID == id;
            });
            if (!action.command || isKnown)
                continue;
            // These plays go straight into the list, so their tick is worked out here: a spawn at
            // 100 with a delay of 30 takes place at 130.
            action.command->tick = action.command->spawnTick + action.command->spawnDelay;
            action.command->actionID = id;
            commands.emplace_back(action.command);
        }
    }
    simulation->LoadSerializedCommands(commands);
}

void KrelGame::StartIntro()
{
    StartRoutine(Intro());
}

Engine::Routine KrelGame::Intro()
{
    if (GameType() == GameTypes::SPECTATE || gameData.forceClientSlot) {
        ChangeState(GameStates::RUNNING);
        // The request is used up by reading it, so a second intro doesn't reconnect again.
        if (std::exchange(gameData.forceReconnect, false)) {
            // OnConnectionRecovered asks for the server's list if restoreOnMissedAction is set,
            // and would otherwise just resume; hence this call first.
            clock->RestoreOnMissedAction();
            clock->OnConnectionRecovered();
        }
        co_return;
    }
    ChangeState(GameStates::INTRO);
    if (GameType() == GameTypes::PVP) {
        // The state stays INTRO until the match service is ready.
        MatchService().SendReady(simulation->GetSerializedCommands());
        co_await Engine::Until([] { return MatchService().Ready(); });
    }
    ChangeState(GameStates::RUNNING);
}

// Listeners hear of a state once. It is stored before they are called, so they already read the
// new one.
void KrelGame::ChangeState(GameStates state)
{
    if (state == gameState)
        return;
    gameState = state;
    onStateChanged.Call(state);
}

void KrelGame::PauseAI()
{
    if (simulation)
        simulation->PauseAI();
}

// The clock stops first, and this object leaves the events before the simulation is cleaned up, so
// that it hears nothing from a match being taken down. Destroying the scene object comes last
// because this component belongs to it.
void KrelGame::CleanUp()
{
    if (clock)
        clock->CleanUp();
    if (simulation) {
        simulation->Events().UnRegisterForAllEvents(*this);
        simulation->CleanUp();
    }
    // The listener is built again from the same object and method, by which the registered one is
    // found.
    GameEventsManager::Instance().UnregisterListener(KrelPVPService::EMOTE_MESSAGE,
                                                     GameEventsManager::PayloadListener(this, &KrelGame::OnEmote));
    if (GameType() == GameTypes::SPECTATE)
        ClientManager::Instance().Get<SpectateService>().LeaveMatch();
    Object().Destroy();
}

} // namespace Krel
