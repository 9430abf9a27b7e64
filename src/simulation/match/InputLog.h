#pragma once
// The players' plays, towers and emotes in a match. A rollback keeps them, so that a match that is simulated again runs
// the same plays in the same order: within a tick by slot, then by action number, then by arrival. Only a bot's plays
// are removed from the ticks that a rollback undoes, since the bot will decide again.

#include "simulation/match/AISystemCommands.h"

#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace Tzor::Simulation {

class InputLog
{
public:
    struct Play
    {
        std::shared_ptr<UseCardAISystemCommand> command;
        int actionNumber = 0;
        bool byBot = false;
        bool refused = false;  // never runs; its id stays known
        bool delayed = false;  // recorded and announced only when its tick begins
        bool executed = false; // in the current run of the match

        bool IsWaiting(int tick) const { return !refused && !executed && command->tick >= tick; }
    };
    struct Tower
    {
        std::shared_ptr<CreateTowerAISystemCommand> command;
        bool executed = false;
    };
    struct Emote
    {
        std::shared_ptr<PlayEmoteAISystemCommand> command;
        bool executed = false; // a rollback doesn't reset it: nobody wants to see an emote twice
    };

    std::vector<Play> plays; // in the order in which they run
    std::vector<Tower> towers;
    std::vector<Emote> emotes;
    AISystemCommands recorded; // the commands as they came in; those of a replay aren't recorded

    bool Knows(const std::string& actionID) const; // false for an empty id
    // Whether the player's previous play has come. Until then `play` waits, perhaps for good.
    bool CanRun(const UseCardAISystemCommand& play) const;
    // Whether the play may still run: its tick hasn't passed, or it waits for the player's previous play. When that
    // comes late, the match goes back and runs both.
    bool WillRun(const Play& play, int tick) const
    {
        return play.IsWaiting(tick) || (!play.refused && !play.executed && !CanRun(*play.command));
    }
    void Add(Play play);
    std::span<Play> PlaysOf(int tick);
    // The first play of that tick that still has to run; null if there is none.
    Play* NextPlay(int tick);
    // The first tick in [begin, end) that ran without one of its plays, because that play or the player's play before
    // it came too late.
    std::optional<int> FirstTickWithoutItsPlays(int begin, int end) const;
    // Call it when the match has gone back to the start of `tick`.
    void Restore(int tick);
};

} // namespace Tzor::Simulation
