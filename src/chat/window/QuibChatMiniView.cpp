/*
 * Treats the labels as a short scrolling list, where the newest message enters at the bottom.
 * Redraw refills the list from the messages stored in the channel, while OnMessagePublished adds
 * one line for a message that has just come; both ignore channels other than the preview's. The
 * listeners last from OnEnable to OnDisable, so OnEnable redraws to catch up.
 */
#include "chat/window/QuibChatMiniView.h"

#include "chat/MessageTexts.h"
#include "chat/QuibManager.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "ui/common/LocalPlayer.h"

#include <span>

namespace Krel::UI {

namespace {

const Engine::ComponentClasses<QuibChatMiniView> chatPreviewClasses;

constexpr size_t PREVIEW_LINES = 3;
constexpr int LONGEST_PREVIEW_TEXT = 120; // UTF-16 units; more than a line has room for

} // namespace

void QuibChatMiniView::OnEnable()
{
    QuibManager& chat = QuibManager::Instance();
    chat.PreviewChannelUpdated.Add({this, &QuibChatMiniView::Redraw});
    QuibManager::Service().onMessagesAvailable.Add({this, &QuibChatMiniView::Redraw});
    QuibManager::Service().onMessagePublished.Add({this, &QuibChatMiniView::OnMessagePublished});
    Redraw(chat.PreviewChannelId()); // with the messages that came while another page was shown
}

void QuibChatMiniView::OnDisable()
{
    // Existing may give null, and then there is no manager to remove the listener from.
    if (QuibManager* chat = QuibManager::Existing())
        chat->PreviewChannelUpdated.RemoveAllOf(this);
    QuibManager::Service().onMessagesAvailable.RemoveAllOf(this);
    QuibManager::Service().onMessagePublished.RemoveAllOf(this);
}

// Fills all lines with dashes first. Otherwise, in a channel with only one or two messages, the upper lines would still
// show what was there before.
void QuibChatMiniView::Redraw(const std::string& channelId)
{
    if (channelId != QuibManager::Instance().PreviewChannelId())
        return;
    if (!QuibManager::IsChatEnabled())
        return Object().SetActive(false);
    // The sender can't be left empty here, since AddLine skips a message without one.
    for (size_t line = 0; line < PREVIEW_LINES; ++line)
        AddLine({.from = "dummy", .nick = "--", .to = "---", .body = "---"});
    if (const auto channel = QuibManager::Service().GetChannel(channelId)) {
        const std::span messages(channel->Messages());
        // Of five messages the last three are taken. With two, the top line keeps its dashes and
        // the two messages stand below.
        for (const Quib::Message& message : messages.last(std::min(messages.size(), PREVIEW_LINES)))
            AddLine(message);
    }
}

void QuibChatMiniView::OnMessagePublished(const std::string& channelId, const Quib::Message& message)
{
    // Two empty ids don't count as a match.
    if (!channelId.empty() && channelId == QuibManager::Instance().PreviewChannelId())
        AddLine(message);
}

void QuibChatMiniView::AddLine(const Quib::Message& message)
{
    const std::string userId = LocalPlayer::User().id.value_or("");
    // The size is checked here because the lines below index the first three labels directly.
    if (userId.empty() || message.from.empty() || msgLabels.size() < PREVIEW_LINES)
        return;
    // Goes from the top down, so each text is read before it is overwritten: A, B, C and a new D
    // become B, C, D.
    for (size_t line = 1; line < PREVIEW_LINES; ++line)
        msgLabels[line - 1].Get()->SetText(msgLabels[line].Get()->Text());
    const std::string name =
        message.from == userId ? Tzor::Trevane::Localize("ID_CHAT_PREVIEW_YOU") : MessageTexts::Nickname(message);
    msgLabels[PREVIEW_LINES - 1].Get()->SetText(MessageTexts::InSendersColor(message, name + ':') + ' ' +
                                                MessageTexts::Summary(message, LONGEST_PREVIEW_TEXT));
}

} // namespace Krel::UI
