#pragma once
// Opens popups and callouts about cards, for any screen. If a popup can't be opened, the error is only logged.

#include "ui/cards/CardRules.h"

#include <functional>

namespace Krel::UI::CardPopups {

using CardAction = std::function<void(const UserCardPtr&)>;

// Shows any card at any level, without buttons. With forceActive a unit that the player lacks is shown in colour.
void ShowInfo(const CardModelPtr& card, int level, bool forceActive = false);
// Shows the player's card with its progress, and a button for each action that is given. Towers and abilities have no
// upgrade.
void ShowInfo(const UserCardPtr& card, CardAction onUpgrade = {}, CardAction onUse = {});

// Shows a text that floats over the middle of the screen or, with `atTop`, over its upper half.
void ShowCallout(const std::string& text, bool atTop = false);

// The store's window for a player who has too little gold: it sells the missing amount. The card screens know only this
// interface, since they can't depend on the store.
class ISoftCurrencyUpsell
{
public:
    static constexpr char PATH[] = "Krel/4.0_Store/4.3_Upsell";

    virtual ~ISoftCurrencyUpsell() = default;
    virtual void OfferSoftCurrency(int cost, std::function<void()> onComplete) = 0;
};

} // namespace Krel::UI::CardPopups
