#pragma once
// The base of the HUDs of a live battle, a replay and a watched match: the clock with its announcements
// (BattleHudControllerClock.cpp), the scores, the spectators' count and the button to quit. BattleHudManager opens the
// HUD and passes the battle's events on to it. The HUD never outlives its battle, so it may use KrelGame::Instance()
// from Init on.

#include "battle/events/BattleEvents.h"
#include "data/simulation/CardData.h"
#include "ui/common/callouts/GlobalCalloutsController.h"
#include "ui/framework/text/PulseTextController.h"
#include "ui/framework/widgets/InfoWidgets.h"
#include "ui/framework/windows/WindowController.h"

namespace Krel::UI {

class BattleHudController : public WindowController
{
public:
    using CardData = Tzor::Client::Gamedata::CardData;

    struct Setup
    {
        int startMana = 0;
        UserInfoController::Config playerInfo;
        UserInfoController::Config opponentInfo;
        std::optional<CardData> playerAbilityCard; // at level 1, like the opponent's
        std::optional<CardData> opponentAbilityCard;
    };

    enum class HUDAnimation
    {
        IDLE,
        HIDDEN,
        INTRO_SEQUENCE,
        OUTRO_SEQUENCE,
    };

    // The name of the HUD's factor in the game's time scale, which pauses the battle or speeds it up. The factor is
    // removed with the HUD.
    static constexpr char TIME_SCALE[] = "battle HUD";

    float waitWarningThreshold = 2; // seconds after the intro until the HUD says that it waits for the opponent

    virtual void Init(const Setup& setup);
    const Setup& GetHudSetup() const { return setupConfig; }
    void Refresh() override;
    void Close() override;
    void PlayHudAnimation(HUDAnimation animation);
    void ToggleWaitingForOpponent(bool show);
    void UpdateSpectators(int count);
    void OnClickQuit(); // asks whether to leave; only in a training or a watched battle

    // -- Events that each kind of HUD handles in its own way

    virtual void UpdateMana(const ManaUpdateConfig& config) { lastManaUpdate = config; }
    virtual void UpdateLoadout() {}
    virtual void AddNextCardToLoadoutQueue(PlayerTags /*owner*/, const CardData* /*card*/, float /*cooldownSeconds*/) {}
    virtual void DecreaseAbilityTimer(PlayerTags /*player*/, int /*ticks*/) {}
    virtual void IncreaseDropZone(bool /*left*/) {}
    virtual void CleanUpSpawn(const std::string& /*unitId*/) {}
    virtual const char* GetEmoteLayerPath() const { return "Krel/1.0_Battle/Emotes/EmotesLayer"; }
    virtual void DebugSetCardSlot(int /*index*/, const CardData* /*card*/) {}
    virtual void DebugSetNextCard(const CardData* /*card*/) {}

    // -- Clock and scores

    void SetTimer(int elapsedSeconds);
    void SetScore(PlayerTags side, int score, bool pulse);
    void OnPlayerScored(PlayerTags side, int score, std::string_view nickname);

    template <class F> static void Fields(F& f)
    {
        WindowController::Fields(f);
        f("countdownSeconds", &BattleHudController::countdownSeconds);
        f("countdownStartColor", &BattleHudController::countdownStartColor);
        f("countdownEndColor", &BattleHudController::countdownEndColor);
        f("regularTimer", &BattleHudController::regularTimer);
        f("timerText", &BattleHudController::timerText);
        f("overtimeTimer", &BattleHudController::overtimeTimer);
        f("overtimeText", &BattleHudController::overtimeText);
        f("playerScore", &BattleHudController::playerScoreText);
        f("opponentScore", &BattleHudController::opponentScoreText);
        f("quitButton", &BattleHudController::quitButton);
        f("disableForFte", &BattleHudController::disableForFte);
        f("spectators", &BattleHudController::spectateGroup);
        f("spectatorCount", &BattleHudController::spectateCount);
        f("waitWarningThreshold", &BattleHudController::waitWarningThreshold);
        f("waitWarning", &BattleHudController::waitForOpponentWarning);
        f.Method("OnClickQuit", &BattleHudController::OnClickQuit);
    }

protected:
    void OnDestroy() override;
    virtual const char* HiddenClip() const { return "ScreenBattleHudHidden"; }
    virtual void OnIntroSequenceComplete() {}
    virtual void ToggleTrophies(bool /*enable*/) {}

    // OnClickQuit calls OnCloseMenu before its popup opens, and OnCloseQuit when the popup has closed. If the battle
    // was already paused before the popup, OnCloseQuit isn't called.
    virtual void OnCloseMenu() {}
    virtual void OnCloseQuit() {}

private:
    void SetTimerText(int totalSeconds, bool isOvertime);
    void ShowTimeCallouts(int secondsLeft, bool isOvertime);
    void StartOvertime();
    void Announce(const char* path, std::string text, std::function<void()> onComplete = {},
                  std::optional<Engine::Color> color = {});
    std::function<void()> ThenAnnounce(const char* path, std::string text);

    int countdownSeconds = 60;
    Engine::Color countdownStartColor{1, 0.9216f, 0.0157f, 1};
    Engine::Color countdownEndColor{1, 0, 0, 1};
    Engine::Handle<Engine::SceneObject> regularTimer;
    Engine::Handle<Engine::Label> timerText;
    Engine::Handle<Engine::SceneObject> overtimeTimer;
    Engine::Handle<Engine::Label> overtimeText;
    Engine::Handle<PulseTextController> playerScoreText;
    Engine::Handle<PulseTextController> opponentScoreText;
    Engine::Handle<Engine::SceneObject> quitButton;
    std::vector<Engine::Handle<Engine::SceneObject>> disableForFte;
    Engine::Handle<Engine::SceneObject> spectateGroup;
    Engine::Handle<Engine::Label> spectateCount;
    Engine::Handle<Engine::SceneObject> waitForOpponentWarning;

    Setup setupConfig;
    std::optional<ManaUpdateConfig> lastManaUpdate;
    Engine::Handle<WindowController> quitQuestion;
    std::vector<Engine::Handle<BaseCalloutController>> announced; // the clock's callouts; some may be gone already
    int lastMinuteMusic = 0; // 1 and 2 are its two halves' pieces; never goes back, though the battle may
};

} // namespace Krel::UI
