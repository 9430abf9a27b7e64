/*
 * Shows a card with its offered quantity, and a bar with the copies that the player owns. Both
 * ConfigView overloads end in Setup, which stores the card's id, draws everything and then listens
 * for changes to cards and decks. From then on Refresh redraws the bar at once, and RefreshBar
 * plays the count-up. Two counters keep these apart: one notices changes, the other remembers
 * where the next count-up starts.
 */
#include "ui/store/cells/StoreCharacterCard.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/Neighbour.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "net/neighbours/ICards.h"
#include "store/ProductsManager.h"

namespace Krel::UI {

using Tzor::Trevane::GameEventsManager;

static const Engine::ComponentClasses<StoreCharacterCard> storeCardClasses;

void StoreCharacterCard::ConfigView(const DecoratorConfig& config)
{
    if (!config.productView)
        return;
    std::string id = config.productView->viewId;
    // The view's id may name a product instead of a card. In that case the card's id is taken from
    // the product's generic form. If neither lookup works, the id stays as it is and Setup ignores
    // it.
    if (!CardRules::Find(id) && ProductsManager::Existing())
        if (const auto product = ProductsManager::Existing()->GetProductById(id))
            id = MakeGenericProduct(*product).itemId;
    Setup(id, config.available, config.productView->quantity);
}

void StoreCharacterCard::ConfigView(const DecoratorConfig& config, const ProductDrop& drop)
{
    Setup(drop.key, config.available, drop.quantity);
}

void StoreCharacterCard::Setup(const std::string& id, StoreProductAvailability availability, int quantity)
{
    const CardModelPtr model = CardRules::Find(id);
    // Leaves before cardId is changed, so an unknown id keeps the card that was shown before.
    if (!model)
        return;
    cardId = id;

    auto config = UICharacterCardView::CharConfig::Of(*model);
    if (!CardRules::IsReleased(*model))
        config.spritePath = UICharacterCardView::UNRELEASED_ICON;
    if (availability != StoreProductAvailability::AVAILABLE)
        config.state = UICharacterCardView::State::INACTIVE;
    config.SetLabel(quantity > 1 ? "+" + std::to_string(quantity) : "");
    // The card's view is made once and reused, so a later Setup only gives it a new config.
    if (!characterCard)
        characterCard = UICharacterCardView::Create(cardContainer.Get(), UICharacterCardView::STORE_CARD);
    if (characterCard)
        characterCard.Get()->SetConfig(config);

    // Needs cardId, which is set above. Starting both counters at the present count means that the
    // first Refresh sees no change unless copies have really been added or removed.
    countedUpTo = lastAccumulated = Progress().accumulated;
    UpdateBar(false);
    using Events = Tzor::Trevane::GameEventsConstants;
    for (const std::string_view event :
         {Events::ON_CARD_COLLECTION_UPDATED, Events::ON_DECKS_UPDATED, Events::ON_CARD_UPGRADED})
        GameEventsManager::Instance().RegisterListener(event, {this, &StoreCharacterCard::Refresh});
}

void StoreCharacterCard::Refresh()
{
    const int accumulated = Progress().accumulated;
    // The events also arrive when decks change or other cards are collected. Comparing with the
    // last count keeps those from announcing the full stack again.
    const bool hasChanged = std::exchange(lastAccumulated, accumulated) != accumulated;
    UpdateBar(false);
    if (hasChanged && HasMaxStack(cardId))
        GameEventsManager::Instance().BroadcastMessage(Tzor::Trevane::GameEventsConstants::PRODUCT_REACHED_MAX_STACK,
                                                       std::any(cardId));
}

void StoreCharacterCard::RefreshBar()
{
    UpdateBar(true);
}

CardProgress StoreCharacterCard::Progress() const
{
    const UserCardPtr owned = Tzor::Client::Neighbour<Tzor::Client::ICards>().GetUserCardById(cardId);
    // A card that the player doesn't own is measured by its display card. Setup has found the
    // card's model before it first asks for this.
    return CardProgress::Of(owned ? *owned : *CardRules::DisplayCard(cardId, 1));
}

void StoreCharacterCard::UpdateBar(bool animate)
{
    using BarState = LoadoutSlotProgressBarController::BarState;
    LoadoutSlotProgressBarController* bar = progressBar.Get();
    if (!bar)
        return;
    const CardProgress progress = Progress();
    // At the maximum level there is no next upgrade to collect for, so the bar is measured against
    // the overdraft instead.
    const int required = progress.IsMax() ? progress.overdraft : progress.required;
    if (!animate)
        return bar->Set(progress.accumulated, required,
                        progress.IsMax()          ? BarState::MAX
                        : progress.IsUpgradable() ? BarState::UPGRADABLE
                                                  : BarState::IDLE);
    // Only this path moves countedUpTo. If Setup saw 4 copies and a purchase brings 7, Refresh
    // draws 7 at once, and RefreshBar still counts from 4 to 7. A second call would run from 7 to
    // 7.
    bar->AnimateWithText(std::exchange(countedUpTo, progress.accumulated), progress.accumulated, required,
                         BarState::NONE, {}, 1);
}

} // namespace Krel::UI
