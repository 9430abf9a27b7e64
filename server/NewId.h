#pragma once

#include <string>

namespace Tzor::Server {

// A random id for an account, a match, a letter or anything else. It can't be guessed, and needs no escaping in paths
// or texts. Any thread.
std::string NewId();

} // namespace Tzor::Server
