/*
 * Shows the messages of one channel in a scrolling list that follows new messages until the player
 * scrolls away from the end. Events of the chat service change the rows and set isDirty or
 * resetScroll, and OnLateUpdate turns these into a single refresh or jump, however many messages
 * came in the frame. The list then asks GetItemType and GetListItem for its cells. When older
 * messages arrive on the player's request, the rows are rebuilt around the message being read.
 */
#include "chat/kit/messages/QuibMessagesView.h"

#include "chat/MessageTexts.h"
#include "chat/QuibManager.h"
#include "chat/kit/MessageTimes.h"
#include "chat/kit/messages/QuibMessageCells.h"
#include "engine/scene/ComponentClass.h"
#include "ui/framework/layout/UIUtility.h"

namespace Quib::UI {

using Model::QuibChatCellDeliveryState;
using Model::QuibChatCellType;
using Tzor::Trevane::UI::ExtensionMethods::SafeSetActive;

static const Engine::ComponentClasses<QuibMessagesView> quibMessagesViewClasses;

namespace {

constexpr float NEAR_THE_END = 22;    // canvas units from the list's end; nearer to it, the list follows new messages
constexpr float MENU_BELOW_CELL = 22; // canvas units from the top of the cell down to the menu

} // namespace

void QuibMessagesView::OnCreate()
{
    cellTemplates = {{YOURS_MESSAGE_ACTION, Utils::LoadPrefabs("MessageCells/UserCell")},
                     {THEIRS_MESSAGE_ACTION, Utils::LoadPrefabs("MessageCells/OtherCell")},
                     {DATE_HEADER, Utils::LoadPrefabs("MessageCells/DateHeaderCell")}};

    auto& list = List();
    list.pullDirection = Tzor::Trevane::UI::PullDirection::UP;
    list.onValueChanged.Add({this, &QuibMessagesView::OnScrollValueChanged});
    list.onWheel.Add({this, &QuibMessagesView::OnScrolledByPlayer});
    list.onPullToRefresh.Add({this, &QuibMessagesView::FetchRoomHistory});
    list.onPointerUp.Add({this, [this] { pointerDown = false; }});
    list.onPointerDown.Add({this, [this] { pointerDown = true; }});
    list.onPointerDown.Add({this, &QuibMessagesView::HideMenu});
    // The menu is placed once, at the position of a cell, and doesn't follow it when a new size
    // moves the cells.
    Engine::RectTransform::Of(list.Object()).onResized.Add({this, &QuibMessagesView::HideMenu});
}

void QuibMessagesView::OnEnable()
{
    QuibBaseComponent::OnEnable();
    ChatService& service = ChatService::Instance();
    // Both events can share a handler, because AddAction updates the row of a known message and
    // appends an unknown one.
    service.onMessagePublished.Add({this, &QuibMessagesView::OnMessage});
    service.onMessageUpdated.Add({this, &QuibMessagesView::OnMessage});
    service.onMessageDeleted.Add({this, &QuibMessagesView::OnMessageDeleted});
    service.onMessagesAvailable.Add({this, &QuibMessagesView::OnMessagesAvailable});
    service.onChannelFailed.Add({this, [this](const std::string&) { ShowStatus(); }});
}

void QuibMessagesView::OnDisable()
{
    QuibBaseComponent::OnDisable();
    ChatService& service = ChatService::Instance();
    for (auto* event : {&service.onMessagePublished, &service.onMessageUpdated, &service.onMessageDeleted})
        event->RemoveAllOf(this);
    service.onMessagesAvailable.RemoveAllOf(this);
    service.onChannelFailed.RemoveAllOf(this);
    // The release of the pointer may go unnoticed while the view is disabled. If the flag stayed
    // set, later movements of the list would count as the player's.
    pointerDown = false;
}

// GoToLastScrollItem refreshes the rows too, so a jump needs no RefreshContent.
void QuibMessagesView::OnLateUpdate()
{
    // While the player reads older messages, resetScroll stays set and the jump waits until
    // userScroll is cleared.
    const bool jumps = resetScroll && !userScroll && rows.Count() > 0;
    // If the list can't be initialized yet, the flags stay set and the next frame tries again.
    if ((!jumps && !isDirty) || !List().Initialize(this))
        return;
    if (jumps) {
        List().StopMovement();
        List().GoToLastScrollItem();
        resetScroll = false;
    } else {
        List().RefreshContent();
    }
    isDirty = false;
    ShowStatus();
}

void QuibMessagesView::ShowStatus()
{
    using enum Krel::UI::ListStatus::State;
    // Indexed by the channel's state, so the order must match QuibChannel::State, and a state
    // added there needs an entry here.
    constexpr std::array BY_CHANNEL_STATE{WAITING, EMPTY, FAILED};
    const bool isOpen = channel && !channel->IsBanned();
    ShowListStatus(listStatus, rows.Count() > 0,
                   isOpen ? BY_CHANNEL_STATE[static_cast<size_t>(channel->GetState())] : FILLED);
}

void QuibMessagesView::OnRetry()
{
    // Subscribes again only after a failure. In other states this just updates the status, so
    // SetChannel can call it for any channel.
    if (channel && channel->GetState() == QuibChannel::State::FAILED && !channel->IsBanned())
        channel->SubscribeAndQuery();
    ShowStatus();
}

void QuibMessagesView::Setup(bool enableFetchHistory, bool showTranslation)
{
    enableHistoryFetch = enableFetchHistory;
    showMessageTranslation = showTranslation;
}

void QuibMessagesView::Reset()
{
    channel = nullptr;
    rows = {};
    isDirty = true;
    // Also raises fetchNumber, so that the callback of a fetch for the previous channel has no
    // effect.
    SetFetching(false);
    SetUserScroll(false);
    HideMenu();
    List().StopMovement();
    List().RefreshContent();
}

void QuibMessagesView::SetChannel(std::string_view channelId)
{
    // Must be looked up before Reset, which lets go of the old channel: channelId is only a view
    // and could point into it.
    ChatService::ChannelPtr found = ChatService::Instance().GetChannel(channelId);
    Reset();
    channel = std::move(found);
    userId = ChatService::Instance().CurrentSession().userId;
    LoadChatAsync(true);
    OnRetry();
}

void QuibMessagesView::LoadChat(bool scrollDown)
{
    // This only ends the player's scrolling. The jump itself needs resetScroll, which
    // LoadChatAsync sets.
    if (scrollDown)
        SetUserScroll(false);
    HideMenu();
    rows = {};
    isDirty = true;
    if (channel)
        for (const Message& message : channel->Messages())
            rows.Append(CellModel(message, QuibChatCellDeliveryState::PUBLISHED));
}

void QuibMessagesView::LoadChatAsync(bool scrollDown)
{
    // The rows are replaced right away; only the jump to the end waits for OnLateUpdate.
    LoadChat(scrollDown);
    SetUserScroll(false);
    resetScroll = true;
}

void QuibMessagesView::AddAction(const CellModel& model, bool groupRefresh, bool hardRefresh, bool updateOnly)
{
    if (model.type != QuibChatCellType::CHAT_CELL || !Shows(model.to))
        return;
    if (rows.Update(model)) {
        // With groupRefresh, a changed row doesn't mark the list as dirty, which leaves the
        // refresh to the caller. An appended row marks it regardless.
        isDirty |= !groupRefresh;
        return;
    }
    if (updateOnly)
        return;

    rows.Append(model);
    isDirty = true;
    // A hard refresh jumps at once, even if the player has scrolled away.
    if (hardRefresh) {
        List().GoToLastScrollItem();
    } else {
        // If the player has scrolled away, the list is only refreshed in place and the indicator
        // appears. The jump follows once they come near the end or tap the indicator.
        resetScroll = true;
        SafeSetActive(scrollIndicator, userScroll);
    }
}

void QuibMessagesView::OnMessage(const std::string& channelId, const Message& message)
{
    if (Shows(channelId))
        AddAction(CellModel(message, QuibChatCellDeliveryState::PUBLISHED));
}

void QuibMessagesView::OnMessageDeleted(const std::string& channelId, const Message& message)
{
    // The operator |= evaluates its right side even if isDirty is true already; with || the row
    // would then not be removed.
    isDirty |= Shows(channelId) && rows.Remove(CellModel(message, QuibChatCellDeliveryState::PUBLISHED));
}

void QuibMessagesView::OnMessagesAvailable(const std::string& channelId)
{
    if (!Shows(channelId))
        return;
    channel = ChatService::Instance().GetChannel(channelId);
    // A running fetch means that the player asked for older messages, so their place is kept.
    // Otherwise, or if it can't be kept, the list is reloaded and goes to its end.
    if (!isFetchHistoryInProgress || !ShowOlderMessages())
        LoadChatAsync(true);
}

// Shows the older messages that the player has asked for. The message that they were reading stays where it is, below
// the added ones. False if that message is no longer in the channel.
bool QuibMessagesView::ShowOlderMessages()
{
    int first = List().FirstVisibleIndex();
    if (first >= 0 && first < rows.Count() && rows.At(first)->type == QuibChatCellType::DATE_CELL)
        ++first; // skips a date header, which moves up if older messages have the same date
    const Engine::SceneObject* cell = first < rows.Count() ? List().ItemAt(first) : nullptr;
    if (!cell)
        return false;
    // The id and the offset must be taken before LoadChat, which replaces the rows and so changes
    // their numbers. With a scroll offset of 300 and a cell at -280, the offset is 20, and the
    // same message gets it again under its new number.
    const int64_t readId = rows.At(first)->id;
    const float offset = List().ScrollOffset() + cell->Get<Engine::RectTransform>()->AnchoredPosition().y;

    LoadChat(false);
    const std::optional<int> index = rows.IndexOf(readId);
    if (!index)
        return false;
    List().StopMovement();
    List().RefreshContent(*index, offset);
    // Drops a jump that was still waiting, as it would take the player away from the message.
    resetScroll = false;
    // The content has a new size, so whether the player is near the end is worked out again.
    OnScrolledByPlayer();
    return true;
}

int QuibMessagesView::GetItemType(int index) const
{
    const CellModel& row = *rows.At(index);
    if (row.type == QuibChatCellType::DATE_CELL)
        return DATE_HEADER;
    // A professor message is shown as somebody else's, even if its sender has the player's id.
    const bool isOwn = row.from == userId && !Krel::QuibManager::Instance().IsProfessorMessage(row);
    return isOwn ? YOURS_MESSAGE_ACTION : THEIRS_MESSAGE_ACTION;
}

Engine::SceneObject* QuibMessagesView::GetListItem(int index, int itemType, Engine::SceneObject* object)
{
    // The list passes a used cell if it has one; otherwise a new one is made from the template of
    // this type. Without a template the result is null.
    if (!object && cellTemplates[itemType])
        object = &cellTemplates[itemType]->Instantiate(List().ItemParent());
    auto* cell = object ? object->Get<QuibMessageCellView>() : nullptr;
    if (!cell)
        return object;

    const MessageOrder::Row& row = rows.At(index);
    cell->rowNumber = index;
    cell->SetData(row, showMessageTranslation);
    if (auto* other = dynamic_cast<QuibMessageOtherCellView*>(cell)) {
        other->onTranslateToggle = {this, &QuibMessagesView::OnTranslateToggleClicked};
        other->onNickClick = {this, &QuibMessagesView::OnCellNickClicked};
    }
    // Comes after SetData, which clears the custom node. A message with data but no text gets a
    // view from customSource; without a source or a view, the null leaves the cell without its
    // text.
    if (itemType != DATE_HEADER && row->body.empty() && !row->data.empty())
        cell->SetCustomData(customSource ? customSource.Get()->GetCustomMessageCellViewNode(*row) : nullptr);
    return object;
}

// Scrolling that goes on after the finger has lifted also counts as the player's, since it can reach or leave the
// list's end.
void QuibMessagesView::OnScrollValueChanged(glm::vec2)
{
    if (pointerDown || List().velocity.y != 0)
        OnScrolledByPlayer();
}

void QuibMessagesView::OnScrolledByPlayer()
{
    HideMenu();
    const float beyond = List().ContentSize() - List().ViewportSize();
    // With a content of 1000 and a viewport of 400, the end is at 600. An offset of 580 is 20 away
    // and still follows new messages, while 570 is 30 away and doesn't. Content that fits the
    // viewport always follows.
    SetUserScroll(beyond > 0 && beyond - List().ScrollOffset() > NEAR_THE_END);
}

void QuibMessagesView::SetUserScroll(bool value)
{
    userScroll = value;
    // Only hides the indicator. AddAction shows it when a message arrives while the player is
    // scrolled away.
    if (!userScroll)
        SafeSetActive(scrollIndicator, false);
}

void QuibMessagesView::OnScrollIndicator()
{
    if (!userScroll)
        return;
    List().StopMovement();
    // OnLateUpdate jumps only if resetScroll is set and userScroll isn't, so both are changed
    // here.
    resetScroll = true;
    SetUserScroll(false);
    HideMenu();
}

void QuibMessagesView::FetchRoomHistory()
{
    // An empty list has no last id, which counts as 0, so no history is fetched for it.
    if (!channel || !enableHistoryFetch || isFetchHistoryInProgress || rows.LastMessageId().value_or(0) <= 1)
        return;
    // Must precede FetchHistory, since the callback captures the number raised here. If this fetch
    // has number 5 and a Reset raises it to 6, the late callback finds a mismatch and leaves the
    // newer state alone. The handle covers a view that is gone by then.
    SetFetching(true);
    const bool isStarted = channel->FetchHistory([self = Engine::Handle(this), number = fetchNumber] {
        if (self && self.Get()->fetchNumber == number)
            self.Get()->SetFetching(false);
    });
    if (!isStarted)
        SetFetching(false);
}

void QuibMessagesView::SetFetching(bool value)
{
    ++fetchNumber;
    isFetchHistoryInProgress = value;
    if (!spinner)
        return;
    if (value)
        spinner.Get()->ShowSpinner();
    else
        spinner.Get()->HideSpinner();
}

void QuibMessagesView::OnTranslateToggleClicked(int row)
{
    // The other text can make the last row taller, so the list goes to its end to keep that row in
    // sight. Other rows are refreshed in place.
    if (row == rows.Count() - 1)
        List().GoToLastScrollItem();
    else
        List().RefreshContent();
}

void QuibMessagesView::OnCellNickClicked(const CellModel& model, QuibMessageCellView& cell)
{
    QuibTooltipComponent* menu = optionsMenu.Get();
    // Without a listener the menu would have nothing to offer, and moderators don't get one.
    if (!menu || onUserNameClick.IsEmpty() || Krel::QuibManager::Instance().IsUserModerator(model.from, model.to))
        return;
    menu->Object().SetWorldPosition(cell.Object().WorldPosition());
    // Starts from the cell's position set above, so the order matters: a menu at y -100 moves down
    // to -122.
    menu->GetRect().SetAnchoredPosition(menu->GetRect().AnchoredPosition() - glm::vec2(0, MENU_BELOW_CELL));
    menu->SetSubject(Krel::MessageTexts::InSendersColor(model, Krel::MessageTexts::Nickname(model)), MENU_BELOW_CELL);
    onUserNameClick.Call(model, *menu);
}

void QuibMessagesView::HideMenu()
{
    if (optionsMenu)
        optionsMenu.Get()->Hide();
}

} // namespace Quib::UI
