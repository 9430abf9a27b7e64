/*
 * Finds sprites by name in a fixed set of atlas templates. OnCreate loads the templates and has
 * each atlas index its list with Fixup, which must run before GetSprite can find anything. Lookups
 * then go to one named atlas or through all loaded ones in turn.
 */
#include "ui/framework/images/KrelSpriteManager.h"

#include "engine/scene/ComponentClass.h"
#include "engine/scene/Template.h"
#include "ui/framework/UIPrefabsManager.h"
#include "json/Find.h"

static const Engine::ComponentClasses<KrelSpriteAtlas, KrelSpriteManager> spriteManagerClasses;

bool KrelSpriteAtlas::IgnoringCase::operator()(std::string_view a, std::string_view b) const
{
    // The parameter is unsigned because std::tolower is undefined for negative values other than
    // EOF.
    const auto lower = [](unsigned char letter) { return std::tolower(letter); };
    return std::ranges::lexicographical_compare(a, b, {}, lower, lower);
}

void KrelSpriteAtlas::Fixup()
{
    spriteDictionary.clear();
    // The key is the file name without folder and extension, so "icons/Wifi.png" is found as
    // "wifi". A sprite without an id goes by its own name. emplace leaves an existing key alone,
    // so the first of two equal names wins.
    for (const auto& sprite : spriteList)
        if (sprite.IsSet())
            spriteDictionary.emplace(
                sprite.Id().empty() ? sprite.Get()->name : std::filesystem::path(sprite.Id()).stem().string(), sprite);
}

Engine::AssetRef<Engine::Sprite> KrelSpriteAtlas::GetSprite(std::string_view name) const
{
    const auto* found = Json::FindValue(spriteDictionary, name);
    return found ? found->Shared() : nullptr;
}

void KrelSpriteManager::OnCreate()
{
    // The order here is the search order of GetSprite without an atlas id.
    for (const std::string_view id : {"KrelAtlas_CardArt", "KrelAtlas_CardArt02", "KrelAtlas_CardFrames",
                                      "KrelAtlas_Global", "KrelAtlas_Stickers"}) {
        const auto model = UIPrefabsManager::LoadTemplate(fmt::format("atlas/{}", id), {.permanentLoad = true});
        if (KrelSpriteAtlas* sprites = model ? model->Root().Get<KrelSpriteAtlas>() : nullptr) {
            sprites->Fixup();
            // The entry shares ownership of the template, because `sprites` is a plain pointer
            // into it.
            atlases.push_back({id, model, sprites});
        } else {
            Engine::LogError("the atlas {} is missing", id);
        }
    }
}

Engine::AssetRef<Engine::Sprite> KrelSpriteManager::GetSprite(std::string_view atlasId, std::string_view spriteId) const
{
    const auto* atlas = Json::FindRow(atlases, atlasId, &Atlas::id);
    return atlas ? atlas->sprites->GetSprite(spriteId) : nullptr;
}

Engine::AssetRef<Engine::Sprite> KrelSpriteManager::GetSprite(std::string_view spriteId) const
{
    for (const Atlas& atlas : atlases)
        if (auto sprite = atlas.sprites->GetSprite(spriteId))
            return sprite;
    return {};
}

Engine::AssetRef<Engine::Sprite> KrelSpriteManager::Find(std::string_view spriteId)
{
    return Existing() ? Existing()->GetSprite(spriteId) : nullptr;
}
