#pragma once
// The pages outside of the game whose addresses are constants of the game data.

#include <string>
#include <string_view>

namespace Krel::UI::ExternalLinks {

// Opens a page such as "forums" in the browser. If there is no address, or no browser opens it, the player is told so.
void Open(std::string_view page);

// OpenMoreGames opens the page of our other games, OpenSocialPage this game's page in a social network. Both first
// report the click to the attribution and analytics services.
void OpenMoreGames(const char* navigationSource);
void OpenSocialPage(std::string_view network);

// Reports an event to the attribution service, under the token that the game data has for its name. Does nothing
// without a token.
void TrackAttribution(std::string_view name);

} // namespace Krel::UI::ExternalLinks
