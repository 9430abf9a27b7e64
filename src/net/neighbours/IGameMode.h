#pragma once
// What the network code needs of start-up and of the game's modes (title screen, menu, battle).

#include <functional>

namespace Tzor::Client {

namespace Model {
struct KrelData;
}

class IGameMode
{
public:
    virtual ~IGameMode() = default;

    // Goes back to the title screen and logs in again. Calls `logIn` only if nothing else would log in.
    virtual void ReturnToTitle(std::function<void()> logIn) { logIn(); }

    virtual void OnClientDataDownloaded() {} // called when the login is over and all its data has arrived
    virtual void EndTutorial() {}
    virtual void StartBattle(const Model::KrelData&) {} // afterwards the hub shows the same tab as now

    virtual bool HasConsent() const { return false; } // whether the player has accepted the terms in this run
};

} // namespace Tzor::Client
