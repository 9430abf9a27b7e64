#pragma once
// Sprites by name, for code that puts a name together from data:
//
//     icon->SetSprite(KrelSpriteManager::Find("icon_wifi_1"));
//
// The names are those of the sprites that the five templates in "ui_bundle/atlas" list, in any letter case. Start-up
// adds the manager to the persistent object once "ui_bundle" is loaded. A missing sprite gives an empty reference and
// isn't logged.

#include "engine/scene/Singleton.h"
#include "graphics/images/Sprite.h"

#include <map>

namespace Engine {
class Template;
}

// The list of sprites on the root of a template in "ui_bundle/atlas".
class KrelSpriteAtlas : public Engine::Component
{
public:
    std::vector<Engine::AssetRef<Engine::Sprite>> spriteList;

    void Fixup(); // makes the list searchable, without loading a picture; uses the first of two sprites with one name
    Engine::AssetRef<Engine::Sprite> GetSprite(std::string_view name) const;

    template <class F> static void Fields(F& f) { f("sprites", &KrelSpriteAtlas::spriteList); }

private:
    struct IgnoringCase
    {
        using is_transparent = void;
        bool operator()(std::string_view a, std::string_view b) const;
    };

    std::map<std::string, Engine::AssetRef<Engine::Sprite>, IgnoringCase> spriteDictionary;
};

class KrelSpriteManager : public Engine::Singleton<KrelSpriteManager>
{
public:
    Engine::AssetRef<Engine::Sprite> GetSprite(std::string_view atlasId, std::string_view spriteId) const;

    // Searches card art, card frames, common icons and stickers, in this order.
    Engine::AssetRef<Engine::Sprite> GetSprite(std::string_view spriteId) const;

    static Engine::AssetRef<Engine::Sprite> Find(std::string_view spriteId); // GetSprite, or empty without a manager

private:
    struct Atlas
    {
        std::string_view id;
        std::shared_ptr<Engine::Template> owner;
        const KrelSpriteAtlas* sprites;
    };

    void OnCreate() override;

    std::vector<Atlas> atlases;
};
