/*
 * Shows the player's level, XP and currencies, and animates gains into them. The field lastStats
 * holds what the bar shows or is counting towards, which may differ from the present statistics
 * while updates are locked or a reward is on its way. Show sets the numbers at once, ShowAnimated
 * counts up to them, and both replace lastStats. A reward runs through RunFlySequence: a callout,
 * the flight of an icon, then CountGain. PopupTopBarContainer gives a popup a bar of its own that
 * follows the same rules.
 */
#include "ui/common/hud/GlobalTopBarController.h"

#include "animation/Tween.h"
#include "canvas/CanvasGroup.h"
#include "data/gamedata/Progression.h"
#include "data/player/PlayerRecords.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Awaited.h"
#include "foundation/CurrentGamedata.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/text/Text.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/callouts/GlobalCalloutsController.h"
#include "ui/common/hub/MainHub.h"
#include "ui/common/hud/GlobalHudController.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/effects/UIFXController.h"
#include "ui/framework/layout/ObjectGroup.h"
#include "ui/framework/text/RichTextExtension.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Krel::UI {

using Tzor::Trevane::GameEventsConstants;
using Tzor::Trevane::GameEventsManager;
using TopBarStats = GlobalTopBarController::TopBarStats;

// What one fly sequence carries from its start to its end. It is passed by value, since the caller
// is gone by the time the sequence goes on.
struct GlobalTopBarController::Gain
{
    int value;
    Engine::Color color;
    glm::vec3 origin;
    FXStatType type;
    Callback onComplete;
};

namespace {

const Engine::ComponentClasses<GlobalTopBarController, PopupTopBarContainer> topBarClasses;

constexpr float COUNT_SECONDS = 1;
constexpr float FLIGHT_SECONDS = 1;

void CallIfSet(const std::function<void()>& callback)
{
    if (callback)
        callback();
}

TopBarStats PresentStats()
{
    const auto& stat = LocalPlayer::Stat();
    const auto gamedata = Tzor::Client::Gamedata::CurrentGamedata();
    // The XP are measured against the next level: at level 4, xpRequired is what level 5 needs.
    // Without game data it is 0, which XpShare takes as an empty bar instead of dividing by it.
    return {stat.level, stat.xp, gamedata ? GetRequiredXpForLevel(*gamedata, stat.level + 1) : 0, stat.softCurrency,
            GetTotalPremiumCurrency(stat)};
}

bool IsLastPlayerLevel(int level)
{
    using Tzor::Client::Gamedata::PlayerExperienceData;
    const auto gamedata = Tzor::Client::Gamedata::CurrentGamedata();
    return gamedata &&
           level >= Tzor::Client::Gamedata::GetMaxLevel<PlayerExperienceData, int>(gamedata->playerExperience);
}

float XpShare(int xp, int required)
{
    return required > 0 ? static_cast<float>(xp) / static_cast<float>(required) : 0;
}

} // namespace

void GlobalTopBarController::Init(std::function<void(Section)> goToStore)
{
    onGoToStoreSection = std::move(goToStore);
    ToggleStoreButtons(!IsScreenLocked(HubScreens::REWARDS));
}

void GlobalTopBarController::ToggleStoreButtons(bool on)
{
    ToggleObjects(storeButtons, on);
}

void GlobalTopBarController::GoToStoreSection(Section section)
{
    if (const auto goToStore = onGoToStoreSection) // a copy, since the call may close the popup that has this bar
        goToStore(section);
}

Engine::CanvasGroup& GlobalTopBarController::CanvasGroup() const
{
    return Engine::CanvasGroup::Of(Object());
}

bool GlobalTopBarController::ForceVisible() const
{
    const GlobalHudController* hud = GlobalHudController::Find();
    // Handles to icons that have been destroyed yield null, so only icons still in the air count.
    return (hud && hud->flySequences > 0) || softCurrency.Get()->Animating() || hardCurrency.Get()->Animating() ||
           xpBar.Get()->IsPlaying() || std::ranges::any_of(inFlight, [](const auto& icon) { return icon.Get(); });
}

void GlobalTopBarController::OnCreate()
{
    GameEventsManager::Instance().RegisterWhileActive(GameEventsConstants::USER_STATS_UPDATED, this,
                                                      &GlobalTopBarController::OnStatsUpdated);
}

