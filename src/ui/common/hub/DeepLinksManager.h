#pragma once
// Follows the links of news, letters and advertisements.
//
//     vortiglade://main, loadout, guilds, tournaments    a page of the hub
//     vortiglade://store, store/hardcurrency             the store, or a section of it
//     vortiglade://leaderboards, leaderboards/guilds     the rankings
//     http://..., https://...                            the browser, or a message if none opens
//
// Links come from outside, so any other text is ignored. So are the game's own links while the menu isn't open.

#include <string>
#include <string_view>

namespace Krel {

class DeepLinksManager
{
public:
    static constexpr std::string_view SCHEME = "vortiglade://";

    static void GoTo(std::string_view link);

    // Opens an address in the browser, or in another program of the device. If none answers, the player is told that
    // the page can't be opened.
    static void OpenOutside(const std::string& address);
};

} // namespace Krel
