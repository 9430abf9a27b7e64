#pragma once
// Everything that is needed to set up a battle. It is also stored with a replay, as JSON. Read that JSON into a
// NewBattleRecord(): older replays lack the versions, which then stay those of this client.

#include "model/gamedata/Battles.h"
#include "model/match/MatchFound.h"
#include "simulation/match/AISystemCommands.h"
#include "json/Fields.h"

#include <optional>
#include <string>
#include <vector>

namespace Tzor::Client::Model {

enum class GameTypes
{
    PVE,
    PVP,
    REPLAY,
    SPECTATE,
};
JSON_ENUM(GameTypes, PVE, PVP, REPLAY, SPECTATE)

// Tabs of the hub.
enum class HubScreens
{
    REWARDS,
    LOADOUT,
    BATTLE,
    CHAT,
    RANKINGS,
};
JSON_ENUM(HubScreens, REWARDS, LOADOUT, BATTLE, CHAT, RANKINGS)

struct DebugConfig
{
    bool takeSnapshots = false;
    int snapshotInterval = 0; // ticks
    bool printInConsole = false;

    template <class F> static void Fields(F& f)
    {
        f("takeSnapshots", &DebugConfig::takeSnapshots);
        f("snapshotInterval", &DebugConfig::snapshotInterval);
        f("printInConsole", &DebugConfig::printInConsole);
    }
};

struct KrelData
{
    std::optional<DebugConfig> debugConfig;
    GameTypes gameType = GameTypes::PVE;
    Gamedata::DataBattleMode battleMode = Gamedata::DataBattleMode::REGULAR;
    std::string levelId;
    std::optional<Simulation::AISystemCommands> serializedCommands; // to load before the battle starts
    std::string matchId;
    int version = 0; // the build that made the record
    std::string gamedataVersion;
    bool sandboxMode = false;
    bool forceClientSlot = false; // use clientSlot instead of the match service's slot
    int clientSlot = 0;
    bool forceReconnect = false; // a running match is rejoined
    std::vector<std::string> aiLog;
    HubScreens hubScreen = HubScreens::BATTLE; // where the battle returns to
    KrelPlayerInfo player;
    KrelPlayerInfo opponent;
    int seed = 0;
    bool isAsync = false;
    bool oneTimeMatch = false;
    std::optional<Json::Value> snapshot;                    // a state of the simulation
    std::optional<std::vector<Json::Value>> replayCommands; // the commands of a replay, as the server sent them
    std::string tournamentGameDataId;

    template <class F> static void Fields(F& f)
    {
        f("debugConfig", &KrelData::debugConfig);
        f("GameType", &KrelData::gameType);
        f("BattleMode", &KrelData::battleMode);
        f("LevelID", &KrelData::levelId);
        f("SerializedCommands", &KrelData::serializedCommands);
        f("MatchId", &KrelData::matchId);
        f("Version", &KrelData::version);
        f("GamedataVersion", &KrelData::gamedataVersion);
        f("SandboxMode", &KrelData::sandboxMode);
        f("ForceClientSlot", &KrelData::forceClientSlot);
        f("ClientSlot", &KrelData::clientSlot);
        f("ForceReconnect", &KrelData::forceReconnect);
        f("AILog", &KrelData::aiLog);
        f("HubScreen", &KrelData::hubScreen);
        f("Player", &KrelData::player);
        f("Opponent", &KrelData::opponent);
        f("Seed", &KrelData::seed);
        f("IsAsync", &KrelData::isAsync);
        f("OneTimeMatch", &KrelData::oneTimeMatch);
        f("Snapshot", &KrelData::snapshot);
        f("ReplayCommands", &KrelData::replayCommands);
        f("TournamentGameDataId", &KrelData::tournamentGameDataId);
    }
};

} // namespace Tzor::Client::Model
