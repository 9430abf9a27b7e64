#pragma once
// Everything that the connection shows to the player. Without a display nothing is shown and no button is ever pressed,
// so the client also runs headless.
//
// Texts are ids ("ID_GLOBAL_ERROR") or plain texts of the server: the display puts them into the player's language.

#include <functional>
#include <string>

namespace Tzor::Client {

enum class LoadingView
{
    SERVER, // waiting for the server
    DESYNC, // the battle catches up with the clock
    NO_CONNECTION,
    BLOCKING_THROBBER, // the battle waits for the server's plays
};

struct ClientAlert
{
    std::string title;
    std::string message;
    std::string button;             // empty: there is none, and the alert can just be closed
    std::function<void()> action{}; // called by the button, which also closes the alert; may be empty
    bool isCritical = true;         // the alert lies above everything else, not just above the screens
    bool isFailure = false;         // something didn't work, and the alert's picture shows it

    // With a second button the alert is a question, which only the two buttons close.
    std::string secondButton{};
    std::function<void()> secondAction{};
};

class IClientDisplay
{
public:
    virtual ~IClientDisplay() = default;

    // A view that is already shown isn't opened again. It closes at the first HideLoading.
    virtual void ShowLoading(LoadingView /*view*/, bool /*blocksInput*/) {}
    virtual void HideLoading(LoadingView /*view*/) {}

    virtual void ShowAlert(const ClientAlert& /*alert*/) {}
    virtual void ShowCallout(const std::string& /*text*/) {}    // over a battle, for a moment
    virtual void AppendLoginLog(const std::string& /*text*/) {} // a line on the title screen

    // Calls back when the player agrees to the terms, which may be never.
    virtual void AskForConsent(std::function<void()> /*accepted*/) {}

    virtual void CloseBattleWindows() {} // removes health bars and popups; the battle's HUD stays open
    virtual void OpenUrl(const std::string& /*url*/) {}
};

} // namespace Tzor::Client