void GlobalTopBarController::OnEnable()
{
    Show(PresentStats());
}

void GlobalTopBarController::OnStatsUpdated()
{
    if (!lockUpdates)
        Show(PresentStats());
}

void GlobalTopBarController::UpdateValues()
{
    lockUpdates = false;
    Show(PresentStats());
}

// For rewards that the statistics already include but that are yet to fly in. With 500 soft
// currency and 100 left out, the bar shows 400, and CountGain later finds the 100 missing. The
// next update of the statistics shows the full sum early unless updates are locked.
void GlobalTopBarController::ShowAllBut(int softCurrency, int hardCurrency)
{
    TopBarStats stats = PresentStats();
    stats.softCurrency -= softCurrency;
    stats.hardCurrency -= hardCurrency;
    Show(stats);
}

void GlobalTopBarController::AnimateBarValues(Callback onComplete)
{
    lockUpdates = false;
    ShowAnimated(PresentStats(), std::move(onComplete));
}

void GlobalTopBarController::Show(TopBarStats stats)
{
    // ChangeCurrency and CountGain reckon from lastStats, so it must change together with the
    // numbers shown.
    lastStats = stats;
    playerLevel.Get()->Set(stats.level);
    ShowXp(stats);
    softCurrency.Get()->Set(stats.softCurrency);
    hardCurrency.Get()->Set(stats.hardCurrency);
}

// The label's animation is stopped first, as it would go on writing over the text set here. At the
// last level the bar is full and shows a text instead of numbers.
void GlobalTopBarController::ShowXp(const TopBarStats& stats)
{
    ::UI::RichTextExtension::StopAnimation(xpBar.Get()->label);
    if (IsLastPlayerLevel(stats.level))
        xpBar.Get()->Set(1, Tzor::Trevane::Localize("ID_TOPBAR_MAX_LEVEL"));
    else
        xpBar.Get()->Set(XpShare(stats.xp, stats.xpRequired), fmt::format("{}/{}", stats.xp, stats.xpRequired));
}

void GlobalTopBarController::ShowAnimated(TopBarStats stats, Callback onComplete)
{
    // An inactive bar shows the result without counting, and the callback still comes, so that
    // callers waiting for it go on.
    if (!IsActive()) {
        Show(stats);
        return CallIfSet(onComplete);
    }
    // The two currencies and the XP each report once, in whatever order they finish. The counter
    // is shared because each of them gets its own copy of this function.
    const auto partDone = [pending = std::make_shared<int>(3), onComplete = std::move(onComplete)] {
        if (--*pending == 0)
            CallIfSet(onComplete);
    };
    // The goal is stored before the numbers reach it. A further gain during the count is thus
    // added to the goal and not to a number halfway.
    const TopBarStats previous = std::exchange(lastStats, stats);
    softCurrency.Get()->SetAnimated(stats.softCurrency, COUNT_SECONDS, 0, partDone);
    hardCurrency.Get()->SetAnimated(stats.hardCurrency, COUNT_SECONDS, 0, partDone);
    StartRoutine(AnimateXp(previous, stats, partDone));
}

// Fills the bar in two steps when the level rises. From level 4 with 80/100 to level 5 with
// 30/150, it runs to 100/100, jumps to level 5 with 0/150, and then runs to 30/150, a share of
// 0.2. A rise of several levels fills the bar just once before the jump. If the last level is
// reached, ShowXp has already set its text and the second step is left out.
Engine::Routine GlobalTopBarController::AnimateXp(TopBarStats previous, TopBarStats next, Callback onComplete)
{
    const bool hasRisen = next.level > previous.level && !IsLastPlayerLevel(previous.level);
    if (hasRisen) {
        co_await AnimateXpBar(previous.xpRequired, previous.xpRequired);
        playerLevel.Get()->Set(next.level, true);
        ShowXp({.level = next.level, .xpRequired = next.xpRequired});
    }
    if (!IsLastPlayerLevel(next.level))
        co_await AnimateXpBar(next.xp, next.xpRequired);

    // The statistics may have changed during the animation.
    if (playerLevel.Get()->Value() != lastStats.level)
        playerLevel.Get()->Set(lastStats.level);
    // If the bar is still playing, another animation has taken it over and sets the final numbers
    // itself.
    if (!xpBar.Get()->IsPlaying())
        ShowXp(lastStats);
    onComplete();
}

