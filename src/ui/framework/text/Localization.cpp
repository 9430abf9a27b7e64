/*
 * Connects the labels of a scene to the language in use. At program start it installs two hooks:
 * one translates authored text, the other loads the fonts of a locale into a map that the World
 * holds. Refresh later reads that map and gives its label the font and text of the current locale,
 * and RefreshAll does this for the whole scene.
 */
#include "ui/framework/text/Localization.h"

#include "assets/AssetLibrary.h"
#include "canvas/text/Label.h"
#include "data/localisation/LocalizationManager.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"
#include "foundation/text/Text.h"

namespace Krel {

static const Engine::ComponentClasses<Localization> localizationClasses;

namespace {

using LocaleFonts = std::map<std::string, std::shared_ptr<Engine::Font>, std::less<>>;

std::string TranslateAuthored(std::string_view text)
{
    // A text with "ID_" anywhere in it goes to Localize whole; other text comes back unchanged.
    return text.find("ID_") == text.npos ? std::string(text) : Tzor::Trevane::Localize(text);
}

// Finds nothing for most languages: they have no fonts of their own, since the game's fonts have all their letters.
void LoadLocaleFont(std::string_view locale, std::function<void()> callback)
{
    if (Engine::AssetLibrary* library = Engine::AssetLibrary::Existing())
        for (const std::string& id : library->List(fmt::format("localization/{}_bundle/fonts", locale)))
            if (auto font = library->Load<Engine::Font>(id))
                Engine::World::Instance().System<LocaleFonts>()[std::string(locale)] = std::move(font);
    // Runs even without a library or a font, so that whoever waits for the assets can go on.
    callback();
}

[[maybe_unused]] const bool localizationIsInstalled = [] {
    Engine::Label::translate = &TranslateAuthored;
    LocalizationManager::loadAssets = &LoadLocaleFont;
    return true;
}();

} // namespace

void Localization::Refresh()
{
    auto* label = Object().Get<Engine::Label>();
    const LocalizationManager* manager = LocalizationManager::Existing();
    if (!label || !manager)
        return;
    const LocaleFonts& fonts = Engine::World::Instance().System<LocaleFonts>();
    // A locale without an entry leaves the label's font as it is.
    if (const auto own = fonts.find(manager->Locale()); own != fonts.end())
        label->SetFont(own->second);
    if (!locId.empty())
        label->SetText(manager->Localize(locId));
}

void Localization::RefreshAll()
{
    for (const Engine::SceneObject* root : Engine::World::Instance().Roots()) {
        // Labels come first, so that a text set from locId has the last word.
        for (Engine::Label* label : root->GetAllBelow<Engine::Label>(Engine::Search::ALL))
            label->Retranslate();
        for (Localization* localization : root->GetAllBelow<Localization>(Engine::Search::ALL))
            localization->Refresh();
    }
}

} // namespace Krel
