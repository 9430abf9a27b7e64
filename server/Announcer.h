#pragma once
// Tells a client at once when its player's records have changed without a request from it: through another player or
// device, a timer or the calendar. Code that changes records needn't call the Announcer.
//
// It doesn't push the records, since these could overtake a reply. It pushes "recordsChanged", which the client
// acknowledges by a request. The reply to this request brings the changed records, as every reply does.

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
    // whose records may have changed since the last call.
    void Announce();

    // From now on, ends live events, quests and the season at the full hour when they are over, and tells players at
    // the beginning of each day of its quests and of how many victories will bring gold. Also gives subscribers back
    // the days that the server has missed.
    void FollowCalendar();

private:
    struct Player
    {
        int changes = 0;                  // Account::Changes when this class last looked
        std::vector<std::string> reached; // the achievements completed when this class last looked
        std::string device;               // the device that sent the last request
        std::set<std::string> devices;    // the devices that have got all changes so far
    };

    void AnnounceTo(const Account& account, Player& player);

    World& world;
    std::map<std::string, Player> players; // by account; some of them have gone offline
    int64_t hour = 0;                      // when FollowCalendar last ran, in hours since 1970
};

} // namespace Tzor::Server
