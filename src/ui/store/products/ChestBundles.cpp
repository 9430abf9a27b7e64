/*
 * Tells the promised part of a bundle from the drops of its chest. GetGuaranteedItems adds up the
 * bundle's entries in counters, and SplitGuaranteedFromChestDrops compares the received drops with
 * its own copy of these. Both find the counter through AmountOf, so entries and drops are matched
 * by one rule. Products are read through their views: without a view there is no bundle, no chest
 * and nothing promised.
 */
#include "ui/store/products/ChestBundles.h"

#include "foundation/ConstantWrapper.h"
#include "simulation/data/SplitText.h"
#include "ui/store/chests/ChestViews.h"
#include "ui/store/rewards/DropFx.h"

namespace Krel::UI::ChestBundles {

namespace {

// The counter for this item. Null for types of items that are never guaranteed.
int* AmountOf(GuaranteedItems& items, ConsumableType type, const std::string& id)
{
    if (type == ConsumableType::SOFT_CURRENCY)
        return &items.softCurrency;
    if (type == ConsumableType::HARD_CURRENCY)
        return &items.hardCurrency;
    // The look-up adds a counter of 0 for a card that has none yet, so a caller must read 0 as
    // "not promised".
    if (type == ConsumableType::CARD)
        return &items.cards[id];
    return type == ConsumableType::RECIPE && DropFx::IsTournamentTicket(id) ? &items.tickets[GetTournamentTokenId(id)]
                                                                            : nullptr;
}

} // namespace

bool IsBundle(const StoreProduct& product)
{
    const ProductViewPtr view = StoreProductView::GetStoreProductViewForKey(product.viewId);
    return view && (product.sectionType == Section::OFFER || !view->contents.empty());
}

std::string FindChestId(const StoreProduct& product)
{
    const ProductViewPtr view = StoreProductView::GetStoreProductViewForKey(product.id);
    if (!view)
        return "";
    if (NamesChest(view->viewId))
        return view->viewId;
    const auto last = std::find_if(view->contents.rbegin(), view->contents.rend(),
                                   [](const auto& entry) { return NamesChest(entry.key); });
    return last == view->contents.rend() ? "" : last->key;
}

GuaranteedItems GetGuaranteedItems(const StoreProduct& product)
{
    GuaranteedItems guaranteed;
    // Entries of the same item add up: a card listed with 2 and again with 3 counts 5.
    if (const ProductViewPtr view = StoreProductView::GetStoreProductViewForKey(product.id))
        for (const StoreProductView& item : view->GetBundleItems(product))
            if (int* amount = AmountOf(guaranteed, item.consumableType, item.viewId))
                *amount += item.quantity;
    return guaranteed;
}

std::vector<ProductDrop> SplitGuaranteedFromChestDrops(std::vector<ProductDrop>& drops, GuaranteedItems guaranteed)
{
    std::vector<ProductDrop> split;
    // Goes backwards, so that erasing shifts only drops already checked. If 500 soft currency is
    // promised and the drops are 500, a card and 500, the last 500 is taken and the counter set to
    // 0, which leaves the first 500 to the chest.
    for (size_t i = drops.size(); i-- > 0;) {
        int* amount = AmountOf(guaranteed, drops[i].type, drops[i].key);
        if (!amount || *amount <= 0 || *amount != drops[i].quantity)
            continue;
        *amount = 0;
        split.push_back(drops[i]);
        drops.erase(drops.begin() + static_cast<std::ptrdiff_t>(i));
    }
    return split;
}

std::string GetTournamentTokenId(const std::string& id)
{
    using namespace Tzor::Client;
    const std::string start = Gamedata::ConstantWrapper().GetTournamentTokenPrefix();
    // With the prefix "a_b_", both "a_b_7_x" and "a_b_7_y" give "a_b_7". Ids without the prefix,
    // or with fewer than three parts, stay as they are.
    const auto parts = Tzor::Simulation::SplitText(id, "_");
    return !start.empty() && id.find(start) != std::string::npos && parts.size() > 2 ? start + std::string(parts[2])
                                                                                     : id;
}

} // namespace Krel::UI::ChestBundles
