/*
 * Joins the four fields without separators, the cards as JSON text, and hashes them, so their
 * order matters.
 */
#include "net/match/MatchReportHash.h"

#include "foundation/storage/Digest.h"
#include "json/Json.h"

#include <fmt/format.h>

namespace Tzor::Client {

std::string MatchReportHash(const Model::MatchCompleteRequest& report)
{
    return Trevane::Sha256(
        fmt::format("{}{}{}{}", report.matchId, report.result, report.stars, Json::WriteText(report.cards)));
}

} // namespace Tzor::Client
