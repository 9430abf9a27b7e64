#pragma once
// The window of the channel chat: a QuibChatView with the player's rooms. It shows a room's welcome note, blocks the
// input in rooms that are only for reading, and offers the menu on a nickname. OpenChatWindow opens the window. It
// closes itself when the player's guild changes.

#include "chat/kit/QuibChatView.h"
#include "ui/framework/widgets/InputLayerController.h"
#include "ui/framework/windows/WindowController.h"

namespace Krel::UI {

class QuibChatViewController : public WindowController, public InputLayerController::IInputLayerListener
{
public:
    static constexpr char PATH[] = "Krel/1.1_QuibChat/3.0_ChatWindow";

    void Init(bool openGuild) { showGuild = openGuild; } // without a guild's room, the first room is shown

    using WindowController::Close;
    void Close() override; // also marks the chat as read

    void CloseWelcomeMessage();
    void ToggleInputLayer(bool on);
    void HandleChannelButton() { CloseWelcomeMessage(); }
    static void OnClickProfile(const std::string& nickName);
    static void OnClickReport(const Quib::Message& message);

    void OnLayerPointerDown(Engine::PointerEvent&) override { CloseWelcomeMessage(); }
    void OnLayerPointerUp(Engine::PointerEvent&) override { CloseWelcomeMessage(); }
    void OnLayerBeginDrag(Engine::PointerEvent&) override { CloseWelcomeMessage(); }

    template <class F> static void Fields(F& f)
    {
        using This = QuibChatViewController;
        WindowController::Fields(f);
        f("chatView", &This::chatView);
        f("welcomeText", &This::welcomeText);
        f("inputLayer", &This::inputLayer);
        f.Method("HandleChannelButton", &This::HandleChannelButton);
    }

private:
    void OnCreate() override;
    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;

    void OnGuildChange() { Close(); }
    void OnChannelSelected(const Quib::UI::ChannelPtr& channel);
    void OnChannelFailed(const std::string& channelId);
    void ShowWelcomeNote(const std::string& channelId);
    void ShowNote(std::string text);
    void OnUserNick(const Quib::UI::Model::QuibMessageCellModel& model, Quib::UI::QuibTooltipComponent& menu);

    // The template sets all of these, so none of them is null.
    Engine::Handle<Quib::UI::QuibChatView> chatView;
    Engine::Handle<Engine::Label> welcomeText; // its parent is the panel of the welcome note
    Engine::Handle<InputLayerController> inputLayer;

    bool showGuild = false;
};

} // namespace Krel::UI
