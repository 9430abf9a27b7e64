/*
 * Runs a battle's HUD from its opening to the result screen. Init opens the HUD hidden and
 * subscribes to the game's events. From then on the game's state leads: INTRO plays the opening
 * sequence, RUNNING brings in the HUD and the emotes, and the first match response opens the
 * result screen. Ticks, mana, cards and scores are passed on to the HUD if there is one. While the
 * battle catches up, score popups and tower callouts are left out, and OnFastUpdate corrects the
 * scores afterwards. RemoveEverything takes the UI down with the battle.
 */
#include "ui/battle/hud/BattleHudManager.h"

#include "audio/AudioManager.h"
#include "battle/Coordinates.h"
#include "battle/events/EventManager.h"
#include "battle/game/KrelGame.h"
#include "canvas/CanvasGroup.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Awaited.h"
#include "foundation/CurrentGamedata.h"
#include "foundation/ServiceLocator.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/events/TutorialTriggers.h"
#include "model/gamedata/Cards.h"
#include "net/client/ClientManager.h"
#include "render/RenderGlobals.h"
#include "simulation/data/IGameDataProvider.h"
#include "tutorial/FtueManager.h"
#include "ui/battle/hud/BattleCallouts.h"
#include "ui/battle/intro/BattleHudIntroSequenceController.h"
#include "ui/battle/results/PostBattleScreenController.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/materials/UIPostEffectsController.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Krel::UI {

using Tzor::Client::Model::GameTypes;
using Tzor::Client::Model::KrelPlayerInfo;
using Tzor::Simulation::AIEvent;
using Tzor::Simulation::AIEventTypes;
using Tzor::Trevane::GameEventsManager;
using Tzor::Trevane::TutorialTriggers;
using Tzor::Trevane::Services::ServiceLocator;

static const Engine::ComponentClasses<BattleHudManager> battleHudManagerClass;

namespace {

constexpr float MANA_CALLOUT_HEIGHT = 4; // tiles above the unit that generated the mana
// OnGameEvent shows the score popup below this score, so for 1 and 2 but not for 3.
constexpr int WINNING_SCORE = 3;

const char* HudTemplateFor(GameTypes type)
{
    return type == GameTypes::REPLAY     ? "Krel/1.0_Battle/KrelHUD_Replay"
           : type == GameTypes::SPECTATE ? "Krel/1.0_Battle/KrelHUD_Spectate"
                                         : "Krel/1.0_Battle/KrelHUD";
}

UserInfoController::Config HudInfoOf(const KrelPlayerInfo& side, const char* unnamed)
{
    // An empty nickname is replaced by the caller's fallback, which is shown as it stands, without
    // being localized.
    return {side.nickname.empty() ? unnamed : side.nickname, side.guildName, side.guildIcon, side.trophies};
}

std::optional<BattleHudController::CardData> AbilityCardOf(const KrelPlayer& side)
{
    const auto* ability = side.Hand().SpecialCard();
    if (!ability)
        return std::nullopt;
    // The card is built at level 1, whatever its level in the hand.
    return BattleHudController::CardData(KrelGame::Instance().Simulation().GameDataProvider(), ability->model, 1);
}

void ShowTowerDestroyed(const Tzor::Simulation::AgentView& agent)
{
    // The deaths of units arrive here too, and the objective number tells towers from them. The
    // lookup may have found no agent, so that is tested first. Team 0 is the player's own side.
    if (agent && agent.Objective() > 0)
        BattleCallouts::ShowAt(agent.Team() == 0 ? BattleCallouts::OWN_TOWER_DESTROYED
                                                 : BattleCallouts::OPPONENTS_TOWER_DESTROYED,
                               "", WindowsManager::SuperCamToUIRect(PositionToWorld(agent.GetPosition())));
}

} // namespace

Engine::Routine BattleHudManager::Init()
{
    UIPrefabsManager::LoadTemplate(PostBattleScreenController::PATH);
    // The HUD opens before the listeners are added, so that the first events already find it.
    OpenHud();
    WindowsManager::SetMultiTouchEnabled(true);

    KrelGame& game = KrelGame::Instance();
    ServiceLocator::Register<IBattleHud>(*this);
    EventManager::Instance().RegisterListener<BattleHudEvent>({this, &BattleHudManager::OnBattleHudEvent});
    EventManager::Instance().RegisterListener<KrelGameEvent>({this, &BattleHudManager::OnGameEvent});
    game.onAIEvent.Add({this, &BattleHudManager::OnAIEvent});
    game.Clock().onFastUpdate.Add({this, &BattleHudManager::OnFastUpdate});
    // Nothing is awaited here, but the co_return is what makes this function a coroutine, as its
    // return type requires.
    co_return;
}

