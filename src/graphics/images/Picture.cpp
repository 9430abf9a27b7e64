/*
 * Decodes PNG and JPEG files into RGBA pixels, writes PNG files, and copies or shrinks pictures.
 * Decode picks the library by the first bytes, and both decoders compare the size in the file's
 * header with the limit before they allocate pixels. Cut is a Paste with a negative offset, so the
 * clipping is in one place.
 */
#include "graphics/images/Picture.h"

#include "engine/File.h"
#include "engine/Log.h"

#include <csetjmp>
#include <cstdio>

#include <jpeglib.h>
#include <png.h>

namespace Engine {
namespace {

std::optional<Picture> DecodePng(std::string_view bytes, unsigned maxSide)
{
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size()))
        return std::nullopt;
    // So far only the header has been read. Leaving here skips png_image_finish_read, which would
    // have freed the reader, so it is freed by hand.
    if (image.width > maxSide || image.height > maxSide) {
        png_image_free(&image);
        return std::nullopt;
    }
    image.format = PNG_FORMAT_RGBA;
    Picture picture(static_cast<int>(image.width), static_cast<int>(image.height));
    // A row stride of 0 means that the rows follow each other without gaps, as they do in a
    // Picture.
    if (!png_image_finish_read(&image, nullptr, picture.pixels.data(), 0, nullptr))
        return std::nullopt;
    return picture;
}

// The library reports errors by a long jump, so no variable in this function may have a destructor.
bool ReadJpeg(std::string_view bytes, unsigned maxSide, jpeg_decompress_struct& reader, Picture& into)
{
    // Returns 0 at first, and 1 when error_exit jumps back here. It has to come before the first
    // call that can fail. No return in this function frees the reader; DecodeJpeg does that for
    // all of them.
    if (setjmp(*static_cast<std::jmp_buf*>(reader.client_data)))
        return false;
    jpeg_create_decompress(&reader);
    jpeg_mem_src(&reader, reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size());
    jpeg_read_header(&reader, TRUE);
    if (reader.image_width > maxSide || reader.image_height > maxSide)
        return false;
    reader.out_color_space = JCS_EXT_RGBA;
    jpeg_start_decompress(&reader);
    into.width = static_cast<int>(reader.output_width);
    into.height = static_cast<int>(reader.output_height);
    into.pixels.resize(size_t{reader.output_width} * reader.output_height);
    while (reader.output_scanline < reader.output_height) {
        // Each row is decoded straight into the picture. This needs the four-channel output chosen
        // above, which matches the layout of Pixel.
        JSAMPROW row = &into.At(0, static_cast<int>(reader.output_scanline)).x;
        jpeg_read_scanlines(&reader, &row, 1);
    }
    jpeg_finish_decompress(&reader);
    return reader.err->num_warnings == 0; // a file that is cut short only causes a warning
}

std::optional<Picture> DecodeJpeg(std::string_view bytes, unsigned maxSide)
{
    std::jmp_buf failure;
    jpeg_error_mgr errors{};
    jpeg_decompress_struct reader{};
    reader.err = jpeg_std_error(&errors);
    // jpeg_create_decompress clears the reader but keeps err and client_data, so both can be set
    // beforehand. It needs them there to report its own errors.
    reader.client_data = &failure;
    // The library's own error_exit ends the program. This one jumps back into ReadJpeg, whose
    // frame is still alive at that time.
    errors.error_exit = [](j_common_ptr common) { std::longjmp(*static_cast<std::jmp_buf*>(common->client_data), 1); };
    // Prints nothing, but warnings are still counted in num_warnings.
    errors.output_message = [](j_common_ptr) {};

    Picture picture;
    const bool read = ReadJpeg(bytes, maxSide, reader, picture);
    jpeg_destroy_decompress(&reader);
    return read ? std::optional(std::move(picture)) : std::nullopt;
}

} // namespace

