/*
 * Forwards requests to the live events service and looks up events in the game data. The four
 * leaderboard functions differ only in the service method, for players or guilds, and in the flag,
 * which is true for the previous run.
 */
#include "ui/events/live/LiveOpsEventsManager.h"

#include "data/gamedata/TableLookup.h"
#include "foundation/CurrentGamedata.h"
#include "model/gamedata/GamedataWrapper.h"
#include "net/client/ClientManager.h"
#include "net/services/EventServices.h"

namespace Krel::UI::LiveOpsEventsManager {

using namespace Tzor::Client;

static LiveEventsService& LiveEvents()
{
    return ClientManager::Instance().Get<LiveEventsService>();
}

void GetCurrentLiveOpsEvents(Answer<std::vector<LiveOpsEvent>> callback)
{
    // Callers want the bare list, so it is taken out of the reply. The error is passed on
    // unchanged, so they can still tell a failure from an empty list.
    LiveEvents().GetLiveEvents([callback](const Error& error, const Model::LiveEventsResponse& reply) {
        callback(error, reply.liveOpsEvents);
    });
}

void GetUserLeaderboardForLiveOpsEvent(const std::string& eventId, UsersAnswer callback)
{
    LiveEvents().GetEventLeaderboard(eventId, false, std::move(callback));
}

void GetPreviousUserLeaderboardForLiveOpsEvent(const std::string& eventId, UsersAnswer callback)
{
    LiveEvents().GetEventLeaderboard(eventId, true, std::move(callback));
}

void GetGuildLeaderboardForLiveOpsEvent(const std::string& eventId, GuildsAnswer callback)
{
    LiveEvents().GetEventGuildLeaderboard(eventId, false, std::move(callback));
}

void GetPreviousGuildLeaderboardForLiveOpsEvent(const std::string& eventId, GuildsAnswer callback)
{
    LiveEvents().GetEventGuildLeaderboard(eventId, true, std::move(callback));
}

LiveOpsEventData GetEventData(const LiveOpsEvent& event)
{
    const auto gamedata = Gamedata::CurrentGamedata();
    const LiveOpsEventData* row = gamedata ? FindByPK(gamedata->liveOpsEvents, event.gamedataId) : nullptr;
    // Returns a copy, so callers may keep the record without holding on to the game data.
    return row ? *row : LiveOpsEventData();
}

} // namespace Krel::UI::LiveOpsEventsManager
