/*
 * Runs the card draft as a loop of pick, wait and new offer. Init shows the deck drafted so far
 * and the offered cards, and a click on a card sends the pick to TournamentManager while its
 * animation plays. The reply and the end of the animation both lead to OnCardSelectionComplete,
 * and whichever comes second moves on. SetUpCardOptions then either fills the same card objects
 * with the next offer or hands control back through onComplete. From the pick until shortly after
 * the next offer, inputBlock holds off input.
 */
#include "ui/events/tournaments/TournamentCardSelectController.h"

#include "animation/AnimatorExtension.h"
#include "audio/AudioManager.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "ui/cards/CardTexts.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/windows/LoadingLayerController.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Krel::UI {

using Tzor::Trevane::Localize;

namespace AnimatorExtension = Tzor::Trevane::AnimatorExtension;

static const Engine::ComponentClasses<TournamentCardController, TournamentCardSelectController> tournamentDraftClasses;

void TournamentCardController::Init(std::string cardId, std::function<void(const std::string&)> select,
                                    std::function<void()> animComplete)
{
    card = std::move(cardId);
    onSelect = std::move(select);
    onAnimComplete = std::move(animComplete);

    const CardModelPtr model = CardRules::Find(card);
    // The object still shows the card of the last offer. If the rules don't know the new id, the
    // view stays cleared and the name becomes empty.
    cardView.Get()->ClearCard();
    cardName.Get()->SetText(model ? UICardUtility::GetLocalizedName(*model) : "");
    if (model)
        cardView.Get()->Init(card, CardRules::TournamentLevel(model->rarity), UICharacterCardController::AlwaysActive,
                             false, false, true);
    // Puts the object back at the start of the selected clip, since an earlier pick may have left
    // it at the end.
    AnimatorExtension::SampleAtTime(anim.Get(), ANIM_SELECTED, 0);
    if (Object().IsActive())
        anim.Get()->Replay(ANIM_INTRO);
}

void TournamentCardController::OnClickCard()
{
    // This comes before the animation starts, because OnCardSelected sets the flag that the end of
    // the animation clears. The other way round, an animation that ended at once would leave the
    // flag set and the draft would wait for it.
    onSelect(card);
    AudioManager::PlayIdFromAudioBank("ui_click");
    AudioManager::PlayIdFromAudioBank("ui_cardfly");
    StartRoutine(AnimatorExtension::PlayWithCallback(anim, ANIM_SELECTED, onAnimComplete));
}

void TournamentCardSelectController::Init(std::function<void()> complete)
{
    const auto tournament = TournamentManager::Instance().Tournament();
    // Leaves before the callback is stored, so complete is not called in this case.
    if (!tournament || tournament->draftCardOptions.empty())
        return;
    onComplete = std::move(complete);
    if (const TournamentDataPtr data = FindTournamentData(tournament->activeTournamentId)) {
        tournamentName.Get()->SetText(Tzor::Trevane::Localize(data->nameLocId));
        ShowTournamentIcons(*data, icon, bgIcon);
    }
    // The deck goes first, because SetUpCardOptions may call onComplete, which destroys this
    // screen.
    SetUpCurrentDeck(*tournament);
    SetUpCardOptions(*tournament);
}

// A card's animation never ends if the page is left meanwhile, so it counts as over when the page is opened again.
void TournamentCardSelectController::OnEnable()
{
    // If the reply is still outstanding, this just clears the flag, and the reply moves the draft
    // on later.
    if (waitingForSelectCardAnim)
        CallAfter(0, &TournamentCardSelectController::OnCardSelectedAnimComplete);
}

void TournamentCardSelectController::OnDisable()
{
    // Lets go of the input at once when the page is left, without waiting for AllowInput.
    inputBlock.reset();
}

void TournamentCardSelectController::SetUpCardOptions(const Tournament& tournament)
{
    const std::vector<std::string>& options = tournament.draftCardOptions;
    if (tournament.completed || options.empty() || CountDrafted(tournament) >= GetDraftSize()) {
        // Taking the callback out of the member means it is called once at most. The local copy
        // also stays alive while the call destroys this object, so nothing after it may touch a
        // member.
        if (const auto complete = std::exchange(onComplete, nullptr))
            complete();
        return;
    }
    // Makes just the cards that are lacking: with 2 objects and 3 options, one is loaded. The
    // counter goes up even if a load fails, so the loop ends, and the next offer tries again.
    for (size_t made = cardControllers.size(); made < options.size(); ++made)
        if (auto* card =
                UIPrefabsManager::Load<TournamentCardController>(TournamentCardController::PATH, cardContainer.Get()))
            cardControllers.emplace_back(card);
    for (size_t index = 0; index < cardControllers.size(); ++index) {
        // Objects beyond the offer are hidden and kept for later. A card must be active before its
        // Init, which plays the intro just for active objects.
        SafeSetActive(cardControllers[index], index < options.size());
        if (index < options.size())
            cardControllers[index].Get()->Init(
                options[index], [this](const std::string& id) { OnCardSelected(id); },
                [this] { OnCardSelectedAnimComplete(); });
    }
}

void TournamentCardSelectController::SetUpCurrentDeck(const Tournament& tournament)
{
    ShowDraftedDeck(*deckController.Get(), tournament);
    // With a draft size of 8 and 3 cards drafted, 5 are left. The lower limit keeps a deck that is
    // larger than the draft size from showing a negative number.
    const int left = std::max(0, GetDraftSize() - CountDrafted(tournament));
    cardsLeftText.Get()->SetText(Localize("ID_DRAFT_CARDS_REMAINING", {std::to_string(left)}));
}

void TournamentCardSelectController::OnCardSelected(const std::string& cardId)
{
    if (selectCard.IsWaiting())
        return;
    // Set before the request goes out, so that even an immediate reply has to wait for the
    // animation.
    waitingForSelectCardAnim = true;
    inputBlock = WindowsManager::Instance()->LoadingLayer()->Hold(LoadingViewType::INVISIBLE);
    const auto onDrafted = [this] {
        SetUpCurrentDeck(*TournamentManager::Instance().Tournament());
        OnCardSelectionComplete();
    };
    // A failed request takes the same way on, but leaves the deck display alone. The options are
    // then set up again from the manager's tournament.
    TournamentManager::Instance().DraftCard(
        cardId, selectCard.Expect(onDrafted, [this](const auto&) { OnCardSelectionComplete(); }));
}

void TournamentCardSelectController::OnCardSelectedAnimComplete()
{
    waitingForSelectCardAnim = false;
    OnCardSelectionComplete();
}

void TournamentCardSelectController::OnCardSelectionComplete()
{
    // Both the reply and the animation get here. If the reply comes first, the flag is still set
    // and this returns; the end of the animation then clears the flag and passes.
    if (selectCard.IsWaiting() || waitingForSelectCardAnim)
        return;
    // Scheduled before the next offer is set up, because that step can end the screen.
    CallAfter(0.5, &TournamentCardSelectController::AllowInput);
    SetUpCardOptions(*TournamentManager::Instance().Tournament());
}

} // namespace Krel::UI
