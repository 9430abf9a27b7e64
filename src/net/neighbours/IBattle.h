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
    virtual bool NeedsServer() const { return true; } // not against the bot, which runs on this device
    virtual void PauseAI() {}
    virtual void CleanUp() {} // ends it without going back to the menu

    virtual int LocalSlot() const { return 0; } // the slot of the player on this device

    // Runs a play that the server has accepted, of either player. Its spawnTick and spawnDelay name the tick; if that
    // has passed, the battle rolls back first. A play that the simulation has already changes nothing, and counts as
    // having taken place. Returns false if the battle can't use the play. The callback, which may be empty, is called
    // exactly once, with whether the play took place.
    virtual bool ProcessPvpAction(const Model::KrelMatchAction& /*action*/, std::function<void(bool)> callback)
    {
        if (callback)
            callback(false);
        return false;
    }

    virtual void UpdateSpectators(int /*count*/) {}
};

} // namespace Tzor::Client
