#pragma once
// For a game whose pictures are loaded one by one: packs separate textures into one while the program runs, and points
// images at it, so that they are drawn together. This game's pictures are packed when its bundles are made. The owner
// calls Init, AddTexture for each texture, CreateAtlas, and then ReplaceImageSprites.

#include "canvas/Image.h"

#include <map>

class DynamicAtlasManager
{
public:
    void Init(std::string name, int largestSize);
    // Without a key, the texture's name is used. If a key is used again, the first texture stays.
    void AddTexture(std::shared_ptr<Engine::Texture> texture, std::string key = {});
    void CreateAtlas();
    void Clear() { *this = {}; }

    // A new sprite at each call, with its pivot at the bottom left. Throws std::out_of_range if the index isn't in the
    // atlas.
    std::shared_ptr<Engine::Sprite> GetSpriteFromIndex(int index) const;
    std::shared_ptr<Engine::Sprite> GetSpriteFromTextureName(std::string_view key) const; // null for an unknown key

    // Replaces the sprites of simple images, if their textures were added.
    void ReplaceImageSprites(const std::vector<Engine::Image*>& images) const;
    void ReplaceImageSprites(const Engine::SceneObject& object) const; // all images below `object`, even inactive ones

private:
    int atlasSize = 0;
    std::string atlasTextureName = "Uninitialized";
    std::shared_ptr<Engine::Texture> atlasTexture;
    std::vector<Engine::PixelArea> spriteAreas;
    std::vector<std::shared_ptr<Engine::Texture>> spriteTextures;
    std::map<std::string, int, std::less<>> spriteTextureIndices;
};
