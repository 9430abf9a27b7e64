#pragma once
// Start-up and the game's modes: title screen, menu, battle.

#include <functional>

namespace Tzor::Client {

namespace Model {
struct KrelData;
}

class IGameMode
{
public:
    virtual ~IGameMode() = default;

    // Leaves whatever runs for the title screen, which then logs in by itself.
    virtual void ReturnToTitle(std::function<void()> logIn) { logIn(); }

    virtual void OnClientDataDownloaded() {} // the login is over, everything is there
    virtual void EndTutorial() {}
    virtual void StartBattle(const Model::KrelData&) {} // behind the loading screen; later back to the hub's open tab

    // Switches of the start-up.
    virtual bool ShouldCallServer() const { return true; }   // false in modes for development that play without one
    virtual bool HasConsent() const { return false; }        // given in this run, before the login
    virtual bool IsTutorialEnabled() const { return false; } // first matches are tutorial matches
    virtual bool MayReconnectMatch() const { return false; } // back into a match that still runs
    virtual bool ForcesHttp() const { return false; }        // no socket is opened
    virtual bool ForcesSocket() const { return false; }      // the login waits for the socket
    virtual int TokenMinutes() const { return 0; }           // after which access tokens expire; 0: as the server likes
};

} // namespace Tzor::Client
