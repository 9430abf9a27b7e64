#pragma once
// The client's report of a finished match, and the server's answer with the rewards.

#include "model/gamedata/BaseGameData.h"
#include "model/player/Card.h"
#include "json/Fields.h"

#include <optional>
#include <string>
#include <vector>

namespace Tzor::Client::Model {

struct MatchCompleteRequest
{
    std::string matchId;
    int result = 0; // numbered as in GameResults
    int stars = 0;  // the player's
    int opponentStars = 0;
    Json::OrderedMap<std::string, int> cards; // how often the player used each, in the order of first use
    std::string requestHash;                  // see net/match/MatchReportHash.h
    int lastTick = 0;                         // the tick at which the simulation ended
    Json::Value state;                        // an AISystemState
    std::string gameEndType;
    std::string gameData;                   // JSON of the KrelData, with all commands
    std::shared_ptr<UserCard> favoriteCard; // its `accumulated` says how often it was used on this device

    template <class F> static void Fields(F& f)
    {
        f("match_id", &MatchCompleteRequest::matchId);
        f("result", &MatchCompleteRequest::result);
        f("stars", &MatchCompleteRequest::stars);
        f("opp_stars", &MatchCompleteRequest::opponentStars);
        f("cards", &MatchCompleteRequest::cards);
        f("req_hash", &MatchCompleteRequest::requestHash);
        f("last_tick", &MatchCompleteRequest::lastTick);
        f("state", &MatchCompleteRequest::state);
        f("game_end_type", &MatchCompleteRequest::gameEndType);
        f("game_data", &MatchCompleteRequest::gameData);
        f("fav_card", &MatchCompleteRequest::favoriteCard);
    }
};

struct PVPMatchCompleteResponse
{
    std::string matchId;
    std::optional<std::vector<Gamedata::GamedataKeyValueStringInteger>> drops; // amounts by item
    int trophyDelta = 0;
    bool dropsRewarded = false;
    int starsReceived = 0;
    int dailyRewards = -1;     // battle rewards left today; negative: no change
    bool isTournament = false; // set by the client, which knows it from the request

    template <class F> static void Fields(F& f)
    {
        f("match_id", &PVPMatchCompleteResponse::matchId);
        f("drops", &PVPMatchCompleteResponse::drops);
        f("trophy_delta", &PVPMatchCompleteResponse::trophyDelta);
        f("received", &PVPMatchCompleteResponse::dropsRewarded);
        f("stars_received", &PVPMatchCompleteResponse::starsReceived);
        f("daily_rewards", &PVPMatchCompleteResponse::dailyRewards);
        f.Unserialised(&PVPMatchCompleteResponse::isTournament);
    }
};

} // namespace Tzor::Client::Model
