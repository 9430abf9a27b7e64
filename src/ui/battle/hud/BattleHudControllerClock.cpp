// The clock of BattleHudController with its announcements, and the scores.

#include "audio/AudioManager.h"
#include "battle/game/KrelGame.h"
#include "foundation/text/Culture.h"
#include "foundation/text/Text.h"
#include "simulation/data/IGameDataProvider.h"
#include "ui/battle/hud/BattleCallouts.h"
#include "ui/battle/hud/BattleHudController.h"
#include "ui/battle/hud/BattleHudPlayerScoreController.h"
#include "ui/common/callouts/GlobalCalloutsController.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/text/RichTextExtension.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Krel::UI {

using Tzor::Trevane::Localize;

namespace {

// These seconds are each shown as a number with a sound. The second before them, 11, shows the
// words that lead in.
constexpr int FINAL_COUNTDOWN_SECONDS = 10;

const Tzor::Simulation::IGameDataProvider& MatchRules()
{
    return KrelGame::Instance().Simulation().GameDataProvider();
}

void PlayBattleMusic(std::string_view id)
{
    if (AudioManager* audio = AudioManager::Existing())
        audio->PlayMusic(id, audio->GetLevelMusicVolume());
}

std::string EscalationText()
{
    // Despite its name, the multiplier divides the mana interval: an interval of 60 and a
    // multiplier of 30 give a factor of 2. The cast keeps fractions, so 45 and 30 give 1.5.
    const float factor = static_cast<float>(MatchRules().GetManaInterval()) / MatchRules().GetEscalationMultiplier();
    return fmt::format("x{} {}!", Tzor::Trevane::Culture::Current().FormatNumber(factor, 1),
                       Localize("ID_BATTLE_HUD_ENERGY"));
}

} // namespace

void BattleHudController::Announce(const char* path, std::string text, std::function<void()> onComplete,
                                   std::optional<Engine::Color> color)
{
    BattleCallouts::Announce(path, std::move(text), std::move(onComplete), color);
    // Drops the handles of callouts that are gone, so the list doesn't grow through the battle.
    std::erase_if(announced, [](const auto& callout) { return !callout; });
    // BattleCallouts::Announce returns nothing, so the new callout is fetched right after it.
    // Close needs the handle to end the callout early.
    announced.emplace_back(GlobalCalloutsController::CurrentCallout());
}

// Returns a callback that shows the second callout of a pair, unless the battle has ended meanwhile.
std::function<void()> BattleHudController::ThenAnnounce(const char* path, std::string text)
{
    // The text is fixed now, not when the second callout appears. The path is kept as a bare
    // pointer, so it must point to text that outlives the callback, like the constants in
    // BattleCallouts.
    return [living = Engine::Handle(this), path, text = std::move(text)] {
        if (living && KrelGame::Instance().GameState() == KrelGame::GameStates::RUNNING)
            living.Get()->Announce(path, text);
    };
}

void BattleHudController::SetTimer(int elapsedSeconds)
{
    const int regular = MatchRules().GetRegularTimer();
    // With a negative regular time the clock isn't touched and no overtime starts from here.
    if (KrelGame::Instance().GameState() != KrelGame::GameStates::RUNNING || regular < 0)
        return;
    // With 180 regular seconds and 60 of overtime, 170 elapsed leave 10. At 180, 0 are left and it
    // still counts as regular time. 181 is overtime, with 180 + 60 - 181 = 59 left.
    const bool isOvertime = elapsedSeconds > regular;
    const int left = regular + (isOvertime ? MatchRules().GetOvertimeLength() : 0) - elapsedSeconds;
    SetTimerText(left, isOvertime);
    // While the battle catches up, the clock's text follows but the callouts are left out, as they
    // would announce seconds that have already passed. The overtime below starts even then, or the
    // battle would miss it.
    if (!ActorManager::IsCatchingUp())
        ShowTimeCallouts(left, isOvertime);
    if (elapsedSeconds == regular)
        StartOvertime();
}

void BattleHudController::SetTimerText(int totalSeconds, bool isOvertime)
{
    // One clock is visible at a time, and below 0 neither is, so the text written then isn't seen.
    SafeSetActive(regularTimer, totalSeconds >= 0 && !isOvertime);
    SafeSetActive(overtimeTimer, totalSeconds >= 0 && isOvertime);
    ::UI::RichTextExtension::Text(isOvertime ? overtimeText : timerText, BattleCallouts::ClockText(totalSeconds));
}

