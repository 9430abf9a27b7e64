#pragma once
// Reads as much as possible of a stored record that the disk has damaged.

#include <functional>
#include <string>
#include <string_view>

namespace Tzor::Server {

// Repairs damaged JSON, and leaves out what `read` rejects by throwing Json::Error. Returns the text that `read` has
// accepted. Logs each change. Throws Json::Error if nothing can be read.
std::string Salvage(std::string text, std::string_view name, const std::function<void(std::string_view)>& read);

} // namespace Tzor::Server
