#pragma once
// The digest by which the server checks that a match report is complete.

#include "model/match/MatchComplete.h"

#include <string>

namespace Tzor::Client {

// The digest of match id, result, stars and cards, as 64 lower-case hexadecimal digits.
std::string MatchReportHash(const Model::MatchCompleteRequest& report);

} // namespace Tzor::Client
