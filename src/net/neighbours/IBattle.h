#pragma once
// The battle that is running, if one is.

#include <functional>

namespace Tzor::Client::Model {
struct KrelMatchAction;
}

namespace Tzor::Client {

class IBattle
{
public:
    virtual ~IBattle() = default;

    virtual bool IsRunning() const { return false; }
    virtual bool IsWatched() const { return false; }  // a replay, or a match of others
    virtual bool NeedsServer() const { return true; } // not while the player fights the bot, who lives on this device
    virtual void PauseAI() {}
    virtual void CleanUp() {} // ends it without going back to the menu

    virtual int LocalSlot() const { return 0; } // the slot of the player on this device

    // A play that the server has taken in, of either player: its command runs in the tick that spawnTick and spawnDelay
    // name, after a rollback if that has passed. One that the simulation knows already counts as taken, and nothing
    // happens. False if the battle has no use for it. The callback, which may be empty, is called exactly once, with
    // whether the play took place.
    virtual bool ProcessPvpAction(const Model::KrelMatchAction& /*action*/, std::function<void(bool)> callback)
    {
        if (callback)
            callback(false);
        return false;
    }

    virtual void UpdateSpectators(int /*count*/) {}
};

} // namespace Tzor::Client
