#pragma once
// The pages outside of the game whose addresses are constants of the game data.

#include <string>
#include <string_view>

namespace Krel::UI::ExternalLinks {

// In the browser. Without an address the player is told so.
void Open(std::string_view constant);

// The same, after it has been reported to the attribution and analytics services, also without an address.
void OpenMoreGames(const char* navigationSource);
void OpenSocialPage(std::string_view network);

// Under the token that the constant "attribution_token_" + name holds; not at all without one.
void TrackAttribution(std::string_view name);

} // namespace Krel::UI::ExternalLinks
