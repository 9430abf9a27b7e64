/*
 * Keeps the event list from the last successful ListEvents and picks the running event from it by
 * the server clock and the player's time zone. Requests for matches and the leaderboard go
 * straight to EventService and leave nothing here.
 */
#include "data/events/EventManager.h"

#include "net/client/ClientManager.h"
#include "net/services/EventServices.h"
#include "json/Find.h"

#include <algorithm>

using namespace Tzor::Client;

EventManager::EventManager() {}

void EventManager::ListEvents(Answer<std::vector<EventInfo>> callback)
{
    ClientManager::Instance().Get<EventService>().ListEvents(
        [this, living = Engine::Handle(this), callback = std::move(callback)](const Error& error,
                                                                              const std::vector<EventInfo>& listed) {
            // A failed request leaves the previous list in place. The callback runs in either
            // case, even if the manager is gone.
            if (!error && living)
                events = listed;
            callback(error, listed);
        });
}

const EventManager::EventInfo* EventManager::GetCurrentEvent() const
{
    const Model::User* user = ClientManager::Instance().User();
    const double now = ClientManager::Instance().GetUTCTime();
    // The result points into the list, so a later successful ListEvents makes it invalid. Without
    // a user the offset is 0.
    return Json::FindRowIf(events,
                           [&](const EventInfo& event) { return IsAvailable(event, now, user ? user->timeZone : 0); });
}

void EventManager::RequestMatch(const std::string& characterId, Answer<ServiceRecords::MatchStartResponse> callback)
{
    ClientManager::Instance().Get<EventService>().RequestMatch(characterId, std::move(callback));
}

void EventManager::CompleteMatch(const std::string& characterId, int battleResult, Done callback)
{
    ClientManager::Instance().Get<EventService>().CompleteMatch(characterId, battleResult, std::move(callback));
}

void EventManager::GetLeaderboard(Answer<ServiceRecords::LeaderboardWrapper> callback)
{
    ClientManager::Instance().Get<EventService>().GetLeaderboard(std::move(callback));
}

bool EventManager::IsAvailable(const EventInfo& event, double now, int timezoneOffset)
{
    // With a start of 36000 and an offset of 2 hours, the event opens just after 28800.
    const double offset = timezoneOffset * 3600.0;
    return static_cast<double>(event.start) - offset < now && now < static_cast<double>(event.end) - offset;
}
