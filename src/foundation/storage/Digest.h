#pragma once
// Checksums and keyed digests. Any thread. MD5 is only here because servers and stored data use it; it
// protects nothing by itself.

#include <string>
#include <string_view>

namespace Tzor::Trevane {

std::string Md5(std::string_view bytes);    // 32 lower-case hexadecimal digits
std::string Sha256(std::string_view bytes); // 64 lower-case hexadecimal digits

std::string HmacMd5(std::string_view key, std::string_view message);    // the 16 bytes
std::string HmacSha256(std::string_view key, std::string_view message); // the 32 bytes

std::string ToHex(std::string_view bytes); // lower case, two digits a byte

// Cryptographically strong, and so fit for keys.
std::string RandomBytes(size_t count);

} // namespace Tzor::Trevane
