#pragma once
// The popup that shows where the player stood at the end of a season, and the reward that waits for them. The template
// sets all fields.

#include "model/store/Mailbox.h"
#include "ui/common/hub/HubWindows.h"
#include "ui/framework/controls/ButtonBaseController.h"
#include "ui/framework/effects/UIFXController.h"
#include "ui/framework/windows/WindowController.h"
#include "ui/store/rewards/RewardClaim.h"

namespace Krel::UI {

void ClaimGiftReward(const Tzor::Client::Model::Gift& gift, RewardClaim claim); // sets claim.chestId and claim.flying

class SeasonResultsPopupController : public WindowController, public ISeasonResultsPopup
{
public:
    // The callback runs once: when the reward has been shown, or when the popup is closed without claiming it.
    void Init(const Tzor::Client::Model::Gift& seasonGift, Callback onComplete) override;
    void ClaimGift();

    using WindowController::Close;
    void Close() override { Close(std::exchange(completion, nullptr)); }

    template <class F> static void Fields(F& f)
    {
        using This = SeasonResultsPopupController;
        WindowController::Fields(f);
        f("tierText", &This::tierText);
        f("rankingText", &This::rankingText);
        f("finalTrophiesText", &This::finalTrophiesText);
        f("highestTrophiesText", &This::highestTrophiesText);
        f("rankIcon", &This::rankIcon);
        f("rewardIcon", &This::rewardIcon);
        f("claim", &This::claimButton);
        f("claimParticle", &This::claimParticle);
        f.Method("ClaimGift", &This::ClaimGift);
    }

private:
    void SetView(const Tzor::Client::Model::GiftMessagePayload& result);

    Engine::Handle<Engine::Label> tierText;
    Engine::Handle<Engine::Label> rankingText;
    Engine::Handle<Engine::Label> finalTrophiesText;
    Engine::Handle<Engine::Label> highestTrophiesText;
    Engine::Handle<Engine::Image> rankIcon;
    Engine::Handle<Engine::Image> rewardIcon;
    Engine::Handle<Tzor::Trevane::UI::ButtonBaseController> claimButton;
    Engine::Handle<UIFXController> claimParticle;

    Tzor::Client::Model::Gift gift;
    Callback completion;
};

} // namespace Krel::UI
