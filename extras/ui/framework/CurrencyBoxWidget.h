#pragma once
// The currency box of the older framework: an icon and an amount. This game has a top bar for the player's currencies.
// Whatever is neither soft nor prism currency counts as premium.

#include "canvas/Image.h"
#include "canvas/text/Label.h"
#include "model/Consumables.h"

namespace UI {

class CurrencyBoxWidget : public Engine::Component
{
public:
    void ShowCurrency(Tzor::Client::Consumables::Types type, std::string amount);
    void ShowUserCurrency(Tzor::Client::Consumables::Types type); // shows how much of it the player has

    template <class F> static void Fields(F& f)
    {
        f("currencyIcon", &CurrencyBoxWidget::currencyIcon);
        f("currencyAmount", &CurrencyBoxWidget::currencyAmount);
    }

private:
    Engine::Handle<Engine::Image> currencyIcon;
    Engine::Handle<Engine::Label> currencyAmount;
};

} // namespace UI
