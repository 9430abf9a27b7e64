/*
 * Fills the cells of the message list from the rows that it shares with the list. SetData stores
 * the row, sets the time and clears custom content, then each subclass adds its own text and
 * marks. SetCustomData may follow to put a view in place of the text. Taps are passed on to
 * listeners, and a toggled translation is kept in the row, not in the cell.
 */
#include "chat/kit/messages/QuibMessageCells.h"

#include "chat/MessageTexts.h"
#include "chat/QuibManager.h"
#include "chat/kit/MessageTimes.h"
#include "chat/kit/messages/IQuibCustomMessageCellView.h"
#include "data/guild/GuildTexts.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "ui/framework/layout/UIUtility.h"

namespace Quib::UI {

using Model::QuibChatCellDeliveryState;
using Tzor::Trevane::Localize;
using Tzor::Trevane::UI::ExtensionMethods::SafeSetActive;

static const Engine::ComponentClasses<QuibMessageDateHeaderCellView, QuibMessageUserCellView, QuibMessageOtherCellView>
    quibMessageCellClasses;

// Overrides must call this before they read the model, and must not use their own argument
// afterwards, as it has been moved from.
void QuibMessageCellView::SetData(Row shown, bool)
{
    model = std::move(shown);
    if (timeLabel)
        timeLabel.Get()->SetText(Utils::GetTimeOfDay(model->created));
    ClearCustomNode(false);
}

// Call this after SetData, which would destroy the view again.
void QuibMessageCellView::SetCustomData(Engine::RectTransform* view)
{
    if (!customNode)
        return;
    // Has to happen before the view is attached, since it destroys all children of the node.
    ClearCustomNode(true);
    if (!view)
        return;
    view->Object().SetParent(customNode.Get(), Engine::Placement::LOCAL);
    if (auto* custom = view->Object().Get<IQuibCustomMessageCellView>())
        custom->LoadView();
}

void QuibMessageCellView::ClearCustomNode(bool isShown) const
{
    if (customNode)
        customNode.Get()->DestroyChildren();
    // The background and the text are the counterpart of the custom node: either they are active
    // or it is.
    SafeSetActive(backgroundImage, !isShown);
    SafeSetActive(customNode, isShown);
    SafeSetActive(messageLabel, !isShown);
}

void QuibMessageCellView::ShowMessage(std::string_view written) const
{
    if (messageLabel)
        messageLabel.Get()->SetPlayerText(written);
}

void QuibMessageDateHeaderCellView::SetData(Row shown, bool appTranslationEnabled)
{
    QuibMessageCellView::SetData(std::move(shown), appTranslationEnabled);
    ShowMessage(Utils::GetFormattedTimeForUnixTimeStamp(model->created, true, false));
}

void QuibMessageUserCellView::SetData(Row shown, bool appTranslationEnabled)
{
    QuibMessageCellView::SetData(std::move(shown), appTranslationEnabled);
    ShowMessage(model->body);
    // A pending message has neither mark. SENT shows the first and PUBLISHED only the second.
    SafeSetActive(sentStatusImage, model->deliveryState == QuibChatCellDeliveryState::SENT);
    SafeSetActive(deliveryStatusImage, model->IsPublished());
}

void QuibMessageOtherCellView::SetData(Row shown, bool appTranslationEnabled)
{
    QuibMessageCellView::SetData(std::move(shown), appTranslationEnabled);
    ShowMessage(model->GetActiveMessage());
    if (nickLabel)
        nickLabel.Get()->SetText(NickText());
    if (translateToggleNode)
        translateToggleNode.Get()->Configure(model->translationState);
    // This only hides the toggle. The row's translation is shown even if the toggle is off.
    SafeSetActive(translateToggleNode, appTranslationEnabled);
}

std::string QuibMessageOtherCellView::NickText() const
{
    const Krel::QuibManager& manager = Krel::QuibManager::Instance();
    if (manager.IsProfessorMessage(*model))
        return Localize("ID_LEAVE_GUILD_INFO_FROM");

    std::string tag;
    // A guild rank takes precedence, so a moderator who has one is shown with the rank alone.
    if (const auto rank = manager.GetGuildUserStatus(*model))
        tag = Tzor::Client::Model::GetLocalizedGuildUserStatus(*rank);
    else if (manager.IsUserModerator(model->from, model->to))
        tag = Localize("ID_CHAT_USER_ROLE_1");

    const std::string text = Krel::MessageTexts::InSendersColor(*model, Krel::MessageTexts::Nickname(*model));
    // With a role, the result is the coloured name, four spaces and the role in size 8; otherwise
    // just the name.
    return tag.empty() ? text : fmt::format("{}    <size=8>{}</size>", text, tag);
}

void QuibMessageOtherCellView::OnClickNick()
{
    // The local copy keeps the row alive during the call, even if the listener causes this cell to
    // be filled with another row.
    if (const Row row = model)
        onNickClick.Call(*row, *this);
}

void QuibMessageOtherCellView::OnClickTranslate()
{
    if (!model)
        return;
    // Changes the shared row, so the choice is still there when the row is shown in another cell.
    model->ToggleTranslationState();
    ShowMessage(model->GetActiveMessage());
    Engine::Listener<int>(onTranslateToggle).Call(rowNumber); // a copy, since the call replaces onTranslateToggle
}

} // namespace Quib::UI
