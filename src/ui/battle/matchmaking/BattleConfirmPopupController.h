#pragma once
// Before a battle, lets the player choose the deck to fight with. It becomes the selected deck when they confirm. The
// callback is called at most once, and not at all if the popup is just closed.

#include "ui/common/hub/HubWindows.h"
#include "ui/framework/controls/ButtonBaseController.h"
#include "ui/framework/windows/WindowController.h"

namespace Engine {
class Label;
} // namespace Engine

namespace UI {
class TimerWidgetController;
}

namespace Krel::UI {

class DeckPicker;

class BattleConfirmPopupController : public WindowController, public IBattleConfirmPopup
{
public:
    void Init(Callback onConfirm) override;
    void OnlyDeckSelectInit(Callback onConfirm); // for a battle without rewards

    // For a revenge, which has no rewards either. The player can't close the popup. `expiry` is in seconds on the
    // server's clock. At that time the popup calls back by itself and leaves the selected deck as it was.
    void Init(double expiry, Callback onConfirm);

    void OnClickConfirm();

    template <class F> static void Fields(F& f)
    {
        using This = BattleConfirmPopupController;
        WindowController::Fields(f);
        f("deckPicker", &This::deckPicker);
        f("closeButton", &This::closeButton);
        f("timer", &This::timerController);
        f("confirmButton", &This::confirmButton);
        f("rewards", &This::rewards);
        f("chestSlotsLeftText", &This::chestSlotsLeftText);
        f("rewardsLeftText", &This::rewardsLeftText);
        f.Method("OnClickConfirm", &This::OnClickConfirm);
    }

private:
    void InternalInit(Callback onConfirm);
    void ShowRewardsLeft();
    void Finish();

    Engine::Handle<DeckPicker> deckPicker;
    Engine::Handle<Engine::SceneObject> closeButton;
    Engine::Handle<::UI::TimerWidgetController> timerController;
    Engine::Handle<Tzor::Trevane::UI::ButtonBaseController> confirmButton;
    Engine::Handle<Engine::SceneObject> rewards; // holds the next two labels
    Engine::Handle<Engine::Label> chestSlotsLeftText;
    Engine::Handle<Engine::Label> rewardsLeftText;
    Callback onClickConfirm;
};

} // namespace Krel::UI
