/*
 * Packs a file in pieces of 1 MiB, so that memory use doesn't grow with the file, and copies
 * streams through a small buffer.
 */
#include "extras/foundation/CompressionHelper.h"

#include "extras/foundation/Utils.h"

#include <fstream>
#include <limits>

namespace Tzor::Trevane::CompressionHelper {

// Each piece becomes a gzip stream of its own. A gzip file may consist of several streams.
bool Compress(const std::filesystem::path& source, const std::filesystem::path& destination)
{
    std::error_code error;
    std::ifstream in(source, std::ios::binary);
    // Opening the destination truncates it, so a source that is the same file would be lost.
    if (!in || std::filesystem::equivalent(source, destination, error))
        return false;

    std::ofstream out(destination, std::ios::binary | std::ios::trunc);
    std::vector<char> buffer(1 << 20);
    while (in && out) {
        in.read(buffer.data(), static_cast<std::streamsize>(buffer.size()));
        out << CompressString({buffer.data(), static_cast<size_t>(in.gcount())});
    }
    // Reading also stops on an error; only eof shows that the whole file was read.
    const bool readAll = in.eof();
    // Closing writes out what is still buffered, so a failed write shows in out before the source
    // is deleted.
    out.close();
    return readAll && out && std::filesystem::remove(source, error);
}

void CopyTo(std::istream& source, std::ostream& destination)
{
    char buffer[4096];
    Utils::CopyToStream(source, destination, buffer, std::numeric_limits<size_t>::max());
}

} // namespace Tzor::Trevane::CompressionHelper
