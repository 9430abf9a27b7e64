#pragma once
// The whole chat panel: a header, the list of channels that slides in from the left, the messages and the input. It
// publishes what the player writes or picks to the selected channel, and shows a copy of it at once; the copy of a post
// that the service refuses stays pending. Its owner adds the channels and selects one.

#include "chat/kit/QuibChannelsView.h"
#include "chat/kit/QuibHeaderView.h"
#include "chat/kit/input/QuibInputView.h"
#include "chat/kit/messages/QuibMessagesView.h"

namespace Quib::UI {

class QuibChatView : public QuibBaseComponent
{
public:
    static constexpr float STICKER_PANEL_HEIGHT = 180; // canvas units; the panel hangs below the input view

    Engine::Event<>& onClose() const { return headerView.Get()->OnClose; }
    auto& onUserNick() const { return MessagesView().onUserNameClick; }
    QuibChannelsView& ChannelsView() const { return *channelsView.Get(); }
    QuibMessagesView& MessagesView() const { return *messagesView.Get(); }
    QuibInputView& InputView() const { return *inputView.Get(); }
    bool IsChannelListVisible() const { return isChannelListVisible; }

    // These are for a window that embeds the view. This game's window shows the header with both buttons.
    void SetShowChannelsButton(bool shown) { headerView.Get()->SetChannelButtonVisibility(shown); }
    void SetShowCloseButton(bool shown) { headerView.Get()->SetCloseButtonVisibility(shown); }
    void SetShowHeaderView(bool shown);

    void SetShowInput(bool shown);
    void SetEnableFetchHistory(bool enable) { MessagesView().enableHistoryFetch = enable; }
    void SetShowMessageTranslation(bool shown) { MessagesView().showMessageTranslation = shown; }
    void SetCustomDataViewSource(IQuibCustomMessageCellViewDataSource* source);

    void AddChannel(const std::string& channelId, bool select) { ChannelsView().AddChannel(channelId, select); }
    void RemoveChannel(const std::string& channelId) { ChannelsView().RemoveChannel(channelId); }
    bool SetCurrentChannel(const std::string& channelId) { return ChannelsView().SetChannel(channelId); }
    void Reset();

    // Each button opens its part of the view, or closes it.
    void OnChannelButton();
    void OnStickerButton();

    template <class F> static void Fields(F& f)
    {
        QuibBaseComponent::Fields(f);
        f("headerView", &QuibChatView::headerView);
        f("channelsView", &QuibChatView::channelsView);
        f("messagesView", &QuibChatView::messagesView);
        f("inputView", &QuibChatView::inputView);
        f("slider", &QuibChatView::slider);
        f("blocker", &QuibChatView::blocker);
        f.Method("OnChannelButton", &QuibChatView::OnChannelButton);
        f.Method("OnStickerButton", &QuibChatView::OnStickerButton);
    }

private:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnConnectionStateChange(bool isConnected) override;

    void OnChannelSelected(const ChannelPtr& channel);
    void PostText(const std::string& typed);
    void PostData(const MessageData& picked);
    void Publish(const QuibChannel& channel, int64_t now, const std::string& body, const MessageData& data);

    void ShowChannelList(bool shown);
    void CloseChannelListAtOnce();
    void ShowStickers(bool shown);
    void FitMessages();

    // The template sets all of these, so none of them is null.
    Engine::Handle<QuibHeaderView> headerView;
    Engine::Handle<QuibChannelsView> channelsView;
    Engine::Handle<QuibMessagesView> messagesView; // fills the room between the header and the input
    Engine::Handle<QuibInputView> inputView;
    Engine::Handle<Engine::RectTransform> slider; // moves right by the width of the channel list
    Engine::Handle<Engine::SceneObject> blocker;  // covers the messages while the list of channels is open

    bool showHeaderView = true;
    bool isChannelListVisible = false;
    bool isStickerVisible = false;
};

} // namespace Quib::UI
