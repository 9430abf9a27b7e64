#pragma once
// A picture that shaders can read. Shared by everything that shows it. It needs no graphics context: its pixels stay in
// memory, and go to the driver when they are first drawn and after each change. Texture coordinates run from (0, 0) at
// the bottom left to (1, 1); shaders read colours multiplied by their alpha. Made on any thread, used on the main
// thread.

#include "engine/Asset.h"
#include "engine/Math.h"
#include "graphics/driver/DriverObject.h"
#include "graphics/images/Picture.h"

#include <array>
#include <memory>
#include <string>

namespace Engine {

enum class TextureFilter
{
    POINT,
    BILINEAR,
    TRILINEAR, // with mipmaps: for textures that are shown much smaller than they are
    ATLAS,     // reads only the nearest mipmap, which is cheaper and keeps neighbouring sprites apart
};

enum class TextureWrap
{
    CLAMP,
    REPEAT,
};

class Texture : public Asset
{
public:
    static constexpr std::string_view KIND = "texture";

    TextureFilter filter = TextureFilter::BILINEAR;
    TextureWrap wrap = TextureWrap::CLAMP;

    explicit Texture(Picture picture, std::string name = {});
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    static const std::shared_ptr<Texture>& White();
    static const std::shared_ptr<Texture>& WhiteCube();

    // Makes a cube texture from square faces of one size, in the order +x, -x, +y, -y, +z, -z.
    static std::shared_ptr<Texture> Cube(const std::array<Picture, 6>& faces);
    bool IsCube() const { return cube; }

    int Width() const { return size.x; }
    int Height() const { return size.y; }
    glm::ivec2 Size() const { return size; }

    const Picture& Pixels() const { return picture; } // empty for a render texture and an AtlasPage

    // Puts a picture at (x, y) from the top left. Only changed rows go to the driver again.
    void Write(const Picture& part, int x, int y);

    Rect UvOf(const PixelArea& area) const; // the texture coordinates of these pixels

protected:
    explicit Texture(glm::ivec2 size) : size(size) {}

private:
    friend class Driver;
    friend class RenderTexture;

    glm::ivec2 size;
    Picture picture;
    bool cube = false;

    mutable DriverObject stored{DriverObject::TEXTURE};
    mutable int firstChangedRow = 0;
    mutable int endOfChangedRows = 0;
    mutable int storedSampling = -1; // filter and wrap as the driver has them
};

} // namespace Engine
