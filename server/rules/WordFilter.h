#pragma once
// Keeps the coarsest words out of the chat's filtered rooms.

#include <string>
#include <string_view>

namespace Tzor::Server {

// Each letter of a word that begins with a listed stem, in any case, becomes a star. The text is valid UTF-8.
std::string FilterWords(std::string_view text);

} // namespace Tzor::Server
