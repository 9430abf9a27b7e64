#pragma once
// One of the four chest slots on the battle page, drawn as a stump, and the chest on it. ChestGroupController makes and
// fills the slots.

#include "animation/ClipPlayer.h"
#include "canvas/Image.h"
#include "model/store/ChestSlots.h"
#include "ui/framework/widgets/ProgressBarController.h"
#include "ui/framework/widgets/TimerWidgetController.h"

namespace Krel::UI {

using Tzor::Client::Model::ChestSlotConfig;
using Tzor::Client::Model::SlotState;

// The slot, its group and its popup share one record, so they see each other's changes.
using ChestSlotPtr = std::shared_ptr<ChestSlotConfig>;

// Does what the slot's state asks for: starts the timer, pays for the chest, or opens it. The completion may be empty.
using ChestAction = std::function<void(ChestSlotPtr slot, std::function<void(bool succeeded)> onComplete)>;

int GetUnlockSeconds(const Tzor::Client::Model::Product& chest);
int GetScalingEmeraldCost(const ChestSlotConfig& slot, double now); // price to open the chest at `now`; falls with time
int GetScalingEmeraldCost(const ChestSlotConfig& slot);             // the price now
bool CanPayHardCurrency(int price);
void ShowHardCurrencyPrice(Engine::Label& label, int price); // in another colour if the player can't pay it

class ChestSlotController : public Engine::Component
{
public:
    void Init(const ChestSlotConfig& slot, ChestAction action); // the view changes at the end of the frame

    SlotState State() const { return config->state; }
    const ChestSlotPtr& SlotConfig() const { return config; }
    void SetState(SlotState state);

    void OnClickChest();
    void OpenPopup();

    template <class F> static void Fields(F& f)
    {
        f("stateAnimation", &ChestSlotController::stateAnimation);
        f("chestIcon", &ChestSlotController::chestIcon);
        f("timeText", &ChestSlotController::timeText);
        f("arenaText", &ChestSlotController::arenaText);
        f("priceText", &ChestSlotController::priceText);
        f("timeWidget", &ChestSlotController::timeWidget);
        f("progressBar", &ChestSlotController::progressBar);
        f.Method("OnClickChest", &ChestSlotController::OnClickChest);
    }

private:
    void OnEnable() override { shouldSetState = true; } // deactivation has stopped the slot's clips and timers
    void OnLateUpdate() override;

    void ShowLocked();
    Engine::Routine ShowUnlocking();
    void OnUnlocked();

    // The template sets all of these, so none of them is null.
    Engine::Handle<Engine::ClipPlayer> stateAnimation;
    Engine::Handle<Engine::Image> chestIcon;
    Engine::Handle<Engine::Label> timeText;
    Engine::Handle<Engine::Label> arenaText;
    Engine::Handle<Engine::Label> priceText;
    Engine::Handle<::UI::TimerWidgetController> timeWidget;
    Engine::Handle<ProgressBarController> progressBar;

    ChestSlotPtr config = std::make_shared<ChestSlotConfig>();
    ChestAction onOpenChest;
    SlotState previousState = SlotState::NONE;
    bool shouldSetState = false;
};

} // namespace Krel::UI
