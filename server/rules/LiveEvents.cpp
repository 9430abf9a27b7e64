/*
 * Computes the runs of live events from a fixed timetable and keeps only players' scores, so no
 * run is stored anywhere. RunAt turns a time into a run, and the run's id, which scores carry, is
 * turned back into the run by FindEventRun. CountForLiveEvents adds to the scores in
 * Account::eventScores, RankEventRun sums them together with made-up points of sample players, and
 * CatchUpWithLiveEvents ranks ended runs, mails the rewards and later drops the scores.
 */
#include "server/rules/LiveEvents.h"

#include "data/gamedata/Leagues.h"
#include "data/gamedata/TableLookup.h"
#include "server/Calendar.h"
#include "server/World.h"
#include "server/rules/Mailbox.h"

#include <charconv>

namespace Tzor::Server {

namespace {

constexpr int64_t RUN_SECONDS = SECONDS_IN_WEEK;
// Every start is counted from here. If this or a plan's delay or period changes so that starts
// shift, the ids in stored scores no longer match a run, and those scores are dropped without a
// reward.
constexpr int64_t FIRST_RUN = StartOfWeek(2);

struct EventPlan
{
    std::string_view event;
    EventDeed deed;
    bool isForGuilds;
    int64_t delay; // seconds from FIRST_RUN to the event's first run
    int64_t period = 2 * RUN_SECONDS;
};

constexpr EventPlan EVENT_PLANS[] = {
    {"event_towerfall", EventDeed::TOWER, false, 0},      {"event_harvest", EventDeed::DONATION, true, RUN_SECONDS / 2},
    {"event_crowns", EventDeed::WIN, false, RUN_SECONDS}, {"event_muster", EventDeed::WIN, true, RUN_SECONDS * 3 / 2},
    {"duels", EventDeed::DUEL, false, 0, RUN_SECONDS},
};

// The latest run of the event that had begun by this time.
EventRun RunAt(const EventPlan& plan, int64_t time)
{
    // With delay 0 and a period of two weeks, a time 3.5 weeks after FIRST_RUN leaves a remainder
    // of 1.5, so the run began at week 2 and ended at week 3. The result can thus be over already.
    // Before the first run the remainder is negative, and the start lies after `time`.
    const int64_t start = time - (time - FIRST_RUN - plan.delay) % plan.period;
    return {std::string(plan.event), plan.deed, plan.isForGuilds, start, start + RUN_SECONDS};
}

// Sends one letter for each bracket that holds the rank. An event without a row in the game data,
// such as the duels, brings none.
void MailEventReward(World& world, Account& account, const EventRun& run, int rank)
{
    const auto& gamedata = world.content.Gamedata();
    const auto* row = Client::Gamedata::FindByPK(gamedata.liveOpsEvents, run.event);
    for (const auto* bracket : GetRewardsForEventId(gamedata, run.event)) {
        if (!row || rank < bracket->from || rank > bracket->to)
            continue;
        Model::Gift gift{.id = run.Id(),
                         .subject = row->nameLocId,
                         .from = "ID_GIFT_FROM",
                         .message = run.isForGuilds ? "ID_LIVE_EVENT_GIFT_GUILD" : "ID_LIVE_EVENT_GIFT",
                         .productId = bracket->rewardProduct,
                         .timeStamp = run.end,
                         .payload = Model::GiftMessagePayload{.msgArgs = {std::to_string(rank)}}};
        for (const auto& item : bracket->rewardItemList)
            gift.items.push_back({item.key, GetValue(item)});
        SendMail(world, account, std::move(gift));
    }
}

} // namespace

std::string EventRun::Id() const
{
    return fmt::format("{}@{}", event, start);
}

EventRun EventRun::Previous() const
{
    // The second before this start belongs to the run one period earlier, even if a week of rest
    // lies between them. The event must be one of EVENT_PLANS.
    return RunAt(*std::ranges::find(EVENT_PLANS, event, &EventPlan::event), start - 1);
}

std::vector<EventRun> ListEventRuns(const World& world)
{
    const int64_t now = UtcSeconds();
    std::vector<EventRun> runs;
    for (const EventPlan& plan : EVENT_PLANS)
        if (Client::Gamedata::FindByPK(world.content.Gamedata().liveOpsEvents, std::string(plan.event)))
            // Lists a run from half a week before its start until half a week after its end.
            runs.push_back(RunAt(plan, now + RUN_SECONDS / 2));
    // False sorts before true, so ended runs come last. At 2.75 weeks after FIRST_RUN, towerfall
    // (ends at 3) and harvest (3.5) are running, crowns (4) is yet to come, and muster (2.5) is
    // over.
    std::ranges::sort(runs, {}, [now](const EventRun& run) { return std::pair(run.end <= now, run.end); });
    return runs;
}

EventRun CurrentDuels()
{
    return RunAt(*std::ranges::find(EVENT_PLANS, EventDeed::DUEL, &EventPlan::deed), UtcSeconds());
}

std::optional<EventRun> FindEventRun(std::string_view id)
{
    const size_t at = id.find('@');
    const auto* plan = std::ranges::find(EVENT_PLANS, id.substr(0, at), &EventPlan::event);
    if (at == id.npos || plan == std::end(EVENT_PLANS))
        return std::nullopt;
    // Stays 0 if no number can be read.
    uint32_t start = 0;
    std::from_chars(id.data() + at + 1, id.data() + id.size(), start);
    const EventRun run = RunAt(*plan, start);
    // RunAt rounds any number down to a real start, so only comparing the ids rejects a start that
    // is a second off, leading zeros or trailing characters.
    return run.Id() == id ? std::optional(run) : std::nullopt;
}

// In some weeks a sample player gets no points. In others their points grow evenly from day to day.
int SamplePoints(const Account& account, EventDeed deed, int64_t start)
{
    // The luck depends only on the week and the account, so repeated calls agree and the points
    // never fall during a run.
    uint32_t luck = static_cast<uint32_t>(start / SECONDS_IN_HOUR);
    for (const char letter : account.id)
        luck = luck * 31 + letter;
    // Ranges from 0 to 120; 31 of the 151 remainders end up as 0.
    const int64_t percent = std::max(static_cast<int>(luck % 151) - 30, 0);
    const int64_t elapsed = std::clamp<int64_t>(UtcSeconds() - start, 0, RUN_SECONDS);
    const int64_t perWin = deed == EventDeed::TOWER ? 3 : deed == EventDeed::DONATION ? 5 : 1;
    // For example, 20 wins a week, 3 towers per win and 50 percent make 15 points at half time.
    // After the end, the total stays as it is.
    return static_cast<int>(account.sampleWinsPerWeek * perWin * percent * elapsed / (100 * RUN_SECONDS));
}

std::vector<EventStanding> RankEventRun(const World& world, const EventRun& run)
{
    const std::string runId = run.Id();
    std::map<std::string, int> points;
    for (const auto& [id, account] : world.accounts.All()) {
        // Made-up points go to the guild that the sample player is in now, but real scores to the
        // guild they were made for.
        points[run.isForGuilds ? account.stat->guildId : id] += SamplePoints(account, run.deed, run.start);
        for (const EventScore& score : account.eventScores)
            if (score.run == runId)
                points[run.isForGuilds ? score.guildId : id] += score.points;
    }

    std::vector<EventStanding> ranking;
    for (const auto& [id, sum] : points)
        if (sum > 0 && (!run.isForGuilds || world.guilds.Find(id)))
            ranking.push_back({id, sum});
    // The map yields ids in ascending order and the sort is stable, so ties are ordered by id and
    // each call gives the same ranks.
    std::ranges::stable_sort(ranking, std::ranges::greater(), &EventStanding::points);
    return ranking;
}

int RankIn(const std::vector<EventStanding>& ranking, const EventRun& run, const Account& player)
{
    const auto own = std::ranges::find(ranking, run.isForGuilds ? player.stat->guildId : player.id, &EventStanding::id);
    return own == ranking.end() ? 0 : static_cast<int>(own - ranking.begin()) + 1;
}

void CountForLiveEvents(Account& player, EventDeed deed, int amount)
{
    const int64_t now = UtcSeconds();
    for (const EventPlan& plan : EVENT_PLANS) {
        const EventRun run = RunAt(plan, now);
        const std::string guildId = plan.isForGuilds ? player.stat->guildId : "";
        // RunAt also returns a run that is over while the event rests, hence the check of its end.
        if (plan.deed != deed || amount <= 0 || now >= run.end || (plan.isForGuilds && guildId.empty()))
            continue;
        auto& scores = player.eventScores;
        // There is one score per run and guild: 3 points for one guild and then 2 for another stay
        // two entries.
        const auto score = std::ranges::find_if(
            scores, [&](const EventScore& other) { return other.run == run.Id() && other.guildId == guildId; });
        if (score == scores.end())
            scores.push_back({run.Id(), guildId, amount});
        else
            score->points += amount;
    }
}

void CatchUpWithLiveEvents(World& world)
{
    const int64_t now = UtcSeconds();
    const auto isUnpaid = [now](const EventScore& score) {
        const auto run = score.isSettled ? std::nullopt : FindEventRun(score.run);
        return run && run->end <= now;
    };
    // Scores of runs that ended three weeks ago are dropped, since no board shows them any more.
    const auto isOld = [now](const EventScore& score) {
        // An id that matches no run counts as old too, so it doesn't stay in the account forever.
        const auto run = FindEventRun(score.run);
        return !run || run->end + 3 * RUN_SECONDS < now;
    };
    std::vector<Account*> players;
    for (const auto& [id, account] : world.accounts.All())
        if (std::ranges::any_of(account.eventScores,
                                [&](const EventScore& score) { return isUnpaid(score) || isOld(score); }))
            players.push_back(world.accounts.Change(id));

    std::map<std::string, std::vector<EventStanding>> rankings; // by run
    for (Account* account : players)
        for (EventScore& score : account->eventScores) {
            if (!isUnpaid(score))
                continue;
            const auto run = FindEventRun(score.run);
            // Set even if no letter follows, so that the next call doesn't look at this score
            // again.
            score.isSettled = true;
            if (!rankings.contains(score.run))
                rankings[score.run] = RankEventRun(world, *run);
            // Players who have left the guild they scored for get nothing for that score.
            if (!run->isForGuilds || score.guildId == account->stat->guildId)
                MailEventReward(world, *account, *run, RankIn(rankings[score.run], *run, *account));
        }
    // Only after all rewards are mailed, because RankEventRun reads the scores of every account,
    // including old ones that were still unpaid.
    for (Account* account : players)
        std::erase_if(account->eventScores, isOld);
}

} // namespace Tzor::Server
