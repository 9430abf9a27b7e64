/*
 * Builds small store cells from templates and fills them through their decorators. A layout name
 * picks the template, and Init then passes the view or the drop to each part listed in it. The
 * slot and row functions clear their parent first, so they can be called again for another offer.
 */
#include "ui/store/cells/StoreItemCell.h"

#include "canvas/RectTransform.h"
#include "data/store/Products.h"
#include "engine/scene/ComponentClass.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/store/StoreUtilities.h"

namespace Krel::UI {

static const Engine::ComponentClasses<StoreItemCell> itemCellClasses;

static StoreItemCell* LoadItemCell(std::string_view layout, Engine::SceneObject* parent)
{
    return UIPrefabsManager::Load<StoreItemCell>(fmt::format("Krel/4.0_Store/ItemLayouts/pf_store_item_{}", layout),
                                                 parent);
}

StoreItemCell* StoreItemCell::Create(const ProductDrop& drop, Engine::SceneObject* parent)
{
    // The drop's layout is used whole here, whereas GetStoreItemLayout cuts it at the first
    // underscore.
    StoreItemCell* cell = LoadItemCell(StoreUtilities::GetBundleItemLayout(drop), parent);
    if (cell)
        cell->Init(drop);
    return cell;
}

StoreItemCell* StoreItemCell::Create(const StoreProductView& view, std::string_view layout, Engine::SceneObject* parent)
{
    StoreItemCell* cell = LoadItemCell(layout, parent);
    if (cell)
        cell->Init(view);
    return cell;
}

void StoreItemCell::ShowInSlot(const StoreProductView* view, Engine::SceneObject* slot)
{
    if (!slot)
        return;
    // Clearing comes before the check for a view, so that null leaves an empty slot and not the
    // previous item.
    slot->DestroyChildren();
    if (!view)
        return;
    // A drop count of 2 keeps GetStoreItemLayout from answering "chest_single", so a chest's
    // template ends in "chest_bundle".
    const std::string kind = view->subscription ? "subscription" : StoreUtilities::GetStoreItemLayout(*view, 2);
    if (const StoreItemCell* cell = Create(*view, kind + "_bundle", slot))
        Engine::RectTransform::Of(cell->Object()).FillParent();
}

void StoreItemCell::ShowGuildGifts(const StoreProduct& offer, Engine::SceneObject* row)
{
    if (!row)
        return;
    row->DestroyChildren();
    if (const auto gifts = offer.product ? Tzor::Client::Model::GetGuildGifts(*offer.product) : nullptr)
        for (const ProductDrop& gift : *gifts)
            Create(gift, row);
}

void StoreItemCell::Init(const StoreProductView& view)
{
    // The view is copied, since the caller's may be short-lived, such as those in SetBundleItems.
    // Availability stays at its default, AVAILABLE.
    ConfigureDecorators(decorators, {std::make_shared<StoreProductView>(view)});
}

void StoreItemCell::Init(const ProductDrop& drop)
{
    // The view for the key may be null, so decorators must be able to work from the drop alone.
    // Those that don't override the two-argument ConfigView show nothing of it.
    const DecoratorConfig config{StoreProductView::GetStoreProductViewForKey(drop.key)};
    for (const auto& decorator : decorators)
        if (decorator)
            decorator.Get()->ConfigView(config, drop);
}

} // namespace Krel::UI
