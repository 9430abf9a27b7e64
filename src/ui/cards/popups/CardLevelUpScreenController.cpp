/*
 * Sends the upgrade request and, once the reply is in, plays the celebration as one coroutine.
 * Init takes a snapshot of the card's progress before it sends the request, since the reply
 * changes the card itself, and Celebrate works with that snapshot and a second one from after the
 * reply. Each stage goes through RunStage, which waits for its end condition or for the flag that
 * Click sets. Until levelUpComplete is set, Close does nothing unless the menu is being left.
 */
#include "ui/cards/popups/CardLevelUpScreenController.h"

#include "audio/AudioManager.h"
#include "data/player/CardManager.h"
#include "engine/device/Input.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Awaited.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/events/TutorialTriggers.h"
#include "modes/GameModeManager.h"
#include "ui/cards/CardTexts.h"
#include "ui/cards/popups/CardPopups.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/widgets/CountUp.h"

namespace Krel::UI {

using BarState = LoadoutSlotProgressBarController::BarState;

static const Engine::ComponentClasses<CardLevelUpScreenController> cardLevelUpClasses;

static constexpr char CLIP_LEVEL_UP_INTRO[] = "CardLevelUpIntro";

void CardLevelUpScreenController::Init(UserCardPtr cardToUpgrade, Callback onUpgradeComplete,
                                       Callback onAnimationsComplete)
{
    onComplete = std::move(onAnimationsComplete);
    // Takes any arguments, so that it serves both as the early exit without a model and as the
    // request's error handler. levelUpComplete must be set before Close, which would otherwise
    // return at once.
    const auto fail = [this, onUpgradeComplete](const auto&...) {
        if (onUpgradeComplete)
            onUpgradeComplete();
        levelUpComplete = true;
        Close();
    };
    const CardModelPtr model = cardToUpgrade ? CardRules::Find(cardToUpgrade->id) : nullptr;
    if (!model)
        return fail();

    const CardProgress before = CardProgress::Of(*cardToUpgrade);
    // The bar starts exactly full, even if the player has more duplicates than required, because
    // CountBarDown drains it from `required` to 0.
    progressBar.Get()->Set(before.required, before.required, BarState::UPGRADABLE_LOOP);
    unitNameText.Get()->SetText(UICardUtility::GetLocalizedName(*model));
    cardView.Get()->SetConfig(
        UICharacterCardView::CharConfig::Of(*model).SetLabel(UICardUtility::LevelText(before.level)));
    animation.Get()->Play(CLIP_LEVEL_UP_INTRO); // shows the first pose of the intro
    animation.Get()->Stop();

    const auto succeed = [=, this] {
        if (onUpgradeComplete)
            onUpgradeComplete();
        StartRoutine(Celebrate(model, before, CardProgress::Of(*cardToUpgrade)));
    };
    CardManager::Instance().LevelUpCard(*cardToUpgrade, request.Expect(succeed, fail));
}

// The arguments are values, because the coroutine outlives the call that starts it. The conditions
// may capture locals by reference, as those live in the coroutine's frame while RunStage runs.
Engine::Routine CardLevelUpScreenController::Celebrate(CardModelPtr model, CardProgress before, CardProgress after)
{
    using enum LevelUpAnimStates;
    statsDisplay.Get()->SetStats(model, before.level,
                                 {.animateIn = true,
                                  .upgradePreview = true,
                                  .removeUnchanged = true,
                                  .widgetPath = StatsDisplayController::LEVEL_UP_WIDGET,
                                  .showPopUp = false});
    const std::function<bool()> clipIsOver = [this] { return !animation.Get()->IsPlaying(); };

    AudioManager::PlayIdFromAudioBank("ui_card_levelup");
    AudioManager::PlayIdFromAudioBank("ui_card_upgrade");
    animation.Get()->Play(CLIP_LEVEL_UP_INTRO);
    co_await RunStage(CARD_INTRO, clipIsOver);
    animation.Get()->Play("CardLevelUpIntroFast");

    const Engine::RoutineHandle draining = StartRoutine(CountBarDown(before.required));
    const std::function<bool()> barIsEmpty = [&draining] { return !draining.IsRunning(); };
    co_await RunStage(DRAIN_BAR, barIsEmpty);
    // If a touch ended the stage early, the count would go on and overwrite the text of the new
    // level's progress, so it is stopped before the bar is set.
    draining.Stop();
    progressBar.Get()->Stop();
    progressBar.Get()->Set(after.accumulated, after.IsMax() ? after.overdraft : after.required,
                           after.IsMax() ? BarState::MAX : BarState::IDLE);

    cardView.Get()->PulseText()->SetText(UICardUtility::LevelText(after.level), true);
    animation.Get()->Play("CardLevelUp");
    co_await RunStage(LEVEL_UP, clipIsOver);

    const Engine::Awaited<> counting;
    const std::function<bool()> statsAreIn = [counting] { return counting.IsThere(); };
    statsDisplay.Get()->AnimatsStatsIn(counting, true, true, true);
    co_await RunStage(STATS, statsAreIn);

    ::UI::CountUp pause(endTimer);
    const std::function<bool()> pauseIsOver = [&pause] { return !pause.Advance(); };
    co_await RunStage(END, pauseIsOver);
    levelUpComplete = true;
    SafeSetActive(showAtEnd, true);
}

Engine::Routine CardLevelUpScreenController::RunStage(LevelUpAnimStates stage, std::function<bool()> isOver)
{
    state = stage;
    // A touch from before the stage is forgotten here. One during the buffer is kept, and the loop
    // then ends without waiting for a frame.
    fastForward = false;
    co_await Engine::Seconds(tapBuffer);
    while (!fastForward && !isOver())
        co_await Engine::NextFrame();
}

Engine::Routine CardLevelUpScreenController::CountBarDown(int required)
{
    progressBar.Get()->Animate(0, required, BarState::IDLE, {}, totalBarAnimationTime);
    int shown = required;
    for (::UI::CountUp count(totalBarAnimationTime); count.Advance();) {
        const int left = count.Between(required, 0);
        if (std::exchange(shown, left) != left) // SetText also plays the ticking sound
            progressBar.Get()->SetText(fmt::format("{}/{}", left, required));
        co_await Engine::NextFrame();
    }
}

void CardLevelUpScreenController::OnUpdate()
{
    // A finger that stays down counts as a touch in every frame, so with a tapBuffer of 0.1 each
    // stage but STATS is over after about 0.1 seconds.
    if (Engine::Input::WasPointerPressed() || Engine::Input::IsPointerDown())
        Click();
}

// While the stats count up, their panel handles touches itself.
void CardLevelUpScreenController::Click()
{
    fastForward = state != LevelUpAnimStates::STATS;
}

void CardLevelUpScreenController::Close()
{
    const auto* modes = Tzor::Trevane::GameModeManager::Existing();
    const bool isMenuLeft = modes && modes->IsBusy();
    if (!levelUpComplete && !isMenuLeft)
        return;
    // The exchange empties onComplete before the call, so it runs once at most, even if the
    // callback closes the screen again.
    if (const Callback done = std::exchange(onComplete, nullptr))
        done();
    WindowController::Close();
}

void CardLevelUpScreenController::OnDestroy()
{
    Tzor::Trevane::GameEventsManager::Instance().BroadcastMessage(
        Tzor::Trevane::TutorialTriggers::ON_CARD_LEVEL_UP_DESTROYED);
}

} // namespace Krel::UI
