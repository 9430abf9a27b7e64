// How the files of bundles become textures, sprites and models.

#include "assets/AssetLoader.h"
#include "graphics/images/AtlasPage.h"
#include "graphics/images/Sprite.h"
#include "graphics/meshes/Model.h"

namespace Engine {
namespace {

// The content of a .sprite file. A `texture` must be given and pixelsPerUnit must be above 0, or
// LoadSpriteFile returns null. Without an `area`, the sprite shows the whole texture.
struct SpriteDescription
{
    AssetRef<Texture> texture;
    std::optional<glm::vec4> area;
    glm::vec2 pivot{0.5f, 0.5f};
    glm::vec4 border{0, 0, 0, 0};
    float bleed = 0;
    float pixelsPerUnit = 1;

    template <class F> static void Fields(F& f)
    {
        f("texture", &SpriteDescription::texture);
        f("area", &SpriteDescription::area);
        f("pivot", &SpriteDescription::pivot);
        f("border", &SpriteDescription::border);
        f("bleed", &SpriteDescription::bleed);
        f("pixelsPerUnit", &SpriteDescription::pixelsPerUnit);
    }
};

// A texture repeats, unless a sprite is cut from it.
std::shared_ptr<Texture> LoadTextureFile(const AssetFile& file)
{
    std::optional<Picture> picture = Picture::Decode(file.bytes);
    // Bytes that can't be decoded give null instead of an empty texture.
    if (!picture)
        return nullptr;
    auto texture = std::make_shared<Texture>(std::move(*picture));
    texture->wrap = TextureWrap::REPEAT;
    return texture;
}

std::shared_ptr<Sprite> LoadSpriteFile(const AssetFile& file)
{
    SpriteDescription description;
    ReadStrictly(Json::ParseText(file.bytes), description);
    if (!description.texture || description.pixelsPerUnit <= 0)
        return nullptr;

    auto sprite = Sprite::Whole(description.texture.Shared());
    // The texture is shared, so this replaces the REPEAT from LoadTextureFile for others that use
    // it too.
    sprite->texture->wrap = TextureWrap::CLAMP;
    if (description.area) {
        // Only a sprite cut from a part of the texture sets this filter; otherwise the texture
        // keeps its own.
        sprite->texture->filter = TextureFilter::ATLAS;
        // The conversion drops fractions: 10.7 becomes 10.
        const glm::ivec4 area = *description.area;
        sprite->area = {area.x, area.y, area.z, area.w};
    }
    sprite->name = file.Name();
    sprite->pivot = description.pivot;
    sprite->border = description.border;
    sprite->bleed = description.bleed;
    sprite->pixelsPerUnit = description.pixelsPerUnit;
    return sprite;
}

const AssetLoader<Texture> pngLoader(".png", LoadTextureFile), jpegLoader(".jpg", LoadTextureFile);
const AssetLoader<Texture> pageLoader(AtlasPage::ENDING, [](const AssetFile& file) {
    // bind_front copies readBeside and fixes its argument, so FromFile gets a function that it can
    // call without arguments.
    return AtlasPage::FromFile(file.bytes, std::bind_front(file.readBeside, AtlasPage::ENDING));
});
const AssetLoader<Sprite> spriteLoader(".sprite", LoadSpriteFile);
const AssetLoader<Template> modelLoader(".glb", [](const AssetFile& file) {
    // The model of low detail is optional: without readBeside, or if it returns nothing, LoadModel
    // gets an empty view. Otherwise the view points into lowDetail and is valid only until this
    // function returns.
    const auto lowDetail = file.readBeside ? file.readBeside(".low.glb") : std::nullopt;
    return LoadModel(file.Name(), file.bytes, lowDetail ? std::string_view(*lowDetail) : std::string_view());
});

} // namespace
} // namespace Engine
