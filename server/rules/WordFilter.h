#pragma once
// Keeps the coarsest words out of the chat's filtered rooms, and out of the names by which all know each other.

#include <string>
#include <string_view>

namespace Tzor::Server {

// Each letter of a word that begins with a listed stem, in any case, becomes a star. The text is valid UTF-8.
std::string FilterWords(std::string_view text);

bool HasCoarseWords(std::string_view text);

// The error that answers a name or a description with such a word.
constexpr char COARSE_WORDS_ERROR[] = "ID_ERROR_COARSE_WORDS";

} // namespace Tzor::Server
