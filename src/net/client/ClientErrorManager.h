#pragma once
// Shows errors to the player. Most of them let the game go on; a fatal one ends the connection and leads back to the
// title screen, where the login starts by itself. Added to ClientManager's object; main thread only.

#include "engine/scene/Singleton.h"

#include <string>
#include <utility>

namespace Tzor::Client {

class ClientErrorManager : public Engine::LazySingleton<ClientErrorManager>
{
public:
    // Shows the error and leads back to the title screen. Further fatal errors are ignored until the player has
    // confirmed this one. If two earlier ones have come since the server's last good reply, the message is delayed.
    void HandleFatalError(const std::string& message);

    // To be called before showing any other alert that ends the connection. False if such an alert is already on the
    // screen: then don't show another.
    bool BeginFatalError() { return !std::exchange(fatalErrorActive, true); }
    bool IsFatalErrorActive() const { return fatalErrorActive; }

    // Shows an error after which the game goes on as before.
    void ShowErrorMessage(const std::string& message);

    void ForceDisconnect(); // also ends the login and the tutorial
    void OnConfirmQuit();   // back to the title screen, to log in again
    void DisplayForceQuit();

    void ResetErrorCounter() { errorsReceived = 0; }
    void AllowFatalErrors(); // for a new login: drops a delayed message, and shows fatal errors again

private:
    static constexpr int IMMEDIATE_ERRORS = 2;
    static constexpr double DELAY_SECONDS = 15;

    Engine::Routine ShowFatalErrorLater(std::string message);
    void ShowFatalError(const std::string& message);

    bool fatalErrorActive = false;
    int errorsReceived = 0; // fatal errors since the last good reply
};

} // namespace Tzor::Client
