/*
 * Lets handlers pick single values out of a request's JSON body or headers without reading the
 * body into a record, and cuts texts to a length in UTF-16 units.
 */
#include "server/Endpoint.h"

#include "foundation/text/Text.h"
#include "json/Find.h"

namespace Tzor::Server {

const Json::Value* Call::Member(std::string_view name) const
{
    const auto* members = request.body.if_object();
    return members ? members->if_contains(name) : nullptr;
}

std::string Call::Text(std::string_view name) const
{
    const Json::Value* member = Member(name);
    return member && member->is_string() ? std::string(member->get_string()) : "";
}

int64_t Call::Number(std::string_view name) const
{
    const Json::Value* member = Member(name);
    if (!member)
        return 0;
    // "12abc" gives 12 and "abc" gives 0, as atoll stops at the first character that isn't part of
    // a number.
    if (member->is_string())
        return std::atoll(member->get_string().c_str());
    boost::system::error_code fraction;
    return member->to_number<int64_t>(fraction);
}

bool Call::Flag(std::string_view name) const
{
    const Json::Value* member = Member(name);
    // A query has texts as values, so the text "True" counts as well, but "true" or "1" as a text
    // is false.
    return member && (member->is_bool() ? member->get_bool() : member->is_string() && member->get_string() == "True");
}

std::string Call::Header(const std::string& name) const
{
    return Json::ValueOr(request.headers, name);
}

std::string Shorten(std::string_view text, size_t maxUnits)
{
    return std::string(Trevane::TruncateToUtf16(text, maxUnits));
}

} // namespace Tzor::Server
