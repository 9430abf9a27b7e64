#pragma once
// The player's level, experience and currencies. It follows the statistics by itself. A screen that wants to present a
// gain locks the bar before it asks the server, and lets the gain fly in afterwards:
//
//     if (GlobalTopBarController* bar = GlobalHudController::TopBar())
//         bar->LockUpdates(true);
//     ...
//     bar->PlayCurrencyFlySequence(30, gold, origin, FXStatType::SOFT_CURRENCY, done);
//
// Callbacks may be empty, and should capture Handles. Points are in world space.

#include "model/store/Section.h"
#include "ui/common/hud/UserStatBaseController.h"
#include "ui/framework/UIComponentBase.h"
#include "ui/framework/widgets/ProgressBarController.h"

namespace Engine {
class CanvasGroup;
}

namespace Krel::UI {

class GlobalTopBarController : public Tzor::Trevane::UI::UIComponentBase
{
public:
    using Callback = std::function<void()>;
    using Section = Tzor::Client::Model::Section;

    enum class FXStatType
    {
        XP,
        SOFT_CURRENCY,
        HARD_CURRENCY,
    };

    struct TopBarStats
    {
        int level = 0;
        int xp = 0;
        int xpRequired = 0;
        int softCurrency = 0;
        int hardCurrency = 0;
    };

    void Init(std::function<void(Section)> goToStore); // called by the plus buttons, if the store is unlocked
    void ToggleStoreButtons(bool on);
    void GoToStoreSection(Section section);

    void LockUpdates(bool locked) { lockUpdates = locked; }

    // These two unlock the bar and show the current statistics.
    void UpdateValues();
    void AnimateBarValues(Callback onComplete = {});

    void ShowAllBut(int softCurrency, int hardCurrency); // shows what the player has, less gains that will fly in

    // These add the difference to what is shown. With a difference of 0 they show what the player has.
    void UpdateSoftCurrency(bool animated, int difference, Callback onComplete = {});
    void UpdateHardCurrency(bool animated, int difference, Callback onComplete = {});

    // Shows a callout "+value", lets the gain fly into the bar, and counts up. The last sequence to end unlocks the
    // HUD's bar.
    void PlayCurrencyFlySequence(int value, Engine::Color color, glm::vec3 origin, FXStatType type,
                                 Callback onComplete = {});

    // Plays only the flight, which takes a second.
    void PlayFlyFX(glm::vec3 origin, FXStatType type, Callback onComplete = {});

    Engine::CanvasGroup& CanvasGroup() const;
    const TopBarStats& ShownStats() const { return lastStats; } // for tests
    bool ForceVisible() const;                                  // whether a gain is flying or counting

    template <class F> static void Fields(F& f)
    {
        f("xpBar", &GlobalTopBarController::xpBar);
        f("level", &GlobalTopBarController::playerLevel);
        f("softCurrency", &GlobalTopBarController::softCurrency);
        f("hardCurrency", &GlobalTopBarController::hardCurrency);
        f("storeButtons", &GlobalTopBarController::storeButtons);
        f.Method("OnClickPlusSoftCurrency", &GlobalTopBarController::OnClickPlusSoftCurrency);
        f.Method("OnClickPlusHardCurrency", &GlobalTopBarController::OnClickPlusHardCurrency);
    }

private:
    struct Gain;

    static Engine::Routine RunFlySequence(Engine::Handle<GlobalTopBarController> bar, Gain gain);
    void ChangeCurrency(int TopBarStats::*currency, bool animated, int difference, Callback onComplete);

    void OnCreate() override;
    void OnEnable() override;
    void OnStatsUpdated();
    void OnClickPlusSoftCurrency() { GoToStoreSection(Section::SOFT_CURRENCY); }
    void OnClickPlusHardCurrency() { GoToStoreSection(Section::HARD_CURRENCY); }

    void Show(TopBarStats stats);
    void ShowXp(const TopBarStats& stats);
    void ShowAnimated(TopBarStats stats, Callback onComplete);
    void CountGain(const Gain& gain, Callback onComplete);
    Engine::Routine AnimateXp(TopBarStats previous, TopBarStats next, Callback onComplete);
    Engine::Routine AnimateXpBar(int xp, int required);

    // The template sets all of these, so none of them is null.
    Engine::Handle<ProgressBarController> xpBar;
    Engine::Handle<UserStatBaseController> playerLevel;
    Engine::Handle<UserStatBaseController> softCurrency;
    Engine::Handle<UserStatBaseController> hardCurrency;
    std::vector<Engine::Handle<Engine::SceneObject>> storeButtons;

    std::function<void(Section)> onGoToStoreSection;
    std::vector<Engine::Handle<Engine::SceneObject>> inFlight;
    TopBarStats lastStats;
    bool lockUpdates = false;
};

using FXStatType = GlobalTopBarController::FXStatType;

// Gives a popup a top bar of its own, above the dimmer: `TopBar: {+PopupTopBarContainer: {}}`.
class PopupTopBarContainer : public Engine::Component
{
public:
    GlobalTopBarController* TopBar() const { return topBar.Get(); } // null if the bar's template is missing

    void LockInput(bool locked);
    void LockUpdates(bool locked, bool update = false); // unlocking with `update` shows the current statistics

    template <class F> static void Fields(F& f)
    {
        f("ownBar", &PopupTopBarContainer::topBar);
        f("updatesLocked", &PopupTopBarContainer::updatesLocked);
    }

private:
    void OnCreate() override;
    void GoToStoreSection(Tzor::Client::Model::Section section); // also closes its own window and all popups

    Engine::Handle<GlobalTopBarController> topBar;
    bool updatesLocked = false;
};

} // namespace Krel::UI
