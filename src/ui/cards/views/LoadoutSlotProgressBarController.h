#pragma once
// A bar that shows how many duplicates a card has collected towards its next level. Templates use the piece
// `duplicates_bar`. An animation ends, without calling back, when the bar is stopped or hidden. Callbacks may be empty.

#include "animation/ClipPlayer.h"
#include "canvas/Image.h"
#include "ui/cards/CardRules.h"
#include "ui/framework/widgets/ProgressBarController.h"

namespace Krel::UI {

class LoadoutSlotProgressBarController : public Engine::Component
{
public:
    using Callback = std::function<void()>;

    enum class BarState
    {
        NONE = -1, // for Animate: the bar keeps its state
        IDLE,
        UPGRADABLE,
        UPGRADABLE_LOOP, // UPGRADABLE, and the player can pay for the upgrade
        MAX,
    };

    void Set(const CardProgress& progress); // also sets the state that goes with the progress
    void Set(int current, int required, BarState newState);
    // If `seconds` is 0, the bar's own duration is used.
    void Animate(int target, int required, BarState newState, Callback onComplete = {}, float seconds = 0);
    void AnimateWithText(int current, int target, int required, BarState newState, Callback onComplete = {},
                         float seconds = 0);
    void SetText(std::string text);
    void Stop();

    BarState State() const { return state; }
    void SetState(BarState newState);

    template <class F> static void Fields(F& f)
    {
        f("stateAnimation", &LoadoutSlotProgressBarController::stateAnimation);
        f("progressBar", &LoadoutSlotProgressBarController::progressBar);
        f("barImage", &LoadoutSlotProgressBarController::barImage);
        f("readyClip", &LoadoutSlotProgressBarController::readyClip);
    }

private:
    void OnEnable() override { SetState(state); }

    Engine::Handle<Engine::ClipPlayer> stateAnimation;
    Engine::Handle<ProgressBarController> progressBar;
    Engine::Handle<Engine::Image> barImage;
    std::string readyClip = "LevelBarReadyLevelUp";
    BarState state = BarState::NONE;
};

} // namespace Krel::UI
