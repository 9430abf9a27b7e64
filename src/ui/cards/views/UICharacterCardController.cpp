/*
 * Turns a card id and a level into a picture in the cell's container, and answers taps on it. Init
 * looks the card up, stores it with the level and the conditions, and hands a config to
 * UICharacterCardView::Show. OnClick and OpenPopup work from what Init stored, so they do nothing
 * until it has found a card.
 */
#include "ui/cards/views/UICharacterCardController.h"

#include "data/gamedata/Cards.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/events/TutorialTriggers.h"
#include "foundation/text/Text.h"
#include "ui/cards/CardTexts.h"
#include "ui/cards/popups/CardPopups.h"
#include "ui/common/LocalPlayer.h"
#include "ui/framework/UIPrefabsManager.h"

namespace Krel::UI {

using Tzor::Trevane::Localize;

static const Engine::ComponentClasses<UICharacterCardController> cardCellClasses;

static constexpr char ANIM_CELL_IN[] = "CardCellIn";

void UICharacterCardController::Init(const std::string& cardId, int level, ActiveCondition activeCondition,
                                     bool blockPopupForLockedCards, bool blockPopupForReleaseDateCards,
                                     bool abreviateText)
{
    if (cardId.empty()) {
        if (!characterCard && !emptyCard)
            emptyCard = UIPrefabsManager::Load("Krel/Cards/EmptyCard", cardContainer.Get());
        return;
    }
    CardModelPtr found = CardRules::Find(cardId);
    // The lookup goes into a local first, so a failure returns before the shown card or its
    // settings are touched.
    if (!found)
        return Engine::LogError("############ {}", cardId);
    // ClearCard also resets `card`, so it must run before the new card is stored. A card view that
    // is already there is kept, and Show gives it the new config.
    if (emptyCard)
        ClearCard();
    card = std::move(found);
    cardLevel = level;
    isActive = std::move(activeCondition);
    blocksLocked = blockPopupForLockedCards;
    blocksReleaseDate = blockPopupForReleaseDateCards;

    auto config = UICharacterCardView::CharConfig::Of(*card);
    if (!(isActive ? isActive(*card) : CardRules::IsOwned(cardId)))
        config.state = UICharacterCardView::State::INACTIVE;
    if (CardRules::IsReleased(*card))
        config.SetLabel(LevelLabel(abreviateText));
    else
        config.SetReleaseLabel(*card);
    UICharacterCardView::Show(characterCard, cardContainer.Get(), config);
}

// An empty result hides the label, because SetLabel shows it only for a main text that isn't
// empty. Level 0 therefore gives no label.
std::string UICharacterCardController::LevelLabel(bool abreviate) const
{
    if (card->cardType == CardTypes::SPECIAL || cardLevel < 1)
        return {};
    return abreviate ? UICardUtility::ShortLevelText(cardLevel)
                     : UICardUtility::LevelOrMaxText(cardLevel, card->rarity);
}

void UICharacterCardController::InitWithIntro(const std::string& cardId, int level, ActiveCondition activeCondition,
                                              bool blockPopupForLockedCards, bool blockPopupForReleaseDateCards,
                                              bool abreviateText)
{
    // Here an unknown id leaves the cell without a card, as the old one is gone before Init looks
    // the new one up.
    ClearCard();
    Init(cardId, level, std::move(activeCondition), blockPopupForLockedCards, blockPopupForReleaseDateCards,
         abreviateText);
    if (cellAnim)
        cellAnim.Get()->Replay(ANIM_CELL_IN);
}

void UICharacterCardController::ResetCellAnim()
{
    if (const Engine::ClipState* intro = cellAnim ? cellAnim.Get()->State(ANIM_CELL_IN) : nullptr) {
        cellAnim.Get()->Stop();
        // Sampling the clip at its full length puts the objects where the finished intro would
        // have left them.
        intro->clip->Sample(cellAnim.Get()->Object(), intro->Length());
    }
}

void UICharacterCardController::ClearCard()
{
    if (characterCard)
        characterCard.Get()->Object().Destroy();
    if (emptyCard)
        emptyCard.Get()->Destroy();
    card = nullptr;
}

void UICharacterCardController::OnClick()
{
    if (!card)
        return;
    const bool isReleased = CardRules::IsReleased(*card);
    const bool hasDate = GetAvailableType(*card) == Tzor::Client::Gamedata::AvailableType::RELEASE_DATE;
    // An unreleased card without a date gets the callout even if nothing is blocked. For a card
    // that isn't owned, with arenaUnlock 3 and blocksLocked set, league 2 gives the second
    // callout, while league 3 opens the popup.
    if (!isReleased && (!hasDate || blocksReleaseDate))
        CardPopups::ShowCallout(Tzor::Trevane::Localize("ID_CARD_SLOT_AVAILABLESOON"));
    else if (isReleased && blocksLocked && !CardRules::IsOwned(card->id) &&
             LocalPlayer::Stat().league < card->arenaUnlock)
        CardPopups::ShowCallout(Localize("ID_2_3_1_CALLOUT_CARD_FOUND_IN_LEAGUE", {std::to_string(card->arenaUnlock)}));
    else
        OpenPopup();
    // Sent after a callout as well as after a popup, but not for a cell without a card.
    Tzor::Trevane::GameEventsManager::Instance().BroadcastMessage(
        Tzor::Trevane::TutorialTriggers::LOADOUT_SLOT_CHARACTER_CARD_CLICKED);
}

void UICharacterCardController::OpenPopup()
{
    // A level below 1, which has no label in the cell, is passed on as 1.
    if (card)
        CardPopups::ShowInfo(card, std::max(cardLevel, 1), !isActive || isActive(*card));
}

} // namespace Krel::UI
