/*
 * Fills the parts that the card popups share and leaves the rest to the derived class. ShowCard
 * stores the card and its model, and Refresh draws everything from them, so switching to the
 * tournament view takes just a flag and another Refresh. ShowOwnParts is called in the middle,
 * after the shared texts and before the final hiding.
 */
#include "ui/cards/popups/CardInfoPopupBase.h"

#include "ui/cards/CardTexts.h"
#include "ui/framework/text/RichTextExtension.h"

namespace Krel::UI {

using Tzor::Trevane::UI::ButtonState;
using ::UI::RichTextExtension;

void CardInfoPopupBase::ShowCard(UserCardPtr shown, CardPopups::CardAction useAction)
{
    card = std::move(shown);
    model = card ? CardRules::Find(card->id) : nullptr;
    onUse = std::move(useAction);
    Refresh();
}

void CardInfoPopupBase::Refresh()
{
    // A model implies a card, so past this check neither is null.
    if (!model)
        return;
    const int level = tournamentView ? CardRules::TournamentLevel(model->rarity) : card->level;
    RichTextExtension::Text(unitNameText, tournamentView ? UICardUtility::GetTournamentName(*model)
                                                         : UICardUtility::GetLocalizedName(*model));
    RichTextExtension::Text(descriptionText, UICardUtility::GetLocalizedDescription(*model));
    if (tournamentToggle)
        tournamentToggle.Get()->SetState(tournamentView ? ButtonState::SELECTED : ButtonState::ACTIVE);

    // The row is shown first and judged last, once ShowOwnParts and SetNotFound have settled which
    // of its buttons remain.
    SafeSetActive(buttons, true);
    SafeSetActive(useButton, onUse && !tournamentView && !CardRules::IsEquipped(card->id));
    ShowOwnParts(level);
    if (!CardRules::IsOwned(card->id))
        SetNotFound();
    if (Engine::SceneObject* row = buttons.Get())
        row->SetActive(std::ranges::any_of(row->Children(), &Engine::SceneObject::IsActiveSelf));
    if (statsDisplay)
        statsDisplay.Get()->SetStats(model, level, {.upgradePreview = PreviewsUpgrade()});
}

void CardInfoPopupBase::OnClickUse()
{
    if (onUse)
        onUse(card);
    Close();
}

void CardInfoPopupBase::ToggleTournamentMode()
{
    tournamentView = !tournamentView;
    Refresh();
}

} // namespace Krel::UI
