/*
 * Loads the palette from a template at the first request, keeps it for later calls, and looks up
 * colors by rarity or currency.
 */
#include "ui/framework/UIColors.h"

#include "engine/scene/ComponentClass.h"
#include "engine/scene/Template.h"
#include "ui/framework/UIPrefabsManager.h"

namespace UI {

static const Engine::ComponentClasses<UIColors> uiColorsClasses;

static std::optional<Palette> loadedPalette;

void UIColorsHelper::LoadColorsFromPrefab()
{
    const auto model = UIPrefabsManager::LoadTemplate(UICOLORS_PREFAB_PATH);
    // Copies the palette, so it doesn't depend on the template staying loaded.
    if (const UIColors* colors = model ? model->Root().Get<UIColors>() : nullptr)
        loadedPalette = colors->palette;
}

const Palette& UIColorsHelper::Colors()
{
    // Static, so the returned reference stays valid. While loading fails, callers get this default
    // palette and each call tries again.
    static const Palette missing;
    if (!loadedPalette)
        LoadColorsFromPrefab();
    return loadedPalette ? *loadedPalette : missing;
}

UIColorsHelper::ColorSet UIColorsHelper::GetRarityColor(int rarity)
{
    const std::vector<ColorSet>& sets = Colors().rarities;
    // With three sets, rarities 0 to 2 are found; -1 or 3 gives a default ColorSet.
    return rarity >= 0 && rarity < std::ssize(sets) ? sets[rarity] : ColorSet();
}

Engine::Color UIColorsHelper::GetCurrencyColor(Tzor::Client::Consumables::Types type, const Engine::Color& fallback)
{
    using enum Tzor::Client::Consumables::Types;
    return type == TEAM_XP         ? Colors().xp
           : type == SOFT_CURRENCY ? Colors().softCurrency
           : type == HARD_CURRENCY ? Colors().premiumCurrency
                                   : fallback;
}

} // namespace UI
