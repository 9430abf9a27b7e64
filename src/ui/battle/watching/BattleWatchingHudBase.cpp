/*
 * Passes what happens in a watched battle on to the panel of the side it concerns. Init sets up
 * the base, both panels and then the view buttons; after that, updates arrive either as calls with
 * a player tag or as simulation events, whose team is first turned into a tag. What a panel does
 * with them is up to its subclass.
 */
#include "ui/battle/watching/BattleWatchingHudBase.h"

#include "arena/BattleStage.h"
#include "battle/game/KrelGame.h"
#include "simulation/data/AIConfig.h"

namespace Krel::UI {

using Tzor::Simulation::AIEventTypes;

void BattleWatchedSideController::Init(PlayerTags owner, const UserInfoController::Config& info,
                                       const CardData* ability, int startMana)
{
    playerInfo.Get()->Init(info);
    // The bar's callback brings no amount, so the lambda reads the current mana from the bar.
    manaBarController.Get()->Init(owner, startMana, [this] { OnManaUpdate(manaBarController.Get()->CurrentMana()); });
    // The cards must come before the first OnManaUpdate, because a replay's panel passes the mana
    // on to the hand that InitCards sets up.
    InitCards(owner, ability);
    OnManaUpdate(startMana);
}

BattleWatchedSideController& BattleWatchingHudBase::Side(PlayerTags side) const
{
    return *(side == PlayerTags::PLAYER ? playerHud : opponentHud).Get();
}

void BattleWatchingHudBase::Init(const Setup& setup)
{
    BattleHudController::Init(setup);
    KrelGame::Instance().onAIEvent.Add({this, &BattleWatchingHudBase::OnAIEvent});
    const auto init = [&](PlayerTags side, const UserInfoController::Config& info,
                          const std::optional<CardData>& ability) {
        Side(side).Init(side, info, ability ? &*ability : nullptr, setup.startMana);
    };
    // A spectated side keeps the pointer to its ability card, so the cards come from GetHudSetup
    // and not from the argument, which may not outlive this call.
    init(PlayerTags::PLAYER, setup.playerInfo, GetHudSetup().playerAbilityCard);
    init(PlayerTags::OPPONENT, setup.opponentInfo, GetHudSetup().opponentAbilityCard);
    // ViewActions is virtual, so a replay adds its pause and speed functions here. Its ChangeSpeed
    // is then called at once with the first speed.
    viewControls.Get()->Init(ViewActions());
}

BattleHudViewControls::Config BattleWatchingHudBase::ViewActions()
{
    return {.onClose = [this] { OnClickQuit(); }, .onChangeCamera = [] { BattleStage::Instance().ChangeReplayCam(); }};
}

void BattleWatchingHudBase::UpdateMana(const ManaUpdateConfig& config)
{
    BattleHudController::UpdateMana(config);
    Side(config.owner).UpdateMana(config);
}

void BattleWatchingHudBase::UpdateLoadout()
{
    playerHud.Get()->UpdateLoadout();
    opponentHud.Get()->UpdateLoadout();
}

void BattleWatchingHudBase::AddNextCardToLoadoutQueue(PlayerTags owner, const CardData* card, float cooldownSeconds)
{
    Side(owner).AddNextCardToLoadoutQueue(card, cooldownSeconds);
}

void BattleWatchingHudBase::OnIntroSequenceComplete()
{
    playerHud.Get()->PlayLoadoutIntro();
    opponentHud.Get()->PlayLoadoutIntro();
}

void BattleWatchingHudBase::ToggleTrophies(bool enable)
{
    playerHud.Get()->ToggleTrophies(enable);
    opponentHud.Get()->ToggleTrophies(enable);
}

void BattleWatchingHudBase::OnAIEvent(const Tzor::Simulation::AIEvent& event)
{
    // Team 0 is the player's side, and any other number counts as the opponent's.
    const auto sideOf = [](int team) { return team == 0 ? PlayerTags::PLAYER : PlayerTags::OPPONENT; };
    if (event.eventType == AIEventTypes::ACTIVATE_SPECIAL) {
        // This event names only an agent, so the side comes from that agent's team. If the
        // simulation no longer finds the agent, the event is ignored.
        if (const auto tower = KrelGame::Instance().Simulation().GetAgentFromID(event.agentIndex))
            Side(sideOf(tower.Team())).ActivateSpecial();
    } else if (event.eventType == AIEventTypes::CARD_USED) {
        // The variant holds a pointer, so get_if returns a pointer to a pointer, or null if the
        // event carries another kind of argument.
        if (const auto* use = std::get_if<const Tzor::Simulation::AIConfig_UseCard*>(&event.arg))
            Side(sideOf((*use)->team)).OnPlayerCardUsed((*use)->cardId, 1);
    }
}

} // namespace Krel::UI
