#pragma once
// The pages outside of the game whose addresses are constants of the game data.

#include <string>
#include <string_view>

namespace Krel::UI::ExternalLinks {

// The page "forums", for example, in the browser. If there is no address, or nobody opens it, the player is told so.
void Open(std::string_view page);

// The same, after it has been reported to the attribution and analytics services, also without an address.
void OpenMoreGames(const char* navigationSource);
void OpenSocialPage(std::string_view network);

// Under the token that the game data has for this name; not at all without one.
void TrackAttribution(std::string_view name);

} // namespace Krel::UI::ExternalLinks
