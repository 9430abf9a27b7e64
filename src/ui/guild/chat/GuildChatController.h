#pragma once
// The chat on the guild's page, below the guild's quest: the messages of ChatManager with a divider before the unread
// ones, buttons that jump to what is out of view, and the ways to write, to ask for cards and to challenge the guild.

#include "ui/framework/controls/MobileKeyboardInputController.h"
#include "ui/framework/lists/CustomScrollRect.h"
#include "ui/framework/lists/ListStatus.h"
#include "ui/framework/widgets/InputLayerController.h"
#include "ui/framework/widgets/TimerWidgetController.h"
#include "ui/guild/GuildHelpers.h"
#include "ui/guild/chat/GuildMessageOrder.h"

#include <any>

namespace Krel::UI {

// The buttons that jump to messages out of view. A button whose count is 0 is hidden.
class GuildChatOverlayController : public Engine::Component
{
public:
    struct Counts
    {
        int donationsUp = 0;
        int donationsDown = 0;
        int newMessagesUp = 0;
        int newMessagesDown = 0;
        bool canScrollDown = false; // shows the button for newMessagesDown even if that is 0

        bool operator==(const Counts&) const = default;
    };

    void Show(const Counts& counts);

    template <class F> static void Fields(F& f)
    {
        f("donationsUp", &GuildChatOverlayController::donationsUp);
        f("donationsDown", &GuildChatOverlayController::donationsDown);
        f("newMessagesUp", &GuildChatOverlayController::newMessagesUp);
        f("newMessagesDown", &GuildChatOverlayController::newMessagesDown);
    }

private:
    Engine::Handle<Guilds::Button> donationsUp;
    Engine::Handle<Guilds::Button> donationsDown;
    Engine::Handle<Guilds::Button> newMessagesUp;
    Engine::Handle<Guilds::Button> newMessagesDown;
    Counts shown;
};

class GuildChatController : public Engine::Component,
                            public Tzor::Trevane::UI::ICustomScrollRectDataSource,
                            public InputLayerController::IInputLayerListener
{
public:
    void EditMessage();
    void OnClickRequestCards();
    void OnClickFriendlyBattle();
    void OnClickDonationsUp();
    void OnClickDonationsDown();
    void OnClickNewMessages(); // if there are no new messages, jumps to the end

    int GetItemCount() const override { return rows.Count(); }
    int GetItemType(int index) const override;
    Engine::SceneObject* GetListItem(int index, int itemType, Engine::SceneObject* object) override;

    void OnLayerPointerDown(Engine::PointerEvent&) override { CloseInput(); }

    template <class F> static void Fields(F& f)
    {
        using This = GuildChatController;
        f("guildQuest", &This::guildQuest);
        f("messages", &This::messagesList);
        f("status", &This::status);
        f("overlay", &This::chatOverlay);
        f("messageInput", &This::messageInput);
        f("placeholder", &This::placeholder);
        f("focus", &This::focus);
        f("inputLayer", &This::inputLayer);
        f("requestCardButton", &This::requestCardButton);
        f("requestCardTimer", &This::requestCardTimer);
        f.Method("Connect", &This::Connect);
        f.Method("EditMessage", &This::EditMessage);
        f.Method("OnClickRequestCards", &This::OnClickRequestCards);
        f.Method("OnClickFriendlyBattle", &This::OnClickFriendlyBattle);
        f.Method("OnClickDonationsUp", &This::OnClickDonationsUp);
        f.Method("OnClickDonationsDown", &This::OnClickDonationsDown);
        f.Method("OnClickNewMessages", &This::OnClickNewMessages);
    }

private:
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnPause(bool paused) override;
    void OnLateUpdate() override;

    void Connect();
    void ShowNewest() { isDirty = jumpsToEnd = true; }
    void OnMessage() { isDirty = true; }
    void Refresh(bool toEnd);
    void MarkAsRead() const;
    void FindFillableRequests(const std::any& = {});
    void UpdateOverlay(glm::vec2 = {});

    void ShowQuest();
    void RefreshRequestButton();
    void ShowInput(bool isOpen);
    void CloseInput();
    void OnEndEditMessage(const std::string& text);

    // The template sets all of these, so none of them is null.
    Engine::Handle<Engine::SceneObject> guildQuest; // has an IQuestGroup
    Engine::Handle<Tzor::Trevane::UI::CustomScrollRect> messagesList;
    Engine::Handle<ListStatus> status;
    Engine::Handle<GuildChatOverlayController> chatOverlay;
    Engine::Handle<MobileKeyboardInputController> messageInput;
    Engine::Handle<Engine::SceneObject> placeholder;
    Engine::Handle<Engine::SceneObject> focus;
    Engine::Handle<InputLayerController> inputLayer;
    Engine::Handle<Guilds::Button> requestCardButton;
    Engine::Handle<::UI::TimerWidgetController> requestCardTimer;

    GuildMessageOrder rows;
    std::vector<int> fillableRequests;  // the rows of requests that the player could fulfil
    int newMessageCellIndex = -1;       // the row of the divider before unread messages; -1 once it has been in view
    std::optional<int64_t> unreadAfter; // messages after this timestamp are unread; keeps the divider through refreshes
    bool isDirty = false;               // refreshes once at the end of the frame, however much has changed
    bool jumpsToEnd = false;
};

} // namespace Krel::UI
