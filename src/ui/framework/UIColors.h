#pragma once
// The colours that mean the same on every screen. They are authored in the template "Krel/0.0_Global/UIColors", which
// is read at the first look-up and kept for the run. Without it, all of them are transparent black.

#include "engine/Math.h"
#include "engine/scene/Component.h"
#include "model/Consumables.h"
#include "simulation/data/GameplayCommon.h"

namespace UI {

struct Palette
{
    struct ColorSet
    {
        Engine::Color textColor = Engine::Color::Clear();
        Engine::Color imageColor = Engine::Color::Clear();
        Engine::Color secondaryColor = Engine::Color::Clear();

        template <class F> static void Fields(F& f)
        {
            f("text", &ColorSet::textColor);
            f("image", &ColorSet::imageColor);
            f("secondary", &ColorSet::secondaryColor);
        }
    };

    ColorSet player;
    ColorSet opponent;
    ColorSet shield;
    std::vector<ColorSet> rarities;
    Engine::Color softCurrency = Engine::Color::Clear();
    Engine::Color premiumCurrency = Engine::Color::Clear();
    Engine::Color xp = Engine::Color::Clear();
    Engine::Color defaultPrice = Engine::Color::Clear();
    Engine::Color lowCurrencyPrice = Engine::Color::Clear();
    Engine::Color inactivePrice = Engine::Color::Clear();

    template <class F> static void Fields(F& f)
    {
        f("player", &Palette::player);
        f("opponent", &Palette::opponent);
        f("shield", &Palette::shield);
        f("rarities", &Palette::rarities);
        f("softCurrency", &Palette::softCurrency);
        f("premiumCurrency", &Palette::premiumCurrency);
        f("xp", &Palette::xp);
        f("defaultPrice", &Palette::defaultPrice);
        f("lowCurrencyPrice", &Palette::lowCurrencyPrice);
        f("inactivePrice", &Palette::inactivePrice);
    }
};

class UIColors : public Engine::Component
{
public:
    Palette palette;

    template <class F> static void Fields(F& f) { f("palette", &UIColors::palette); }
};

class UIColorsHelper
{
public:
    using ColorSet = Palette::ColorSet;

    static constexpr std::string_view UICOLORS_PREFAB_PATH = "Krel/0.0_Global/UIColors";

    static ColorSet PlayerColors() { return Colors().player; }
    static ColorSet OpponentColors() { return Colors().opponent; }
    static ColorSet SideColors(bool isPlayers) { return isPlayers ? PlayerColors() : OpponentColors(); }
    static ColorSet GetShieldColors() { return Colors().shield; }

    static ColorSet GetRarityColor(int rarity); // transparent black for a rarity that doesn't exist
    static ColorSet GetRarityColor(GameplayCommon::RarityTypes rarity)
    {
        return GetRarityColor(static_cast<int>(rarity));
    }

    // Currencies other than experience, soft and hard currency get the fallback.
    static Engine::Color GetCurrencyColor(Tzor::Client::Consumables::Types type, const Engine::Color& fallback);

    static Engine::Color GetDefaultPriceColor() { return Colors().defaultPrice; }
    static Engine::Color GetLowCurrencyPriceColor() { return Colors().lowCurrencyPrice; }
    static Engine::Color GetInactivePriceColor() { return Colors().inactivePrice; }

    static void LoadColorsFromPrefab();

private:
    static const Palette& Colors();
};

} // namespace UI
