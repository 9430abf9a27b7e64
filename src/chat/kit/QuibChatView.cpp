/*
 * Joins the header, the channel list, the messages and the input into one chat window. Choosing a
 * channel in the list points the other parts at it, and whatever the input sends is posted to the
 * channel selected at that moment. A post appears in the message list at once and is marked as
 * sent when the service confirms it. The header, the input and the sticker panel take room from
 * the messages, so whatever changes one of them must end in FitMessages.
 */
#include "chat/kit/QuibChatView.h"

#include "animation/Tween.h"
#include "chat/QuibManager.h"
#include "chat/kit/MessageTimes.h"
#include "data/guild/GuildTexts.h"
#include "engine/Log.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Clock.h"
#include "ui/common/LocalPlayer.h"
#include "ui/framework/layout/UIUtility.h"

#include <boost/algorithm/string/trim.hpp>

namespace Quib::UI {

namespace {

const Engine::ComponentClasses<QuibChatView> chatViewClasses;

constexpr float SLIDE_SECONDS = 0.25f;

} // namespace

void QuibChatView::OnCreate()
{
    MessagesView().Setup(true, true);
}

void QuibChatView::OnEnable()
{
    QuibBaseComponent::OnEnable();
    InputView().OnSendMessage.Add({this, &QuibChatView::PostText});
    InputView().OnSendData.Add({this, &QuibChatView::PostData});
    ChannelsView().OnChannelSelected.Add({this, &QuibChatView::OnChannelSelected});
    headerView.Get()->OnChannel.Add({this, &QuibChatView::OnChannelButton});
    headerView.Get()->OnClose.Add({this, &QuibChatView::CloseChannelListAtOnce});
    // The selection may have changed while this view wasn't listening, so the handler is run by
    // hand with the current channel, which may be null.
    OnChannelSelected(ChannelsView().CurrentSelectedChannel());
    InputView().ClearText();
}

void QuibChatView::OnDisable()
{
    QuibBaseComponent::OnDisable();
    InputView().OnSendMessage.RemoveAllOf(this);
    InputView().OnSendData.RemoveAllOf(this);
    ChannelsView().OnChannelSelected.RemoveAllOf(this);
    headerView.Get()->OnChannel.RemoveAllOf(this);
    headerView.Get()->OnClose.RemoveAllOf(this);
}

void QuibChatView::OnConnectionStateChange(bool isConnected)
{
    Engine::LogInfo("the chat is {}", isConnected ? "connected" : "disconnected");
}

void QuibChatView::SetShowHeaderView(bool shown)
{
    showHeaderView = shown;
    headerView.Get()->SetVisibility(shown);
    FitMessages();
}

void QuibChatView::SetShowInput(bool shown)
{
    SafeSetActive(inputView, shown);
    // Must come after the input is switched on or off: this leads to FitMessages, which leaves
    // room for the input only while it is active.
    ShowStickers(false);
}

void QuibChatView::SetCustomDataViewSource(IQuibCustomMessageCellViewDataSource* source)
{
    MessagesView().SetCustomDataSource(source);
}

void QuibChatView::Reset()
{
    headerView.Get()->Reset();
    ChannelsView().Reset();
    // Resetting the channel list doesn't call OnChannelSelected, so the messages have to be
    // emptied here.
    MessagesView().Reset();
    InputView().ClearText();
    ShowStickers(false);
    CloseChannelListAtOnce();
}

void QuibChatView::OnChannelSelected(const ChannelPtr& channel)
{
    ShowStickers(false);
    // Without a channel only the messages are emptied; the header's title and the input's channel
    // stay as they are.
    if (!channel)
        return MessagesView().Reset();
    MessagesView().SetChannel(channel->Id());
    headerView.Get()->SetTitleText(channel->Name());
    InputView().SetChannel(channel->Id());
}

void QuibChatView::PostText(const std::string& typed)
{
    ShowStickers(false);
    const ChannelPtr channel = ChannelsView().CurrentSelectedChannel();
    // Trimmed and checked before the prefix is added, so that blank input is dropped instead of
    // being posted as a bare prefix.
    std::string text = boost::trim_copy(typed);
    if (text.empty() || !channel)
        return;
    if (const std::string prefix = Krel::QuibManager::Instance().GetChannelMessagePrefixs(channel->Id());
        !prefix.empty())
        text = prefix + ' ' + text;

    // One reading of the clock serves as the id, the creation time and the CLIENT_ID of the post,
    // so the three agree.
    const int64_t now = Utils::Now();
    MessageData data;
    data.emplace_back(DataKey::CLIENT_ID, std::to_string(now));
    const auto& stat = Krel::LocalPlayer::Stat();
    // A channel whose id is the player's guild id is the guild's own, and only there does the post
    // carry the player's status in the guild.
    if (stat.guildId == channel->Id())
        data.emplace_back(DataKey::GUILD_USER_STATUS, GetGuildUserStatusName(stat.guildUserStatus));
    Publish(*channel, now, text, data);
}

void QuibChatView::PostData(const MessageData& picked)
{
    const ChannelPtr channel = ChannelsView().CurrentSelectedChannel();
    if (!channel)
        return;
    const int64_t now = Utils::Now();
    MessageData data = picked;
    data.emplace_back(DataKey::CLIENT_ID, std::to_string(now));
    // Picked data goes out with an empty body, which is how onAnswer tells it from typed text.
    Publish(*channel, now, {}, data);
}

void QuibChatView::Publish(const QuibChannel& channel, int64_t now, const std::string& body, const MessageData& data)
{
    ChatService& service = ChatService::Instance();
    const Session& session = service.CurrentSession();
    const Message post{.id = now,
                       .from = session.userId,
                       .nick = session.userName,
                       .to = channel.Id(),
                       .body = body,
                       .data = data,
                       .created = now};
    // Shown before the request is made, so the player needn't wait for the server.
    MessagesView().AddAction(Model::QuibMessageCellModel(post));

    // The answer may come after this view is gone, so the callback has its own copy of the post
    // and a handle to the list, which it checks before use.
    const auto onAnswer = [post, list = messagesView](const Error& error) {
        if (error)
            return Engine::LogWarning("a chat message wasn't posted: {}", error->reason);
        // The same post with the same id is added again, this time in the state SENT.
        if (list)
            list.Get()->AddAction(Model::QuibMessageCellModel(post, Model::QuibChatCellDeliveryState::SENT));
        // A post without text is tracked by its data written out as pairs, without the CLIENT_ID,
        // which is merely a timestamp.
        ChatService::Instance().TrackTextMessage(
            post.to, post.body.empty() ? Utils::GetDictionaryToString(post.data, DataKey::CLIENT_ID) : post.body,
            post.nick);
    };
    service.Publish({.channelId = channel.Id(),
                     .body = body,
                     .data = data,
                     .filter = channel.Meta().filterContent,
                     .persist = channel.Meta().persistMessages},
                    onAnswer);
}

void QuibChatView::OnChannelButton()
{
    // Flips the flag, on which the target below depends, and cancels a slide that is still
    // running.
    ShowChannelList(!isChannelListVisible);
    // Starts from where the slider is now and not from an end position, so a tap in the middle of
    // a slide turns it round without a jump.
    const float from = slider.Get()->AnchoredPosition().x;
    const float to = isChannelListVisible ? ChannelsView().GetRect().Size().x : 0;
    Engine::Tween::Value(slider.Get()->Object(), from, to, SLIDE_SECONDS, [moved = slider.Get()](float x) {
        moved->SetAnchoredPosition({x, 0});
    }).With(Engine::Ease::OUT_CUBIC);
    ShowStickers(false);
}

void QuibChatView::CloseChannelListAtOnce()
{
    ShowChannelList(false);
    // Set after ShowChannelList has cancelled the slide, which would otherwise go on moving the
    // slider away from 0.
    slider.Get()->SetAnchoredPosition({0, 0});
}

void QuibChatView::ShowChannelList(bool shown)
{
    isChannelListVisible = shown;
    SafeSetActive(blocker, shown);
    MessagesView().HideMenu();
    Engine::Tween::CancelAll(slider.Get()->Object());
}

void QuibChatView::OnStickerButton()
{
    ShowStickers(!isStickerVisible);
}

void QuibChatView::ShowStickers(bool shown)
{
    isStickerVisible = shown;
    // Lifts the input by the height of the panel, to make room for the stickers below it.
    // FitMessages reads this position, so it has to be called afterwards.
    InputView().GetRect().SetAnchoredPosition({0, shown ? STICKER_PANEL_HEIGHT : 0});
    FitMessages();
    if (!shown)
        return InputView().CloseStickers();
    MessagesView().resetScroll = true;
    InputView().LoadView();
}

void QuibChatView::FitMessages()
{
    const Engine::RectTransform& input = InputView().GetRect();
    const float top = showHeaderView ? headerView.Get()->GetRect().Size().y : 0;
    // The position counts as well as the height: an input 80 high that is lifted by 300 takes 380
    // from the bottom.
    const float bottom = input.Object().IsActiveSelf() ? input.Size().y + input.AnchoredPosition().y : 0;
    Engine::RectTransform& messages = MessagesView().GetRect();
    // The size delta is relative to the parent's height, if the anchors span it: a top of 100 and
    // a bottom of 80 give -180, so the messages are 180 lower than the parent.
    messages.SetSizeDelta({messages.SizeDelta().x, -top - bottom});
    // The position is that of the pivot, so it depends on where the pivot lies. With a top of 100
    // and a bottom of 80, a pivot of 0 gives 80, a pivot of 1 gives -100, and 0.5 gives -10, the
    // middle of the free space.
    messages.SetAnchoredPosition({messages.AnchoredPosition().x, std::lerp(bottom, -top, messages.Pivot().y)});
}

} // namespace Quib::UI
