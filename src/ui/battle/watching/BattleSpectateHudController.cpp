/*
 * Shows spectators the cards of each side as they are played. A side's panel fills a tray with
 * face-down slots, brings them in one by one and turns one over for each new card, while a special
 * card goes to the ability slot instead. Cheers go to the spectate service, and the routine that
 * then runs the button animations also blocks further cheers until it ends.
 */
#include "ui/battle/watching/BattleSpectateHudController.h"

#include "animation/AnimatorExtension.h"
#include "battle/game/KrelGame.h"
#include "canvas/CanvasGroup.h"
#include "data/gamedata/Gamedata.h"
#include "data/gamedata/TableLookup.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/ConstantWrapper.h"
#include "foundation/CurrentGamedata.h"
#include "net/client/ClientManager.h"
#include "net/match/SpectateService.h"
#include "ui/battle/hud/BattleCallouts.h"
#include "ui/framework/UIPrefabsManager.h"

namespace Krel::UI {

static const Engine::ComponentClasses<BattleSpectateHudController, BattleSpectatePlayerHudController,
                                      BattleSpectateCardSlotController>
    spectateHudClasses;

void BattleSpectateCardSlotController::Init()
{
    picture.Get()->Show(nullptr);
    Engine::CanvasGroup::Of(Object()).SetAlpha(0);
}

void BattleSpectateCardSlotController::PlayIntro()
{
    Engine::CanvasGroup::Of(Object()).SetAlpha(1);
    // The flag is set when the clip has finished, not when it starts, so RevealCard can tell
    // whether the slot is still on its way in.
    StartRoutine(Tzor::Trevane::AnimatorExtension::PlayWithCallback(slotAnimation, "BtnLoadoutSlotSwapIn",
                                                                    [this] { introPlayed = true; }));
}

void BattleSpectateCardSlotController::RevealCard(CardData card)
{
    cardData = std::move(card);
    picture.Get()->Show(Card());
    picture.Get()->SetLit(true);
    // The face is already up at this point. Before the intro has ended, or during catching up, the
    // card changes without the reveal clip and the callout; otherwise a card that costs 4 shows
    // "-4" above it.
    if (!introPlayed || ActorManager::IsCatchingUp())
        return;
    slotAnimation.Get()->Replay("BtnLoadoutSlotSpectateReveal");
    BattleCallouts::ShowAt(BattleCallouts::MANA_USED, fmt::format("-{}", cardData->model->cost),
                           BattleCallouts::PlaceOf(Object()) + glm::vec2(0, manaUsedOffset));
}

void BattleSpectatePlayerHudController::InitCards(PlayerTags owner, const CardData* abilityCard)
{
    // A slot that fails to load is left out, so the tray can be shorter than MAX_CARD_COUNT.
    for (int i = 0; i < Tzor::Simulation::AICardLoadout::MAX_CARD_COUNT; ++i)
        if (auto* slot = UIPrefabsManager::Load<BattleSpectateCardSlotController>("Krel/Cards/SpectateCardSlot",
                                                                                  cardsContainer.Get())) {
            slot->Init();
            trayCards.push_back(slot);
        }

    ability = abilityCard;
    specialCard.Get()->Object().SetActive(ability != nullptr);
    // The slot gets its cooldown and owner here, but the ability's card is first handed to
    // ShowCard in ActivateSpecial.
    specialCard.Get()->DisableInputFunctionality();
    if (ability)
        specialCard.Get()->Init(nullptr, ability->model->cooldown, {}, owner);
}

Engine::Routine BattleSpectatePlayerHudController::LayOutCards()
{
    // The slots start 0.2 seconds apart, so the fourth starts 0.6 seconds after the first. The
    // tray must not change while this waits between slots; InitCards fills it beforehand.
    for (BattleSpectateCardSlotController* slot : trayCards) {
        slot->PlayIntro();
        co_await Engine::Seconds(0.2);
    }
}

bool BattleSpectatePlayerHudController::CardWasRevealed(const std::string& cardId) const
{
    return std::ranges::any_of(trayCards,
                               [&](const auto* slot) { return slot->Card() && slot->Card()->model->id == cardId; });
}

void BattleSpectatePlayerHudController::OnPlayerCardUsed(const std::string& cardId, int level)
{
    const auto gamedata = Tzor::Client::Gamedata::CurrentGamedata();
    const auto model = Tzor::Client::Gamedata::Keep(gamedata, FindByPK(gamedata->cards, cardId));
    // A card that is already face up keeps its slot when it is played again. Towers and unknown
    // ids never take one.
    if (!model || model->cardType == GameplayCommon::CardTypes::TOWER || CardWasRevealed(cardId) || trayCards.empty())
        return;
    if (model->cardType == GameplayCommon::CardTypes::SPECIAL)
        return ActivateSpecial();
    // Finds the first slot whose Card() is null. If two of three slots are face up, the third is
    // turned over; if all are, the new card replaces the one in the first slot.
    const auto faceDown = std::ranges::find(trayCards, nullptr, &BattleSpectateCardSlotController::Card);
    BattleSpectateCardSlotController* slot = faceDown == trayCards.end() ? trayCards.front() : *faceDown;
    slot->RevealCard(CardData(KrelGame::Instance().Simulation().GameDataProvider(), model, level));
}

void BattleSpectatePlayerHudController::ActivateSpecial()
{
    specialCard.Get()->ShowCard(ability);
    specialCard.Get()->PlayAbilityUsed();
}

void BattleSpectateHudController::UpdateCardsRevealed(PlayerTags side, const std::vector<std::string>& cardIds)
{
    // Uses the same path as a live play, so an id that is already in the tray changes nothing. The
    // list carries no levels, hence the 1.
    for (const std::string& id : cardIds)
        Side(side).OnPlayerCardUsed(id, 1);
}

void BattleSpectateHudController::Cheer(PlayerTags side)
{
    // A click during the rest is dropped: nothing is sent, and the wait doesn't start again.
    if (rest.IsRunning())
        return;
    Tzor::Client::ClientManager::Instance().Get<Tzor::Client::SpectateService>().SendCheer(
        KrelGame::Instance().GetPlayerByTag(side).slot);
    rest = StartRoutine(Rest(side));
}

Engine::Routine BattleSpectateHudController::Rest(PlayerTags cheered)
{
    // After a cheer for the home side, its button plays the "use" clip and the away button the
    // "hide" clip. Both come back together after the cooldown from the game data.
    const bool isHome = cheered == PlayerTags::PLAYER;
    cheerHomeAnim.Get()->Play(isHome ? "BtnBaseCheerUse" : "BtnBaseCheerHide");
    cheerAwayAnim.Get()->Play(isHome ? "BtnBaseCheerHide" : "BtnBaseCheerUse");
    co_await Engine::Seconds(Tzor::Client::Gamedata::ConstantWrapper().GetSpectatorCheerCooldown());
    cheerHomeAnim.Get()->Play("BtnBaseCheerShow");
    cheerAwayAnim.Get()->Play("BtnBaseCheerShow");
}

} // namespace Krel::UI
