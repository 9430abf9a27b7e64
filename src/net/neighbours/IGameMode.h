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

    // Goes back to the title screen, which then logs in by itself.
    virtual void ReturnToTitle(std::function<void()> logIn) { logIn(); }

    virtual void OnClientDataDownloaded() {} // the login is over, everything is there
    virtual void EndTutorial() {}
    virtual void StartBattle(const Model::KrelData&) {} // afterwards the hub shows the same tab as now

    virtual bool HasConsent() const { return false; } // the player has accepted the terms in this run, before the login
};

} // namespace Tzor::Client
