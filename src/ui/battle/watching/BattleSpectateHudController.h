#pragma once
// The HUD of a match that others are fighting. Spectators can cheer for either side. They can't see the hands: each
// side's cards are face down until they have been played.

#include "ui/battle/hand/BattleHudLoadoutAbilitySlot.h"
#include "ui/battle/watching/BattleWatchingHudBase.h"

namespace Krel::UI {

// One card of a side's deck. Invisible until its intro.
class BattleSpectateCardSlotController : public Engine::Component
{
public:
    void Init();
    void PlayIntro();
    void RevealCard(CardData card);
    const CardData* Card() const { return cardData ? &*cardData : nullptr; } // null while the card lies face down

    template <class F> static void Fields(F& f)
    {
        f("picture", &BattleSpectateCardSlotController::picture);
        f("card", &BattleSpectateCardSlotController::slotAnimation);
        f("manaUsedOffset", &BattleSpectateCardSlotController::manaUsedOffset);
    }

private:
    Engine::Handle<ManaShadedCard> picture;
    Engine::Handle<Engine::ClipPlayer> slotAnimation;
    float manaUsedOffset = 0; // canvas units from the card up to the callout for its mana

    std::optional<CardData> cardData;
    bool introPlayed = false;
};

class BattleSpectatePlayerHudController : public BattleWatchedSideController
{
public:
    void PlayLoadoutIntro() override { StartRoutine(LayOutCards()); }
    void DecreaseAbilityTimer(int ticks) override { specialCard.Get()->DecreaseTimer(ticks); }
    void OnPlayerCardUsed(const std::string& cardId, int level) override;
    void ActivateSpecial() override;
    bool CardWasRevealed(const std::string& cardId) const;

    template <class F> static void Fields(F& f)
    {
        BattleWatchedSideController::Fields(f);
        f("ability", &BattleSpectatePlayerHudController::specialCard);
        f("cards", &BattleSpectatePlayerHudController::cardsContainer);
    }

private:
    void InitCards(PlayerTags owner, const CardData* abilityCard) override;
    Engine::Routine LayOutCards();

    Engine::Handle<BattleHudLoadoutAbilitySlot> specialCard;
    Engine::Handle<Engine::SceneObject> cardsContainer;

    std::vector<BattleSpectateCardSlotController*> trayCards; // the side's slots, below this object in the tree
    const CardData* ability = nullptr;
};

class BattleSpectateHudController : public BattleWatchingHudBase
{
public:
    // After a cheer, the buttons for both sides are disabled for some seconds.
    void CheerHome() { Cheer(PlayerTags::PLAYER); }
    void CheerAway() { Cheer(PlayerTags::OPPONENT); }

    // For a server that tells a late spectator only the ids of the cards played so far. This game's server sends the
    // plays themselves.
    void UpdateCardsRevealed(PlayerTags side, const std::vector<std::string>& cardIds);
    const char* GetEmoteLayerPath() const override { return "Krel/1.0_Battle/Emotes/EmotesLayer_Spectate"; }

    template <class F> static void Fields(F& f)
    {
        BattleWatchingHudBase::Fields(f);
        f("cheerHome", &BattleSpectateHudController::cheerHomeAnim);
        f("cheerAway", &BattleSpectateHudController::cheerAwayAnim);
        f.Method("CheerHome", &BattleSpectateHudController::CheerHome);
        f.Method("CheerAway", &BattleSpectateHudController::CheerAway);
    }

private:
    void Cheer(PlayerTags side);
    Engine::Routine Rest(PlayerTags cheered);

    Engine::Handle<Engine::ClipPlayer> cheerHomeAnim;
    Engine::Handle<Engine::ClipPlayer> cheerAwayAnim;
    Engine::RoutineHandle rest;
};

} // namespace Krel::UI
