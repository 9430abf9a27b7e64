#pragma once
// Requests to the server and look-ups in the game data for the screens of live events. No state is kept. Every callback
// is called exactly once, on the main thread.

#include "model/events/Leaderboard.h"
#include "model/events/LiveEvent.h"
#include "model/gamedata/Leagues.h"
#include "net/requests/Answer.h"

namespace Krel::UI {

using Tzor::Client::Gamedata::LiveOpsEventData;
using Tzor::Client::Model::LiveOpsEvent;

namespace LiveOpsEventsManager {

using UsersAnswer = Tzor::Client::Answer<Tzor::Client::Model::UserSeasonLeaderboard>;
using GuildsAnswer = Tzor::Client::Answer<Tzor::Client::Model::GuildsLeaderboardResponse>;

void GetCurrentLiveOpsEvents(Tzor::Client::Answer<std::vector<LiveOpsEvent>> callback);

// `eventId` is the id of one run of an event. The Previous functions get the board of the run before it. The players of
// the requested board are always in the reply's `current`.
void GetUserLeaderboardForLiveOpsEvent(const std::string& eventId, UsersAnswer callback);
void GetPreviousUserLeaderboardForLiveOpsEvent(const std::string& eventId, UsersAnswer callback);
void GetGuildLeaderboardForLiveOpsEvent(const std::string& eventId, GuildsAnswer callback);
void GetPreviousGuildLeaderboardForLiveOpsEvent(const std::string& eventId, GuildsAnswer callback);

LiveOpsEventData GetEventData(const LiveOpsEvent& event); // an empty record if the game data doesn't know the event

inline bool IsGuildEvent(const LiveOpsEventData& eventData)
{
    return eventData.userType == LiveOpsEventData::GUILD;
}

} // namespace LiveOpsEventsManager
} // namespace Krel::UI
