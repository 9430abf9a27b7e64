/*
 * Fills in what towers and abilities have of their own in the popup: the card's picture with its
 * label, the arena text and the tournament switch, which a SPECIAL card lacks.
 */
#include "ui/cards/popups/TowerInfoPopupController.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "ui/cards/CardTexts.h"
#include "ui/framework/text/RichTextExtension.h"

namespace Krel::UI {

static const Engine::ComponentClasses<TowerInfoPopupController> towerInfoClasses;

void TowerInfoPopupController::ShowOwnParts(int level)
{
    const bool isTower = model->cardType == CardTypes::TOWER;
    auto config = UICharacterCardView::CharConfig::Of(*model);
    config.SetLabel(isTower ? UICardUtility::LevelText(level) : "",
                    tournamentView ? Tzor::Trevane::Localize("ID_TOURNAMENT_LEVEL") : "");
    // This replaces the state that came from the model, so it has to happen before Show gets the
    // config.
    if (!CardRules::IsOwned(card->id))
        config.state = UICharacterCardView::State::INACTIVE;
    UICharacterCardView::Show(cardView, cardContainer.Get(), config);
    ::UI::RichTextExtension::Text(arenaText, UICardUtility::ArenaText(model->arenaUnlock));
    SafeSetActive(tournamentToggle, model->cardType != CardTypes::SPECIAL);
}

} // namespace Krel::UI
