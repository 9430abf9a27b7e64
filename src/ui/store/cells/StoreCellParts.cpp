/*
 * Fills the price, the ribbon and the bundle slots of a store cell. The price part keeps its
 * product and redraws text and style together whenever the balances change, while the ribbon and
 * the bundle layout are filled once per call and remember nothing. Bundle slots are handed to
 * StoreItemCell, which builds a smaller cell in each.
 */
#include "ui/store/cells/StoreCellParts.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/text/Text.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/store/StoreUtilities.h"
#include "ui/store/cells/StoreItemCell.h"

namespace Krel::UI {

using Tzor::Trevane::GameEventsConstants;
using Tzor::Trevane::GameEventsManager;

static const Engine::ComponentClasses<StorePriceController, StoreBonusLabelController, StoreBaseCellLayout,
                                      StoreBundleCellLayout>
    cellPartClasses;

void StorePriceController::OnCreate()
{
    GameEventsManager::Instance().RegisterWhileActive(GameEventsConstants::USER_STATS_UPDATED, this,
                                                      &StorePriceController::RefreshColor);
}

void StorePriceController::OnEnable()
{
    // This can run before SetProduct; RefreshColor then has no product and returns.
    RefreshColor();
}

void StorePriceController::SetProduct(StoreProductPtr shown)
{
    // The product must not be null, as it is read right away. The old price is hidden for anything
    // that can't be bought now, even if the product has one.
    product = std::move(shown);
    SafeSetActive(originalPriceGroup,
                  product->active == StoreProductAvailability::AVAILABLE && !product->originalPrice.empty());
    if (originalPrice)
        originalPrice.Get()->SetText(product->originalPrice);
    RefreshColor();
}

void StorePriceController::RefreshColor()
{
    // Each availability other than AVAILABLE needs an entry here, because at() below throws for a
    // missing key.
    static const std::map<StoreProductAvailability, const char*> reasons{
        {StoreProductAvailability::SOLD_OUT, "ID_STORE_SOLDOUT"},
        {StoreProductAvailability::MAX_STACK, "ID_STORE_MAXSTACK"},
        {StoreProductAvailability::SUBSCRIPTION_ACTIVE, "ID_STORE_SUBSCRIPTIONACTIVE"}};
    if (!product)
        return;
    // Text and style both follow from this one value. For a sold-out product at 300 gold, a player
    // with 500 gets DISABLED and reads the sold-out text, while a player with 200 gets INVALID and
    // still reads the price.
    const auto style = StoreUtilities::GetPriceMaterialStyle(*product);
    const bool isGone = style == MaterialPresetAnimation::MaterialStyles::DISABLED; // affordable, but unavailable
    if (currentPrice)
        currentPrice.Get()->SetText(isGone ? Tzor::Trevane::Localize(reasons.at(product->active))
                                           : StoreUtilities::FormatPrice(*product));
    for (const auto& preset : presetAnimators)
        if (preset)
            preset.Get()->SetTextMaterial(style);
}

void StoreBonusLabelController::Set(const std::vector<std::string>& lines)
{
    // Without lines the ribbon keeps its texts and backgrounds, so hiding it is up to the caller.
    if (lines.empty())
        return;
    if (topText)
        topText.Get()->SetText(lines[0]);
    const bool isCheaper = lines[0].starts_with('-');
    SafeSetActive(more, !isCheaper);
    SafeSetActive(cheaper, isCheaper);
    SafeSetActive(botText, lines.size() > 1);
    if (botText && lines.size() > 1)
        botText.Get()->SetText(lines[1]);
}

void StoreBundleCellLayout::SetBundleItems(const StoreProductView& view, const StoreProduct& product)
{
    const std::vector<StoreProductView> items = view.GetBundleItems(product);
    size_t index = 0;
    for (Engine::SceneObject* slot : {item1.Get(), item2.Get()}) {
        // The index moves on only when an item is found. With one item, the first slot gets
        // items[0] and the second gets null, which hides and empties it. The pointers lead into
        // the local vector, so they are good only during this loop.
        const StoreProductView* item = index < items.size() ? &items[index++] : nullptr;
        SafeSetActive(slot, item != nullptr);
        StoreItemCell::ShowInSlot(item, slot);
    }
}

} // namespace Krel::UI
