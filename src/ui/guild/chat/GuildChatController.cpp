/*
 * Runs the guild's chat page: it keeps the rows in step with ChatManager, tells what lies out of
 * view, and opens the ways to write, ask for cards and challenge. When isDirty is set,
 * OnLateUpdate calls Refresh, which rebuilds the rows, restores the scroll position, places the
 * divider before new messages, stores what has been read and ends with the overlay.
 * newMessageCellIndex and fillableRequests are indices into the rows, so they are good only until
 * the rows change, and Refresh works out both anew.
 */
#include "ui/guild/chat/GuildChatController.h"

#include "chat/window/OpenChatWindow.h"
#include "data/gamedata/Gamedata.h"
#include "data/gamedata/GuildAndChat.h"
#include "data/notifications/NotificationsManager.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/ConstantWrapper.h"
#include "foundation/text/Text.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/hub/GuildRights.h"
#include "ui/common/hub/HubWidgets.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/guild/chat/GuildChallenge.h"
#include "ui/guild/chat/GuildChatCardRequestController.h"
#include "ui/guild/chat/GuildRequestCardController.h"
#include "ui/guild/page/SeenGuildProgress.h"

namespace Krel::UI {

using Tzor::Client::Gamedata::ConstantWrapper;
using namespace Guilds;
using Model::GuildMessageTypes;
using Tzor::Trevane::Localize;

namespace {

const Engine::ComponentClasses<GuildChatController, GuildChatOverlayController> guildChatClasses;

constexpr int DEFAULT_MESSAGE_LENGTH = 256;

// The type of a list item is its index in CHAT_CELLS. A message of a type that isn't listed there is shown as a text.
enum ChatCellType
{
    DIVIDER_CELL,
    OWN_TEXT_CELL,
    TEXT_CELL,
};
// The first three entries must stay in the order of ChatCellType. The others are found by message
// type, so ASK_DONATION gets 3. Types that share a template, such as JOINED_GUILD and PROMOTED,
// still have list item types of their own.
constexpr std::pair<GuildMessageTypes, const char*> CHAT_CELLS[] = {
    {GuildMessageTypes::TEXT, "ChatNewMessagesSeparator"},
    {GuildMessageTypes::TEXT, "ChatBubbleUserDynamic"},
    {GuildMessageTypes::TEXT, "ChatBubbleGuildMembersDynamic"},
    {GuildMessageTypes::ASK_DONATION, "ChatDonationRequest"},
    {GuildMessageTypes::ASK_TO_JOIN, "ChatJoinRequest"},
    {GuildMessageTypes::JOINED_GUILD, "ChatPositiveNotification"},
    {GuildMessageTypes::PROMOTED, "ChatPositiveNotification"},
    {GuildMessageTypes::LEFT_GUILD, "ChatNegativeNotification"},
    {GuildMessageTypes::USER_KICKED, "ChatNegativeNotification"},
    {GuildMessageTypes::DEMOTED, "ChatNegativeNotification"},
    {GuildMessageTypes::FRIENDLY_BATTLE, "ChatFriendlyBattle"},
    {GuildMessageTypes::SHARE_REPLAY, "ChatShare"},
};

// Members write in the hosted chat, unless its room for guilds is switched off.
bool WritesInHostedChat()
{
    using namespace Tzor::Client::Gamedata;
    const auto gamedata = CurrentGamedata();
    const auto* room = gamedata ? FindRoomByType(*gamedata, GUILD_ROOM) : nullptr;
    // Missing gamedata or a missing room counts as switched on.
    return !room || room->isEnable != 0;
}

} // namespace

void GuildChatOverlayController::Show(const Counts& counts)
{
    // UpdateOverlay also runs while the list scrolls, so counts that haven't changed leave the
    // buttons alone.
    if (std::exchange(shown, counts) == counts)
        return;
    const auto show = [](const Engine::Handle<Button>& button, bool isShown, std::string text) {
        SafeSetActive(button, isShown);
        if (button && isShown)
            button.Get()->SetText(std::move(text));
    };
    const auto unread = [](int count) { return Localize("ID_GUILD_NEW_MESSAGES_COUNT", {std::to_string(count)}); };
    show(donationsUp, counts.donationsUp > 0, std::to_string(counts.donationsUp));
    show(donationsDown, counts.donationsDown > 0, std::to_string(counts.donationsDown));
    show(newMessagesUp, counts.newMessagesUp > 0, unread(counts.newMessagesUp));
    // One button serves two ends: it counts the new messages below or, if there are none, offers
    // to scroll down.
    show(newMessagesDown, counts.newMessagesDown > 0 || counts.canScrollDown,
         counts.newMessagesDown > 0 ? unread(counts.newMessagesDown) : Localize("ID_BUTTON_SCROLLDOWN"));
}

void GuildChatController::OnStart()
{
    using This = GuildChatController;
    const int longest = ConstantWrapper().GetMaxChatMessageLength();
    messageInput.Get()->SetMaxText(longest > 0 ? longest : DEFAULT_MESSAGE_LENGTH);
    messageInput.Get()->RegisterOnSubmit([this](const std::string& text) { OnEndEditMessage(text); });
    inputLayer.Get()->AddListener(this);
    messagesList.Get()->Initialize(this);
    messagesList.Get()->onValueChanged.Add({this, &This::UpdateOverlay});
    Events().RegisterListener(Event::ON_CHAT_CONNECTED, {this, &This::ShowNewest});
    Events().RegisterListener(Event::ON_GUILD_TAB_BECAME_ACTIVE, {this, &This::ShowNewest});
    Events().RegisterListener(Event::GUILD_MESSAGE_RECEIVED, {this, &This::OnMessage});
    Events().RegisterListener(Event::ON_CARD_DONATED, {this, &This::FindFillableRequests});
    Events().RegisterListener(Event::ON_CURRENT_GUILD_UPDATED, {this, &This::ShowQuest});
    // The player may give cards again once the guild has been fetched on a new day.
    Events().RegisterListener(Event::ON_CURRENT_GUILD_UPDATED, {this, &This::OnMessage});
    ShowQuest();
}

void GuildChatController::OnEnable()
{
    ChatManager::Instance().screen = this;
    Connect();
    CallAfter(0, &GuildChatController::RefreshRequestButton); // a frame later, when the button's timer is active too
}

void GuildChatController::OnDisable()
{
    CloseInput();
    // The next time the page opens, the divider is placed by the stored mark again.
    unreadAfter.reset();
}

void GuildChatController::OnPause(bool paused)
{
    // Only an active page that comes back from a pause reconnects. Otherwise it is enough to close
    // the input.
    if (paused || !IsActive())
        return CloseInput();
    ChatManager::Instance().ResetChatConnection();
    Connect();
}

void GuildChatController::Connect()
{
    ShowListStatus(status, rows.Count() > 0, ListStatus::State::WAITING);
    // The connection may be ready after the page has gone, so the callback holds a handle and
    // tests it.
    ChatManager::Instance().Connect([self = Engine::Handle<GuildChatController>(this)] {
        if (self)
            self.Get()->ShowNewest();
    });
}

void GuildChatController::OnLateUpdate()
{
    // Several changes in one frame lead to a single Refresh. Both flags are cleared before it
    // starts, so a change that is flagged while it runs is handled in the next late update.
    if (std::exchange(isDirty, false))
        Refresh(std::exchange(jumpsToEnd, false));
}

// A player who has scrolled back stays with the message that they are reading, wherever that is now.
void GuildChatController::Refresh(bool toEnd)
{
    Tzor::Trevane::UI::CustomScrollRect& list = *messagesList.Get();
    const ChatManager& chat = ChatManager::Instance();
    const bool isShown = IsPageShown();
    const int first = list.FirstVisibleIndex();
    // The place is kept only for a visible page that is scrolled back and has a row in view.
    // Otherwise the list goes to its end.
    const bool keepsPlace = isShown && !toEnd && !list.IsAtEnd() && first >= 0;
    // The divider has no message to be found by, so the row after it is taken instead, with no
    // offset.
    const bool isAtDivider = keepsPlace && !rows.At(first);
    const ChatManager::MessagePtr read = keepsPlace ? rows.At(first + isAtDivider) : nullptr;
    // The offset is captured here, before the rows change. The index can't be kept, since rows may
    // be added or removed above it, so the message is found again by its timestamp.
    const auto place = [&, offset = keepsPlace && !isAtDivider ? list.FirstVisibleOffset() : 0] {
        if (read)
            list.RefreshContent(rows.FirstFrom(read->timestamp), offset);
        else
            list.GoToLastScrollItem();
    };

    rows.Follow(chat);
    place();
    // MarkAsRead moves the stored mark to the newest message, so the next Refresh would find
    // nothing unread and lose the divider. unreadAfter holds the older mark until the divider has
    // been seen or the page is disabled.
    const std::optional<int64_t> seen = unreadAfter ? unreadAfter : SeenGuildProgress::GetLastSeenMessage();
    const int unread = rows.FirstUnread(seen);
    // The divider is left out if the player can already see the row before the first unread
    // message. With the first unread at 5, a hidden page gets a divider at 5, while a visible page
    // gets it only if row 4 is out of view. An index of 0 or 1 gets none.
    newMessageCellIndex = unread > 1 && (!isShown || list.CompareToView(unread - 1) != 0) ? unread : -1;
    if (newMessageCellIndex >= 0) {
        unreadAfter = seen;
        rows.PutDividerBefore(unread);
        // The divider has moved the rows after it by one, so the position has to be restored once
        // more.
        place();
    }
    if (isShown)
        MarkAsRead();
    using enum ListStatus::State;
    ShowListStatus(status, rows.Count() > 0, chat.IsConnected() ? EMPTY : chat.IsConnecting() ? WAITING : FAILED);
    FindFillableRequests();
}

// Removes badges only if there are any, since removing them writes to the storage and broadcasts an event.
void GuildChatController::MarkAsRead() const
{
    using Tzor::Events::NotificationType;
    // The last row is a message, since a divider is only put before one.
    if (rows.Count() > 0)
        SeenGuildProgress::StoreLastSeenMessage(rows.At(rows.Count() - 1)->timestamp);
    if (auto& badges = Tzor::Events::NotificationsManager::Instance();
        badges.GetNotificationsCountForType(NotificationType::CHAT) > 0)
        badges.RemoveAllNotifications(NotificationType::CHAT);
}

int GuildChatController::GetItemType(int index) const
{
    const ChatManager::MessagePtr row = rows.At(index);
    if (!row)
        return DIVIDER_CELL;
    // The search skips the first three entries. They are all listed as TEXT and are told apart by
    // a missing message and by the sender.
    for (int type = TEXT_CELL + 1; type < std::ssize(CHAT_CELLS); ++type)
        if (CHAT_CELLS[type].first == row->messageType)
            return type;
    return IsPlayer(row->from) ? OWN_TEXT_CELL : TEXT_CELL;
}

Engine::SceneObject* GuildChatController::GetListItem(int index, int itemType, Engine::SceneObject* object)
{
    if (!object)
        object = UIPrefabsManager::Load(TemplatePath(CHAT_CELLS[itemType].second), messagesList.Get()->ItemParent());
    // The divider's row has no message and Init must not get null, so the divider's template must
    // not carry a chat cell.
    if (auto* cell = object ? object->Get<GuildChatCellBaseController>() : nullptr)
        cell->Init(rows.At(index));
    return object;
}

void GuildChatController::FindFillableRequests(const std::any&)
{
    using Request = GuildChatCardRequestController;
    fillableRequests = rows.CardRequests();
    std::erase_if(fillableRequests, [this](int index) {
        return Request::GetDonationLimitStatus(*rows.At(index)) != Request::DonationLimitError::NONE;
    });
    UpdateOverlay();
}

void GuildChatController::UpdateOverlay(glm::vec2)
{
    const Tzor::Trevane::UI::CustomScrollRect& list = *messagesList.Get();
    GuildChatOverlayController::Counts counts;
    // With requests at 2, 5 and 9 and rows 4 to 6 in view, this counts one above and one below.
    // The one in view isn't counted.
    for (const int index : fillableRequests) {
        counts.donationsUp += list.CompareToView(index) < 0;
        counts.donationsDown += list.CompareToView(index) > 0;
    }
    const int side = newMessageCellIndex < 0 ? 0 : list.CompareToView(newMessageCellIndex);
    // The divider is in view or there is none, so the new messages no longer need a button.
    // Without the older mark, the next Refresh goes by the stored one.
    if (side == 0) {
        newMessageCellIndex = -1;
        unreadAfter.reset();
    }
    // Counts the rows after the divider: at index 7 of 10 rows, 10 - 7 - 1 leaves 2 new messages.
    if (side != 0)
        (side < 0 ? counts.newMessagesUp : counts.newMessagesDown) = GetItemCount() - newMessageCellIndex - 1;
    else
        counts.canScrollDown = !list.IsAtEnd() && list.CompareToView(GetItemCount() - 1) != 0;
    chatOverlay.Get()->Show(counts);
}

void GuildChatController::OnClickDonationsUp()
{
    // Goes backwards to reach the nearest request above the view first, which relies on ascending
    // indices. With requests at 2, 5 and 9 and rows 8 to 10 in view, it glides to 5.
    for (auto index = fillableRequests.rbegin(); index != fillableRequests.rend(); ++index)
        if (messagesList.Get()->CompareToView(*index) < 0)
            return messagesList.Get()->GlideToScrollItem(*index);
}

void GuildChatController::OnClickDonationsDown()
{
    for (const int index : fillableRequests)
        if (messagesList.Get()->CompareToView(index) > 0)
            return messagesList.Get()->GlideToScrollItem(index);
}

void GuildChatController::OnClickNewMessages()
{
    // Without a divider the button means scrolling down, so it leads to the last row.
    messagesList.Get()->GlideToScrollItem(newMessageCellIndex >= 0 ? newMessageCellIndex : GetItemCount() - 1);
}

// Until this guild's quest has arrived, the widget would show no quest, or that of the player's last guild, so it is
// hidden.
void GuildChatController::ShowQuest()
{
    SafeSetActive(guildQuest, CurrentGuild::Instance().quest.has_value());
    if (auto* widget = IsPageShown() && guildQuest.Get()->IsActive() ? guildQuest.Get()->Get<IQuestGroup>() : nullptr) {
        widget->SetUpQuest();
        widget->AnimateNewQuestProgress({}); // the quest may have arrived after the page was opened
    }
}

void GuildChatController::RefreshRequestButton()
{
    // Compared with the server's time, not the device's. The button is available again as soon as
    // the two times are equal.
    const double next = NextCardRequestTime(false);
    const bool mustWait = next > LocalPlayer::ServerTime();
    SetAvailable(requestCardButton, !mustWait);
    SafeSetActive(requestCardButton.Get()->buttonText, !mustWait);
    SafeSetActive(requestCardTimer, false); // ends the timer's earlier countdown
    if (!mustWait)
        return;
    SafeSetActive(requestCardTimer, true);
    // The refresh is put off by a frame, so the timer isn't deactivated from within its own
    // callback.
    requestCardTimer.Get()->Init(next, [this] { CallAfter(0, &GuildChatController::RefreshRequestButton); });
}

void GuildChatController::OnClickRequestCards()
{
    if (auto* popup = OpenWithRank<GuildRequestCardController>(GuildUserStatus::MEMBER))
        popup->Init({this, &GuildChatController::RefreshRequestButton});
}

void GuildChatController::OnClickFriendlyBattle()
{
    if (auto* popup = OpenWithRank<FriendlyBattlePopupController>(GuildUserStatus::MEMBER))
        popup->Init([](const FriendlyBattlePopupController::Config& challenge) {
            // The rank is asked for again, as it may have changed while the first popup was open.
            if (auto* wait = OpenWithRank<FriendlyBattleWaitController>(GuildUserStatus::MEMBER))
                wait->Init(challenge);
        });
}

void GuildChatController::EditMessage()
{
    // The page's own input is used only if the hosted room is switched off.
    if (!WritesInHostedChat()) {
        ShowInput(true);
        messageInput.Get()->OpenKeyboard();
    } else {
        OpenChatWindow(true);
    }
}

void GuildChatController::ShowInput(bool isOpen)
{
    SafeSetActive(inputLayer, isOpen);
    SafeSetActive(focus, isOpen);
    // The hint shows only while the input is closed and the keyboard holds no text, so it doesn't
    // cover an unfinished message.
    SafeSetActive(placeholder, !isOpen && messageInput && messageInput.Get()->KeyboardText().empty());
}

void GuildChatController::CloseInput()
{
    if (messageInput)
        messageInput.Get()->CloseKeyboard();
    ShowInput(false);
}

void GuildChatController::OnEndEditMessage(const std::string& text)
{
    ShowInput(false);
    SafeSetActive(placeholder, true); // ShowInput hides it as long as the keyboard holds a text
    // Submitting an empty text just closes the input.
    if (!text.empty())
        ChatManager::Instance().SendChatMessage(text, {});
}

} // namespace Krel::UI
