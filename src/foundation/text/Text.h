#pragma once
// Measures and cuts UTF-8 texts, fills in their arguments, and finds texts in the player's language. Any thread.

#include <cstddef>
#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace Tzor::Trevane {

// All length limits count UTF-16 units: one for most characters, two for emoji and others beyond the first plane. A
// byte that isn't UTF-8 counts as one.
size_t Utf16Length(std::string_view text);

// The longest start of the text that has at most this many UTF-16 units. Never cuts a character in two.
std::string_view TruncateToUtf16(std::string_view text, size_t maxUnits);

// Whether the text is well-formed UTF-8, without overlong forms and surrogates, as JSON demands.
bool IsValidUtf8(std::string_view text);

std::string ToUpper(std::string_view text); // in any alphabet

// Fills in "{0}", "{1}" ... of a text. "{0:day|days}" becomes the form that fits the amount {0}, and "{{" and "}}"
// become braces. Empty if the format is broken or asks for an argument that isn't there.
std::optional<std::string> FormatText(std::string_view format, std::span<const std::string_view> arguments);
std::optional<std::string> FormatText(std::string_view format, std::initializer_list<std::string_view> arguments);

// The text of a localisation id in the player's language; the id itself while there is no localisation.
std::string Localize(std::string_view id);

// Also fills in "{0}", "{1}" ... with the arguments. A text that FormatText refuses stays as it is.
std::string Localize(std::string_view id, std::initializer_list<std::string_view> arguments);

} // namespace Tzor::Trevane
