#pragma once
// The settings of one channel, as the game hands them to the chat kit.

#include <string>

namespace Quib {

struct QuibChannelMeta
{
    std::string id;
    std::string name;  // plain text, since it may be a guild's or a player's name
    std::string group; // the heading under which the channel is listed; empty for none
    bool persistMessages = true;
    bool filterContent = true;
    bool readonly = false;
    int initialQueryMessageCount = 50; // how many messages are fetched at first; also the size of each older page
};

} // namespace Quib