// A negative side becomes 0, which gives an empty picture. The pixel count uses this->width, since
// the plain name is the unclamped parameter.
Picture::Picture(int width, int height, Pixel fill)
    : width(std::max(width, 0)), height(std::max(height, 0)),
      pixels(static_cast<size_t>(this->width) * this->height, fill)
{
}

void Picture::Paste(const Picture& other, int x, int y)
{
    // A picture 10 wide pasted at x = -4 onto one 20 wide gives left = 0 and right = 6: its
    // columns 4 to 9 land in columns 0 to 5.
    const int left = std::max(x, 0);
    const int right = std::min(x + other.width, width);
    if (left >= right)
        return;
    for (int row = std::max(y, 0); row < std::min(y + other.height, height); ++row) {
        const Pixel* from = other.pixels.data() + static_cast<size_t>(row - y) * other.width + (left - x);
        std::copy_n(from, right - left, &At(left, row));
    }
}

Picture Picture::Cut(const PixelArea& area) const
{
    Picture part(area.width, area.height);
    // What the area covers beyond the picture's edge stays transparent.
    part.Paste(*this, -area.x, -area.y);
    return part;
}

Picture Picture::Shrunk(int newWidth, int newHeight) const
{
    Picture result(newWidth, newHeight);
    if (pixels.empty())
        return result;
    for (int y = 0; y < newHeight; ++y) {
        // Five rows shrunk to two give rows 0 to 1 and rows 2 to 4, without gap or overlap. The
        // max keeps at least one row when the new size is larger than the old.
        const int top = y * height / newHeight;
        const int bottom = std::max(top + 1, (y + 1) * height / newHeight);
        for (int x = 0; x < newWidth; ++x) {
            const int left = x * width / newWidth;
            const int right = std::max(left + 1, (x + 1) * width / newWidth);
            glm::vec4 sum(0);
            for (int row = top; row < bottom; ++row) {
                for (int column = left; column < right; ++column) {
                    const glm::vec4 color = glm::vec4(At(column, row)) / 255.f;
                    // Weighting by alpha keeps the hidden colour of transparent pixels out. An
                    // opaque red pixel and a clear one give a sum of (1, 0, 0, 1), and so pure red
                    // at half alpha.
                    sum += glm::vec4(glm::vec3(color) * color.a, color.a);
                }
            }
            const auto count = static_cast<float>((bottom - top) * (right - left));
            // Without any alpha there is nothing to divide by, and the pixel stays transparent
            // black.
            if (sum.a > 0)
                result.At(x, y) = ToPixel(glm::vec4(glm::vec3(sum) / sum.a, sum.a / count));
        }
    }
    return result;
}

std::optional<Picture> Picture::Decode(std::string_view bytes, int maxSide)
{
    // JPEG files begin with these two bytes. Anything else goes to the PNG reader, which refuses
    // what isn't a PNG.
    return bytes.starts_with("\xff\xd8") ? DecodeJpeg(bytes, maxSide) : DecodePng(bytes, maxSide);
}

std::string Picture::EncodePng() const
{
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = width;
    image.height = height;
    image.format = PNG_FORMAT_RGBA;
    image.flags = PNG_IMAGE_FLAG_FAST;
    // This is an upper bound, so one write is enough. The call then sets size to the bytes used,
    // and the string is cut to that. After a failure the string is empty, which SavePng takes as
    // its sign.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::string bytes(size, 0);
    const bool written = png_image_write_to_memory(&image, bytes.data(), &size, 0, pixels.data(), 0, nullptr);
    bytes.resize(written ? size : 0);
    return bytes;
}

bool Picture::SavePng(const std::filesystem::path& path) const
{
    const std::string bytes = EncodePng();
    if (bytes.empty())
        LogError("there is no picture to write to {}", path.string());
    return !bytes.empty() && ReplaceFile(std::filesystem::absolute(path), bytes);
}

} // namespace Engine
