/*
 * Turns what follows the first '?' of a request target into a JSON object of texts. ParseQuery
 * cuts it at each '&' and then at the first '=' before Decode resolves the escapes, so that an
 * escaped '&' or '=' stays part of its name or value.
 */
#include "server/transport/Query.h"

#include "foundation/text/Text.h"
#include "json/Json.h"

#include <charconv>

namespace Tzor::Server {

namespace {

std::string Decode(std::string_view text)
{
    std::string decoded;
    for (size_t i = 0; i < text.size(); ++i) {
        unsigned char byte = 0;
        const char* const digits = text.data() + i + 1;
        // An escape needs two hex digits after the '%'; "%4" and "%zz" stay as they are.
        if (text[i] == '%' && i + 2 < text.size() && std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2) {
            decoded += static_cast<char>(byte);
            i += 2;
        } else {
            decoded += text[i] == '+' ? ' ' : text[i];
        }
    }
    if (!Trevane::IsValidUtf8(decoded))
        throw Json::Error("the query isn't UTF-8");
    return decoded;
}

} // namespace

Json::Value ParseQuery(std::string_view target)
{
    const size_t start = target.find('?');
    if (start == std::string_view::npos)
        return nullptr;
    boost::json::object values;
    for (std::string_view rest = target.substr(start + 1); !rest.empty();) {
        const std::string_view pair = rest.substr(0, rest.find('&'));
        rest.remove_prefix(std::min(pair.size() + 1, rest.size()));
        const size_t equals = std::min(pair.find('='), pair.size());
        // Without a '=' the value is empty. A repeated name keeps its last value.
        values[Decode(pair.substr(0, equals))] = Decode(pair.substr(std::min(equals + 1, pair.size())));
    }
    return values;
}

} // namespace Tzor::Server
