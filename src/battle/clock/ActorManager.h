#pragma once
// Drives a battle: advances the simulation so that it keeps up with MatchClock, the time since the start of the match.
// If a play arrives after its tick has passed, the battle goes back to a snapshot and simulates forward again. Plays
// that were lost on the way are fetched from the server's list. A replay doesn't follow that clock, but advances by one
// tick per call.
//
// Lives with the battle's KrelGame, on the same object. Main thread only.

#include "battle/clock/MatchClock.h"
#include "engine/scene/Singleton.h"
#include "model/match/MatchAction.h"
#include "simulation/AISystem.h"
#include "simulation/match/AIEvent.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace Krel {

class KrelGame;

class ActorManager : public Engine::Singleton<ActorManager>
{
public:
    using Callback = std::function<void(bool)>;
    using Play = std::shared_ptr<Tzor::Simulation::UseCardAISystemCommand>;

    // How fast the battle runs compared with real time. Leave it at 1 if another player takes part.
    double speed = 1;
    bool isTickingDisabled = false; // pauses the battle. Without network or server, it pauses by itself.

    // Listeners for the classes that show the battle.
    Engine::Listeners<> onTickClient;     // after each update, even if no tick was due
    Engine::Listeners<bool> onFastUpdate; // true: a catch-up begins; false: it is over
    Engine::Listeners<> onRollBack;       // just before the match goes back, within a fast update

    void Init(KrelGame& battle); // the battle's simulation must be ready, and must outlive this
    void CleanUp();              // answers every play that still waits

    // True from when the battle lags behind or goes back until it has caught up. What happens meanwhile isn't shown.
    bool IsFastUpdating() const { return isFastUpdating; }

    static bool IsCatchingUp() { return Existing() && Existing()->IsFastUpdating(); } // false outside of a battle

    // The time since the last tick was due, in ticks. Moving things are drawn at that point between two ticks. The
    // battle checks only once per tick whether the next one is due, so the result can reach 2.
    float TicksSinceLastTick() const;

    // -- Plays

    // Adds a play that the server has accepted. Calls back once, with whether the play took place.
    void ProcessPvpAction(const Tzor::Client::Model::KrelMatchAction& action, Callback callback);
    // Adds a play of a battle against the bot.
    void AddPlay(const Play& play, Callback callback);
    void ShowLowConnectivityIndicator(); // for a moment

    // -- Late and missing plays

    void RestoreOnMissedAction() { restoreOnMissedAction = true; }
    // Adds the plays that only the server's list has. Answers true if some were late, so that the battle has gone back
    // to them. Doesn't answer if the battle is cleaned up meanwhile. A replay has all plays, so nothing is asked.
    void RestoreToServerCommandList(Callback callback);
    // Takes the battle back to before its late plays. False if no play was late, or if it can't go back.
    bool MakeUpForLatePlays();
    // To be called before the simulation returns to an earlier state. Its events are hidden until it has caught up.
    void PrepareToGoBack();
    void OnConnectionDropped();
    void OnConnectionRecovered();

    double GetTickRate() const { return tickRate; } // seconds between two updates; in a replay, each runs one tick
    void SetTickRate(double seconds);

private:
    struct GameStateSnapshotInfo
    {
        int tick = 0;
        Tzor::Simulation::AISystem::AISystemSnapshot state;
    };

    void OnCreate() override { BecomeInstance(); }
    void OnDestroy() override;
    void OnAIEvent(const Tzor::Simulation::AIEvent& event);

    bool IsWaiting() const;
    void ActualFixedUpdate();
    bool Advance(int target);
    void ReplayFixedUpdate();
    double TicksDue();
    void ReportLag(double lag);
    void SnapshotGameStateUpdate();
    void ResimulateFromSnapshot(int validTick);
    void BeginFastUpdate();
    void CompleteFastUpdate();
    void HideLowConnectivityIndicator();

    void RebuildAfterMissedAction();
    bool RestoreToCommandList(const std::vector<Play>& plays);
    void AnswerOpenPlays();
    void ListenToConnection();
    void OnSocketConnected();
    void CheckReachability();

    KrelGame* game = nullptr;
    Tzor::Simulation::AISystem* simulation = nullptr;

    // Read from the constants of the game data.
    int ticksPerSecond = 30;
    int showDesyncInterval = 10; // seconds
    bool restoreOnMissedAction = false;
    bool restoreOnInvalidTick = false;

    double tickRate = 1.0 / 30;
    MatchClock clock;
    double lastTickTime = 0; // the game time at which the last tick was due
    std::optional<double> lastDesyncShownTime;
    bool isFastUpdating = false;
    uint64_t frame = 0; // the frame of the last update; ticksInFrame counts its ticks
    int ticksInFrame = 0;
    bool isReachable = true; // whether there was a network when it was last checked
    bool isConnected = true; // whether the server can be reached
    bool isMissingPlays = false;
    bool restoringCommandList = false; // whether the server is being asked for its list of plays
    double nextRebuildTime = 0;
    std::vector<GameStateSnapshotInfo> savedGameStateSnapshots; // oldest first
    std::vector<Play> openPlays;                                // added to the simulation; some aren't answered yet
    std::vector<Callback> restoreCallbacks;
};

} // namespace Krel
