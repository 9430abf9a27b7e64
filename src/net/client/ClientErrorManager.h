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
    // confirmed this one. From the third in a row without a good reply in between, the message is held back for a
    // while.
    void HandleFatalError(const std::string& message);

    // Call this before another kind of alert that ends this connection. False if such an alert is still on the screen:
    // then the new one must not be shown.
    bool BeginFatalError() { return !std::exchange(fatalErrorActive, true); }
    bool IsFatalErrorActive() const { return fatalErrorActive; }

    // Shows an error after which the game goes on as before.
    void ShowErrorMessage(const std::string& message);

    void ForceDisconnect(); // also ends the login and the tutorial
    void OnConfirmQuit();   // back to the title screen, to log in again
    void DisplayForceQuit();

    void ResetErrorCounter() { errorsReceived = 0; }
    void AllowFatalErrors(); // for a new login: drops a delayed message, and allows the next one

private:
    static constexpr int IMMEDIATE_ERRORS = 2;
    static constexpr double DELAY_SECONDS = 15;

    Engine::Routine ShowFatalErrorLater(std::string message);
    void ShowFatalError(const std::string& message);

    bool fatalErrorActive = false;
    int errorsReceived = 0; // fatal errors since the last good reply
};

} // namespace Tzor::Client
