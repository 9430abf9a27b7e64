#include "foundation/storage/CompressionHelper.h"

#include "foundation/Utils.h"

#include <algorithm>
#include <fstream>
#include <istream>
#include <limits>
#include <memory>
#include <new>
#include <ostream>
#include <vector>

#include <zlib.h>

namespace Tzor::Trevane {

namespace {

constexpr int GZIP_WINDOW = 15 + 16; // the largest window, with gzip's header and trailer

Bytef* ZlibBytes(const char* bytes)
{
    return reinterpret_cast<Bytef*>(const_cast<char*>(bytes));
}

// zlib counts in 32 bits.
uInt Portion(size_t size)
{
    return static_cast<uInt>(std::min<size_t>(size, std::numeric_limits<uInt>::max() / 2));
}

struct Deflater
{
    z_stream stream{};

    Deflater()
    {
        if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, GZIP_WINDOW, 8, Z_DEFAULT_STRATEGY) != Z_OK)
            throw std::bad_alloc();
    }
    ~Deflater() { deflateEnd(&stream); }
};

struct Inflater
{
    z_stream stream{};

    Inflater()
    {
        if (inflateInit2(&stream, GZIP_WINDOW) != Z_OK)
            throw std::bad_alloc();
    }
    ~Inflater() { inflateEnd(&stream); }
};

// Packs some bytes, and with `last` all that is still held back.
template <class Write> void Deflate(z_stream& stream, std::string_view bytes, bool last, Write write)
{
    char buffer[16384];
    do {
        stream.next_in = ZlibBytes(bytes.data());
        stream.avail_in = Portion(bytes.size());
        const size_t given = stream.avail_in;
        const bool finish = last && given == bytes.size();
        do {
            stream.next_out = ZlibBytes(buffer);
            stream.avail_out = sizeof buffer;
            deflate(&stream, finish ? Z_FINISH : Z_NO_FLUSH);
            write(std::string_view(buffer, sizeof buffer - stream.avail_out));
        } while (stream.avail_out == 0);
        bytes.remove_prefix(given);
    } while (!bytes.empty());
}

} // namespace

std::string CompressionHelper::CompressString(std::string_view text)
{
    Deflater deflater;
    std::string packed;
    Deflate(deflater.stream, text, true, [&](std::string_view bytes) { packed += bytes; });
    return packed;
}

std::optional<std::string> CompressionHelper::DecompressString(std::string_view bytes, size_t maxSize)
{
    Inflater inflater;
    z_stream& stream = inflater.stream;
    std::string text;
    char buffer[65536];

    while (true) {
        stream.next_in = ZlibBytes(bytes.data());
        stream.avail_in = Portion(bytes.size());
        stream.next_out = ZlibBytes(buffer);
        stream.avail_out = sizeof buffer;
        const int state = inflate(&stream, Z_NO_FLUSH);
        bytes.remove_prefix(reinterpret_cast<const char*>(stream.next_in) - bytes.data());

        text.append(buffer, sizeof buffer - stream.avail_out);
        if ((state != Z_OK && state != Z_STREAM_END) || text.size() > maxSize)
            return std::nullopt;
        if (state == Z_STREAM_END) {
            // A stream may consist of several packed one after the other.
            if (!bytes.starts_with("\x1f\x8b"))
                return text;
            inflateReset(&stream);
        }
    }
}

bool CompressionHelper::Compress(const std::filesystem::path& source, const std::filesystem::path& destination)
{
    std::error_code error;
    std::ifstream in(source, std::ios::binary);
    if (!in || std::filesystem::equivalent(source, destination, error))
        return false;

    std::ofstream out(destination, std::ios::binary | std::ios::trunc);
    Deflater deflater;
    std::vector<char> buffer(1 << 20);
    while (in && out) {
        in.read(buffer.data(), static_cast<std::streamsize>(buffer.size()));
        const std::string_view read(buffer.data(), static_cast<size_t>(in.gcount()));
        Deflate(deflater.stream, read, in.eof(),
                [&](std::string_view bytes) { out.write(bytes.data(), static_cast<std::streamsize>(bytes.size())); });
    }
    const bool readAll = in.eof();
    out.close();
    return readAll && out && std::filesystem::remove(source, error);
}

void CompressionHelper::CopyTo(std::istream& source, std::ostream& destination)
{
    char buffer[4096];
    Utils::CopyToStream(source, destination, buffer, std::numeric_limits<size_t>::max());
}

} // namespace Tzor::Trevane
