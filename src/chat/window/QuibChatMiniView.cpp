#include "chat/window/QuibChatMiniView.h"

#include "canvas/text/Markup.h"
#include "chat/QuibManager.h"
#include "chat/kit/text/EmojiParser.h"
#include "chat/kit/text/TextWithEmoji.h"
#include "data/player/PlayerRecords.h"
#include "engine/ComponentClass.h"
#include "foundation/Neighbour.h"
#include "foundation/text/Text.h"
#include "net/neighbours/ILanguage.h"
#include "ui/common/LocalPlayer.h"

#include <span>

namespace Krel::UI {

using Quib::UI::TextWithEmoji;

namespace {

const Engine::ComponentClasses<QuibChatMiniView> chatPreviewClasses;

constexpr size_t PREVIEW_LINES = 3;
constexpr int LONGEST_PREVIEW_TEXT = 120; // UTF-16 units; more than a line has room for

std::string PreviewText(const Quib::Message& message)
{
    if (message.body.empty() && message.Value(Quib::DataKey::TYPE) == Quib::DataType::STICKER)
        return Tzor::Trevane::Localize("ID_CHAT_STICKERS");
    const std::string* translated =
        message.translations.Find(Tzor::Client::Neighbour<Tzor::Client::ILanguage>().Locale());
    return translated ? *translated : message.body;
}

std::string Harmless(std::string_view written, int limit)
{
    return Engine::EscapeMarkup(Quib::UI::EmojiParser::ResolveNames(TextWithEmoji::Tame(written, limit)));
}

} // namespace

void QuibChatMiniView::OnEnable()
{
    QuibManager& chat = QuibManager::Instance();
    chat.PreviewChannelUpdated.Add({this, &QuibChatMiniView::Redraw});
    QuibManager::Service().onMessagesAvailable.Add({this, &QuibChatMiniView::Redraw});
    QuibManager::Service().onMessagePublished.Add({this, &QuibChatMiniView::OnMessagePublished});
    Redraw(chat.PreviewChannelId()); // with what was said while another page was shown
}

void QuibChatMiniView::OnDisable()
{
    if (QuibManager* chat = QuibManager::Existing())
        chat->PreviewChannelUpdated.RemoveAllOf(this);
    QuibManager::Service().onMessagesAvailable.RemoveAllOf(this);
    QuibManager::Service().onMessagePublished.RemoveAllOf(this);
}

// Begins with empty lines, so that a channel of one or two messages shows none of them twice.
void QuibChatMiniView::Redraw(const std::string& channelId)
{
    if (channelId != QuibManager::Instance().PreviewChannelId())
        return;
    if (!QuibManager::IsChatEnabled())
        return Object().SetActive(false);
    for (size_t line = 0; line < PREVIEW_LINES; ++line)
        AddLine({.from = "dummy", .nick = "--", .to = "---", .body = "---"});
    if (const auto channel = QuibManager::Service().GetChannel(channelId)) {
        const std::span messages(channel->Messages());
        for (const Quib::Message& message : messages.last(std::min(messages.size(), PREVIEW_LINES)))
            AddLine(message);
    }
}

void QuibChatMiniView::OnMessagePublished(const std::string& channelId, const Quib::Message& message)
{
    if (!channelId.empty() && channelId == QuibManager::Instance().PreviewChannelId())
        AddLine(message);
}

void QuibChatMiniView::AddLine(const Quib::Message& message)
{
    const std::string userId = LocalPlayer::User().id.value_or("");
    if (userId.empty() || message.from.empty() || msgLabels.size() < PREVIEW_LINES)
        return;
    for (size_t line = 1; line < PREVIEW_LINES; ++line)
        msgLabels[line - 1].Get()->SetText(msgLabels[line].Get()->Text());
    const std::string name = message.from == userId ? Tzor::Trevane::Localize("ID_CHAT_PREVIEW_YOU")
                                                    : Harmless(Tzor::Client::Model::GetDisplayName(message.nick),
                                                               TextWithEmoji::LONGEST_NAME);
    msgLabels[PREVIEW_LINES - 1].Get()->SetText(
        fmt::format("<color=#{}>{}:</color> {}", QuibManager::Instance().GetUserNickColor(message.from, message.to),
                    name, Harmless(PreviewText(message), LONGEST_PREVIEW_TEXT)));
}

} // namespace Krel::UI
