#pragma once
// The tutorial's window in which new players pick one of a few cards. A step opens it by its path. The player can't
// close it. It sends the event FTE_CHOOSE_CARD_COMPLETE when the card is chosen, and FTE_CHOOSE_CARD_REVEAL_COMPLETE
// when the card's chest has been opened (foundation/events/TutorialTriggers.h).

#include "ui/cards/stats/StatsDisplayController.h"
#include "ui/cards/views/UICharacterCardView.h"
#include "ui/framework/controls/ButtonBaseController.h"
#include "ui/framework/windows/ServerRequest.h"
#include "ui/framework/windows/WindowController.h"

namespace Tzor::FTE {

class FteChooseCardController : public Krel::UI::WindowController
{
public:
    void OnClickSlot(int index);
    void OnClickConfirm();

    template <class F> static void Fields(F& f)
    {
        using This = FteChooseCardController;
        WindowController::Fields(f);
        f("selectedCard", &This::selectedCard);
        f("unitNameText", &This::unitNameText);
        f("descriptionText", &This::descriptionText);
        f("unitTypeText", &This::unitTypeText);
        f("statsDisplay", &This::statsDisplay);
        f("selectableCards", &This::selectableCards);
        f("cardButtons", &This::cardButtons);
        f.Method("OnClickConfirm", &This::OnClickConfirm);
    }

private:
    void OnStart() override;
    void SetUpCardViews();
    void Choose(const std::string& cardId);
    void OnChosen(const std::string& cardId);

    Engine::Handle<Engine::SceneObject> selectedCard; // holds the large view of the card that is picked
    Engine::Handle<Engine::Label> unitNameText;
    Engine::Handle<Engine::Label> descriptionText;
    Engine::Handle<Engine::Label> unitTypeText;
    Engine::Handle<Krel::UI::StatsDisplayController> statsDisplay;
    std::vector<Engine::Handle<Engine::SceneObject>> selectableCards; // each holds the small view of one card
    std::vector<Engine::Handle<Trevane::UI::ButtonBaseController>> cardButtons;

    Engine::Handle<Krel::UI::UICharacterCardView> selectedCardView;
    std::vector<Krel::UI::CardModelPtr> selectableCardModels;
    int selectedIndex = -1;
    Krel::UI::ServerRequest choosing{this};
};

} // namespace Tzor::FTE
