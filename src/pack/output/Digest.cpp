/*
 * Feeds texts into one running OpenSSL SHA-256 state, which Finish closes and returns as 64
 * hexadecimal digits. Copies of a Digest share that state.
 */
#include "pack/output/Digest.h"

#include <fmt/ranges.h>
#include <openssl/evp.h>

#include <array>
#include <vector>

namespace Pack {

// Paths of source files with their hashes, which cmake/HashCode.cmake lists at each build.
extern const std::vector<std::pair<std::string_view, std::string_view>> codeHashes;

Digest::Digest() : state(EVP_MD_CTX_new(), EVP_MD_CTX_free)
{
    EVP_DigestInit_ex(state.get(), EVP_sha256(), nullptr);
}

Digest& Digest::Add(std::string_view bytes)
{
    // The length goes first, as raw bytes in the machine's own order.
    const uint64_t size = bytes.size();
    EVP_DigestUpdate(state.get(), &size, sizeof size);
    EVP_DigestUpdate(state.get(), bytes.data(), bytes.size());
    return *this;
}

Digest& Digest::AddCode(std::string_view beginning)
{
    bool isKnown = false;
    for (const auto& [path, hash] : codeHashes)
        if (path.starts_with(beginning)) {
            // There is no break, because the beginning may be a folder with many files. A
            // beginning that matches nothing throws, or changes to that code would go unnoticed.
            Add(hash);
            isKnown = true;
        }
    if (!isKnown)
        throw std::logic_error(fmt::format("cmake/Bundles.cmake doesn't hash the code in {}", beginning));
    return *this;
}

std::string Digest::Finish()
{
    std::array<unsigned char, 32> hash{};
    EVP_DigestFinal_ex(state.get(), hash.data(), nullptr);
    return fmt::format("{:02x}", fmt::join(hash, ""));
}

} // namespace Pack
