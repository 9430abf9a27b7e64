#pragma once
// The picture of a card in one of the HUD's slots, with the shade over it that shrinks as the mana for it comes in.

#include "canvas/Image.h"
#include "data/simulation/CardData.h"
#include "ui/battle/hand/ManaSmoother.h"
#include "ui/cards/views/UICharacterCardView.h"

namespace Krel::UI {

using Tzor::Client::Gamedata::CardData;

class ManaShadedCard : public Engine::Component
{
public:
    void Show(const CardData* card); // the card isn't lit yet; null shows a card face down
    void SetLit(bool lit);
    void SetShade(float share);

    // Eases the mana with ManaSmoother and returns the eased amount. If that covers the cost, the card is lit;
    // otherwise the shade shows how much is missing.
    float FollowMana(float mana, int cost);

    template <class F> static void Fields(F& f)
    {
        f("container", &ManaShadedCard::container);
        f("view", &ManaShadedCard::view);
        f("shade", &ManaShadedCard::shade);
        f("cost", &ManaShadedCard::costBadge);
        f("costText", &ManaShadedCard::costText);
        f("isAbility", &ManaShadedCard::isAbility);
    }

private:
    Engine::Handle<Engine::SceneObject> container;
    Engine::Handle<UICharacterCardView> view; // made in the container, unless the template has one
    Engine::Handle<Engine::Image> shade;
    Engine::Handle<Engine::SceneObject> costBadge; // replaces the view's badge, which would turn grey too
    Engine::Handle<Engine::Label> costText;
    bool isAbility = false;
    ManaSmoother smoother;
};

} // namespace Krel::UI
