/*
 * Splits an address into the parts a connection needs, using libcurl's parser, and tells whether
 * its host is this machine. ParseUrl strips the brackets of an IPv6 host, which IsLoopback relies
 * on, since inet_pton doesn't take them. EscapePath stands apart and works byte by byte.
 */
#include "net/transport/Url.h"

#include <arpa/inet.h>
#include <curl/curl.h>
#include <fmt/format.h>

#include <memory>

namespace Tzor::Client {

bool Url::IsLoopback() const
{
    if (host == "localhost")
        return true;
    if (in_addr v4; inet_pton(AF_INET, host.c_str(), &v4) == 1)
        return ntohl(v4.s_addr) >> 24 == 127;
    in6_addr v6;
    return inet_pton(AF_INET6, host.c_str(), &v6) == 1 && IN6_IS_ADDR_LOOPBACK(&v6);
}

std::optional<Url> ParseUrl(std::string_view text)
{
    const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parsed(curl_url(), curl_url_cleanup);
    // c_str() would end at a null character and hide the rest from the parser, so such a text is
    // refused first.
    if (!parsed || text.find('\0') != text.npos ||
        curl_url_set(parsed.get(), CURLUPART_URL, std::string(text).c_str(), CURLU_DISALLOW_USER) != CURLUE_OK)
        return {};

    const auto part = [&](CURLUPart which) {
        char* value = nullptr;
        curl_url_get(parsed.get(), which, &value, 0);
        // A part that the address lacks leaves the value null and gives an empty string, which the
        // tests of port and query below expect.
        const std::unique_ptr<char, decltype(&curl_free)> owner(value, curl_free);
        return std::string(value ? value : "");
    };

    Url url{.scheme = part(CURLUPART_SCHEME), .host = part(CURLUPART_HOST), .target = part(CURLUPART_PATH)};
    if (url.host.empty() || (!url.IsSecure() && url.scheme != "http"))
        return {};
    if (url.host.front() == '[')
        url.host = url.host.substr(1, url.host.size() - 2);
    const std::string port = part(CURLUPART_PORT);
    url.port = port.empty() ? (url.IsSecure() ? 443 : 80) : static_cast<uint16_t>(std::stoi(port));
    if (const std::string query = part(CURLUPART_QUERY); !query.empty())
        url.target += "?" + query;
    return url;
}

std::string EscapePath(std::string_view path)
{
    std::string escaped;
    // A percent sign is escaped too, so a path must pass through here just once: a second pass
    // turns %20 into %2520.
    for (const unsigned char byte : path)
        if ((byte < 128 && std::isalnum(byte)) || std::string_view("/-._~").find(byte) != std::string_view::npos)
            escaped += byte;
        else
            escaped += fmt::format("%{:02X}", byte);
    return escaped;
}

} // namespace Tzor::Client
