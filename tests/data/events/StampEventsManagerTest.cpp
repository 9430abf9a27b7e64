/*
 * Checks which timed events count as current, unclaimed or shown. Stamp events are set up around
 * the client's present time and the clock is then moved past their limits, while the test of
 * EventManager passes its times in directly.
 */
#include "data/events/StampEventsManager.h"

#include "../player/PlayerTest.h"
#include "data/events/EventManager.h"

using Krel::StampEventsManager;
using Tzor::Client::Model::Section;

TEST_F(PlayerTest, StampsShowWhereTheyCount)
{
    LogInWith();
    const auto now = static_cast<int64_t>(client.GetUTCTime());
    StampEventsManager stamps;
    Announcements updates("ON_STAMP_EVENTS_UPDATED");
    stamps.UpdateEvents(std::vector<StampEventsManager::UserStampEvent>{
        {.id = "to come", .stampEvent = {.startsAt = now + 50, .endsAt = now + 99}},
        {.id = "running",
         .scCount = 5,
         .stampEvent = {.hcCount = 3, .scCount = 0, .startsAt = now - 5, .endsAt = now + 1}},
        {.id = "over",
         .chestCount = 2,
         .stampEvent = {.chestCount = 2, .chestReward = "r", .startsAt = now - 50, .endsAt = now - 9}}});
    // This is announced as well, but the events of the first call stay, as the checks below rely
    // on them.
    stamps.UpdateEvents(std::nullopt); // a reply without any events
    EXPECT_EQ(updates.count, 2);

    // "over" has ended with its goal of 2 chests reached.
    ASSERT_TRUE(stamps.GetUnclaimedEvent());
    EXPECT_EQ(stamps.GetUnclaimedEvent()->id, "over");
    EXPECT_EQ(GetRewardForSection(*stamps.GetUnclaimedEvent(), Section::CHESTS), "r");
    // now has lost its fraction, so the step is measured from the exact time and lands at now +
    // 1.5. An event that ends at now + 1 still runs through that whole second.
    clock.Advance(static_cast<double>(now) + 1.5 - client.GetUTCTime());
    ASSERT_TRUE(stamps.GetCurrentEvent()) << "in its last second";
    EXPECT_EQ(stamps.GetCurrentEvent()->id, "running");
    // Chests are shown for the event that is over but unclaimed, hard currency for the running
    // one.
    for (const auto& [section, isShown] : {std::pair(Section::CHESTS, true),
                                           {Section::HARD_CURRENCY, true},
                                           {Section::SOFT_CURRENCY, false}, // stampEvent.scCount is 0
                                           {Section::CARDS, false}})
        EXPECT_EQ(stamps.EventForSection(section), isShown) << static_cast<int>(section);
    clock.Advance(1);
    EXPECT_FALSE(stamps.GetCurrentEvent()) << "the next one hasn't begun";
}

TEST(EventManagerTest, EventsRunByThePlayersTimeZone)
{
    const EventManager::EventInfo event{.start = 10000, .end = 20000};
    // The offset is in hours: 6401 + 3600 = 10001 is just inside, 16400 + 3600 = 20000 just
    // outside. Both limits are excluded.
    for (const auto& [now, offset, isRunning] :
         {std::tuple(10000, 0, false), {10001, 0, true}, {20000, 0, false}, {6401, 1, true}, {16400, 1, false}})
        EXPECT_EQ(EventManager::IsAvailable(event, now, offset), isRunning) << now;
}
