#pragma once
// The part of CompressionHelper that only our other games call: gzip for records and files. Any thread.

#include "foundation/storage/CompressionHelper.h"
#include "json/Json.h"

#include <filesystem>
#include <iosfwd>

namespace Tzor::Trevane::CompressionHelper {

// Compresses the record's JSON text.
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