void BattleHudManager::OpenHud()
{
    KrelGame& game = KrelGame::Instance();
    battleHudController = WindowsManager::Open<BattleHudController>(HudTemplateFor(game.GameType()), UILayer::SCREEN);
    if (!Hud())
        return;
    Hud()->Init({.startMana = game.Simulation().GameDataProvider().GetInitialManaForPlayer(),
                 .playerInfo = HudInfoOf(game.GameData().player, "player"),
                 .opponentInfo = HudInfoOf(game.GameData().opponent, "bot"),
                 .playerAbilityCard = AbilityCardOf(game.Player()),
                 .opponentAbilityCard = AbilityCardOf(game.Opponent())});
    // The HUD stays hidden until GameStart calls ToggleHUD.
    Hud()->PlayHudAnimation(BattleHudController::HUDAnimation::HIDDEN);
}

void BattleHudManager::ToggleHUD(bool enable, bool immediate)
{
    using HUDAnimation = BattleHudController::HUDAnimation;
    // A missing HUD is opened again, but not after the match has ended, when it would come up
    // along with the result.
    if (!Hud() && !KrelGame::Instance().MatchEnded())
        OpenHud();
    if (!Hud())
        return;
    if (!enable)
        return Hud()->PlayHudAnimation(immediate ? HUDAnimation::HIDDEN : HUDAnimation::OUTRO_SEQUENCE);
    // Refreshed before it appears, so that the mana and the loadout are current when the animation
    // begins.
    Hud()->Refresh();
    Hud()->PlayHudAnimation(immediate ? HUDAnimation::IDLE : HUDAnimation::INTRO_SEQUENCE);
    // The intro sequence sets this in its own callback, but IDLE doesn't, so it is done here.
    if (immediate)
        RenderGlobals::HudIsUp(true);
}

void BattleHudManager::OnBattleHudEvent(const BattleHudEvent& event)
{
    // The response is handled before the test for a HUD, since the result must be shown even if
    // the HUD is gone.
    if (const auto* response = std::get_if<MatchResponse>(&event.config)) {
        // The exchange returns the old flag, so the first response opens the screen and a repeated
        // one does nothing.
        if (!std::exchange(endMatchReceived, true))
            ShowPostBattleScreen(*response);
    } else if (!Hud()) {
        return;
    } else if (const auto* mana = std::get_if<ManaUpdateConfig>(&event.config)) {
        Hud()->UpdateMana(*mana);
    } else if (const auto* next = std::get_if<CardCooldownConfig>(&event.config)) {
        const auto& hand = KrelGame::Instance().GetPlayerByTag(next->owner).Hand();
        Hud()->AddNextCardToLoadoutQueue(next->owner, hand.GetCardById(next->cardId), next->cooldown);
    } else if (const auto* bonus = std::get_if<AbilityCooldownDecreaseConfig>(&event.config);
               bonus && !ActorManager::IsCatchingUp()) {
        Hud()->DecreaseAbilityTimer(bonus->player, bonus->ticksDecreased);
    }
}

void BattleHudManager::OnGameEvent(const KrelGameEvent& event)
{
    if (event.eventType == KrelGameEvent::EventTypes::GAME_STATE_CHANGE) {
        // The new state is read from the game, as the event just says that it has changed.
        const KrelGame::GameStates state = KrelGame::Instance().GameState();
        if (state == KrelGame::GameStates::INTRO)
            Intro();
        else if (state == KrelGame::GameStates::RUNNING)
            GameStart();
    } else if (event.eventType == KrelGameEvent::EventTypes::SCORE && Hud() && !ActorManager::IsCatchingUp() &&
               event.side->Score() < WINNING_SCORE) {
        Hud()->OnPlayerScored(event.side->owner, event.side->Score(), event.side->nickname);
    }
}

void BattleHudManager::OnAIEvent(const AIEvent& event)
{
    if (!Hud())
        return;
    // The event's number is the elapsed seconds, which SetTimer turns into the time left.
    if (event.eventType == AIEventTypes::ON_TICK_HIT_SECOND)
        Hud()->SetTimer(event.Number());
    else if (event.eventType == AIEventTypes::DEPLOY_SUCCESSFUL)
        OnDeployed(event);
    else if (event.eventType == AIEventTypes::DEATH && !ActorManager::IsCatchingUp())
        ShowTowerDestroyed(KrelGame::Instance().Simulation().GetAgentFromID(event.agentIndex));
}

void BattleHudManager::OnDeployed(const AIEvent& event)
{
    const auto agent = KrelGame::Instance().Simulation().GetAgentFromID(event.agentIndex);
    // Clears the HUD's marker for a deployed card by the card's id. Deployments of the other team
    // have nothing to clear here.
    if (agent && agent.Team() == 0)
        Hud()->CleanUpSpawn(agent.Data().cardID);
}

