#pragma once
// Bytes as text, in the standard alphabet with padding. Any thread.

#include <optional>
#include <string>
#include <string_view>

namespace Tzor::Trevane {

std::string ToBase64(std::string_view bytes);
std::optional<std::string> FromBase64(std::string_view text); // none if it isn't Base64

} // namespace Tzor::Trevane
