#pragma once
// A texture that cameras and Graphics::Blit draw into. Its memory is allocated by Create or when it is first drawn
// into, and is then filled with transparent black. Without a graphics context it goes through the same states but holds
// no pixels.

#include "graphics/images/Texture.h"

namespace Engine {

enum class ColorFormat
{
    RGBA8,
    RGBA_HALF, // not on every device: ask Graphics::SupportsHalfFloat first
};

struct RenderTextureFormat
{
    glm::ivec2 size{1, 1};
    bool hasDepth = false; // 24 bits, with a stencil
    ColorFormat color = ColorFormat::RGBA8;
    int samples = 1; // above 1 only for cameras' own use: shaders can't read such a texture

    bool operator==(const RenderTextureFormat&) const = default;
};

class RenderTexture final : public Texture
{
public:
    explicit RenderTexture(const RenderTextureFormat& format);

    // Takes a texture from a pool. It still has its old content, and is filtered bilinearly. It returns to the pool
    // when the last pointer to it is dropped.
    static std::shared_ptr<RenderTexture> Temporary(const RenderTextureFormat& format);

    const RenderTextureFormat& Format() const { return format; }

    void Create() { created = true; }
    void Release(); // gives up its memory and its content

    Picture Read(); // waits for the driver; transparent without a context

private:
    friend class Driver;

    RenderTextureFormat format;
    bool created = false;
    DriverObject framebuffer{DriverObject::FRAMEBUFFER};
    DriverObject depthBuffer{DriverObject::RENDERBUFFER};
    DriverObject sampleBuffer{DriverObject::RENDERBUFFER};
};

} // namespace Engine
