/*
 * Packs and unpacks texts with zlib, piece by piece through a buffer on the stack. Both directions
 * run the same loop: offer the rest of the input and an empty buffer, let zlib work, drop the
 * input it has used and append what it has put out. Small wrapper structs own the zlib state, so
 * it is released on each way out, exceptions and early returns included.
 */
#include "foundation/storage/CompressionHelper.h"

#include <algorithm>
#include <limits>
#include <new>

#include <zlib.h>

namespace Tzor::Trevane::CompressionHelper {

namespace {

constexpr int GZIP_WINDOW = 15 + 16; // the largest window, with gzip's header and trailer

Bytef* ZlibBytes(const char* bytes)
{
    return reinterpret_cast<Bytef*>(const_cast<char*>(bytes));
}

// The part of the size that zlib can take at once, since it counts in 32 bits.
uInt Portion(size_t size)
{
    return static_cast<uInt>(std::min<size_t>(size, std::numeric_limits<uInt>::max() / 2));
}

struct Deflater
{
    // Zeroed, because zlib reads the allocator fields during initialisation and takes null as its
    // default allocator.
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

} // namespace

std::string CompressString(std::string_view text)
{
    Deflater deflater;
    z_stream& stream = deflater.stream;
    std::string packed;
    char buffer[16384];
    int state = Z_OK;
    while (state != Z_STREAM_END) {
        stream.next_in = ZlibBytes(text.data());
        stream.avail_in = Portion(text.size());
        stream.next_out = ZlibBytes(buffer);
        stream.avail_out = sizeof buffer;
        // Z_FINISH may only be given once the portion covers all that is left. An empty text gets
        // it in the first round and still yields a valid gzip stream.
        state = deflate(&stream, stream.avail_in == text.size() ? Z_FINISH : Z_NO_FLUSH);
        // zlib has moved next_in past what it used. The rest is offered again in the next round.
        text.remove_prefix(reinterpret_cast<const char*>(stream.next_in) - text.data());
        packed.append(buffer, sizeof buffer - stream.avail_out);
    }
    return packed;
}

std::optional<std::string> DecompressString(std::string_view bytes, size_t maxSize)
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
        // Input that ends too early also stops here: without progress inflate returns Z_BUF_ERROR.
        // The size is checked after each piece, so the text exceeds maxSize by at most one buffer
        // before it is given up.
        if ((state != Z_OK && state != Z_STREAM_END) || text.size() > maxSize)
            return std::nullopt;
        if (state == Z_STREAM_END) {
            // The bytes may be several gzip streams, one after the other.
            if (!bytes.starts_with("\x1f\x8b"))
                return text;
            // Prepares for the next stream's header but keeps the text so far, so maxSize applies
            // to the sum of all streams. Trailing bytes without gzip's two magic bytes are
            // ignored.
            inflateReset(&stream);
        }
    }
}

} // namespace Tzor::Trevane::CompressionHelper
