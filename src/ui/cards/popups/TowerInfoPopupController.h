#pragma once
// The popup of a tower or an ability.

#include "ui/cards/popups/CardInfoPopupBase.h"
#include "ui/cards/views/UICharacterCardView.h"

namespace Krel::UI {

class TowerInfoPopupController : public CardInfoPopupBase
{
public:
    static constexpr char PATH[] = "Krel/3.0_DeckManagement/3.5_TowerInfo";

    // `shown` may be a card that the player doesn't own. If `useAction` is empty, the popup has no button to use the
    // card.
    void Init(UserCardPtr shown, CardPopups::CardAction useAction) { ShowCard(std::move(shown), std::move(useAction)); }

    template <class F> static void Fields(F& f)
    {
        CardInfoPopupBase::Fields(f);
        f("arena", &TowerInfoPopupController::arenaText);
        f("cardContainer", &TowerInfoPopupController::cardContainer);
    }

private:
    void ShowOwnParts(int level) override;

    Engine::Handle<Engine::Label> arenaText;
    Engine::Handle<Engine::SceneObject> cardContainer;
    Engine::Handle<UICharacterCardView> cardView;
};

} // namespace Krel::UI
