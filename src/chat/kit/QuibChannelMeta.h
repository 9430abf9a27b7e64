#pragma once
// The settings of one channel, as the game hands them to the chat kit.

#include <string>

namespace Quib {

struct QuibChannelMeta
{
    std::string id;
    std::string name;  // may be a guild's or a player's: plain text
    std::string group; // its heading in the list of channels; empty: none
    bool persistMessages = true;
    bool filterContent = true;
    bool readonly = false;
    int initialQueryMessageCount = 50; // also the size of each older page
};

} // namespace Quib
