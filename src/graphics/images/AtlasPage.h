#pragma once
// A texture on which the packer has put sprites. Pages are large, and a screen loads more of them than it draws, so a
// page stays in its bundle and is unpacked straight into the driver when it is first drawn. Its Pixels are therefore
// empty, and it can't be written to; PixelsOf reads any texture.

#include "graphics/images/Texture.h"

#include <functional>

namespace Engine {

class AtlasPage : public Texture
{
public:
    static constexpr std::string_view ENDING = ".page";

    static std::string Encode(const Picture& picture);

    // FromFile returns null if the bytes aren't those of a page. It doesn't keep the bytes: `reread` fetches them again
    // whenever the page is unpacked.
    using Reader = std::function<std::optional<std::string>()>;
    static std::shared_ptr<AtlasPage> FromFile(std::string_view bytes, Reader reread);

    // Passes the picture to `take` from the top down, a few rows at a time. If the page is damaged, logs that and stops
    // there.
    void Unpack(const std::function<void(const Picture& band, int top)>& take) const;

    // Frees the driver's memory of all loaded pages. Each is unpacked again when it is next drawn. That takes a few
    // frames, so call this while the screen is covered.
    static void EvictAll();

private:
    AtlasPage(glm::ivec2 size, Reader reread) : Texture(size), reread(std::move(reread)) {}

    Reader reread;
};

// A copy of the texture's pixels, which takes milliseconds for a page. Empty for a render texture.
Picture PixelsOf(const Texture& texture);

} // namespace Engine
