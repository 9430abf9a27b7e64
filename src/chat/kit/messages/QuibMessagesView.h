#pragma once
// The messages of one channel. It follows the service's events while it is enabled, keeps the newest message in view
// unless the player reads older ones, and loads older messages when the player pulls the list down. However many events
// come, it redraws once, at the end of the frame. Templates use the piece `quib_messages`.

#include "chat/kit/ChatService.h"
#include "chat/kit/QuibBaseComponent.h"
#include "chat/kit/messages/IQuibCustomMessageCellView.h"
#include "chat/kit/messages/MessageOrder.h"
#include "chat/kit/widgets/QuibSpinnerComponent.h"
#include "chat/kit/widgets/QuibTooltipComponent.h"
#include "engine/scene/Template.h"
#include "ui/framework/lists/CustomScrollRect.h"
#include "ui/framework/lists/ListStatus.h"

namespace Quib::UI {

class QuibMessageCellView;

class QuibMessagesView : public QuibBaseComponent, public Tzor::Trevane::UI::ICustomScrollRectDataSource
{
public:
    using CellModel = Model::QuibMessageCellModel;

    enum ChatCellViewType
    {
        YOURS_MESSAGE_ACTION = 0,
        THEIRS_MESSAGE_ACTION = 1,
        DATE_HEADER = 3,
    };

    bool enableHistoryFetch = false;
    bool showMessageTranslation = false; // applies to cells that are filled from now on
    bool resetScroll = false;            // if set, jumps to the newest row once the player isn't reading older ones
    bool isDirty = false;                // if set, all cells are refilled at the end of the frame

    // Called when the player has tapped the name over another player's message. The listener fills the menu by
    // SetupMenu. The message is valid only during the call.
    Engine::Listeners<const CellModel&, QuibTooltipComponent&> onUserNameClick;

    void Setup(bool enableFetchHistory, bool showTranslation);
    void SetCustomDataSource(IQuibCustomMessageCellViewDataSource* source) { customSource = source; }
    void SetChannel(std::string_view channelId); // shows nothing if the service doesn't hold the channel
    void Reset();

    // Adds a message to the shown channel, or updates its row: the player's own post is first added as PENDING, then
    // updated to SENT.
    // - groupRefresh: an update isn't drawn until the next redraw (isDirty)
    // - hardRefresh: jumps to a new row at once
    // - updateOnly: adds no row
    void AddAction(const CellModel& model, bool groupRefresh = false, bool hardRefresh = false,
                   bool updateOnly = false);
    void AddMessage(const CellModel& model) { AddAction(model); }

    void LoadChat(bool scrollDown);      // reads the channel again; with scrollDown, the list follows new messages
    void LoadChatAsync(bool scrollDown); // like LoadChat, and jumps to the newest row at the end of the frame

    void OnScrollIndicator();
    void OnRetry(); // subscribes again to a channel that has failed

    void HideMenu(); // the menu on a nickname

    const MessageOrder& Rows() const { return rows; }
    int GetItemCount() const override { return rows.Count(); }
    int GetItemType(int index) const override;
    Engine::SceneObject* GetListItem(int index, int itemType, Engine::SceneObject* object) override;

    template <class F> static void Fields(F& f)
    {
        QuibBaseComponent::Fields(f);
        f("scrollRect", &QuibMessagesView::scrollRect);
        f("optionsMenu", &QuibMessagesView::optionsMenu);
        f("spinner", &QuibMessagesView::spinner);
        f("scrollIndicator", &QuibMessagesView::scrollIndicator);
        f("listStatus", &QuibMessagesView::listStatus);
        f.Method("OnRetry", &QuibMessagesView::OnRetry);
        f.Method("OnScrollIndicator", &QuibMessagesView::OnScrollIndicator);
    }

private:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnLateUpdate() override;

    Tzor::Trevane::UI::CustomScrollRect& List() const { return *scrollRect.Get(); }
    bool Shows(std::string_view channelId) const { return channel && channel->Id() == channelId; }
    void SetUserScroll(bool value);
    void SetFetching(bool value);
    void ShowStatus();
    bool ShowOlderMessages();

    void OnMessage(const std::string& channelId, const Message& message);
    void OnMessageDeleted(const std::string& channelId, const Message& message);
    void OnMessagesAvailable(const std::string& channelId);

    void OnScrollValueChanged(glm::vec2);
    void OnScrolledByPlayer();
    void FetchRoomHistory();
    void OnTranslateToggleClicked(int row);
    void OnCellNickClicked(const CellModel& model, QuibMessageCellView& cell);

    Engine::Handle<Tzor::Trevane::UI::CustomScrollRect> scrollRect; // must be set; the handles below may be empty
    Engine::Handle<QuibTooltipComponent> optionsMenu;
    Engine::Handle<QuibSpinnerComponent> spinner;
    Engine::Handle<Engine::SceneObject> scrollIndicator;
    Engine::Handle<Krel::UI::ListStatus> listStatus;

    std::map<int, std::shared_ptr<Engine::Template>> cellTemplates; // the templates of the cells, by ChatCellViewType
    Engine::Handle<IQuibCustomMessageCellViewDataSource> customSource;
    ChatService::ChannelPtr channel;
    MessageOrder rows;
    std::string userId;
    int fetchNumber = 0;     // differs for each fetch of older messages, so that the end of an earlier fetch is ignored
    bool userScroll = false; // the player has scrolled away from the end
    bool pointerDown = false;
    bool isFetchHistoryInProgress = false;
};

} // namespace Quib::UI
