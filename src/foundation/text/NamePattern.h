#pragma once
// Checks whether a name has only allowed characters. The game data says which: ConstantWrapper has a pattern for
// nicknames and one for the names of guilds.

#include <string>
#include <string_view>

namespace Tzor::Trevane {

// UTF-16 units that a name may have where the game data sets no limit.
inline constexpr int MAX_NAME_LENGTH = 500;

// Takes the place of a malformed pattern, which would otherwise refuse every name.
inline constexpr char DEFAULT_NAME_PATTERN[] = "^[a-zA-Z0-9]+";

// Whether the pattern matches a part of the name. To check the whole name, the pattern needs anchors at both ends. A
// pattern that takes too long allows nothing.
bool MatchesPattern(const std::string& name, const std::string& pattern);

bool IsWellFormedPattern(const std::string& pattern);

// The name as it is checked and kept: without the spaces around it.
std::string TrimName(std::string_view name);

} // namespace Tzor::Trevane
