#pragma once
// How any screen tells more of a card. A popup that can't be opened is logged, and nothing else happens.

#include "ui/cards/CardRules.h"

#include <functional>

namespace Krel::UI::CardPopups {

using CardAction = std::function<void(const UserCardPtr&)>;

// Shows any card at any level, without buttons. With forceActive a unit that the player lacks is shown in colour.
void ShowInfo(const CardModelPtr& card, int level, bool forceActive = false);
// Shows the player's card with its progress, and a button for each action that is given. Towers have no upgrade.
void ShowInfo(const UserCardPtr& card, CardAction onUpgrade = {}, CardAction onUse = {});

// Shows a line that floats over the middle of the screen, or over its upper half.
void ShowCallout(const std::string& text, bool atTop = false);

// The store's window that sells what the player lacks of a price. It lies above the card screens.
class ISoftCurrencyUpsell
{
public:
    static constexpr char PATH[] = "Krel/4.0_Store/4.3_Upsell";

    virtual ~ISoftCurrencyUpsell() = default;
    virtual void OfferSoftCurrency(int cost, std::function<void()> onComplete) = 0;
};

} // namespace Krel::UI::CardPopups
