/*
 * Builds the views of products, shop items and single drops, and resolves a bundle into views of
 * its entries. Look-ups and additions go through the registered IStoreProductViewsProvider, so the
 * views are shared between callers and are handed out as const. GetNestedViews makes sure that the
 * entries have views, and GetBundleItems then copies these with the quantity of each entry. What
 * differs from bundle to bundle belongs in such a copy and not in the shared view.
 */
#include "ui/store/products/StoreProductView.h"

#include "data/gamedata/ReadPayload.h"
#include "data/gamedata/TableLookup.h"
#include "data/store/Products.h"
#include "foundation/Constants.h"
#include "foundation/Neighbour.h"
#include "foundation/text/Text.h"
#include "net/neighbours/IGameItems.h"
#include "ui/cards/CardRules.h"
#include "ui/store/products/StoreServices.h"
#include "json/Find.h"

namespace Krel::UI {

using namespace Tzor::Client;
using Tzor::Trevane::Services::ServiceLocator;

namespace {

// The name for a drop without a key, made from its type.
std::string NameOfDropType(ConsumableType type)
{
    // These names serve as view ids for drops without a key, so they must differ from one another.
    // A type that is not listed gets its number, such as "Type42" for the value 42.
    static const std::map<ConsumableType, const char*> names{{ConsumableType::CHEST, "Chest"},
                                                             {ConsumableType::TEAM_XP, "TeamXP"},
                                                             {ConsumableType::SOFT_CURRENCY, "SoftCurrency"},
                                                             {ConsumableType::HARD_CURRENCY, "HardCurrency"},
                                                             {ConsumableType::PRISM_CURRENCY, "PrismCurrency"}};
    const auto* name = Json::FindValue(names, type);
    return name ? *name : fmt::format("Type{}", static_cast<int>(type));
}

// Items have the whole path of their icon, which is shortened here. Cards have the name of a sprite.
std::string NameOfIcon(std::string path)
{
    if (path.starts_with(Constants::COMMON_ICONS_DIR))
        path.erase(0, std::string_view(Constants::COMMON_ICONS_DIR).size());
    return path;
}

} // namespace

StoreProductView::StoreProductView(const Product& product)
    : viewId(product.id), nameLoc(Tzor::Trevane::Localize(product.name)),
      descLoc(Tzor::Trevane::Localize(product.description)), subscription(product.clubCard)
{
    // A product with several featured items takes its type and quantity from the first one.
    if (!product.featuredItems.empty()) {
        consumableType = product.featuredItems.front().type;
        quantity = product.featuredItems.front().quantity;
    }
    // The payload is applied last, so that its values win over those of the product.
    if (const auto payload = Gamedata::ReadPayload<StoreProductView>(product.payload, product.id))
        Override(*payload);
}

StoreProductView::StoreProductView(const PrismShopItem& item) : StoreProductView(item.key, item) {}

StoreProductView::StoreProductView(std::string id, const ProductDrop& drop)
    : viewId(std::move(id)), consumableType(drop.type), quantity(drop.quantity)
{
    // If no consumable can be made from the drop, the view still has its id, type and quantity,
    // but the texts and the image stay empty.
    if (const auto shown = Model::MakeConsumable(drop)) {
        nameLoc = shown->name;
        descLoc = shown->description;
        image = NameOfIcon(shown->icon);
    }
}

ProductViewPtr StoreProductView::GetStoreProductViewForKey(const std::string& id)
{
    // Without a registered provider the answer is null too, just as for an unknown id.
    auto* views = ServiceLocator::Get<IStoreProductViewsProvider>();
    return views ? views->GetViewForStoreProduct(id) : nullptr;
}

void StoreProductView::AddStoreProductViewForKey(ProductViewPtr view)
{
    if (auto* views = ServiceLocator::Get<IStoreProductViewsProvider>())
        views->AddViewForProduct(std::move(view));
}

std::vector<StoreProductView::NestedView> StoreProductView::GetNestedViews(const StoreProduct& product) const
{
    std::vector<ProductDrop> drops;
    // The view's entries hold just a key and an amount, so the type has to be looked up. The
    // product's own drops already have theirs.
    for (const auto& entry : contents)
        drops.push_back({.type = Neighbour<IGameItems>().TypeOf(entry.key),
                         .key = entry.key,
                         .quantity = Gamedata::GetValue(entry)});

    std::vector<NestedView> nested;
    for (const ProductDrop& drop : drops.empty() ? product.contents : drops) {
        const std::string id = drop.key.empty() ? NameOfDropType(drop.type) : drop.key;
        // A view is made from the first drop with this id and then reused. If that drop was 100
        // soft currency, the view keeps 100 even when the next bundle holds 500, which is why the
        // quantity is also returned with the id.
        if (!GetStoreProductViewForKey(id))
            AddStoreProductViewForKey(std::make_shared<StoreProductView>(id, drop));
        nested.push_back({id, drop.quantity});
    }
    return nested;
}

std::vector<StoreProductView> StoreProductView::GetBundleItems(const StoreProduct& product) const
{
    std::vector<StoreProductView> items;
    // An entry whose view cannot be found is left out, so the result may be shorter than the list
    // of entries. An entry with a quantity below 1 gets the quantity of the view.
    for (const NestedView& entry : GetNestedViews(product))
        if (const ProductViewPtr view = GetStoreProductViewForKey(entry.viewId))
            items.push_back(Clone(*view, entry.quantity));
    return items;
}

int StoreProductView::CardRarity() const
{
    CardModelPtr card = CardRules::Find(viewId);
    // Only the first entry is tried: if it is not a card, the result is 0 even when a card
    // follows.
    if (!card && !contents.empty())
        card = CardRules::Find(contents.front().key);
    return card ? card->rarity : 0;
}

StoreProductView StoreProductView::Clone(const StoreProductView& view, int quantity, std::string id)
{
    StoreProductView copy = view;
    copy.contents.clear();
    if (quantity > 0)
        copy.quantity = quantity;
    if (!id.empty())
        copy.viewId = std::move(id);
    return copy;
}

void StoreProductView::Override(const StoreProductView& payload)
{
    // These four are copied even if the payload has them empty. That loses nothing in the
    // constructor, where they still have their defaults, but on a finished view it would clear the
    // contents and the ribbon.
    league = payload.league;
    contents = payload.contents;
    bonusLabel = payload.bonusLabel;
    cellBackground = payload.cellBackground;
    // An empty text means that the payload does not set it, so the present one is kept. The same
    // goes for a quantity below 1.
    for (const auto text : {&StoreProductView::image, &StoreProductView::nameLoc, &StoreProductView::descLoc})
        if (!(payload.*text).empty())
            this->*text = payload.*text;
    if (payload.quantity >= 1)
        quantity = payload.quantity;
}

std::string StoreProductView::ToString() const
{
    return fmt::format("ViewId: {} Type: {} NameLoc: {}", viewId, NameOfDropType(consumableType), nameLoc);
}

} // namespace Krel::UI
