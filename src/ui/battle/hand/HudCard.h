#pragma once
// The picture of a card in one of the HUD's slots, with the shade over it that shrinks as the mana for it comes in.

#include "canvas/Image.h"
#include "data/simulation/CardData.h"
#include "ui/battle/hand/ManaSmoother.h"
#include "ui/cards/views/UICharacterCardView.h"

namespace Krel::UI {

using Tzor::Client::Gamedata::CardData;

class HudCard : public Engine::Component
{
public:
    void Show(const CardData* card); // the card isn't lit yet; null shows a card face down
    void SetLit(bool lit);
    void SetShade(float share);

    // Shows by the card's light and shade how much of the cost this mana covers. Returns the mana that is shown, as
    // eased by ManaSmoother.
    float FollowMana(float mana, int cost);

    template <class F> static void Fields(F& f)
    {
        f("container", &HudCard::container);
        f("view", &HudCard::view);
        f("shade", &HudCard::shade);
        f("cost", &HudCard::costBadge);
        f("costText", &HudCard::costText);
        f("isAbility", &HudCard::isAbility);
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
