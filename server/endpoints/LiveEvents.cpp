// The list and leaderboards of live events, and duels, an older kind of event.

#include "server/rules/LiveEvents.h"

#include "model/events/LiveEvent.h"
#include "server/World.h"
#include "server/endpoints/Handlers.h"
#include "server/rules/Guilds.h"

namespace Tzor::Server {

namespace {

// Answers questions about live events and runs duels, both of which are handled as an EventRun and
// ranked anew by RankEventRun for each request. Event boards first resolve the asked run here,
// which yields nothing for an unknown id or when a guild event is asked for as a player event, or
// the reverse. Duels skip that step and use CurrentDuels. RequestDuel must come before
// CompleteDuel, since the flag isInDuel links the two.
std::optional<EventRun> FindAskedRun(const Call& call, bool isForGuilds)
{
    const auto run = FindEventRun(call.Text("event_id"));
    if (!run || run->isForGuilds != isForGuilds)
        return std::nullopt;
    return call.Flag("previous") ? run->Previous() : *run;
}

Model::UserLeaderboardResponse ListEventPlayers(Call& call, const EventRun& run, size_t rows)
{
    Model::UserLeaderboardResponse board;
    int position = 0;
    // The loop goes on after the list is full, because the caller's own row may lie further down.
    // A caller without a rank leaves board.user as it was constructed.
    for (const auto& [id, points] : RankEventRun(call.world, run)) {
        const auto row = MakeBoardRow(call.world.accounts.All().at(id), ++position, points);
        if (id == call.Player().id)
            board.user = row;
        if (board.topLeaderboardList.size() < rows)
            board.topLeaderboardList.push_back(row);
    }
    return board;
}

} // namespace

Reply GetLiveEvents(Call& call)
{
    CatchUpWithLiveEvents(call.world);
    Model::LiveEventsResponse response;
    for (const EventRun& run : ListEventRuns(call.world))
        response.liveOpsEvents.push_back({.instanceId = run.Id(),
                                          .gamedataId = run.event,
                                          .userRank = RankIn(RankEventRun(call.world, run), run, call.Player()),
                                          .startTime = static_cast<int>(run.start),
                                          .endTime = static_cast<int>(run.end)});
    return response;
}

Reply RankEventPlayers(Call& call)
{
    const auto run = FindAskedRun(call, false);
    if (!run)
        return Refuse();
    // The second board covers the run before the asked one, so with "previous" set it goes back
    // two runs.
    return Model::UserSeasonLeaderboard{ListEventPlayers(call, *run, BOARD_ROWS),
                                        ListEventPlayers(call, run->Previous(), 3)};
}

Reply RankEventGuilds(Call& call)
{
    const auto run = FindAskedRun(call, true);
    if (!run)
        return Refuse();
    Model::GuildsLeaderboardResponse response;
    auto& rows = response.topGuildsLeaderboardList;
    for (const auto& [id, points] : RankEventRun(call.world, *run))
        if (rows.size() < BOARD_ROWS)
            rows.push_back(MakeBoardRow(Describe(call.world, call.world.guilds.All().at(id)),
                                        static_cast<int>(rows.size()) + 1, points));
    return response;
}

// Lists the duels of last week, this week and next week.
Reply ListDuels(Call&)
{
    const EventRun current = CurrentDuels();
    EventRun next = current;
    next.start = current.end;
    // The length comes from current, since next.start has already moved. A run from 100 to 170 is
    // followed by one from 170 to 240.
    next.end += current.end - current.start;
    Client::ServiceRecords::EventWrapper response;
    for (const EventRun& run : {current.Previous(), current, next})
        response.events.push_back({run.Id(), run.start, run.end});
    return response;
}

// The opponent is the player one rank above; for the best player, it is the second best.
Reply RequestDuel(Call& call)
{
    // The whole ranking is needed here, as the opponent is found by using a rank as an index into
    // the rows.
    const auto board = ListEventPlayers(call, CurrentDuels(), SIZE_MAX);
    const auto& rows = board.topLeaderboardList;
    // A player without a rank counts as one place below the last, and so meets the last one.
    const int own = board.user.position > 0 ? board.user.position : static_cast<int>(rows.size()) + 1;
    Client::ServiceRecords::MatchStartResponse response{.battleId = NewId()};
    // Ranks start at 1 and indexes at 0: rank 4 gets index 2, which is rank 3. If the index lies
    // past the end, as for a player alone on the board, the opponent stays empty.
    if (const size_t index = own > 1 ? own - 2 : 1; index < rows.size())
        response.opponent = {rows[index].refId, rows[index].id, rows[index].position, rows[index].level,
                             static_cast<int>(rows[index].trophies)};
    call.Player().isInDuel = true;
    return response;
}

// The battle runs on the client alone, so the server believes its result. The only reward is a better rank.
Reply CompleteDuel(Call& call)
{
    // Clears the flag whatever the result, so each requested duel can be completed only once.
    if (!std::exchange(call.Player().isInDuel, false))
        return Refuse();
    if (call.Member("battle_result") && call.Number("battle_result") == MatchResult::WON)
        CountForLiveEvents(call.Player(), EventDeed::DUEL);
    return {};
}

Reply RankDuels(Call& call)
{
    const auto board = ListEventPlayers(call, CurrentDuels(), BOARD_ROWS);
    Client::ServiceRecords::LeaderboardWrapper response{.position = board.user.position};
    for (const auto& row : board.topLeaderboardList)
        response.leaderboards.push_back({row.refId, row.id, row.position});
    return response;
}

} // namespace Tzor::Server
