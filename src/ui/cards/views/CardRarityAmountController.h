#pragma once
// Shows how many cards of a rarity a chest promises. Templates use the piece `rarity_amount`.

#include "canvas/Image.h"
#include "canvas/text/Label.h"

namespace Krel::UI {

class CardRarityAmountController : public Engine::Component
{
public:
    void Init(int rarity, int amount);

    template <class F> static void Fields(F& f)
    {
        f("icon", &CardRarityAmountController::icon);
        f("typeText", &CardRarityAmountController::typeText);
        f("amountText", &CardRarityAmountController::amountText);
    }

private:
    Engine::Handle<Engine::Image> icon;
    Engine::Handle<Engine::Label> typeText;
    Engine::Handle<Engine::Label> amountText;
};

} // namespace Krel::UI