// Updates the scores after the battle has caught up or gone back: towers may have fallen meanwhile, or stand again.
void BattleHudManager::OnFastUpdate(bool begins)
{
    // The event comes at the start and at the end of a fast update, and the scores are settled at
    // the end.
    if (begins || !Hud())
        return;
    // Sets the labels without pulse or popup, since these points were not scored in front of the
    // player.
    for (const KrelPlayer* side : {&KrelGame::Instance().Player(), &KrelGame::Instance().Opponent()})
        Hud()->SetScore(side->owner, side->Score(), false);
}

void BattleHudManager::ShowCallout(const std::string& text)
{
    GlobalCalloutsController::ShowCallout(
        text, {.uiPosition = GlobalCalloutsController::GetPresetPosition(GlobalCalloutsController::PresetPosition::TOP),
               .path = BattleCallouts::LONG_TEXT});
}

// Starts the music once, since a second request would restart it.
void BattleHudManager::StartMusic()
{
    // The manager is tested before the flag is set. If there is no audio yet, the flag stays false
    // and a later call can still start the music.
    if (AudioManager* audio = AudioManager::Existing(); audio && !std::exchange(hasMusicStarted, true))
        audio->PlayCurrentLevelMusic();
}

void BattleHudManager::Intro()
{
    ToggleHUD(false, true);
    // The sequence is a component added for this intro and removed in its own callback, so it must
    // not be used after Destroy.
    auto& sequence = Object().Add<BattleHudIntroSequenceController>();
    sequence.StartSequence([this, &sequence] {
        sequence.Destroy();
        GameEventsManager::Instance().BroadcastMessage(TutorialTriggers::BATTLE_CAMERA_INTRO_COMPLETE);

        // Against the bot, the clock may wait for the tutorial's opening words, which would otherwise take some of the
        // player's time.
        if (KrelGame::Instance().GameType() == GameTypes::PVP)
            return FinishIntro();
        // Against the bot the music plays during the dialogue. In a PVP match it begins with
        // GameStart, and the flag in StartMusic keeps that second call from restarting it here.
        StartMusic();
        Tzor::FTE::FtueManager::WaitForDialogEnd([living = Engine::Handle(this)] {
            if (living)
                living.Get()->FinishIntro();
        });
    });
}

void BattleHudManager::FinishIntro()
{
    introFinished = true;
    // Runs as a routine of its own, so FinishIntro returns at once while the wait goes on.
    StartRoutine(WaitForOpponent());
}

Engine::Routine BattleHudManager::WaitForOpponent()
{
    co_await Engine::Seconds(Hud() ? Hud()->waitWarningThreshold : 0);
    // Both conditions are checked after the wait, because the battle may have started or the HUD
    // may have gone in those seconds. If the state is already RUNNING, the warning must not
    // appear.
    if (Hud() && KrelGame::Instance().GameState() == KrelGame::GameStates::INTRO)
        Hud()->ToggleWaitingForOpponent(true);
}

void BattleHudManager::GameStart()
{
    StartMusic();
    Tzor::FTE::FtueManager::WaitForDialogEnd([living = Engine::Handle(this)] {
        BattleHudManager* self = living.Get();
        // The dialogue can outlast the manager or the HUD, so both are checked when it ends.
        // ToggleHUD would otherwise open a new HUD here.
        if (!self || !self->Hud())
            return;
        self->ToggleHUD(true, false);
        // Takes down the warning that WaitForOpponent may have put up.
        self->Hud()->ToggleWaitingForOpponent(false);
        self->OpenEmoteLayer();
    });
}

void BattleHudManager::OpenEmoteLayer()
{
    // A second call keeps the layer that is already there.
    if (!emoteLayer && Hud())
        emoteLayer = UIPrefabsManager::Load(Hud()->GetEmoteLayerPath(), WindowsManager::GetLayer(UILayer::DIALOGUE));
}

void BattleHudManager::ShowEmoteLayer(bool show)
{
    if (!emoteLayer)
        return;
    Engine::CanvasGroup& group = Engine::CanvasGroup::Of(*emoteLayer.Get());
    // The layer is hidden but kept, so it can come back as it was. Alpha alone would leave an
    // invisible layer that still catches touches, so its hits are switched with it.
    group.SetAlpha(show ? 1 : 0);
    group.blocksHits = show;
}

void BattleHudManager::CloseEmoteLayer()
{
    if (emoteLayer)
        WindowsManager::RemoveFromCanvas(*emoteLayer.Get());
}

void BattleHudManager::Refresh()
{
    if (Hud())
        Hud()->Refresh();
}

