#pragma once
// Gzip for texts, records and files. Any thread.

#include "json/Json.h"

#include <cstddef>
#include <filesystem>
#include <iosfwd>
#include <optional>
#include <string>
#include <string_view>

namespace Tzor::Trevane {

class CompressionHelper
{
public:
    // Far above anything that the client stores or downloads, so that a hostile stream can't take all memory.
    static constexpr size_t MAX_UNPACKED_SIZE = size_t(1) << 29;

    static std::string CompressString(std::string_view text);

    // Empty if the bytes aren't a whole gzip stream or unpack to more than maxSize.
    static std::optional<std::string> DecompressString(std::string_view bytes, size_t maxSize = MAX_UNPACKED_SIZE);

    // A record, by its list of members.
    template <class T> static std::string CompressObject(const T& object)
    {
        return CompressString(Json::WriteText(object));
    }

    template <class T> static std::optional<T> DecompressObject(std::string_view bytes)
    {
        const auto text = DecompressString(bytes);
        try {
            return text ? std::optional(Json::Parse<T>(*text)) : std::nullopt;
        } catch (const Json::Error&) {
            return std::nullopt;
        }
    }

    // Packs the file and then deletes it. On failure it stays, and a part of the destination may lie there.
    static bool Compress(const std::filesystem::path& source, const std::filesystem::path& destination);

    static void CopyTo(std::istream& source, std::ostream& destination);
};

} // namespace Tzor::Trevane
