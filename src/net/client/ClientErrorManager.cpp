/*
 * Turns errors into alerts, and for fatal ones takes the game back to the title screen. A fatal
 * error first claims the single alert slot through BeginFatalError, then is shown at once or after
 * a delay, and showing it cuts the connection. The player's confirmation runs OnConfirmQuit, which
 * clears what the login left behind, frees the slot and hands over the next Connect.
 */
#include "net/client/ClientErrorManager.h"

#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "foundation/Neighbour.h"
#include "net/client/ClientManager.h"
#include "net/neighbours/IAuthentication.h"
#include "net/neighbours/IBattle.h"
#include "net/neighbours/ICards.h"
#include "net/neighbours/IChat.h"
#include "net/neighbours/IGameMode.h"
#include "net/neighbours/ISettings.h"
#include "net/requests/LoadingScope.h"

namespace Tzor::Client {

void ClientErrorManager::HandleFatalError(const std::string& message)
{
    if (!BeginFatalError())
        return;
    if (Neighbour<IBattle>().IsRunning()) {
        Neighbour<IBattle>().PauseAI();
        Engine::Clock::Instance().timeScale.Reset(); // while a replay is paused, a delayed message would never appear
        Neighbour<IClientDisplay>().CloseBattleWindows();
    }
    // The count is raised before the comparison: errors 1 and 2 are shown at once, while error 3
    // without a good reply in between waits 15 seconds.
    if (++errorsReceived <= IMMEDIATE_ERRORS)
        ShowFatalError(message);
    else
        StartRoutine(ShowFatalErrorLater(message));
}

// Takes the message by value, since the routine goes on after the caller's string may be gone. The
// inner block ends the loading view before the alert appears.
Engine::Routine ClientErrorManager::ShowFatalErrorLater(std::string message)
{
    {
        const LoadingScope loading(LoadingScope::BLOCKING);
        co_await Engine::Seconds(DELAY_SECONDS);
    }
    ShowFatalError(message);
}

void ClientErrorManager::ShowFatalError(const std::string& message)
{
    Neighbour<IClientDisplay>().ShowAlert({.title = "ID_GLOBAL_ERROR",
                                           .message = message,
                                           .button = "ID_BUTTON_CONTINUE",
                                           .action = [] { ClientErrorManager::Instance().OnConfirmQuit(); },
                                           .isFailure = true});
    ForceDisconnect();
}

void ClientErrorManager::ShowErrorMessage(const std::string& message)
{
    Neighbour<IClientDisplay>().ShowAlert(
        {.title = "ID_GLOBAL_ERROR", .message = message, .button = "ID_BUTTON_CONTINUE", .isFailure = true});
}

void ClientErrorManager::AllowFatalErrors()
{
    StopRoutines(); // drops a message that is still held back
    fatalErrorActive = false;
}

void ClientErrorManager::ForceDisconnect()
{
    ClientManager::Instance().Disconnect();
    Neighbour<IAuthentication>().Reset();
    Neighbour<IGameMode>().EndTutorial();
}

void ClientErrorManager::OnConfirmQuit()
{
    Neighbour<IAuthentication>().OfferAgain();
    // Needed although ShowFatalError has done it already: ClientManager also calls OnConfirmQuit
    // directly, without an alert.
    ForceDisconnect();
    // Comes after the disconnect, so that while an alert holds the slot, fatal errors raised by
    // disconnecting are still ignored.
    AllowFatalErrors();
    if (Neighbour<IBattle>().IsRunning())
        Neighbour<IBattle>().CleanUp();
    Neighbour<ISettings>().Clear();
    Neighbour<ICards>().ClearCardsAndDecks();
    Neighbour<IHostedChat>().Close();
    Neighbour<IGameMode>().ReturnToTitle([] { ClientManager::Instance().Connect(); });
}

void ClientErrorManager::DisplayForceQuit()
{
    Neighbour<IClientDisplay>().ShowAlert(
        {.title = "ID_FORCEQUIT_TITLE", .message = "ID_FORCEQUIT_MESSAGE", .button = "ID_QUITGAME_QUIT", .action = [] {
             Engine::World::Instance().Quit();
         }});
}

} // namespace Tzor::Client