void BattleHudManager::IncreaseDropZone(bool left)
{
    if (Hud())
        Hud()->IncreaseDropZone(left);
}

void BattleHudManager::UpdateSpectators(int count)
{
    if (Hud())
        Hud()->UpdateSpectators(count);
}

void BattleHudManager::ShowManaGenerated(const glm::vec3& actorPosition, int amount)
{
    // The height is added in world space, before the projection, so the distance on the screen
    // follows the camera.
    BattleCallouts::ShowAt(BattleCallouts::MANA_USED, std::to_string(amount),
                           WindowsManager::SuperCamToUIRect(actorPosition + glm::vec3(0, MANA_CALLOUT_HEIGHT, 0)));
}

void BattleHudManager::CloseBattleHud()
{
    RenderGlobals::HudIsUp(false);
    if (Hud()) {
        Hud()->WindowAnimator()->autoPlay = true;
        Hud()->Close();
    }
    WindowsManager::CloseAllOnLayer(UILayer::BATTLE);
}

Engine::Routine BattleHudManager::ShowMatchOver()
{
    Tzor::FTE::FtueManager::StepAside(true); // no card can be played any more
    // The awaited object serves as the callout's completion callback. Announce calls it even if
    // the template is missing, so the routine doesn't wait forever.
    const Engine::Awaited<> shown;
    BattleCallouts::Announce(BattleCallouts::MATCH_OVER, "", shown);
    co_await shown;
}

void BattleHudManager::ShowPostBattleScreen(const MatchResponse& response)
{
    const KrelGame& game = KrelGame::Instance();
    const auto& record = game.GameData();
    // The names and guilds come from the match record, while the scores and the result come from
    // the running game. The screen can therefore open without data from the server.
    PostBattleScreenController::BattleResults results{.playerName = record.player.nickname,
                                                      .playerGuildName = record.player.guildName,
                                                      .playerGuildIcon = record.player.guildIcon,
                                                      .playerScore = game.Player().Score(),
                                                      .opponentName = record.opponent.nickname,
                                                      .opponentGuildName = record.opponent.guildName,
                                                      .opponentGuildIcon = record.opponent.guildIcon,
                                                      .opponentScore = game.Opponent().Score(),
                                                      .gameResult = game.GameResult(),
                                                      .asyncMatch = record.isAsync,
                                                      .oneTimeMatch = record.oneTimeMatch};
    // A player who only watches is neither of the two sides.
    if (const auto* own = Tzor::Client::ClientManager::Instance().UserStat(); own && !game.IsWatched()) {
        // For the player's own side, the guild in the user's stat replaces the one in the match
        // record.
        results.playerGuildName = own->guildName;
        results.playerGuildIcon = own->guildIcon;
    }
    // An empty response leaves the drops and the trophy change as they are by default.
    if (response) {
        if (response->drops)
            results.drops = Tzor::Client::Consumables::GetRewardConsumables(*Tzor::Client::Gamedata::CurrentGamedata(),
                                                                            *response->drops);
        results.trophyDelta = response->trophyDelta;
    }
    // The cast relies on both enums having the same values for the same outcomes, so a change to
    // one needs the same change in the other.
    UIPostEffectsController::matchResult = static_cast<UIPostEffectsController::MatchResult>(results.gameResult);
    if (auto* screen =
            WindowsManager::Open<PostBattleScreenController>(PostBattleScreenController::PATH, UILayer::POPUP))
        screen->Init(std::move(results), game.GameType(), [living = Engine::Handle(this)] {
            if (living)
                living.Get()->OnClickContinue();
        });
}

void BattleHudManager::OnClickContinue()
{
    // Both ways out of the battle end here, the result screen's button and the quit question of
    // the HUD.
    KrelGame::Instance().CleanUp(true);
}

// The HUD shows cards that belong to the battle, so it must be removed with the battle. The UI's root, which holds the
// HUD, would keep it.
void BattleHudManager::RemoveEverything()
{
    // Done before the early return, so that the locator doesn't keep a reference to this manager
    // in any case.
    ServiceLocator::Unregister<IBattleHud>(*this);
    // If another manager is the current one or the windows manager is already gone, the shared UI
    // below is left alone.
    if (!IsInstance() || !WindowsManager::Existing())
        return;
    CloseEmoteLayer();
    if (Hud())
        WindowsManager::RemoveFromCanvas(Hud()->Object());
    RenderGlobals::HudIsUp(false);
    WindowsManager::CloseAllOnLayer(UILayer::BATTLE);
    // Reverses the switch made in Init, so that multi-touch stays limited to battles.
    WindowsManager::SetMultiTouchEnabled(false);
}

} // namespace Krel::UI
