#pragma once
// Gzip for texts. Any thread. extras/foundation/CompressionHelper.h has the same for records and files.

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>

namespace Tzor::Trevane::CompressionHelper {

// A hundred times the size of the game data, which is the largest text that the client unpacks. The limit keeps a
// hostile stream from taking all memory.
constexpr size_t MAX_UNPACKED_SIZE = size_t(1) << 24;

std::string CompressString(std::string_view text);

// Nothing if the bytes aren't a whole gzip stream, or if they unpack to more than maxSize.
std::optional<std::string> DecompressString(std::string_view bytes, size_t maxSize = MAX_UNPACKED_SIZE);

} // namespace Tzor::Trevane::CompressionHelper
