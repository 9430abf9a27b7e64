#pragma once
// The parts of an address that opening a connection needs, and the rule for which addresses may be trusted with a
// player's tokens.

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Tzor::Client {

struct Url
{
    std::string scheme; // lower case, as is the host
    std::string host;   // without the brackets of an IPv6 address
    uint16_t port = 0;  // the scheme's default if the text names none
    std::string target; // path and query, at least "/"

    bool IsSecure() const { return scheme == "https"; }
    bool IsLoopback() const;

    // https, or http to this machine. Check every address that came from a file or from the network before it is used.
    bool IsTrusted() const { return IsSecure() || IsLoopback(); }
};

// Nothing if the text isn't a complete http or https address.
std::optional<Url> ParseUrl(std::string_view text);

// Escapes a path for use in an address: "a b/c?" gives "a%20b/c%3F".
std::string EscapePath(std::string_view path);

inline bool IsTrustedAddress(std::string_view text)
{
    const auto url = ParseUrl(text);
    return url && url->IsTrusted();
}

} // namespace Tzor::Client