// Label and bar start together and take equally long, so waiting for the bar is enough.
Engine::Routine GlobalTopBarController::AnimateXpBar(int xp, int required)
{
    ::UI::RichTextExtension::Animate(xpBar.Get()->label, fmt::format("{}/{}", xp, required), COUNT_SECONDS);
    return xpBar.Get()->AnimateRoutine(XpShare(xp, required), {}, COUNT_SECONDS);
}

void GlobalTopBarController::ChangeCurrency(int TopBarStats::*currency, bool animated, int difference,
                                            Callback onComplete)
{
    TopBarStats stats = lastStats;
    // A difference is added to the number shown, while 0 stands for the present sum from the
    // statistics. The other numbers stay as shown, even if the statistics have moved on.
    stats.*currency = difference != 0 ? stats.*currency + difference : PresentStats().*currency;
    if (animated)
        return ShowAnimated(stats, std::move(onComplete));
    Show(stats);
    CallIfSet(onComplete);
}

void GlobalTopBarController::UpdateSoftCurrency(bool animated, int difference, Callback onComplete)
{
    ChangeCurrency(&TopBarStats::softCurrency, animated, difference, std::move(onComplete));
}

void GlobalTopBarController::UpdateHardCurrency(bool animated, int difference, Callback onComplete)
{
    ChangeCurrency(&TopBarStats::hardCurrency, animated, difference, std::move(onComplete));
}

void GlobalTopBarController::PlayFlyFX(glm::vec3 origin, FXStatType type, Callback onComplete)
{
    struct Flight
    {
        const char* effect;
        Engine::Handle<UserStatBaseController> GlobalTopBarController::*stat;
    };
    // The type is used as the index, so the rows must keep the order of the values of FXStatType.
    static constexpr Flight FLIGHTS[] = {{"Krel/FX/pf_fx_ui_stat_xp", &GlobalTopBarController::playerLevel},
                                         {"Krel/FX/pf_fx_ui_stat_soft", &GlobalTopBarController::softCurrency},
                                         {"Krel/FX/pf_fx_ui_stat_hard", &GlobalTopBarController::hardCurrency}};

    const Flight& flight = FLIGHTS[static_cast<int>(type)];
    Engine::SceneObject* icon = UIPrefabsManager::Load(flight.effect);
    // Without an icon the callback comes at once; RunFlySequence would otherwise wait for an
    // arrival that never happens.
    if (!icon)
        return CallIfSet(onComplete);

    // An icon on its way to a popup's bar must be seen above that popup.
    WindowsManager::AddToCanvas(*icon, this == GlobalHudController::TopBar() ? UILayer::OVERLAY : UILayer::DIALOGUE);
    icon->SetWorldPosition(origin);
    std::erase_if(inFlight, [](const auto& each) { return !each; });
    inFlight.push_back(icon);

    // Held as a handle, because a popup's bar may be gone when the icon arrives a second later.
    const Engine::Handle<Engine::SceneObject> target = (this->*flight.stat).Get()->fxTarget;
    Engine::Tween::Move(*icon, target.Get()->WorldPosition(), FLIGHT_SECONDS).Then([icon, target, onComplete] {
        if (auto* arrival = target ? target.Get()->Get<UIFXController>() : nullptr)
            arrival->PlayEC();
        const Callback arrived = onComplete; // a copy, since this function is destroyed with the icon
        icon->Destroy();
        CallIfSet(arrived);
    });
}

void GlobalTopBarController::PlayCurrencyFlySequence(int value, Engine::Color color, glm::vec3 origin, FXStatType type,
                                                     Callback onComplete)
{
    // The HUD runs the sequence, so that it also ends properly if a popup's bar is closed meanwhile.
    Engine::Component* host = GlobalHudController::Find();
    if (!host)
        host = this;
    // An inactive host skips the show, but the caller still learns that it is over.
    if (!host->Object().IsActive())
        return CallIfSet(onComplete);
    host->StartRoutine(RunFlySequence(this, {value, color, origin, type, std::move(onComplete)}));
}

