/*
 * Holds plain records of event data, each with a static Fields template that pairs JSON names with
 * members, so that a visitor passed as f can walk them. The records nest: LiveEventsResponse and
 * EventWrapper hold lists of events, MatchStartResponse holds an Opponent, and LeaderboardWrapper
 * holds ranking rows beside the player's own position. The two namespaces share no types.
 */
#pragma once
// Events that run for a limited time: the live events, and an older kind with matches and a ranking of its own.

#include "json/Fields.h"

#include <cstdint>
#include <string>
#include <vector>

namespace Tzor::Client::Model {

struct LiveOpsEvent
{
    std::string instanceId;
    std::string gamedataId; // a row of the live events table
    int userRank = 0;
    // Widen this to 64 bits before turning it into milliseconds: 1,700,000,000 seconds times 1000
    // doesn't fit in an int.
    int startTime = 0; // UTC seconds
    int endTime = 0;

    template <class F> static void Fields(F& f)
    {
        f("_id", &LiveOpsEvent::instanceId);
        f("gamedata_id", &LiveOpsEvent::gamedataId);
        f("user_rank", &LiveOpsEvent::userRank);
        f("start_time", &LiveOpsEvent::startTime);
        f("end_time", &LiveOpsEvent::endTime);
    }
};

struct LiveEventsResponse
{
    std::vector<LiveOpsEvent> liveOpsEvents;

    template <class F> static void Fields(F& f) { f("live_events", &LiveEventsResponse::liveOpsEvents); }
};

} // namespace Tzor::Client::Model

namespace Tzor::Client::ServiceRecords {

struct EventInfo
{
    std::string id;
    int64_t start = 0; // UTC seconds
    int64_t end = 0;

    template <class F> static void Fields(F& f)
    {
        f("_id", &EventInfo::id);
        f("start", &EventInfo::start);
        f("end", &EventInfo::end);
    }
};

struct EventWrapper
{
    std::vector<EventInfo> events;

    template <class F> static void Fields(F& f) { f("events", &EventWrapper::events); }
};

struct Opponent
{
    std::string id;
    std::string name;
    int rank = 0;
    int level = 0;
    int points = 0;

    template <class F> static void Fields(F& f)
    {
        f("_id", &Opponent::id);
        f("name", &Opponent::name);
        f("rank", &Opponent::rank);
        f("level", &Opponent::level);
        f("pts", &Opponent::points);
    }
};

struct MatchStartResponse
{
    std::string battleId;
    // Held by value, so there is no null to test; until it is filled, its id is empty and its
    // numbers are 0.
    Opponent opponent;

    template <class F> static void Fields(F& f)
    {
        f("battle_id", &MatchStartResponse::battleId);
        f("opponent", &MatchStartResponse::opponent);
    }
};

// The client reads only the reply's envelope.
struct MatchCompleteResponse
{
    // Names no member, so the visitor is not called; the template still gives this type the same
    // interface as the other records.
    template <class F> static void Fields(F&) {}
};

struct Leaderboard
{
    std::string userId;
    std::string userFriendlyName;
    int position = 0;

    template <class F> static void Fields(F& f)
    {
        f("user_id", &Leaderboard::userId);
        f("username", &Leaderboard::userFriendlyName);
        // The rank has the JSON name "position" here, while the rows in Leaderboard.h use "rank".
        f("position", &Leaderboard::position);
    }
};

struct LeaderboardWrapper
{
    int position = 0; // the player's own
    std::vector<Leaderboard> leaderboards;

    template <class F> static void Fields(F& f)
    {
        f("position", &LeaderboardWrapper::position);
        f("leaderboards", &LeaderboardWrapper::leaderboards);
    }
};

} // namespace Tzor::Client::ServiceRecords
