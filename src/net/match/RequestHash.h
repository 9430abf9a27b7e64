#pragma once
// By this digest the server sees that a match report is whole.

#include "model/match/MatchComplete.h"

#include <string>

namespace Tzor::Client {

// Over match, result, stars and cards; 64 lower-case hexadecimal digits.
std::string RequestHash(const Model::MatchCompleteRequest& report);

} // namespace Tzor::Client
