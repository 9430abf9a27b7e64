#pragma once
// Follows the links of news and advertisements, and the one that the program was started with.
//
//     vortiglade://main, loadout, guilds, tournaments    a page of the hub
//     vortiglade://store, store/hardcurrency             the store, or a section of it
//     vortiglade://leaderboards, leaderboards/guilds     the rankings
//     http://..., https://...                            the browser, or a word that none answers
//
// A link is outside input: anything else does nothing, and so does a link of the game's own outside of the menu.

#include <string>
#include <string_view>

namespace Krel {

class DeepLinksManager
{
public:
    static constexpr std::string_view SCHEME = "vortiglade://";

    static void GoTo(std::string_view link);

    // Whatever lies outside of the game opens by this one: if no browser, shop or mail program answers, it tells the
    // player that the page can't be opened.
    static void OpenOutside(const std::string& address);

    // From the command line. The hub takes it when it has been entered.
    static inline std::string pendingLink;
};

} // namespace Krel
