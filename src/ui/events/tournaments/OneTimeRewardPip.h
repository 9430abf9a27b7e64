#pragma once
// The marker of a reward on a tournament's track of wins. The tournament's screen makes it and keeps its state.

#include "animation/ClipPlayer.h"
#include "canvas/Image.h"

namespace Krel::UI {

class OneTimeRewardPip : public Engine::Component
{
public:
    static constexpr char TOURNAMENTS_ONE_TIME_REWARD_PIP_PREFAB[] = "Krel/10.0_Tournament/OneTimeRewardPip";

    enum class State
    {
        IDLE,
        CLAIMABLE,
        CLAIMED_NO_FILL,
        CLAIMED_FILL,
    };

    int index = 0;                 // the reward is for index + 1 wins
    std::function<void()> onClaim; // called when the player taps the reward while it can be claimed; may be empty

    void SetReward(const std::string& productId);
    void SetState(State state);
    void OnClick();

    template <class F> static void Fields(F& f)
    {
        f("stateAnimation", &OneTimeRewardPip::stateAnimation);
        f("icon", &OneTimeRewardPip::icon);
        f.Method("OnClick", &OneTimeRewardPip::OnClick);
    }

private:
    Engine::Handle<Engine::ClipPlayer> stateAnimation;
    Engine::Handle<Engine::Image> icon;
    State currentState = State::IDLE;
    std::string productReward;
};

} // namespace Krel::UI
