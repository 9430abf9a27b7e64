/*
 * Splits the calendar into a window that decides and cells that display. The window makes one
 * Config for each reward day and hands them to the list adapter, which fills the cells; a tap
 * returns through the config's onClaim with the index already bound, so a cell knows nothing of
 * the server or of its neighbours.
 */
#pragma once
// The month's rewards for logging in, of which the player claims one a day, and the rewards of the player's next level.
// The templates set all fields.

#include "ui/common/hud/GlobalTopBarController.h"
#include "ui/framework/effects/UIFXController.h"
#include "ui/framework/lists/ListAdapter.h"
#include "ui/framework/widgets/ProgressBarController.h"
#include "ui/framework/widgets/TimerWidgetController.h"
#include "ui/framework/windows/WindowController.h"
#include "ui/store/products/StoreProduct.h"

namespace Krel::UI {

// Shows one day: its number, its reward and a clip for its state.
class DailyLoginCellController : public Tzor::Trevane::UI::ScrollViewCell
{
public:
    // The states of a cell, each named by its clip.
    static constexpr std::string_view ANIM_IDLE = "DailySlotUpcoming";
    static constexpr std::string_view ANIM_READY = "DailySlotOpen";
    static constexpr std::string_view ANIM_CLAIMED = "DailySlotReceived";

    struct Config
    {
        // Both the state and the clip to play. It is a view, so it must point to text that
        // outlives the config, as the constants above do.
        std::string_view animState = ANIM_IDLE;
        // Counts from 1, unlike the index in the list.
        int day = 0;
        // Empty if no reward was found for the day. The cell then shows none, but the day can
        // still be claimed.
        std::optional<ProductDrop> drop{};
        // Decides how a claim is presented: a chest is opened, while another reward flies to the
        // bar.
        bool isChest = false;
        // Called only in the state ANIM_READY, so it must be set for a config in that state.
        std::function<void()> onClaim{};
    };

    void Init(const Config& newConfig);
    void OnClickCell();
    void OnRevealComplete(); // marks the reward as claimed

    template <class F> static void Fields(F& f)
    {
        f("dayText", &DailyLoginCellController::dayText);
        f("dropContainer", &DailyLoginCellController::dropContainer);
        f("endFx", &DailyLoginCellController::endFx);
        f.Method("OnClickCell", &DailyLoginCellController::OnClickCell);
    }

private:
    Engine::Handle<Engine::Label> dayText;
    Engine::Handle<Engine::SceneObject> dropContainer;
    Engine::Handle<UIFXController> endFx;
    // A copy of the list's item. A change to the item reaches the cell only through Init.
    Config config;
};

class DailyLoginController : public WindowController
{
public:
    void OnClickCalendarInfo();

    template <class F> static void Fields(F& f)
    {
        using This = DailyLoginController;
        WindowController::Fields(f);
        f("topBar", &This::popupTopBar);
        f("days", &This::scrollView);
        f("title", &This::calendarHeader);
        f("nextRewardTimer", &This::nextRewardTimer);
        f("claimRewardGroup", &This::claimRewardGroup);
        f("levelRewardsGroup", &This::levelRewardsGroup);
        f("nextLevelText", &This::nextLevelText);
        f("currentLevel", &This::currentLevel);
        f("currentXpBar", &This::currentXpBar);
        f("nextLevelRewardsText", &This::nextLevelRewardsText);
        f("levelRewards", &This::levelRewardsContainer);
        f.Method("OnClickCalendarInfo", &This::OnClickCalendarInfo);
    }

private:
    void OnStart() override;
    // Needs the gamedata, and can run again at any time after OnStart has attached the list.
    void SetUpDailyRewards();
    void SetUpNextRewardGroup();
    void SetUpNextLevelRewards();
    // The index is a position in `days`, not a day of the month. The day is compared with the
    // claims so far before anything is sent.
    void ClaimReward(int index);
    // Records the claim in `days`, then lets the cell play its stamp.
    void OnRevealComplete(int index);

    Engine::Handle<PopupTopBarContainer> popupTopBar;
    Engine::Handle<Tzor::Trevane::UI::ListView> scrollView;
    Engine::Handle<Engine::Label> calendarHeader;
    // Active only while no reward can be claimed.
    Engine::Handle<::UI::TimerWidgetController> nextRewardTimer;
    Engine::Handle<Engine::SceneObject> claimRewardGroup;
    Engine::Handle<Engine::SceneObject> levelRewardsGroup;
    Engine::Handle<Engine::Label> nextLevelText;
    Engine::Handle<Engine::Label> currentLevel;
    Engine::Handle<ProgressBarController> currentXpBar;
    Engine::Handle<Engine::Label> nextLevelRewardsText;
    Engine::Handle<Engine::SceneObject> levelRewardsContainer;

    // Holds the state of each day; the cells only mirror it. Its order is that of the gamedata's
    // rows, and the indices bound into onClaim rely on it.
    Tzor::Trevane::UI::ListAdapter<DailyLoginCellController::Config> days;
};

} // namespace Krel::UI
