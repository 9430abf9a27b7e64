#pragma once
// Asks the server to upgrade a card, and celebrates it: the card comes in, its duplicates drain, its level rises, and
// its stats count up. A touch shortens each stage. The player can't close the screen before the end. It closes by
// itself after a failure, and when the menu is left.

#include "ui/cards/stats/StatsDisplayController.h"
#include "ui/cards/views/LoadoutSlotProgressBarController.h"
#include "ui/cards/views/UICharacterCardView.h"
#include "ui/framework/windows/ServerRequest.h"
#include "ui/framework/windows/WindowController.h"

namespace Krel::UI {

class CardLevelUpScreenController : public WindowController
{
public:
    static constexpr char PATH[] = "Krel/3.0_DeckManagement/3.2_CardLevelUpScreen";

    enum class LevelUpAnimStates
    {
        IDLE, // waiting for the server
        CARD_INTRO,
        DRAIN_BAR,
        LEVEL_UP,
        STATS,
        END,
    };

    // The card must be the collection's own object, which the reply changes. The first callback is called at the reply,
    // also after a failure, the second when the screen closes. Either may be empty.
    void Init(UserCardPtr cardToUpgrade, Callback onUpgradeComplete, Callback onAnimationsComplete);
    LevelUpAnimStates State() const { return state; }

    void Click();
    using WindowController::Close;
    void Close() override;

    template <class F> static void Fields(F& f)
    {
        WindowController::Fields(f);
        f("animation", &CardLevelUpScreenController::animation);
        f("unitName", &CardLevelUpScreenController::unitNameText);
        f("progressBar", &CardLevelUpScreenController::progressBar);
        f("cardView", &CardLevelUpScreenController::cardView);
        f("stats", &CardLevelUpScreenController::statsDisplay);
        f("showAtEnd", &CardLevelUpScreenController::showAtEnd);
        f("endTimer", &CardLevelUpScreenController::endTimer);
        f("tapBuffer", &CardLevelUpScreenController::tapBuffer);
        f("totalBarAnimationTime", &CardLevelUpScreenController::totalBarAnimationTime);
        f.Method("Click", &CardLevelUpScreenController::Click);
    }

private:
    void OnUpdate() override;
    void OnDestroy() override;

    Engine::Routine Celebrate(CardModelPtr model, CardProgress before, CardProgress after);
    Engine::Routine RunStage(LevelUpAnimStates stage, std::function<bool()> isOver);
    Engine::Routine CountBarDown(int required);

    // The template sets all of these, so none of them is null.
    Engine::Handle<Engine::ClipPlayer> animation;
    Engine::Handle<Engine::Label> unitNameText;
    Engine::Handle<LoadoutSlotProgressBarController> progressBar;
    Engine::Handle<UICharacterCardView> cardView;
    Engine::Handle<StatsDisplayController> statsDisplay;
    Engine::Handle<Engine::SceneObject> showAtEnd;

    // These are times in seconds.
    float endTimer = 1;
    float tapBuffer = 0.1f; // how long each stage lasts at least, however often the player taps
    float totalBarAnimationTime = 1;

    ServerRequest request{this, LoadingViewType::UI};
    Callback onComplete;
    LevelUpAnimStates state = LevelUpAnimStates::IDLE;
    bool fastForward = false;
    bool levelUpComplete = false;
};

} // namespace Krel::UI
