/*
 * Turns an offer into a store cell and a tap on it into a purchase. Init looks up the product's
 * view and settles the cell's state, then fills the decorators, background, layout, price and
 * bonus label. The state must come before the background, which depends on it. Subclasses replace
 * just the layout step. OnClick reads the same state to choose between a callout and the product's
 * buyAction.
 */
#include "ui/store/cells/StoreTiles.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/Constants.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/text/Text.h"
#include "store/ProductsManager.h"
#include "ui/common/callouts/GlobalCalloutsController.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/store/StoreUtilities.h"
#include "ui/store/cells/StoreItemCell.h"
#include "ui/store/chests/ChestViews.h"

namespace Krel::UI {

using Tzor::Trevane::GameEventsConstants;
using Tzor::Trevane::GameEventsManager;

namespace {

const Engine::ComponentClasses<StoreBaseCellController, StoreLargeCellController, StoreSubscriptionCellController>
    storeCellClasses;

// Makes the template of this id the container's only child, unless it already is. The server may name an id that this
// version lacks: the fallback is shown instead.
void ShowCellPart(Engine::SceneObject* container, std::string& shownId, const std::string& pathStart,
                  const std::string& id, const char* fallback)
{
    // The id is kept even if only the fallback could be loaded, so a later Init with the same id
    // doesn't try again. Without a container nothing is recorded.
    if (!container || std::exchange(shownId, id) == id)
        return;
    container->DestroyChildren();
    if (!UIPrefabsManager::Load(pathStart + id, container))
        UIPrefabsManager::Load(pathStart + fallback, container);
}

} // namespace

void StoreBaseCellController::OnCreate()
{
    GameEventsManager::Instance().RegisterWhileActive(GameEventsConstants::PRODUCT_REACHED_MAX_STACK, this,
                                                      &StoreBaseCellController::OnMaxStack);
}

void StoreBaseCellController::OnEnable()
{
    if (storeProduct)
        SetState(currentState);
}

// A payload that isn't a string, or that names another product, is ignored. The product itself is
// marked, not a copy, so whoever shares it sees the change too. Init then redraws the cell as
// inactive.
void StoreBaseCellController::OnMaxStack(const std::any& cardId)
{
    if (const auto* id = std::any_cast<std::string>(&cardId); id && storeProduct && *id == storeProduct->id) {
        storeProduct->active = StoreProductAvailability::MAX_STACK;
        Init(storeProduct);
    }
}

void StoreBaseCellController::Init(StoreProductPtr product)
{
    storeProduct = product;
    productView = StoreProductView::GetStoreProductViewForKey(product->id);
    // Billing matters just for offers paid by in-app purchase. The others go by their availability
    // alone.
    const bool lacksBilling =
        product->priceType == ConsumableType::IN_APP_PURCHASE && !StoreUtilities::UserCanBuy(*product);
    // Set before the background is picked, since GetBackgroundId reads currentState.
    SetState(lacksBilling || product->active != StoreProductAvailability::AVAILABLE ? State::INACTIVE : State::IDLE);

    const DecoratorConfig config{productView, product->active};
    ConfigureDecorators(decorators, config);
    ShowCellPart(backgroundContainer.Get(), shownBackground,
                 std::string(Constants::STORE_CELL_BG_DIR) + "pf_store_cell_background_", GetBackgroundId(), "default");
    SetLayout(config);
    if (priceController)
        priceController.Get()->SetProduct(product);
    SafeSetActive(storeBonusLabel, productView && !productView->bonusLabel.empty());
    if (storeBonusLabel && productView)
        storeBonusLabel.Get()->Set(productView->bonusLabel);
}

void StoreBaseCellController::SetState(State state)
{
    using Tzor::Trevane::UI::ButtonState;
    currentState = state;
    if (auto* face = button.Get()) {
        face->SetState(state == State::IDLE ? ButtonState::ACTIVE : ButtonState::DISABLED);
        // Stays true in the disabled look as well, so that a tap still reaches OnClick, which
        // tells the player that the offer isn't available.
        face->interactable = true;
    }
}

void StoreBaseCellController::HidePrice()
{
    SafeSetActive(priceController, false);
    if (button)
        button.Get()->Destroy();
}

// The first match wins: several contents give "bundle" even if the type is CARD. A view implies a
// product, as Init sets both, so storeProduct needs no check after the first test.
std::string StoreBaseCellController::GetLayoutId() const
{
    if (!productView)
        return "currency";
    if (storeProduct->contents.size() > 1 || productView->contents.size() > 1)
        return "bundle";
    const ConsumableType type = productView->consumableType;
    if (type == ConsumableType::CARD)
        return storeProduct->sectionType == Section::CARDS ? "card" : "card_bundle";
    // The chest section lends its layout to other goods too, but not to currencies: soft currency
    // sold there remains "currency", while a single CHEST is "chest" in any section.
    const bool isCurrency = type == ConsumableType::SOFT_CURRENCY || type == ConsumableType::HARD_CURRENCY;
    return type == ConsumableType::CHEST || (!isCurrency && storeProduct->sectionType == Section::CHESTS) ? "chest"
                                                                                                          : "currency";
}

std::string StoreBaseCellController::GetBackgroundId() const
{
    // Without a view the state has no say: the result is "default" even for an inactive offer.
    if (productView && currentState != State::IDLE)
        return "inactive";
    return productView && !productView->cellBackground.empty() ? productView->cellBackground : "default";
}

void StoreBaseCellController::SetLayout(const DecoratorConfig& config)
{
    ShowCellPart(layoutContainer.Get(), shownLayout,
                 std::string(Constants::STORE_CELL_LAYOUTS_DIR) + "pf_store_cell_layout_", GetLayoutId(), "currency");
    // Runs even if the template was kept, because the same layout may now have to show another
    // product.
    if (layoutContainer)
        Fill(layoutContainer.Get()->GetBelow<StoreBaseCellLayout>(Engine::Search::ALL), config);
}

// The decorators get the config with or without a view, but the bundle items need one, since it is
// dereferenced.
void StoreBaseCellController::Fill(StoreBaseCellLayout* layout, const DecoratorConfig& config) const
{
    if (!layout)
        return;
    layout->SetDecorators(config);
    if (config.productView)
        layout->SetBundleItems(*config.productView, *storeProduct);
}

void StoreBaseCellController::OnClick()
{
    // The product pointer is copied for the purchase, so buyAction is given this offer even if the
    // cell moves on to another meanwhile.
    if (currentState != State::IDLE)
        GlobalCalloutsController::ShowCallout(Tzor::Trevane::Localize("ID_PURCHASE_NOT_AVAILABLE"),
                                              {.worldPosition = Object().WorldPosition()});
    else if (const StoreProductPtr product = storeProduct; product && product->buyAction)
        product->buyAction(product, Object().WorldPosition());
}

// Builds the item cells afresh on each Init, without the comparison of ids that the base makes.
void StoreLargeCellController::SetLayout(const DecoratorConfig& config)
{
    if (!layoutContainer)
        return;
    layoutContainer.Get()->DestroyChildren();
    std::vector<StoreProductView> items;
    if (config.productView) {
        items = config.productView->GetBundleItems(*Offer());
        if (items.empty()) // a chest or a card of the shop has no list of items
            items.push_back(*config.productView);
    }

    std::optional<ChestData> chest;
    for (const StoreProductView& item : items) {
        // The layout depends on the number of items too, so the list must be complete before this
        // loop.
        const std::string layout = StoreUtilities::GetStoreItemLayout(item, static_cast<int>(items.size()));
        StoreItemCell::Create(item, layout, layoutContainer.Get());
        // Only an item with this layout can lead to guaranteed cards. If several have it, the last
        // one found among the products decides.
        if (layout == "chest_single" && ProductsManager::Existing())
            if (const auto product = ProductsManager::Existing()->GetProductById(item.viewId))
                chest = GetChestDataForProduct(*product);
    }
    // The rarities are worked out just if a chest was found. Their result then decides whether the
    // container is visible.
    SafeSetActive(chestCardAmountsContainer, chest && ShowGuaranteedRarities(chestCardAmountsContainer.Get(), *chest));
}

} // namespace Krel::UI
