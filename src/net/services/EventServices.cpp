/*
 * Thin request wrappers for two families of timed events. Each call names an endpoint, packs its
 * arguments into the request's members and moves the caller's callback into Send, which delivers
 * the answer later. Neither class keeps any state here, so callers hold on to what they need, such
 * as an event or character id.
 */
#include "net/services/EventServices.h"

#include "net/requests/Endpoints.h"

namespace Tzor::Client {

void LiveEventsService::GetLiveEvents(Answer<Model::LiveEventsResponse> callback)
{
    Send(Endpoints::LIVE_EVENTS, {}, std::move(callback));
}

void LiveEventsService::GetEventLeaderboard(const std::string& eventId, bool previous,
                                            Answer<Model::UserSeasonLeaderboard> callback)
{
    Send(Endpoints::LIVE_EVENT_USERS, {{"event_id", eventId}, {"previous", previous}}, std::move(callback));
}

void LiveEventsService::GetEventGuildLeaderboard(const std::string& eventId, bool previous,
                                                 Answer<Model::GuildsLeaderboardResponse> callback)
{
    Send(Endpoints::LIVE_EVENT_GUILDS, {{"event_id", eventId}, {"previous", previous}}, std::move(callback));
}

void EventService::ListEvents(Answer<std::vector<ServiceRecords::EventInfo>> callback)
{
    // The server wraps the list in an object; only the list inside is handed on. An error goes
    // along with whatever list the wrapper holds, so callers must look at the error first.
    Send(Endpoints::LIST_EVENTS, {},
         [callback = std::move(callback)](const Error& error, const ServiceRecords::EventWrapper& wrapper) {
             callback(error, wrapper.events);
         });
}

void EventService::RequestMatch(const std::string& characterId, Answer<ServiceRecords::MatchStartResponse> callback)
{
    Send(Endpoints::EVENT_MATCH, {{"chr_id", characterId}}, std::move(callback));
}

void EventService::CompleteMatch(const std::string& characterId, int battleResult, Done callback)
{
    Send(Endpoints::COMPLETE_EVENT_MATCH, {{"battle_result", battleResult}, {"chr_id", characterId}},
         std::move(callback));
}

void EventService::GetLeaderboard(Answer<ServiceRecords::LeaderboardWrapper> callback)
{
    Send(Endpoints::EVENT_LEADERBOARD, {}, std::move(callback));
}

} // namespace Tzor::Client
