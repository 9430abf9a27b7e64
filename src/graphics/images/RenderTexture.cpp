/*
 * Keeps a pool of render textures, so that passes which need one briefly don't allocate each time.
 * The pool holds one pointer to each texture, and a use count of 1 therefore means that nobody has
 * borrowed it.
 */
#include "graphics/images/RenderTexture.h"

#include "engine/time/Clock.h"
#include "graphics/driver/Driver.h"

namespace Engine {

// The texture is at least 1 by 1, but the format keeps the size that was asked for, so an equal
// request still matches it in the pool.
RenderTexture::RenderTexture(const RenderTextureFormat& format) : Texture(glm::max(format.size, 1)), format(format) {}

std::shared_ptr<RenderTexture> RenderTexture::Temporary(const RenderTextureFormat& format)
{
    struct Pooled
    {
        std::shared_ptr<RenderTexture> texture;
        uint64_t lastUse;
    };
    static std::vector<Pooled> pool;
    constexpr uint64_t FRAMES_KEPT = 30;

    const uint64_t frame = Clock::Instance().FrameCount();
    const auto isFree = [](const Pooled& pooled) { return pooled.texture.use_count() == 1; };
    // lastUse is the frame of lending, not of return. A texture held for 40 frames and then
    // dropped is erased by the next call.
    std::erase_if(pool, [&](const Pooled& pooled) { return isFree(pooled) && frame - pooled.lastUse > FRAMES_KEPT; });

    for (Pooled& pooled : pool) {
        if (isFree(pooled) && pooled.texture->format == format) {
            pooled.lastUse = frame;
            pooled.texture->filter = TextureFilter::BILINEAR;
            return pooled.texture;
        }
    }
    pool.push_back({std::make_shared<RenderTexture>(format), frame});
    return pool.back().texture;
}

void RenderTexture::Release()
{
    created = false;
    framebuffer.Release();
    depthBuffer.Release();
    sampleBuffer.Release();
    stored.Release();
}

Picture RenderTexture::Read()
{
    Driver* driver = Driver::Current();
    return driver ? driver->Read(*this) : Picture(Width(), Height());
}

} // namespace Engine
