#pragma once
// The part of CompressionHelper that only other games of the house call: gzip for records and files. Any thread.

#include "foundation/storage/CompressionHelper.h"
#include "json/Json.h"

#include <filesystem>
#include <iosfwd>

namespace Tzor::Trevane::CompressionHelper {

// Compresses a record, by its list of members.
template <class T> std::string CompressObject(const T& object)
{
    return CompressString(Json::WriteText(object));
}

template <class T> std::optional<T> DecompressObject(std::string_view bytes)
{
    const auto text = DecompressString(bytes);
    try {
        return text ? std::optional(Json::Parse<T>(*text)) : std::nullopt;
    } catch (const Json::Error&) {
        return std::nullopt;
    }
}

// Packs the file and then deletes it. On failure the source stays, and an incomplete destination may be left.
bool Compress(const std::filesystem::path& source, const std::filesystem::path& destination);

void CopyTo(std::istream& source, std::ostream& destination);

} // namespace Tzor::Trevane::CompressionHelper
