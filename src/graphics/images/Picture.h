#pragma once
// Pixels in memory, as picture files hold them: rows from the top down, and colours that are not multiplied by their
// alpha. A plain value; any thread.

#include "engine/Math.h"

#include <glm/ext/vector_uint4_sized.hpp>

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

using Pixel = glm::u8vec4; // red, green, blue, alpha

// Makes a pixel of channels from 0 to 1; values beyond are clamped.
inline Pixel ToPixel(const glm::vec4& color)
{
    const auto channel = [](float value) {
        return static_cast<unsigned char>(value >= 1 ? 255 : value > 0 ? value * 255 + 0.5f : 0);
    };
    return {channel(color.x), channel(color.y), channel(color.z), channel(color.w)};
}

inline Pixel ToPixel(const Color& color)
{
    return ToPixel(color.Rgba());
}

// A part of a picture, in pixels from its top left corner.
struct PixelArea
{
    int x = 0;
    int y = 0;
    int width = 0;
    int height = 0;

    bool operator==(const PixelArea&) const = default;
};

struct Picture
{
    int width = 0;
    int height = 0;
    std::vector<Pixel> pixels;

    Picture() = default;
    Picture(int width, int height, Pixel fill = {0, 0, 0, 0});

    Pixel& At(int x, int y) { return pixels[static_cast<size_t>(y) * width + x]; }
    Pixel At(int x, int y) const { return pixels[static_cast<size_t>(y) * width + x]; }

    // Copies the other picture onto this one at (x, y). Parts that would be outside are left out.
    void Paste(const Picture& other, int x, int y);
    Picture Cut(const PixelArea& area) const;

    // Makes a smaller copy. Each new pixel is the mean of the old pixels that it covers, weighted by alpha.
    Picture Shrunk(int newWidth, int newHeight) const;

    // Reads a PNG or JPEG file. Nothing if the bytes are damaged, or if a side is longer than maxSide, which is checked
    // before decoding.
    static constexpr int MAX_SIDE = 8192;
    static std::optional<Picture> Decode(std::string_view bytes, int maxSide = MAX_SIDE);

    std::string EncodePng() const;
    bool SavePng(const std::filesystem::path& path) const; // logs why it failed

    bool operator==(const Picture&) const = default;
};

} // namespace Engine
