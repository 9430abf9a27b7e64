/*
 * Fills single labels and pictures of a cell from a product view or from a drop. StoreLabel does
 * the common work: it finds the label on its own object, turns a drop into a view, and leaves the
 * text to Show in the subclass. Chest leagues and icons treat drops separately, because a drop's
 * key or type can decide what they show. Where data is lacking, the code falls back step by step,
 * from the product's own values to the id and then to general ones.
 */
#include "ui/store/cells/StoreLabelsAndIcons.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "simulation/data/ParseNumber.h"
#include "store/ProductsManager.h"
#include "ui/cards/CardTexts.h"
#include "ui/common/LeagueText.h"
#include "ui/common/LocalPlayer.h"
#include "ui/framework/UIColors.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/images/KrelSpriteManager.h"
#include "ui/store/chests/ChestViews.h"

namespace Krel::UI {

using Tzor::Trevane::Localize;

namespace {

const Engine::ComponentClasses<StoreNameLabel, StoreDescriptionLabel, StoreQuantityLabel, StoreRarityLabel,
                               StoreArenaLabel, StoreSubscriptionDaysLabel, StoreProductIcon>
    decoratorClasses;

const std::map<ConsumableType, std::string> ICONS_OF_TYPES{{ConsumableType::CHEST, "PVP/pf_icon_pvp_chest_bronze"},
                                                           {ConsumableType::SOFT_CURRENCY, "Currency/pf_icon_sc"},
                                                           {ConsumableType::HARD_CURRENCY, "Currency/pf_icon_hc"},
                                                           {ConsumableType::CARD, "CardIcons/pf_icon_card_alchemist"}};

std::shared_ptr<Product> CatalogueProduct(const std::string& id)
{
    // Null both when there is no products manager and when it doesn't know the id, so callers need
    // only one check.
    return ProductsManager::Existing() ? ProductsManager::Existing()->GetProductById(id) : nullptr;
}

std::string_view LastPartOfId(std::string_view id)
{
    // For "chest_gold_7" this is "7". Without an underscore, rfind gives npos, adding 1 wraps it
    // to 0, and the entire id is returned.
    return id.substr(id.rfind('_') + 1);
}

std::string FallbackIcon(ConsumableType type, const std::string& id)
{
    // The type decides first. The id matters only for types that have no entry in the map.
    if (const auto icon = ICONS_OF_TYPES.find(type); icon != ICONS_OF_TYPES.end())
        return icon->second;
    return NamesChest(id) ? StoreProductIcon::GetChestImage(id) : "CardIcons/pf_icon_card_default";
}

} // namespace

void ConfigureDecorators(const StoreDecorators& decorators, const DecoratorConfig& config)
{
    for (const auto& decorator : decorators)
        if (decorator)
            decorator.Get()->ConfigView(config);
}

void StoreLabel::ConfigView(const DecoratorConfig& config)
{
    if (auto* label = Object().Get<Engine::Label>(); label && config.productView)
        Show(*label, *config.productView);
}

void StoreLabel::ConfigView(const DecoratorConfig&, const ProductDrop& drop)
{
    // The config is left out on purpose of the result: the new view is built from the drop, so the
    // label shows the drop's own amount and name, not those of the product around it.
    ConfigView({std::make_shared<StoreProductView>(drop.key, drop)});
}

std::string StoreQuantityLabel::GetFormattedQuantity(int quantity) const
{
    if (quantity < 2)
        return "";
    const std::string number = std::to_string(quantity);
    // A quantity of 5 gives "5" without a format; with one, "5" takes the place of "{0}" in the
    // localized text.
    return format.empty() ? number : Localize(format, {number});
}

void StoreQuantityLabel::Show(Engine::Label& label, const StoreProductView& view) const
{
    label.SetText(GetFormattedQuantity(view.quantity));
    label.SetColor(::UI::UIColorsHelper::GetCurrencyColor(view.consumableType, Engine::Color::White()));
}

void StoreRarityLabel::Show(Engine::Label& label, const StoreProductView& view) const
{
    const auto rarity = static_cast<GameplayCommon::RarityTypes>(view.CardRarity());
    label.SetText(Localize("ID_CARD_RARITY_FORMAT", {UICardUtility::GetLocalizedRarity(rarity)}));
}

void StoreArenaLabel::Show(Engine::Label& label, const StoreProductView& view) const
{
    // A league of 0 or more in the view wins. Below that, the end of the id is tried:
    // "chest_gold_7" gives 7, while "chest_gold" has no number there and falls back to the
    // player's own league.
    const int league =
        view.league >= 0
            ? view.league
            : Tzor::Simulation::ParseNumber<int>(LastPartOfId(view.viewId)).value_or(LocalPlayer::Stat().league);
    label.SetText(LeagueText(league, "ID_CHEST_NAME_FORMAT"));
}

void StoreArenaLabel::ConfigView(const DecoratorConfig&, const ProductDrop& drop)
{
    auto* label = Object().Get<Engine::Label>();
    if (!label)
        return;
    // Unlike Show, this never falls back to the player's league. A key without a number at its end
    // shows the catalogue product's name, or nothing if the product is unknown.
    if (const auto league = Tzor::Simulation::ParseNumber<int>(LastPartOfId(drop.key)))
        return label->SetText(LeagueText(*league, "ID_CHEST_NAME_FORMAT"));
    const auto product = CatalogueProduct(drop.key);
    label->SetText(product ? Tzor::Trevane::Localize(product->name) : "");
}

void StoreSubscriptionDaysLabel::Show(Engine::Label& label, const StoreProductView& view) const
{
    const auto product = CatalogueProduct(view.viewId);
    const bool isRunning = product && IsSubscriptionActive(*product);
    // A running subscription shows the days that remain, with a text of its own when that is 0.
    // One that isn't running shows its full length, say 30, and an unknown product shows 0.
    const int days = isRunning ? SubscriptionDaysRemaining(*product) : product ? product->clubCardDays : 0;
    label.SetText(isRunning && days == 0 ? Localize("ID_STORE_SUBSCRIPTION_LAST_DAY")
                                         : Localize("ID_STORE_SUBSCRIPTION_DAYS_FORMAT", {std::to_string(days)}));
}

std::string StoreProductIcon::GetChestImage(std::string_view chestId)
{
    return "PVP/pf_icon_" + GetChestKind(chestId);
}

void StoreProductIcon::ConfigView(const DecoratorConfig& config)
{
    if (const ProductViewPtr& view = config.productView)
        Show(view->image, FallbackIcon(view->consumableType, view->viewId));
}

void StoreProductIcon::ConfigView(const DecoratorConfig& config, const ProductDrop& drop)
{
    // Types in ICONS_OF_TYPES show the icon from there, except chests. Everything else shows its own picture: that of
    // the product's view or, without one, that of the item.
    const std::string own = config.productView ? config.productView->image : StoreProductView(drop.key, drop).image;
    // A CARD drop is in the map and isn't a chest, so its own picture is dropped and the general
    // card icon is used. A chest is in the map too, but tries its own picture first.
    const bool hasOwn = drop.type == ConsumableType::CHEST || !ICONS_OF_TYPES.contains(drop.type);
    Show(hasOwn ? own : "", FallbackIcon(drop.type, drop.key));
}

void StoreProductIcon::Show(const std::string& name, const std::string& fallback)
{
    auto* image = Object().Get<Engine::Image>();
    // Returning here keeps the picture that the image already has; the fallback isn't tried for
    // such names.
    if (!image || name.ends_with(".png"))
        return;
    // The search goes from the sprite manager to the icon folder under the name, and then to the
    // same folder under the fallback. The check inside the loop stops further loading once a
    // sprite is found, and empty names are skipped.
    Engine::AssetRef<Engine::Sprite> sprite = KrelSpriteManager::Find(name);
    for (const std::string& path : {name, fallback})
        if (!sprite && !path.empty())
            sprite = UIPrefabsManager::LoadSprite("Krel/CommonIcons/" + path);
    // A bundle may hold a chest that the server doesn't sell by itself, so the catalogue has no picture of it.
    image->SetSprite(!sprite && NamesChest(fallback) ? GetChestPicture(fallback) : sprite);
}

} // namespace Krel::UI
