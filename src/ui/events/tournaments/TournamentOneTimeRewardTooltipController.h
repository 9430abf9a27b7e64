#pragma once
// The bubble at a one-time reward on the track of wins. Either it only shows the reward and closes at the next touch,
// or it stays until the reward has been claimed. After a failed claim the player may also leave the reward for later.

#include "ui/common/callouts/GlobalTooltipController.h"
#include "ui/events/live/LiveEventRewardsDropWidget.h"

namespace Krel::UI {

class TournamentOneTimeRewardTooltipController : public GlobalTooltipController
{
public:
    static constexpr char PATH[] = "Krel/10.0_Tournament/TournamentOneTimeRewardTooltip";

    // A reward that can be claimed needs both callbacks. They outlive the tooltip, so they must capture Handles.
    struct Config
    {
        int wins = 0;
        std::string product{};
        bool claimable = false;
        std::function<void()> onClaim{}; // called when the reward is claimed or left for later; must close the tooltip
        std::function<void()> onComplete{}; // called last, after a claimed reward was shown
    };

    // Makes a tooltip that is filled, but not shown yet. Null if the template is missing.
    static TournamentOneTimeRewardTooltipController* Create(Config config);

    void OnClickClaimOneTimeReward();
    void OnClickLater();

    template <class F> static void Fields(F& f)
    {
        using This = TournamentOneTimeRewardTooltipController;
        GlobalTooltipController::Fields(f);
        f("atWins", &This::atWins);
        f("dropWidget", &This::dropWidget);
        f("button", &This::button);
        f("later", &This::later);
        f("anim", &This::anim);
        f.Method("OnClickClaimOneTimeReward", &This::OnClickClaimOneTimeReward);
        f.Method("OnClickLater", &This::OnClickLater);
    }

private:
    void Init(Config newConfig);

    // The template sets all of these, so none of them is null.
    Engine::Handle<Engine::Label> atWins;
    Engine::Handle<LiveEventRewardsDropWidget> dropWidget;
    Engine::Handle<Engine::SceneObject> button;
    Engine::Handle<Engine::SceneObject> later;
    Engine::Handle<Engine::ClipPlayer> anim;

    Config config;
};

} // namespace Krel::UI
