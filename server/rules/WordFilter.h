#pragma once
// Keeps the coarsest words out of the chat's filtered rooms, and out of names that other players see.

#include <string>
#include <string_view>

namespace Tzor::Server {

// Replaces the letters of coarse words by stars: words that begin with a listed stem, in capitals or not. The text must
// be valid UTF-8.
std::string FilterWords(std::string_view text);

bool HasCoarseWords(std::string_view text);

// The error that answers a name or a description with a coarse word.
constexpr char COARSE_WORDS_ERROR[] = "ID_ERROR_COARSE_WORDS";

} // namespace Tzor::Server