void BattleHudController::ShowTimeCallouts(int secondsLeft, bool isOvertime)
{
    if (secondsLeft > countdownSeconds || secondsLeft < 0)
        return;
    // The piece begins late if the battle was catching up when it was due.
    if (const int half = secondsLeft * 2 > countdownSeconds ? 1 : 2; !isOvertime && half > lastMinuteMusic) {
        // With a countdown of 60, 31 seconds left are still the first half, as 62 > 60, and from
        // 30 on it is the second. The overtime is excluded because StartOvertime plays a piece of
        // its own.
        lastMinuteMusic = half;
        PlayBattleMusic(half == 1 ? "AudioEvent_60_seconds.prefab" : "AudioEvent_30_seconds.prefab");
    }

    const std::string number = std::to_string(secondsLeft);
    // With a countdown of 60, the callouts come at 60, 30 and 11 seconds left and then at each
    // second from 10 to 0. Overtime skips the first, since the energy callout that follows it
    // belongs to the regular time.
    if (secondsLeft == countdownSeconds && !isOvertime) {
        Announce(BattleCallouts::LAST_MINUTE, number, ThenAnnounce(BattleCallouts::DOUBLE_ENERGY, EscalationText()));
    } else if (secondsLeft * 2 == countdownSeconds) {
        Announce(BattleCallouts::LAST_HALF_MINUTE, number);
    } else if (secondsLeft == FINAL_COUNTDOWN_SECONDS + 1) {
        Announce(BattleCallouts::FINAL_COUNTDOWN, Localize("ID_BATTLE_HUD_BATTLEENDSIN"));
    } else if (secondsLeft <= FINAL_COUNTDOWN_SECONDS) {
        AudioManager::PlayIdFromAudioBank("battle_countdown_" + number);
        // The colour moves from start to end: at 10 the share is 1 and gives the start colour, at
        // 5 it is halfway, and at 0 it is the end colour.
        const float share = static_cast<float>(secondsLeft) / FINAL_COUNTDOWN_SECONDS;
        Announce(BattleCallouts::FINAL_COUNTDOWN, number, {},
                 Engine::Lerp(countdownEndColor, countdownStartColor, share));
    }
}

// If the battle goes back for a late play, this is called twice, but the overtime starts only once.
void BattleHudController::StartOvertime()
{
    KrelGame& game = KrelGame::Instance();
    // KrelGame::StartOvertime does the switch in the game itself. If it returns false, neither
    // music nor callout follows.
    if (game.InSuddenDeath() || !game.StartOvertime())
        return;
    PlayBattleMusic("AudioEvent_sudden_death.prefab");
    Announce(BattleCallouts::SUDDEN_DEATH, Localize("ID_BATTLE_HUD_SUDDENDEATH"),
             ThenAnnounce(BattleCallouts::EXTRA_TIME, fmt::format("+{}{}", MatchRules().GetOvertimeLength(),
                                                                  Tzor::Trevane::Localize("ID_STAT_CARD_SECONDS"))));
}

void BattleHudController::SetScore(PlayerTags side, int score, bool pulse)
{
    // A side other than OPPONENT goes to the player's label. A template without the label is
    // skipped.
    if (PulseTextController* text = (side == PlayerTags::OPPONENT ? opponentScoreText : playerScoreText).Get())
        text->SetText(std::to_string(score), pulse);
}

void BattleHudController::OnPlayerScored(PlayerTags side, int score, std::string_view nickname)
{
    SetScore(side, score, true);
    const char* path = side == PlayerTags::OPPONENT ? "Krel/1.0_Battle/Score_Enemy" : "Krel/1.0_Battle/Score_Player";
    if (auto* popup =
            UIPrefabsManager::Load<BattleHudPlayerScoreController>(path, WindowsManager::GetLayer(UILayer::OVERLAY))) {
        // The popup begins with the score before this point and plays to the new one, so for a
        // score of 2 it goes from 1 to 2.
        popup->Init(score - 1, nickname);
        popup->Play(score, [popup] { popup->PlayOutro(); });
    }
}

} // namespace Krel::UI
