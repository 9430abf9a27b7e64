#pragma once
// Tells players at once what has changed for them without a request of theirs: by another player, on another of their
// devices, by a timer or by the calendar. Whoever changes a player's records needs to do nothing for it.
//
// It pushes no records, since one could overtake a reply. It pushes "recordsChanged", which the client acknowledges.
// The reply to that brings the changed records, as every reply does.

#include "server/records/Account.h"

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <vector>

namespace Tzor::Server {

struct World;

class Announcer
{
public:
    explicit Announcer(World& world) : world(world) {}

    // To be called before a request of the player is carried out.
    void OnRequest(Account& account, const std::string& device);

    // To be called after anything that may have changed records: anybody's request, or a timer. Looks only at players
    // whose records were open to changes since the last time.
    void Announce();

    // From now on, ends live events, the season and the day's quests at the full hour at which they are over.
    void FollowCalendar();

private:
    struct Player
    {
        int changes = 0;                  // Account::Changes when this class last looked
        std::vector<std::string> reached; // the achievements that were completed then
        std::string device;               // that sent the last request
        std::set<std::string> devices;    // that have got all changes so far
    };

    void AnnounceTo(const Account& account, Player& player);

    World& world;
    std::map<std::string, Player> players; // by account: those who are online, and some who were
    int64_t hour = 0;                      // the current one, counted from 1970
};

} // namespace Tzor::Server
