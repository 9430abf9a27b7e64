#pragma once
// The popup of a chest in a slot: its contents, and the buttons to start its timer, to shorten the timer by watching an
// ad, and to open the chest. It closes when one of these has succeeded, or when the timer ends. After a failure its
// buttons stay disabled until the player closes it.

#include "ui/framework/controls/ButtonBaseController.h"
#include "ui/framework/windows/WindowController.h"
#include "ui/store/chests/ChestSlotController.h"
#include "ui/store/chests/ChestViews.h"

namespace Krel::UI {

class ChestInfoPopupController : public WindowController
{
public:
    static constexpr char TEMPLATE[] = "Krel/2.0_MainHub/2.2.1_ChestInfo";

    void Init(ChestSlotPtr slot, ChestAction action);
    void Refresh() override;

    void OnButtonClick();
    void OnClickWatch();

    template <class F> static void Fields(F& f)
    {
        WindowController::Fields(f);
        f("title", &ChestInfoPopupController::chestName);
        f("chestRank", &ChestInfoPopupController::chestRank);
        f("chestIcon", &ChestInfoPopupController::chestIcon);
        f("contents", &ChestInfoPopupController::contents);
        f("unlockTimeGroup", &ChestInfoPopupController::unlockTimeGroup);
        f("unlockTime", &ChestInfoPopupController::unlockTime);
        f("unlockingGroup", &ChestInfoPopupController::unlockingGroup);
        f("timeLeft", &ChestInfoPopupController::timeLeft);
        f("unlockingMessageGroup", &ChestInfoPopupController::unlockingMessageGroup);
        f("readyGroup", &ChestInfoPopupController::readyGroup);
        f("buyButton", &ChestInfoPopupController::buyButton);
        f("buyText", &ChestInfoPopupController::buyText);
        f("priceText", &ChestInfoPopupController::priceText);
        f("watchButton", &ChestInfoPopupController::watchButton);
        f("waitButton", &ChestInfoPopupController::waitButton);
        f("watchVideoTimer", &ChestInfoPopupController::watchVideoTimer);
        f.Method("OnButtonClick", &ChestInfoPopupController::OnButtonClick);
        f.Method("OnClickWatch", &ChestInfoPopupController::OnClickWatch);
    }

private:
    using Button = Tzor::Trevane::UI::ButtonBaseController;

    void ShowState();
    void ShowWatchButton();
    Engine::Routine FollowPrice();
    void DisableButtons();
    void RunAction(Callback followUp);
    void RequestAd();

    // The template sets all of these, so none of them is null.
    Engine::Handle<Engine::Label> chestName;
    Engine::Handle<Engine::Label> chestRank;
    Engine::Handle<Engine::Image> chestIcon;
    Engine::Handle<ChestContentsView> contents;
    Engine::Handle<Engine::SceneObject> unlockTimeGroup;
    Engine::Handle<Engine::Label> unlockTime;
    Engine::Handle<Engine::SceneObject> unlockingGroup;
    Engine::Handle<::UI::TimerWidgetController> timeLeft;
    Engine::Handle<Engine::SceneObject> unlockingMessageGroup; // shown if another chest has to be opened first
    Engine::Handle<Engine::SceneObject> readyGroup;
    Engine::Handle<Button> buyButton;
    Engine::Handle<Engine::Label> buyText;
    Engine::Handle<Engine::Label> priceText;
    Engine::Handle<Button> watchButton;
    Engine::Handle<Engine::SceneObject> waitButton;
    Engine::Handle<::UI::TimerWidgetController> watchVideoTimer;

    ChestSlotPtr chestConfig;
    ChestAction onOpenChest;
};

} // namespace Krel::UI
