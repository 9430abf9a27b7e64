#pragma once
// The running battle, if there is one.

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
    virtual bool IsWatched() const { return false; }  // the player watches a replay or other players' match
    virtual bool NeedsServer() const { return true; } // false against the bot: that match runs on this device
    virtual void PauseAI() {}
    virtual void CleanUp() {} // ends the battle without going back to the menu

    virtual int LocalSlot() const { return 0; } // the slot of the player on this device

    // Runs a play of either player, once the server has accepted it. Its spawnTick and spawnDelay name the tick; if
    // that has passed, the battle rolls back first. A repeated play changes nothing, and counts as having taken place.
    // Returns false if the battle can't use the play. The callback, which may be empty, is called exactly once, and
    // hears whether the play took place.
    virtual bool ProcessPvpAction(const Model::KrelMatchAction& /*action*/, std::function<void(bool)> callback)
    {
        if (callback)
            callback(false);
        return false;
    }

    virtual void UpdateSpectators(int /*count*/) {}
};

} // namespace Tzor::Client
