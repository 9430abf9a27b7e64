/*
 * Finds out which players' devices lack changes and notifies them. OnRequest notes the account's
 * change count and the asking device before a request is carried out; Announce later compares the
 * counts and lets AnnounceTo push what is needed. FollowCalendar runs apart from requests and
 * schedules its own next run.
 */
#include "server/Announcer.h"

#include "model/player/Login.h"
#include "server/Calendar.h"
#include "server/World.h"
#include "server/rules/LiveEvents.h"
#include "server/rules/Quests.h"
#include "server/rules/Rewards.h"
#include "server/rules/Seasons.h"
#include "server/store/Offers.h"

#include <algorithm>
#include <cmath>

namespace Tzor::Server {

void Announcer::OnRequest(Account& account, const std::string& device)
{
    const auto [entry, isNew] = players.try_emplace(account.id);
    Player& player = entry->second;
    // Starts with what is already completed, so that only later achievements are announced.
    if (isNew)
        player.reached = ListReached(world, account);
    // Worked out before the set is cleared, or an up-to-date device would seem to lack changes.
    // TellAll in turn waits until WhenDue has been asked, so that sending everything again to this
    // device doesn't count as news for the others.
    const bool isBehind = !isNew && !player.devices.contains(device);
    if (account.WhenDue() != Due::NO) // this reply brings the due changes, so all other devices lack them
        player.devices.clear();
    if (isBehind)
        account.TellAll();
    player.devices.insert(player.device = device);
    player.changes = account.Changes();
}

void Announcer::Announce()
{
    for (const std::string& id : world.accounts.TakeChanged()) {
        const auto player = players.find(id);
        const Account* account = world.accounts.Find(id);
        // Stores the new count and compares the old one in a single step.
        if (player == players.end() || !account ||
            std::exchange(player->second.changes, account->Changes()) == account->Changes())
            continue;
        if (world.sockets.IsOnline(id))
            AnnounceTo(*account, player->second);
        else
            players.erase(player);
    }
}

void Announcer::AnnounceTo(const Account& account, Player& player)
{
    AnnounceReached(world, account, player.reached);
    const bool isUntold = account.WhenDue() == Due::AT_ONCE;
    if (!isUntold) // only the device that sent the request got the changes, with the reply
        player.devices = {player.device};
    // If the reply has brought the changes and the player has one socket, nothing is pushed. With
    // two sockets the notice goes out for the other one's sake.
    if (isUntold || world.sockets.CountOf(account.id) > 1)
        world.sockets.Push(account.id, "recordsChanged", Json::Value(), Receipt::WANTED);
}

void Announcer::FollowCalendar()
{
    // The hour is 0 at first, so the first run always catches up.
    const int64_t now = UtcSeconds();
    const int64_t before = std::exchange(hour, now / SECONDS_IN_HOUR);
    if (hour != before) {
        CountLostDays(world);
        CatchUpWithLiveEvents(world);
        CatchUpWithQuests(world);
        CatchUpWithSeason(world);
    }
    // The earlier hour is turned back into seconds for this: hours 47 and 48 lie in days 1 and 2.
    if (DayOf(now) != DayOf(before * SECONDS_IN_HOUR))
        for (const auto& [id, player] : players) {
            PushQuests(world, *world.accounts.Find(id));
            world.sockets.PushLatest(id, "dailyRewards", [&world = world, id = id] {
                return Model::UserLoginResponse{BattleRewardsLeft(*world.accounts.Find(id), world.content.Gamedata())};
            });
        }
    // Never later than the full hour, so that whatever ends then is settled before the next request.
    const double untilFullHour = SECONDS_IN_HOUR - std::fmod(Engine::Clock::Instance().UtcTime(), SECONDS_IN_HOUR);
    // At 0.6 seconds before the hour the next run comes after 0.6 seconds, otherwise after 1.
    world.schedule.After(std::min(1.0, untilFullHour), [this] { FollowCalendar(); });
}

} // namespace Tzor::Server