// Takes a handle to the bar and tests it again after each wait, since the popup may close at any
// of them. Without the bar the remaining steps are skipped, but the gain's callback and the count
// of sequences are still dealt with.
Engine::Routine GlobalTopBarController::RunFlySequence(Engine::Handle<GlobalTopBarController> bar, Gain gain)
{
    const Engine::Handle hud = GlobalHudController::Find();
    if (hud) {
        // Keeps the HUD's bar visible through ForceVisible, even if the reward flies into a
        // popup's bar.
        ++hud.Get()->flySequences;
        hud.Get()->ToggleTopBar(true);
    }

    const Engine::Awaited<> announced, arrived, counted;
    GlobalCalloutsController::ShowCallout("+" + std::to_string(gain.value), {.color = gain.color,
                                                                             .worldPosition = gain.origin,
                                                                             .path = GlobalCalloutsController::CURRENCY,
                                                                             .onComplete = announced});
    co_await announced;
    if (bar) {
        bar.Get()->PlayFlyFX(gain.origin, gain.type, arrived);
        co_await arrived;
    }
    if (bar)
        bar.Get()->CountGain(gain, counted);
    // The count may never report back once its bar is closed or inactive, so that also ends the
    // wait.
    co_await Engine::Until([&] { return counted.IsThere() || !bar || !bar.Get()->IsActive(); });

    CallIfSet(gain.onComplete);
    co_await Engine::NextFrame(); // onComplete may begin another sequence, which must keep the bar locked
    // Only the last sequence to end unlocks the bar and lets it hide. With two under way, the
    // first lowers the number to 1 and changes nothing else.
    if (hud && --hud.Get()->flySequences == 0) {
        if (hud.Get()->topBar)
            hud.Get()->topBar.Get()->UpdateValues();
        hud.Get()->ToggleTopBar(false);
    }
}

void GlobalTopBarController::CountGain(const Gain& gain, Callback onComplete)
{
    if (gain.type != FXStatType::XP) {
        // The end of an earlier flight may have updated the bar, which then already includes this gain.
        const auto currency =
            gain.type == FXStatType::SOFT_CURRENCY ? &TopBarStats::softCurrency : &TopBarStats::hardCurrency;
        // With 500 in the statistics, 460 shown and a gain of 100, only 40 are missing and the bar
        // counts to 500. If nothing is missing, the difference is 0 and ChangeCurrency goes to the
        // present sum.
        const int missing = std::max(PresentStats().*currency - lastStats.*currency, 0);
        return ChangeCurrency(currency, true, std::min(gain.value, missing), std::move(onComplete));
    }
    // XP and level go straight to the present statistics, whatever the gain's value. The
    // currencies keep the numbers shown, so that a reward still in flight isn't counted early.
    TopBarStats stats = PresentStats();
    stats.softCurrency = lastStats.softCurrency;
    stats.hardCurrency = lastStats.hardCurrency;
    ShowAnimated(stats, std::move(onComplete));
}

void PopupTopBarContainer::OnCreate()
{
    if (topBar)
        return;
    topBar = UIPrefabsManager::Load<GlobalTopBarController>("Krel/0.0_Global/GlobalTopBar", &Object());
    if (GlobalTopBarController* bar = topBar.Get()) {
        bar->Init([this](Tzor::Client::Model::Section section) { GoToStoreSection(section); });
        // LockUpdates may have been called before the bar existed; the stored wish is applied now.
        bar->LockUpdates(updatesLocked);
    }
}

void PopupTopBarContainer::LockInput(bool locked)
{
    if (topBar)
        topBar.Get()->CanvasGroup().blocksHits = topBar.Get()->CanvasGroup().interactable = !locked;
}

void PopupTopBarContainer::LockUpdates(bool locked, bool update)
{
    updatesLocked = locked;
    if (GlobalTopBarController* bar = topBar.Get()) {
        bar->LockUpdates(locked);
        if (!locked && update)
            bar->UpdateValues();
    }
}

void PopupTopBarContainer::GoToStoreSection(Tzor::Client::Model::Section section)
{
    // The container's own window may be on another layer than POPUP, so it is closed separately.
    // What follows uses only the parameter and static functions, and so doesn't depend on this
    // container still existing.
    if (auto* window = Object().GetAbove<WindowController>())
        window->Close();
    WindowsManager::CloseAllOnLayer(UILayer::POPUP);
    if (GlobalHudController* hud = GlobalHudController::Find())
        hud->GoToStoreSection(section);
}

} // namespace Krel::UI
