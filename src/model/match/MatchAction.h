#pragma once
// The plays of a running match: one at a time, and all of them for clients that join late, spectate or check the
// result.

#include "model/match/MatchFound.h"
#include "simulation/match/AISystemCommands.h"
#include "json/Fields.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Tzor::Client::Model {

// A card play. The client sends match, latency and command; the server fills the rest, and may move the command to a
// later tick.
struct KrelMatchAction
{
    std::string matchId;
    std::optional<std::string> actionId;                         // a decimal number
    std::optional<std::string> lastActionId;                     // of the same player's previous play
    float latency = 0;                                           // the sender's average, ms
    std::shared_ptr<Simulation::UseCardAISystemCommand> command; // null: nothing to play
    double startTimestamp = 0;                                   // when the match started on the server, ms since 1970

    template <class F> static void Fields(F& f)
    {
        f("match_id", &KrelMatchAction::matchId);
        f("action_id", &KrelMatchAction::actionId);
        f("last_action_id", &KrelMatchAction::lastActionId);
        f("lat", &KrelMatchAction::latency);
        f("command", &KrelMatchAction::command);
        f("start_time", &KrelMatchAction::startTimestamp);
    }
};

struct GetMatchCommandsResponse
{
    std::vector<std::shared_ptr<Simulation::CreateTowerAISystemCommand>> createTowerCommands;
    std::vector<std::shared_ptr<Simulation::UseCardAISystemCommand>> useCardCommands;

    template <class F> static void Fields(F& f)
    {
        f("create_tower_commands", &GetMatchCommandsResponse::createTowerCommands);
        f("use_card_commands", &GetMatchCommandsResponse::useCardCommands);
    }
};

struct SpectateMatchResponse
{
    std::optional<std::vector<std::shared_ptr<Simulation::CreateTowerAISystemCommand>>> createTowerCommands;
    std::optional<std::vector<std::shared_ptr<Simulation::UseCardAISystemCommand>>> useCardCommands; // the plays so far
    std::optional<KrelMatchFoundResponse> match;
    int slot = 0;              // whose side the spectator sees
    double startTimestamp = 0; // ms since 1970
    int spectators = 0;
    std::string gameMode; // a Gamedata::DataBattleMode, in upper or lower case

    template <class F> static void Fields(F& f)
    {
        f("create_tower_commands", &SpectateMatchResponse::createTowerCommands);
        f("use_card_commands", &SpectateMatchResponse::useCardCommands);
        f("match", &SpectateMatchResponse::match);
        f("slot", &SpectateMatchResponse::slot);
        f("start_ts", &SpectateMatchResponse::startTimestamp);
        f("spectators", &SpectateMatchResponse::spectators);
        f("game_mode", &SpectateMatchResponse::gameMode);
    }
};

} // namespace Tzor::Client::Model
