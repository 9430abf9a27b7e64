/*
 * Binds a player's card to a reusable button and decides what taps and holds on it do. Init stores
 * the card, derives the slot state from release and ownership, and builds the card view, bar and
 * label from that state; taps and holds consult it later. A press starts a routine that opens the
 * stats tooltip after a delay, and release, exit, movement or disabling ends it. While enabled,
 * the slot also listens for donations and runs Init again when its own card is concerned.
 */
#include "ui/cards/views/LoadoutSlotController.h"

#include "data/player/CardManager.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Clock.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/events/TutorialTriggers.h"
#include "foundation/text/Text.h"
#include "tutorial/FtueComponent.h"
#include "ui/cards/CardTexts.h"
#include "ui/cards/popups/CardPopups.h"
#include "ui/cards/stats/StatsTooltipController.h"
#include "ui/common/LocalPlayer.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/layout/UIUtility.h"

#include <boost/algorithm/string/case_conv.hpp>

namespace Krel::UI {

using Tzor::Trevane::GameEventsConstants;
using Tzor::Trevane::GameEventsManager;
using Tzor::Trevane::Localize;
using Tzor::Trevane::TutorialTriggers;
using Tzor::Trevane::UI::ButtonState;

static const Engine::ComponentClasses<LoadoutSlotController> cardSlotClasses;

LoadoutSlotController* LoadoutSlotController::Create(Engine::SceneObject* container, std::string_view path)
{
    auto* slot = UIPrefabsManager::Load<LoadoutSlotController>(path, container);
    if (slot)
        Tzor::Trevane::UI::UIUtility::ExpandToParent(container, &Engine::RectTransform::Of(slot->Object()));
    return slot;
}

void LoadoutSlotController::Init(UserCardPtr newCard, ISlotEventListener* listener, bool forceActive,
                                 bool tournamentView)
{
    if (!newCard)
        return;
    // An open menu belongs to the old card, so the old listener is told to close it before card
    // and slotEventListener are replaced.
    if (menuContainer && menuContainer.Get()->ChildCount() > 0)
        TellListener(nullptr);
    card = std::move(newCard);
    slotEventListener = listener;
    isForcedActive = forceActive;

    const CardModel blank;
    const CardModelPtr model = CardRules::Find(card->id);
    // Has to precede CreateConfig, which reads currentState to choose the look and the label.
    SetSlotState(StateOf(model ? *model : blank));
    UICharacterCardView::Show(characterCard, cardContainer.Get(), CreateConfig(model ? *model : blank, tournamentView));
    // A slot that showed an inactive card before is switched back to ACTIVE here when it is reused
    // for a normal one. A slot that is already interactable keeps its button state.
    if (card->shouldShowInActive || !interactable)
        SetState(card->shouldShowInActive ? ButtonState::DISABLED : ButtonState::ACTIVE);
    UpdateBar();
    MarkForTutorial();
    if (newLabel)
        newLabel.Get()->SetAlpha(CardManager::Existing() && CardManager::Instance().IsCardNew(card->id));
}

LoadoutSlotController::SlotState LoadoutSlotController::StateOf(const CardModel& model) const
{
    // Release is tested before ownership, so a card that is owned but not released still looks
    // like COMING_SOON. forceActive overrides both tests.
    if (!isForcedActive && !CardRules::IsReleased(model))
        return SlotState::COMING_SOON;
    return isForcedActive || CardRules::IsOwned(card->id) ? SlotState::OWNED : SlotState::NOT_FOUND;
}

UICharacterCardView::CharConfig LoadoutSlotController::CreateConfig(const CardModel& model, bool tournamentView) const
{
    auto config = UICharacterCardView::CharConfig::Of(model);
    if (currentState != SlotState::OWNED || card->shouldShowInActive)
        config.state = UICharacterCardView::State::INACTIVE;

    const bool hasLevel = model.cardType != CardTypes::SPECIAL;
    // The first matching case wins. The tournament level is shown even for a card that isn't
    // owned, while SPECIAL cards have no level and fall through to the later cases. The arena
    // label is only for players below the unlock: with arenaUnlock 5, a player in league 3 sees it
    // and one in league 5 gets no label.
    if (tournamentView && hasLevel)
        config.SetLabel(UICardUtility::LevelText(card->level), Localize("ID_TOURNAMENT_LEVEL"));
    else if (currentState == SlotState::COMING_SOON)
        config.SetReleaseLabel(model);
    else if (currentState == SlotState::OWNED && hasLevel)
        config.SetLabel(UICardUtility::LevelOrMaxText(card->level, model.rarity));
    else if (currentState == SlotState::NOT_FOUND && LocalPlayer::Stat().league < model.arenaUnlock)
        config.SetLabel(UICardUtility::ArenaText(model.arenaUnlock), Localize("ID_CARD_SLOT_UNLOCKSAT"));
    return config;
}

void LoadoutSlotController::MarkForTutorial()
{
    auto* target = Object().Get<Tzor::FTE::FtueComponent>();
    if (!target)
        return;
    // The template's id is saved once, because SetId overwrites it below. Without that, a reused
    // slot would pile up card ids: with the prefix SLOT_, cards a1 and b2 would give SLOT_A1 and
    // then SLOT_A1B2 instead of SLOT_B2.
    if (!tutorialPrefix)
        tutorialPrefix = target->Id();
    target->SetId(*tutorialPrefix + boost::to_upper_copy(card->id));
}

bool LoadoutSlotController::Updated(const UserCard& other) const
{
    // An empty slot counts as changed. Only id, duplicates and level are compared, so a change of
    // shouldShowInActive alone goes unnoticed.
    return !card || other.id != card->id || other.accumulated != card->accumulated || other.level != card->level;
}

void LoadoutSlotController::UpdateBar()
{
    if (card && slotProgressBar)
        slotProgressBar.Get()->Set(CardProgress::Of(*card));
}

void LoadoutSlotController::SetBarState(int currentLevel, int maxLevel, int accumulated, int required, int cost)
{
    // The caller's numbers may differ from those of the card, for instance during an animation,
    // but the overdraft still comes from the card. It matters only at the maximum level, where the
    // bar shows it in place of the required amount; without a card it is 1.
    if (slotProgressBar)
        slotProgressBar.Get()->Set(
            {currentLevel, maxLevel, accumulated, required, cost, card ? CardProgress::Of(*card).overdraft : 1});
}

void LoadoutSlotController::ToggleProgressBar(bool shown)
{
    SafeSetActive(slotProgressBar, shown);
}

void LoadoutSlotController::SetSlotState(SlotState state)
{
    currentState = state;
    // The clip restarts even if the state is the same. ToggleWiggle relies on this to leave the
    // wiggle, and OnEnable to restore the look. NONE plays the idle clip.
    if (slotAnimation)
        slotAnimation.Get()->Replay(state == SlotState::NOT_FOUND     ? "CardStateNotFound"
                                    : state == SlotState::COMING_SOON ? "CardStateComingSoon"
                                                                      : "CardStateIdle");
}

void LoadoutSlotController::ToggleWiggle(bool on)
{
    if (!on)
        SetSlotState(currentState);
    else if (slotAnimation)
        slotAnimation.Get()->Play("CardStateWiggle");
}

void LoadoutSlotController::ToggleNewsNotifications(bool on)
{
    if (newLabel)
        newLabel.Get()->SetAlpha(on);
    if (!on && card && CardManager::Existing())
        CardManager::Instance().RemoveNewCardNotificationForId(card->id);
}

void LoadoutSlotController::OnClickCard()
{
    AnswerTap(TutorialTriggers::LOADOUT_SLOT_CHARACTER_CARD_CLICKED);
}

void LoadoutSlotController::OnClickTowerCard()
{
    AnswerTap(TutorialTriggers::LOADOUT_SLOT_TOWER_CARD_CLICKED);
}

void LoadoutSlotController::AnswerTap(std::string_view event)
{
    if (!card)
        return;
    ToggleNewsNotifications(false);
    // Ownership is asked again because the card may have been won since Init set the state. It
    // also lets an owned card that is shown as COMING_SOON reach the listener.
    if (currentState == SlotState::OWNED || CardRules::IsOwned(card->id)) {
        TellListener(this);
    } else if (currentState == SlotState::COMING_SOON) {
        CardPopups::ShowCallout(Localize("ID_CARD_SLOT_AVAILABLESOON"));
    } else {
        // Closes a menu that may be open on another slot before the info popup appears.
        TellListener(nullptr);
        CardPopups::ShowInfo(card);
    }
    // Sent after the tap has been handled, whichever branch was taken.
    GameEventsManager::Instance().BroadcastMessage(event);
}

void LoadoutSlotController::TellListener(LoadoutSlotController* selected) const
{
    // The handle is weak, so once the listener is destroyed taps are simply not reported.
    if (ISlotEventListener* listener = slotEventListener.Get())
        listener->OnClickSlot(selected);
}

void LoadoutSlotController::OnPointerDown(Engine::PointerEvent& event)
{
    ButtonBaseController::OnPointerDown(event);
    // The check on holding keeps a second finger from starting a second routine on the same slot.
    if (!card || !interactable || IsLocked() || currentState != SlotState::OWNED || holding.IsRunning())
        return;
    if (CardModelPtr model = CardRules::Find(card->id); model && !model->statsToShowPreview.empty())
        holding = StartRoutine(ShowStatsWhileHeld(std::move(model)));
}

void LoadoutSlotController::OnPointerUp(Engine::PointerEvent& event)
{
    ButtonBaseController::OnPointerUp(event);
    CloseTooltip();
}

void LoadoutSlotController::OnPointerExit(Engine::PointerEvent& event)
{
    ButtonBaseController::OnPointerExit(event);
    CloseTooltip();
}

Engine::Routine LoadoutSlotController::ShowStatsWhileHeld(CardModelPtr model)
{
    const glm::vec3 place = Object().WorldPosition();
    // Ends the hold as soon as the slot moves, as when the list scrolls under the finger. Time is
    // added after each frame: with a threshold of 1 and frames of 0.4 seconds, the checks see 0,
    // 0.4, 0.8 and 1.2, and the last one opens the tooltip.
    for (double held = 0; Object().WorldPosition() == place; held += Engine::Clock::Instance().FrameTime()) {
        // While a tooltip is open no other is loaded. As held stays above the threshold, a tooltip
        // closed by something else comes back if the hold continues.
        if (held > holdTooltipThreshold && !StatsTooltipController::TooltipOpen())
            statsTooltip = StatsTooltipController::ShowPreview(model, card->level, Object(), tooltipYOffset,
                                                               UILayer::DIALOGUE); // above a popup that shows this slot
        co_await Engine::NextFrame();
    }
    CloseTooltip();
}

void LoadoutSlotController::CloseTooltip()
{
    holding.Stop();
    // HideStatsTooltip closes whatever tooltip is current, so it is called only while the one this
    // slot opened still exists. Otherwise one slot could close the tooltip of another.
    if (statsTooltip)
        StatsTooltipController::HideStatsTooltip();
}

void LoadoutSlotController::OnEnable()
{
    GameEventsManager::Instance().RegisterListener(GameEventsConstants::ON_CARD_DONATED,
                                                   {this, &LoadoutSlotController::OnCardDonated});
    // Before the first Init the state is NONE, which gives the idle clip.
    SetSlotState(currentState);
}

void LoadoutSlotController::OnDisable()
{
    ButtonBaseController::OnDisable();
    GameEventsManager::Instance().UnregisterListener(GameEventsConstants::ON_CARD_DONATED,
                                                     {this, &LoadoutSlotController::OnCardDonated});
    // Covers a slot that is hidden while a finger still holds it.
    CloseTooltip();
}

void LoadoutSlotController::OnCardDonated(const std::any& payload)
{
    const auto* id = std::any_cast<std::string>(&payload);
    // A payload of another type gives a null id and is ignored. If the manager returns no card,
    // Init leaves the slot unchanged.
    if (id && card && *id == card->id && CardManager::Existing())
        Init(CardManager::Instance().GetUserCardById(*id), slotEventListener.Get(), isForcedActive);
}

} // namespace Krel::UI
