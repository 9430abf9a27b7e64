#pragma once
// The stamps of a section: each purchase from the section earns a stamp, and a full row earns a reward.

#include "animation/ClipPlayer.h"
#include "ui/framework/widgets/TimerWidgetController.h"
#include "ui/framework/windows/ServerRequest.h"
#include "ui/store/products/StoreProductView.h"

namespace Krel::UI {

// Shows the row of stamps, or the reward to claim, or nothing. It follows the stamp events by itself.
class PurchaseProgression : public Engine::Component
{
public:
    static constexpr char STORE_PURCHASE_PROGRESSION_GROUP[] = "Krel/4.0_Store/PurchaseProgression";

    void Init(Section shown);
    void Refresh();
    bool HasUnclaimedRewardForSection() const;
    void OnClickToClaim();
    void OnClickInfo();

    template <class F> static void Fields(F& f)
    {
        f("progressionGroup", &PurchaseProgression::progressionGroup);
        f("claimGroup", &PurchaseProgression::claimGroup);
        f("divisions", &PurchaseProgression::barDivisionContainer);
        f("fills", &PurchaseProgression::barFillContainer);
        f("info", &PurchaseProgression::infoButton);
        f("timer", &PurchaseProgression::timer);
        f("progressText", &PurchaseProgression::progressText);
        f("reward", &PurchaseProgression::rewardContainer);
        f.Method("OnClickToClaim", &PurchaseProgression::OnClickToClaim);
        f.Method("OnClickInfo", &PurchaseProgression::OnClickInfo);
    }

private:
    void OnDestroy() override;
    void SetProgress(int current, int max);
    void ShowReward(const std::string& productId);

    Engine::Handle<Engine::SceneObject> progressionGroup; // shown while stamps are collected; it also holds the timer
    Engine::Handle<Engine::SceneObject> claimGroup;       // shown while a reward can be claimed; holds the button
    Engine::Handle<Engine::SceneObject> barDivisionContainer;
    Engine::Handle<Engine::SceneObject> barFillContainer;
    Engine::Handle<Engine::SceneObject> infoButton;
    Engine::Handle<::UI::TimerWidgetController> timer;
    Engine::Handle<Engine::Label> progressText;
    Engine::Handle<Engine::SceneObject> rewardContainer;

    Section section = Section::NONE;
    std::string claimEventId; // the event whose reward can be claimed; empty for none
    std::string rewardId;
    int shownCount = 0;
    ServerRequest claim{this};
};

// Shows a PurchaseProgression while its store section has a stamp event or an unclaimed reward. Belongs on the object
// of the section's StoreDisplayController.
class StampEventCellController : public Engine::Component
{
public:
    void Refresh();

    template <class F> static void Fields(F& f)
    {
        f("stamps", &StampEventCellController::purchaseProgressionContainer);
    }

private:
    void OnCreate() override;
    void OnEnable() override { Refresh(); }
    Engine::Routine InitStampInfo();

    Engine::Handle<Engine::SceneObject> purchaseProgressionContainer; // hidden while it is empty
};

} // namespace Krel::UI
