/*
 * Lets a new player choose one card from a short list in the game data and then reveals it as a
 * treasure. SetUpCardViews fills selectableCardModels, whose index is also the index of the slot
 * and of the button. OnClickSlot shows the details of one card, and OnClickConfirm asks for
 * confirmation. Choose then sends the card to the server, and OnChosen closes the window and opens
 * the reveal.
 */
#include "ui/hub/tutorial/FteChooseCardController.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/ConstantWrapper.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/events/TutorialTriggers.h"
#include "foundation/text/Text.h"
#include "net/client/ClientManager.h"
#include "net/services/PlayerServices.h"
#include "ui/cards/CardTexts.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/popups/Alert.h"
#include "ui/framework/text/RichTextExtension.h"
#include "ui/store/reveal/TreasureRevealController.h"

#include <boost/algorithm/string/split.hpp>

namespace Tzor::FTE {

using namespace Krel::UI;
using Trevane::GameEventsManager;
using Trevane::Localize;
using Trevane::TutorialTriggers;
using Trevane::UI::ButtonState;
using ::UI::RichTextExtension;

static const Engine::ComponentClasses<FteChooseCardController> chooseCardClass;

void FteChooseCardController::OnStart()
{
    WindowController::OnStart();
    SetUpCardViews();
    // The first card is selected from the start. If no models were loaded, the call does nothing.
    OnClickSlot(0);
}

void FteChooseCardController::SetUpCardViews()
{
    std::vector<std::string> ids;
    boost::split(ids, Client::Gamedata::ConstantWrapper().GetFTEChooseCardIds(), [](char c) { return c == ','; });
    // The list must name exactly one card for each slot. With three slots, "a,b" gives two ids,
    // and no models are loaded.
    if (ids.size() != selectableCards.size())
        return;
    // Unknown ids are left out and later cards move up. If the second of three is unknown, the
    // models fill slots 0 and 1, and button 2 is hidden below.
    for (const std::string& id : ids)
        if (CardModelPtr model = CardRules::Find(id))
            selectableCardModels.push_back(std::move(model));

    for (size_t index = 0; index < selectableCardModels.size(); ++index) {
        Engine::Handle<UICharacterCardView> view;
        UICharacterCardView::Show(view, selectableCards[index].Get(),
                                  UICharacterCardView::CharConfig::Of(*selectableCardModels[index]));
    }
    for (int index = 0; const auto& button : cardButtons) {
        SafeSetActive(button, index < std::ssize(selectableCardModels));
        // The index is captured by value, so each button keeps its own slot after the loop has
        // moved on.
        if (button)
            button.Get()->onClick.Add({this, [this, index] { OnClickSlot(index); }});
        ++index;
    }
}

void FteChooseCardController::OnClickSlot(int index)
{
    // A tap on the selected card changes nothing, so its views aren't built again.
    if (index < 0 || index >= std::ssize(selectableCardModels) || index == selectedIndex)
        return;
    selectedIndex = index;
    const CardModelPtr& model = selectableCardModels[index];
    UICharacterCardView::Show(selectedCardView, selectedCard.Get(), UICharacterCardView::CharConfig::Of(*model));
    RichTextExtension::Text(unitNameText, UICardUtility::GetLocalizedName(*model));
    // The key is made from the card's id: "knight" gives "ID_KNIGHT_DESC_FTE".
    RichTextExtension::Text(descriptionText, Localize("ID_" + Trevane::ToUpper(model->id) + "_DESC_FTE"));
    RichTextExtension::Text(unitTypeText, UICardUtility::GetLocalizedCardType(model->cardType));
    if (statsDisplay)
        statsDisplay.Get()->SetStats(model, 1, {.displayType = StatInfoUtility::StatsDisplayType::FTE});
    // The counter advances inside the condition, even for a null button, so the later buttons
    // still match their slots.
    for (int each = 0; const auto& button : cardButtons)
        if (const bool isSelected = each++ == index; button)
            button.Get()->SetState(isSelected ? ButtonState::SELECTED : ButtonState::ACTIVE);
}

void FteChooseCardController::OnClickConfirm()
{
    // A negative index means that no card is selected, and there is nothing to confirm.
    if (selectedIndex < 0)
        return;
    const CardModelPtr& model = selectableCardModels[selectedIndex];
    // The id is copied, so the card named in the alert is the one sent, whatever is selected by
    // then. The handle covers a window that closes before the answer.
    const auto choose = [self = Engine::Handle(this), id = model->id] {
        if (self)
            self.Get()->Choose(id);
    };
    Alert::Show({.title = Localize("ID_FTE_CHOOSEANEPIC_TITLE"),
                 .message = Localize("ID_FTE_CHOOSEANEPIC_BODY", {UICardUtility::GetLocalizedName(*model)}),
                 .windowActions = {choose},
                 .buttonInfo = {Localize("ID_BUTTON_CONFIRM")},
                 .uiLayer = UILayer::POPUP});
}

void FteChooseCardController::Choose(const std::string& cardId)
{
    // The reveal waits for the server's answer, so the player sees the card only after the choice
    // is accepted.
    Client::ClientManager::Instance().Get<Client::UserSettingsService>().FTEChooseCard(
        cardId, choosing.Expect([this, cardId] { OnChosen(cardId); }));
}

void FteChooseCardController::OnChosen(const std::string& cardId)
{
    const Client::Gamedata::ConstantWrapper constants;
    const std::string chestId = constants.GetFTEChooseCardChest();
    // The configuration holds copies and its callback captures nothing, so it doesn't depend on
    // this window, which closes before the reveal opens.
    const TreasureRevealConfig reveal{
        .treasures = {{.type = Client::Consumables::Types::CARD,
                       .key = cardId,
                       .quantity = constants.GetFTEChooseCardAmount()}},
        .onComplete =
            [] { GameEventsManager::Instance().BroadcastMessage(TutorialTriggers::FTE_CHOOSE_CARD_REVEAL_COMPLETE); },
        .chestId = chestId.empty() ? "silver" : chestId};
    Close();
    // This event marks the choice and is sent before the reveal opens. The one in onComplete
    // follows when the reveal has ended.
    GameEventsManager::Instance().BroadcastMessage(TutorialTriggers::FTE_CHOOSE_CARD_COMPLETE);
    TreasureRevealController::Open(reveal);
}

} // namespace Tzor::FTE
