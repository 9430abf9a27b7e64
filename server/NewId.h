#pragma once

#include <string>

namespace Tzor::Server {

// A random id for an account, a match, a letter or anything else. It can't be guessed, and has no signs that paths or
// texts would have to escape. Any thread.
std::string NewId();

} // namespace Tzor::Server
