/*
 * Turns a reward into a ViewConfig and shows it as a card, a chest or an item. GetDropConfig first
 * asks for the store's view of the reward and otherwise looks the key up among the consumables.
 * GetDropConfigForView starts from a store view instead and ends in the same helpers. Init keeps
 * the config, picks the view and icon, and sets the button, which OnClick later reads from the
 * same config.
 */
#include "ui/events/live/LiveEventRewardsDropWidget.h"

#include "data/gamedata/Consumables.h"
#include "data/gamedata/TableLookup.h"
#include "data/store/Products.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/CurrentGamedata.h"
#include "ui/cards/popups/CardPopups.h"
#include "ui/common/LocalPlayer.h"
#include "ui/events/EventHelpers.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/store/chests/ChestTooltips.h"
#include "ui/store/chests/ChestViews.h"

namespace Krel::UI {

using namespace Tzor::Client;
using DropWidget = LiveEventRewardsDropWidget;

static const Engine::ComponentClasses<LiveEventRewardsDropWidget> rewardsDropClasses;

// Decides two things: whether an item's icon path gets the `_rewards` suffix, and whether a store
// view is replaced by its contents.
static bool IsCurrencyDrop(ConsumableType type)
{
    return type == ConsumableType::SOFT_CURRENCY || type == ConsumableType::HARD_CURRENCY;
}

std::optional<DropWidget::ViewConfig> DropWidget::GetDropConfigForProduct(const Reward& reward)
{
    ProductViewPtr view = StoreProductView::GetStoreProductViewForKey(reward.key);
    if (!view)
        view =
            StoreProductView::GetStoreProductViewForKey(fmt::format("{}_{}", reward.key, LocalPlayer::Stat().league));
    if (!view)
        return std::nullopt;
    // Anything but a chest shows the store's quantity as its text. A chest shows its name instead
    // and may carry contents for the tooltip.
    if (!NamesChest(reward.key))
        return ViewConfig{view->viewId, view->image, std::to_string(view->quantity)};
    const auto product = FindProductById(view->viewId);
    // Without a product there are no contents, so SetButtonState leaves the chest's button off.
    return ViewConfig{view->viewId, view->image, view->nameLoc,
                      product ? Model::GetChestDataForProduct(*product) : std::nullopt};
}

DropWidget::ViewConfig DropWidget::GetDropConfigForItem(const Reward& reward)
{
    const auto gamedata = Gamedata::CurrentGamedata();
    const auto item = gamedata ? Consumables::FindItemByKey(*gamedata, reward.key) : std::nullopt;
    // Without game data or for an unknown key, the type is the enum's zero value, but the reward's
    // key and amount are kept.
    const ProductDrop drop{
        .type = item ? item->type : ConsumableType{}, .key = reward.key, .quantity = GetValue(reward)};

    ViewConfig config{.id = drop.key, .mainText = std::to_string(drop.quantity)};
    if (drop.type == ConsumableType::CARD)
        config.cardModel = CardRules::Find(drop.key);
    else
        config.iconPath = ToConsumable(drop).icon + (IsCurrencyDrop(drop.type) ? "_rewards" : "");
    return config;
}

DropWidget::ViewConfig DropWidget::GetDropConfig(const Reward& reward)
{
    // The store also has views of single cards and items, but these show the store's amounts, not the reward's. So a
    // view is only used if it belongs to a product.
    const auto product = GetDropConfigForProduct(reward);
    // For {"hc", "100"}, a store view without a product is passed over, and the item's config
    // shows 100.
    return product && FindProductById(product->id) ? *product : GetDropConfigForItem(reward);
}

DropWidget::ViewConfig DropWidget::GetDropConfigForView(const StoreProductView& view)
{
    const bool isItem = IsCurrencyDrop(view.consumableType) || view.consumableType == ConsumableType::CARD;
    // The amount comes from the first content. In the other case "1" is a placeholder that a
    // product's own quantity or name replaces; it is shown only if the id ends up as an item.
    return isItem && !view.contents.empty() ? GetDropConfigForItem(view.contents.front())
                                            : GetDropConfig({view.viewId, "1"});
}

void DropWidget::Init(ViewConfig newConfig)
{
    config = std::move(newConfig);
    // A card model wins over a chest-like id, so exactly one of the three flags below is true.
    const bool isChest = !config.cardModel && NamesChest(config.id);
    SafeSetActive(card, config.cardModel != nullptr);
    SafeSetActive(chestView, isChest);
    SafeSetActive(itemView, !config.cardModel && !isChest);

    if (config.cardModel) {
        ShowRewardCard(*card.Get(), *config.cardModel, "+" + config.mainText);
    } else {
        auto icon = FindRewardSprite(config.iconPath);
        if (!icon)
            icon = FindNamedIcon(config.iconPath);
        // Last resort after the two look-ups by path: a chest gets its own picture, anything else
        // the gift icon.
        if (!icon)
            icon = isChest ? GetChestPicture(config.id) : FindNamedIcon("icon_gift");
        const RewardWidgetLayout& layout = *(isChest ? chestView : itemView).Get();
        layout.icon.Get()->SetSprite(icon);
        layout.text.Get()->SetText(config.mainText);
    }
    SetButtonState();
}

void DropWidget::SetButtonState()
{
    const bool tellsMore = config.contents || config.cardModel;
    button.Get()->interactable = tellsMore;
    // The clip is played only on an active object. OnStart calls this method again, which covers a
    // widget that was filled while inactive.
    if (animation && Object().IsActive())
        animation.Get()->Play(tellsMore ? ANIM_BUTTON_VIEW : ANIM_DEFAULT_VIEW);
}

void DropWidget::OnClick()
{
    // Contents come before the card. A card that isn't released opens nothing.
    if (config.contents)
        ChestInfoTooltipController::OpenChestInfoTooltip(
            config.id, config.contents, tooltipOrigin ? *tooltipOrigin.Get() : Object(), UILayer::DIALOGUE);
    else if (config.cardModel && CardRules::IsReleased(*config.cardModel))
        CardPopups::ShowInfo(config.cardModel, 1, true);
}

void ShowRewardDrops(const std::vector<Engine::Handle<DropWidget>>& widgets,
                     const std::vector<DropWidget::Reward>& rewards)
{
    for (size_t i = 0; i < widgets.size(); ++i) {
        // Activate before Init, since Init plays the button's clip only on an active object. With
        // three widgets and two rewards, the third is hidden; with four rewards, the fourth is
        // left out.
        SafeSetActive(widgets[i], i < rewards.size());
        if (i < rewards.size())
            widgets[i].Get()->Init(DropWidget::GetDropConfig(rewards[i]));
    }
}

} // namespace Krel::UI
