#pragma once
// Reads as much as possible of a stored record that the disk has damaged.

#include <functional>
#include <string>
#include <string_view>

namespace Tzor::Server {

// Calls read, which may throw Json::Error, with as much of the text as it accepts, and returns that. The log names what
// is left out. Throws Json::Error if nothing can be read.
std::string Salvage(std::string text, std::string_view name, const std::function<void(std::string_view)>& read);

} // namespace Tzor::Server
