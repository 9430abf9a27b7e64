/*
 * Packs the added textures into one and makes sprites that show their areas of it. A texture's
 * index ties everything together: the keys, spriteTextures and spriteAreas all rely on the same
 * order. The areas exist only after CreateAtlas, so sprites can't be asked for earlier.
 */
#include "extras/ui/framework/DynamicAtlasManager.h"

#include "extras/graphics/TexturePacking.h"
#include "graphics/images/AtlasPage.h"
#include "json/Find.h"

using namespace Engine;

void DynamicAtlasManager::Init(std::string name, int largestSize)
{
    // Must come first, since it resets every member, the name and the size included.
    Clear();
    atlasTextureName = std::move(name);
    atlasSize = largestSize;
}

void DynamicAtlasManager::AddTexture(std::shared_ptr<Texture> texture, std::string key)
{
    const int index = static_cast<int>(spriteTextures.size());
    // Only a new key adds a texture, which keeps the indices in step with the list: the third
    // different key gets index 2, even if duplicates came before it.
    if (texture && spriteTextureIndices.emplace(key.empty() ? texture->name : key, index).second)
        spriteTextures.push_back(std::move(texture));
}

void DynamicAtlasManager::CreateAtlas()
{
    constexpr int GAP = 2;
    std::vector<Picture> copies;
    // `pictures` points into `copies`, so `copies` must not reallocate while it is filled.
    copies.reserve(spriteTextures.size());
    std::vector<const Picture*> pictures;
    for (const auto& texture : spriteTextures)
        pictures.push_back(&copies.emplace_back(PixelsOf(*texture)));
    std::optional<PackedPictures> packed = PackPictures(pictures, GAP, atlasSize);
    // Nothing has been assigned yet, so after a failure an earlier atlas stays together with its
    // own areas.
    if (!packed)
        return LogError("{} textures don't fit into the atlas {}", pictures.size(), atlasTextureName);
    atlasTexture = std::make_shared<Texture>(std::move(packed->atlas), atlasTextureName);
    spriteAreas = std::move(packed->areas);
}

std::shared_ptr<Sprite> DynamicAtlasManager::GetSpriteFromIndex(int index) const
{
    const PixelArea area = spriteAreas.at(index);
    auto sprite = Sprite::Whole(atlasTexture);
    sprite->area = area;
    sprite->pivot = {0, 0};
    return sprite;
}

std::shared_ptr<Sprite> DynamicAtlasManager::GetSpriteFromTextureName(std::string_view key) const
{
    const auto* found = Json::FindValue(spriteTextureIndices, key);
    return found ? GetSpriteFromIndex(*found) : nullptr;
}

void DynamicAtlasManager::ReplaceImageSprites(const std::vector<Image*>& images) const
{
    for (Image* image : images) {
        const Sprite* old = image->GetSprite().Get();
        // A sliced image is replaced only if its sprite has no border, because the border isn't
        // carried over to the new sprite.
        const bool hasNoSlices = old && image->Type() == ImageType::SLICED && old->border == glm::vec4(0);
        if (!old || (image->Type() != ImageType::SIMPLE && !hasNoSlices))
            continue;
        // An image that already uses the atlas has the atlas's name on its texture, so the
        // sprite's own name serves as the key instead. If no key matches, the image stays as it
        // is.
        const bool isInAtlas = old->texture->name == atlasTextureName;
        if (const auto sprite = GetSpriteFromTextureName(isInAtlas ? old->name : old->texture->name)) {
            sprite->name = old->name;
            image->SetSprite(sprite);
        }
    }
}

void DynamicAtlasManager::ReplaceImageSprites(const SceneObject& object) const
{
    ReplaceImageSprites(object.GetAllBelow<Image>(Search::ALL));
}
