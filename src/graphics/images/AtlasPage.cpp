/*
 * Writes atlas pages to bytes and reads them back in bands. FromFile looks only at the sizes, so
 * creating a page unpacks nothing; Unpack later fetches the bytes again and hands over one band
 * after another. PixelsOf joins the bands into a whole picture for callers that need one.
 */
#include "graphics/images/AtlasPage.h"

#include "assets/AssetLibrary.h"
#include "engine/Log.h"
#include "graphics/driver/Driver.h"

#include <zstd.h>

namespace Engine {
namespace {

// A page's file holds its width and height as little-endian 16-bit numbers, and then its pixels as one Zstandard frame,
// which unpacks several times as fast as a PNG.
constexpr size_t PAGE_HEAD_SIZE = 4;
constexpr int PAGE_COMPRESSION_LEVEL = 3;
constexpr int ROWS_PER_BAND = 32;

// Fills the band completely or returns false. The input keeps its position, so the next call goes
// on where this one stopped.
bool UnpackBand(ZSTD_DCtx* context, ZSTD_inBuffer& input, Picture& band)
{
    ZSTD_outBuffer output{band.pixels.data(), band.pixels.size() * sizeof(Pixel), 0};
    while (output.pos < output.size) {
        // A file that is cut short gives no error, but neither position moves any more. Without
        // this check the loop would never end.
        const size_t before = input.pos + output.pos;
        if (ZSTD_isError(ZSTD_decompressStream(context, &output, &input)) || input.pos + output.pos == before)
            return false;
    }
    return true;
}

} // namespace

std::string AtlasPage::Encode(const Picture& picture)
{
    std::string bytes;
    // The low byte comes first: a width of 1000 is stored as 232 and 3, since 3 * 256 + 232 =
    // 1000.
    for (const int side : {picture.width, picture.height})
        bytes += {static_cast<char>(side % 256), static_cast<char>(side / 256)};
    const size_t rawSize = picture.pixels.size() * sizeof(Pixel);
    const size_t room = ZSTD_compressBound(rawSize);
    bytes.resize(PAGE_HEAD_SIZE + room);
    const size_t size =
        ZSTD_compress(bytes.data() + PAGE_HEAD_SIZE, room, picture.pixels.data(), rawSize, PAGE_COMPRESSION_LEVEL);
    if (ZSTD_isError(size))
        throw std::runtime_error(ZSTD_getErrorName(size));
    return bytes.substr(0, PAGE_HEAD_SIZE + size);
}

std::shared_ptr<AtlasPage> AtlasPage::FromFile(std::string_view bytes, Reader reread)
{
    if (bytes.size() < PAGE_HEAD_SIZE)
        return nullptr;
    // Where char is signed, a byte from 128 up would otherwise count as negative.
    const auto byte = [&](int index) { return static_cast<unsigned char>(bytes[index]); };
    const glm::ivec2 size(byte(0) + 256 * byte(1), byte(2) + 256 * byte(3));
    const auto rawSize = ZSTD_getFrameContentSize(bytes.data() + PAGE_HEAD_SIZE, bytes.size() - PAGE_HEAD_SIZE);
    // Zstandard reports an unknown or unreadable size as a huge number, which equals no allowed
    // size, so that case is refused here too.
    if (std::min(size.x, size.y) < 1 || std::max(size.x, size.y) > Picture::MAX_SIDE ||
        rawSize != sizeof(Pixel) * size.x * size.y)
        return nullptr;
    return std::shared_ptr<AtlasPage>(new AtlasPage(size, std::move(reread)));
}

void AtlasPage::Unpack(const std::function<void(const Picture& band, int top)>& take) const
{
    const std::unique_ptr<ZSTD_DCtx, decltype(&ZSTD_freeDCtx)> context(ZSTD_createDCtx(), ZSTD_freeDCtx);
    const std::string file = reread().value_or("");
    // If the file can't be fetched, it is empty and the position must be 0, not 4. The first band
    // then fails and is logged.
    ZSTD_inBuffer input{file.data(), file.size(), std::min(PAGE_HEAD_SIZE, file.size())};
    Picture band;
    for (int top = 0; top < Height(); top += ROWS_PER_BAND) {
        // A page 100 rows high comes in bands of 32, 32, 32 and 4, so the buffer is made anew only
        // for the first and the last. `take` must copy what it wants to keep, as the next band
        // overwrites it.
        if (const int rows = std::min(ROWS_PER_BAND, Height() - top); rows != band.height)
            band = Picture(Width(), rows);
        if (!UnpackBand(context.get(), input, band))
            return LogError("the atlas page {} is damaged", id);
        take(band, top);
    }
}

void AtlasPage::EvictAll()
{
    for (const auto& [id, asset] : AssetLibrary::Instance().Loaded())
        if (const auto* page = dynamic_cast<const AtlasPage*>(asset.get()))
            Driver::Evict(*page);
}

Picture PixelsOf(const Texture& texture)
{
    const auto* page = dynamic_cast<const AtlasPage*>(&texture);
    if (!page)
        return texture.Pixels();
    // Starts out transparent, and rows that a damaged page doesn't deliver stay so.
    Picture whole(page->Width(), page->Height());
    page->Unpack([&](const Picture& band, int top) { whole.Paste(band, 0, top); });
    return whole;
}

} // namespace Engine
