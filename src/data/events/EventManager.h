#pragma once
// Timed events of an older kind than live events, with their matches and ranking. Not to be confused with the battle's
// event bus, Krel::EventManager. Made once at start-up, after ClientManager; main thread only.

#include "engine/SingleInstance.h"
#include "engine/scene/Handle.h"
#include "model/events/LiveEvent.h"
#include "net/requests/Answer.h"

#include <memory>
#include <string>
#include <vector>

class EventManager : public Engine::SingleInstance<EventManager>, public Engine::Tracked
{
public:
    using EventInfo = Tzor::Client::ServiceRecords::EventInfo;

    EventManager();
    EventManager(const EventManager&) = delete;

    const std::vector<EventInfo>& Events() const { return events; } // as the server last listed them
    void ListEvents(Tzor::Client::Answer<std::vector<EventInfo>> callback);
    const EventInfo* GetCurrentEvent() const; // null if none runs in the player's time zone

    void RequestMatch(const std::string& characterId,
                      Tzor::Client::Answer<Tzor::Client::ServiceRecords::MatchStartResponse> callback);
    void CompleteMatch(const std::string& characterId, int battleResult, Tzor::Client::Done callback);
    void GetLeaderboard(Tzor::Client::Answer<Tzor::Client::ServiceRecords::LeaderboardWrapper> callback);

    // Whether `now` lies strictly between the event's start and end, both moved earlier by the offset in hours.
    static bool IsAvailable(const EventInfo& event, double now, int timezoneOffset);

private:
    std::vector<EventInfo> events;
};
