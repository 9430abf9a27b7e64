/*
 * Wraps OpenSSL's digests and random numbers for use with std::string. Plain digests come back as
 * hexadecimal text, keyed ones as raw bytes that can serve as keys themselves or go through ToHex.
 * Failures of the library are thrown as std::runtime_error, so callers never get a partial result.
 */
#include "foundation/storage/Digest.h"

#include <fmt/format.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>

#include <stdexcept>

namespace Tzor::Trevane {

namespace {

const unsigned char* Bytes(std::string_view text)
{
    return reinterpret_cast<const unsigned char*>(text.data());
}

std::string Hash(const EVP_MD* digest, std::string_view bytes)
{
    unsigned char result[EVP_MAX_MD_SIZE];
    unsigned int size = 0;
    if (!EVP_Digest(bytes.data(), bytes.size(), result, &size, digest, nullptr))
        throw std::runtime_error("no digest available");
    // OpenSSL reports the real length in size, and only that much of the buffer is used: 32 bytes
    // of SHA-256 become 64 digits.
    return ToHex({reinterpret_cast<const char*>(result), size});
}

std::string Hmac(const EVP_MD* digest, std::string_view key, std::string_view message)
{
    unsigned char result[EVP_MAX_MD_SIZE];
    unsigned int size = 0;
    if (!HMAC(digest, key.data(), static_cast<int>(key.size()), Bytes(message), message.size(), result, &size))
        throw std::runtime_error("no keyed digest available");
    return {reinterpret_cast<const char*>(result), size};
}

} // namespace

std::string Md5(std::string_view bytes)
{
    return Hash(EVP_md5(), bytes);
}

std::string Sha256(std::string_view bytes)
{
    return Hash(EVP_sha256(), bytes);
}

std::string HmacMd5(std::string_view key, std::string_view message)
{
    return Hmac(EVP_md5(), key, message);
}

std::string HmacSha256(std::string_view key, std::string_view message)
{
    return Hmac(EVP_sha256(), key, message);
}

std::string ToHex(std::string_view bytes)
{
    std::string text;
    text.reserve(bytes.size() * 2);
    // Without the cast, a byte above 0x7f could be a negative char and be written with a minus
    // sign. The width of two keeps leading zeros, so 0x0a becomes 0a.
    for (const char byte : bytes)
        fmt::format_to(std::back_inserter(text), "{:02x}", static_cast<unsigned char>(byte));
    return text;
}

std::string RandomBytes(size_t count)
{
    std::string bytes(count, '\0');
    // Anything but 1 is a failure. Going on would hand out the zeros from the line above as if
    // they were random.
    if (RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), static_cast<int>(count)) != 1)
        throw std::runtime_error("no random numbers available");
    return bytes;
}

} // namespace Tzor::Trevane
