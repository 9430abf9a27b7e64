/*
 * Converts between bytes and Base64 with OpenSSL's block functions, which work on groups of three
 * bytes and four characters.
 */
#include "foundation/text/Base64.h"

#include <openssl/evp.h>

namespace Tzor::Trevane {

std::string ToBase64(std::string_view bytes)
{
    // Four bytes need two groups, so 9 characters are reserved and the resize leaves 8.
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0'); // the library ends it with a zero
    text.resize(EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
                                reinterpret_cast<const unsigned char*>(bytes.data()), static_cast<int>(bytes.size())));
    return text;
}

std::optional<std::string> FromBase64(std::string_view text)
{
    std::string bytes(text.size(), '\0');
    const int size =
        EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()),
                        reinterpret_cast<const unsigned char*>(text.data()), static_cast<int>(text.size()));
    const int padding = text.ends_with("==") ? 2 : text.ends_with('='); // decoded as zeros
    // The decoder returns -1 for invalid input, which is below any padding, even 0. For TQ== it
    // returns 3, and taking off the padding of 2 leaves one byte.
    if (size < padding)
        return std::nullopt;
    bytes.resize(size - padding);
    return bytes;
}

} // namespace Tzor::Trevane
