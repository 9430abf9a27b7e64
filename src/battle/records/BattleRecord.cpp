/*
 * Fills a KrelData from a found match, a watched match or the text of a stored replay. All three
 * paths start with NewBattleRecord and then set game type, slot and commands or level as their
 * source allows. An empty level id of a found or watched match is filled from the current game
 * data, if there is any. SerializedGameData and FormatReplayData are counterparts: one writes a
 * battle as text, the other reads such text back.
 */
#include "battle/records/BattleRecord.h"

#include "data/gamedata/Gamedata.h"
#include "data/gamedata/Leagues.h"
#include "data/gamedata/TableLookup.h"
#include "engine/Log.h"
#include "foundation/Neighbour.h"
#include "net/client/BuildInfo.h"
#include "net/client/ClientManager.h"
#include "net/neighbours/IDownloads.h"
#include "json/Json.h"

namespace Krel {

using namespace Tzor::Client;
using namespace Tzor::Simulation;
using Gamedata::DataBattleMode;
using Gamedata::GamedataWrapper;

void ReadBattleMode(const std::string& name, DataBattleMode& mode)
{
    try {
        // An empty name leaves the mode alone without the warning that an unknown one causes.
        if (!name.empty())
            Json::Read(Json::Value(name), mode);
    } catch (const Json::Error&) {
        Engine::LogWarning("unknown battle mode");
    }
}

namespace {

std::string ChooseLevel(const GamedataWrapper& gamedata, const Gamedata::PvpLeagueData* league)
{
    return league && !league->levelId.empty() ? league->levelId : Gamedata::GetRandomLevelID(gamedata);
}

// In the first league, a player's battles against the bot have the modes of the tutorial, one after the other. Another
// player's device wouldn't know of these, so a battle against one always has the mode that the server names.
void ChooseBattleMode(const GamedataWrapper& gamedata, const std::string& name, KrelData& record)
{
    const Model::UserStat* stat = ClientManager::Instance().UserStat();
    // The lesson's key is the number of wins plus one: after 2 wins the player gets row 3. If
    // there is no such row, the record keeps the mode it has. Without a user stat, the server's
    // name counts.
    if (!stat || stat->league != 0 || !record.isAsync)
        ReadBattleMode(name, record.battleMode);
    else if (const Gamedata::FTEBattleData* lesson = Gamedata::FindByPK(gamedata.fteBattles, stat->totalWins + 1))
        record.battleMode = lesson->gameMode;
}

} // namespace

KrelData NewBattleRecord()
{
    KrelData record;
    record.version = BuildInfo::CL;
    record.gamedataVersion = Neighbour<IDownloads>().Version();
    return record;
}

KrelData BuildDataFromResponse(const Model::KrelMatchFoundResponse& match, bool isReconnect)
{
    KrelData record = NewBattleRecord();
    record.gameType = match.isAsync ? Model::GameTypes::PVE : Model::GameTypes::PVP;
    record.player = match.pc;
    record.opponent = match.opponent;
    record.seed = match.seed;
    record.matchId = match.matchId;
    record.isAsync = match.isAsync;
    record.oneTimeMatch = match.oneTimeMatch;
    record.levelId = match.levelId;
    // After a reconnect the slot that the server names is forced; otherwise slot 0 is entered
    // without being forced.
    record.forceClientSlot = isReconnect;
    record.clientSlot = isReconnect ? match.pc.slot : 0;
    if (const auto gamedata = Gamedata::CurrentGamedata()) {
        if (record.levelId.empty())
            record.levelId = ChooseLevel(*gamedata, Gamedata::GetPlayerLeague(*gamedata));
        // Reads record.isAsync, so it must come after that is set. Without game data the mode
        // isn't read at all.
        ChooseBattleMode(*gamedata, match.gameMode, record);
    }
    return record;
}

KrelData BuildDataFromResponse(const Model::SpectateMatchResponse& watched)
{
    KrelData record = NewBattleRecord();
    record.gameType = Model::GameTypes::SPECTATE;
    // Card plays are added only together with the towers and stand after them in the list. Without
    // the towers' list the record gets no commands.
    if (watched.createTowerCommands) {
        AISystemCommands& commands = record.serializedCommands.emplace();
        commands.assign(watched.createTowerCommands->begin(), watched.createTowerCommands->end());
        if (watched.useCardCommands) // null if nothing has been played yet
            commands.insert(commands.end(), watched.useCardCommands->begin(), watched.useCardCommands->end());
    }
    if (watched.match) {
        record.matchId = watched.match->matchId;
        record.player = watched.match->pc;
        record.opponent = watched.match->opponent;
        record.levelId = watched.match->levelId;
    }
    // Goes by the trophies of the watched player, not by the local player's league, and so needs
    // record.player to be filled in first.
    if (const auto gamedata = Gamedata::CurrentGamedata(); gamedata && record.levelId.empty())
        record.levelId = ChooseLevel(*gamedata, Gamedata::GetLeagueByTrophies(*gamedata, record.player.trophies));
    record.forceClientSlot = true;
    record.clientSlot = watched.slot;
    ReadBattleMode(watched.gameMode, record.battleMode);
    return record;
}

KrelData CloneRecord(const KrelData& record)
{
    KrelData clone = record;
    clone.debugConfig.reset();
    clone.sandboxMode = false;
    clone.forceReconnect = false;
    clone.tournamentGameDataId.clear();
    return clone;
}

std::string SerializedGameData(const KrelData& record, const AISystemCommands& commands, int localSlot)
{
    KrelData replay = CloneRecord(record);
    replay.serializedCommands = commands;
    replay.gameType = Model::GameTypes::REPLAY;
    replay.clientSlot = localSlot;
    return Json::WriteText(replay);
}

std::optional<KrelData> FormatReplayData(const Model::GetMatchReplayResponse& replay)
{
    if (replay.gameData.empty())
        return {};
    KrelData record = NewBattleRecord();
    try {
        Json::Read(Json::ParseText(replay.gameData), record);
    } catch (const Json::Error& error) {
        Engine::LogError("unreadable replay: {}", error.what());
        return {};
    }
    // Set after the text is read, so that whatever it says of these fields has no effect.
    record.gameType = Model::GameTypes::REPLAY;
    record.forceClientSlot = true;
    record.replayCommands = replay.commands;
    // An empty list leaves any commands that came with the game data, which is where
    // SerializedGameData puts them.
    if (!replay.commands.empty())
        record.serializedCommands = CreateCommandsFromList(replay.commands);
    return record;
}

AISystemCommands CreateCommandsFromList(const std::vector<Json::Value>& maps)
{
    AISystemCommands commands;
    for (const Json::Value& map : maps) {
        // The try block is inside the loop, so an unreadable map costs only its own command and
        // the others keep their order.
        try {
            AISystemCommand command = Json::Read<AISystemCommand>(map);
            if (std::visit([](const auto& record) { return record == nullptr; }, command))
                continue; // of a kind that this client doesn't know
            // The emote may come as JSON text within the JSON. It is then replaced by the value
            // that the text holds.
            if (auto* emote = std::get_if<std::shared_ptr<PlayEmoteAISystemCommand>>(&command))
                if ((*emote)->emoteObj.is_string())
                    (*emote)->emoteObj = Json::ParseText((*emote)->emoteObj.as_string());
            commands.push_back(std::move(command));
        } catch (const Json::Error& error) {
            Engine::LogError("command of a replay left out: {}", error.what());
        }
    }
    return commands;
}

} // namespace Krel
