#pragma once
// Events that run for a limited time: the live events, and an older kind with matches of its own.

#include "model/events/Leaderboard.h"
#include "model/events/LiveEvent.h"
#include "net/requests/Service.h"

namespace Tzor::Client {

class LiveEventsService : public Service
{
public:
    using Service::Service;

    void GetLiveEvents(Answer<Model::LiveEventsResponse> callback);
    // The event's current ranking or, if `previous` is set, the one before.
    void GetEventLeaderboard(const std::string& eventId, bool previous, Answer<Model::UserSeasonLeaderboard> callback);
    void GetEventGuildLeaderboard(const std::string& eventId, bool previous,
                                  Answer<Model::GuildsLeaderboardResponse> callback);
};

// The older kind of timed events, each with matches and a ranking of its own. Only for servers that still list any.
class EventService : public Service
{
public:
    using Service::Service;

    void ListEvents(Answer<std::vector<ServiceRecords::EventInfo>> callback);
    void RequestMatch(const std::string& characterId, Answer<ServiceRecords::MatchStartResponse> callback);
    void CompleteMatch(const std::string& characterId, int battleResult, Done callback);
    void GetLeaderboard(Answer<ServiceRecords::LeaderboardWrapper> callback);
};

} // namespace Tzor::Client
