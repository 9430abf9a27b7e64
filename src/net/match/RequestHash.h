#pragma once
// By this digest the server sees that a match report is whole.

#include "model/match/MatchComplete.h"

#include <string>

namespace Tzor::Client {

// The digest of match id, result, stars and cards, as 64 lower-case hexadecimal digits.
std::string RequestHash(const Model::MatchCompleteRequest& report);

} // namespace Tzor::Client
