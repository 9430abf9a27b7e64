/*
 * Joins the chat's view to QuibManager. OnStart fills the view with the manager's rooms and picks
 * one; each selection that the view reports then goes through OnChannelSelected, which sets the
 * input and the note for that room. Welcome notes and the notice of a ban share one panel, and
 * ShowNote and CloseWelcomeMessage switch it together with the input layer, whose touches close
 * it.
 */
#include "chat/window/QuibChatViewController.h"

#include "chat/QuibManager.h"
#include "chat/popups/QuibChatReportPopupController.h"
#include "data/notifications/NotificationsManager.h"
#include "engine/device/Preferences.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/storage/Digest.h"
#include "foundation/text/Text.h"
#include "ui/common/hub/HubWindows.h"
#include "ui/framework/layout/UIUtility.h"

namespace Krel::UI {

using Tzor::Trevane::GameEventsConstants;
using Tzor::Trevane::GameEventsManager;
using Tzor::Trevane::Localize;

namespace {

const Engine::ComponentClasses<QuibChatViewController> chatWindowClasses;

constexpr int WELCOME_ONCE = 1; // shows the player the welcome note once, and again when its text has changed
constexpr int WELCOME_ALWAYS = 2;

constexpr char USER_PROFILE[] = "user_profile";
constexpr char USER_REPORT[] = "user_report";

} // namespace

void QuibChatViewController::OnCreate()
{
    // Starts with the panel and the layer switched off, whatever state the template left them in.
    CloseWelcomeMessage();
    inputLayer.Get()->AddListener(this);
}

void QuibChatViewController::OnEnable()
{
    using This = QuibChatViewController;
    GameEventsManager::Instance().RegisterListener(GameEventsConstants::ON_GUILD_PLAYER_GUILD_CHANGE,
                                                   {this, &This::OnGuildChange});
    chatView.Get()->ChannelsView().OnChannelSelected.Add({this, &This::OnChannelSelected});
    chatView.Get()->onUserNick().Add({this, &This::OnUserNick});
    QuibManager::Service().onChannelFailed.Add({this, &This::OnChannelFailed});
}

void QuibChatViewController::OnDisable()
{
    // Names the same event, object and method as OnEnable did, to take back that registration.
    GameEventsManager::Instance().UnregisterListener(GameEventsConstants::ON_GUILD_PLAYER_GUILD_CHANGE,
                                                     {this, &QuibChatViewController::OnGuildChange});
    chatView.Get()->ChannelsView().OnChannelSelected.RemoveAllOf(this);
    chatView.Get()->onUserNick().RemoveAllOf(this);
    QuibManager::Service().onChannelFailed.RemoveAllOf(this);
}

void QuibChatViewController::OnStart()
{
    WindowController::OnStart();
    QuibManager& chat = QuibManager::Instance();
    Quib::UI::QuibChatView& view = *chatView.Get();
    view.SetShowMessageTranslation(QuibManager::IsChatTranslationEnabled());
    // Sorting comes before the loop, because the rooms are added in the list's order and its first
    // one is the fallback below. If the list is empty and there is no guild's room to show,
    // nothing is selected.
    chat.SortRooms();
    for (const auto& room : chat.ChatRoomsDataList())
        view.AddChannel(room.id, false);
    if (showGuild && chat.GuildChannel())
        view.SetCurrentChannel(chat.GuildChannel()->id);
    else if (!chat.ChatRoomsDataList().empty())
        view.SetCurrentChannel(chat.ChatRoomsDataList().front().id);
}

void QuibChatViewController::Close()
{
    Tzor::Events::NotificationsManager::Instance().RemoveAllNotifications(Tzor::Events::NotificationType::QUIB_CHAT);
    WindowController::Close();
}

void QuibChatViewController::OnChannelSelected(const Quib::UI::ChannelPtr& channel)
{
    const QuibManager& chat = QuibManager::Instance();
    Quib::UI::QuibChatView& view = *chatView.Get();
    view.SetShowInput(!chat.IsReadOnlyChannel(channel->Id()) && !channel->IsBanned());
    // A draft typed for one room isn't carried over to the next.
    view.InputView().ClearText();
    // The placeholder is set only if the input is a QuibKeyboardInputView; another kind is left as
    // it is.
    if (auto* keyboard = dynamic_cast<Quib::UI::QuibKeyboardInputView*>(&view.InputView()))
        keyboard->UpdatePlaceholderText(chat.GetInputFieldText(channel->Id()));
    if (channel->IsBanned())
        ShowNote(Localize("ID_CHAT_FORBIDDEN_MESSAGE"));
    else
        ShowWelcomeNote(channel->Id());
    if (view.IsChannelListVisible())
        view.OnChannelButton();
}

// The ban may become known only after the player has entered the room.
void QuibChatViewController::OnChannelFailed(const std::string& channelId)
{
    const Quib::UI::ChannelPtr shown = chatView.Get()->ChannelsView().CurrentSelectedChannel();
    // Failures other than a ban, and those of rooms that aren't on show, change nothing here. For
    // a ban the whole selection runs again, which hides the input and puts up the notice.
    if (shown && shown->Id() == channelId && shown->IsBanned())
        OnChannelSelected(shown);
}

void QuibChatViewController::ShowWelcomeNote(const std::string& channelId)
{
    const int mode = QuibManager::Instance().IsWelcomeNoteEnabled(channelId);
    std::string note = QuibManager::Instance().GetWelcomeNote(channelId);
    if (mode == WELCOME_ONCE) {
        auto& preferences = Engine::Preferences::Instance();
        // The key joins room and player, so a second account on the same device still gets the
        // note: room "r1" and user "u2" give "r1_u2".
        const std::string key = channelId + "_" + QuibManager::Service().CurrentSession().userId;
        const std::string hash = Tzor::Trevane::Md5(note);
        // Only the note's hash is stored. An unchanged note gives the same hash and ends here; a
        // changed one replaces the hash and is shown.
        if (preferences.GetString(key) == hash)
            return;
        preferences.SetString(key, hash);
    }
    // Any mode other than these two shows no note.
    if (mode == WELCOME_ONCE || mode == WELCOME_ALWAYS)
        ShowNote(std::move(note));
}

void QuibChatViewController::ShowNote(std::string text)
{
    ToggleInputLayer(true);
    welcomeText.Get()->Object().Parent()->SetActive(true);
    welcomeText.Get()->SetText(std::move(text));
}

void QuibChatViewController::CloseWelcomeMessage()
{
    welcomeText.Get()->Object().Parent()->SetActive(false);
    ToggleInputLayer(false);
}

void QuibChatViewController::ToggleInputLayer(bool on)
{
    SafeSetActive(inputLayer, on);
}

void QuibChatViewController::OnUserNick(const Quib::UI::Model::QuibMessageCellModel& model,
                                        Quib::UI::QuibTooltipComponent& menu)
{
    const QuibManager& chat = QuibManager::Instance();
    Quib::UI::QuibTooltipComponent::Items items{{USER_PROFILE, Localize("ID_BUTTON_VIEW_PROFILE")}};
    // The profile is on every menu. Reporting is added only where the room allows it and the
    // sender isn't a moderator there; model.to serves as the room's id and model.from as the
    // sender's.
    if (chat.IsReportingEnable(model.to) && !chat.IsUserModerator(model.from, model.to))
        items.emplace_back(USER_REPORT, Localize("ID_BUTTON_REPORT"));
    // The message is copied because the choice comes after this call has returned, when the model
    // may be gone. Both handlers are static, so the window isn't captured.
    menu.SetupMenu(items, [message = Quib::Message(model)](const std::string& choice) {
        if (choice == USER_PROFILE)
            OnClickProfile(message.nick);
        else if (choice == USER_REPORT)
            OnClickReport(message);
    });
}

void QuibChatViewController::OnClickProfile(const std::string& nickName)
{
    OpenPlayerProfile(nickName);
}

void QuibChatViewController::OnClickReport(const Quib::Message& message)
{
    if (auto* popup = OpenPopup<QuibChatReportPopupController>())
        popup->Init(message);
}

} // namespace Krel::UI
