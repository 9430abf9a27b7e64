#include "server/Announcer.h"

#include "server/Calendar.h"
#include "server/World.h"
#include "server/rules/LiveEvents.h"
#include "server/rules/Quests.h"
#include "server/rules/Seasons.h"

namespace Tzor::Server {

void Announcer::OnRequest(Account& account, const std::string& device)
{
    const auto [entry, isNew] = players.try_emplace(&account);
    Player& player = entry->second;
    if (isNew)
        player.reached = ListReached(world, account);
    const bool isBehind = !isNew && !player.devices.contains(device);
    if (account.WhenDue() != Due::NO) // this reply brings it, and no other
        player.devices.clear();
    if (isBehind)
        account.TellAll();
    player.devices.insert(player.device = device);
    player.changes = account.Changes();
}

void Announcer::Announce()
{
    for (auto entry = players.begin(); entry != players.end();) {
        auto& [account, player] = *entry;
        const bool hasChanged = std::exchange(player.changes, account->Changes()) != account->Changes();
        if (hasChanged && !world.sockets.IsOnline(account->id)) {
            entry = players.erase(entry);
            continue;
        }
        if (hasChanged)
            AnnounceTo(*account, player);
        ++entry;
    }
}

void Announcer::AnnounceTo(const Account& account, Player& player)
{
    AnnounceReached(world, account, player.reached);
    const bool isUntold = account.WhenDue() == Due::AT_ONCE;
    if (!isUntold) // the reply to the last request has told that device
        player.devices = {player.device};
    if (isUntold || world.sockets.CountOf(account.id) > 1)
        world.sockets.Push(account.id, "recordsChanged", Json::Value(), Receipt::WANTED);
}

void Announcer::FollowCalendar()
{
    const int64_t now = UtcSeconds();
    const int64_t before = std::exchange(hour, now / SECONDS_IN_HOUR);
    if (hour != before) {
        CatchUpWithLiveEvents(world);
        CatchUpWithSeason(world);
    }
    if (DayOf(now) != DayOf(before * SECONDS_IN_HOUR))
        for (const auto& [account, player] : players)
            PushQuests(world, *account);
    world.schedule.After(1, [this] { FollowCalendar(); });
}

} // namespace Tzor::Server
