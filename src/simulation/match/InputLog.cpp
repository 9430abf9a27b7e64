/*
 * Keeps the plays sorted by tick, slot and action number, so that those of one tick lie side by
 * side and binary search finds them. Add keeps that order; PlaysOf and NextPlay rely on it.
 * FirstTickWithoutItsPlays names the tick to which a match can go back for a late play, and
 * Restore makes the plays from there on run again.
 */
#include "simulation/match/InputLog.h"

#include <algorithm>
#include <tuple>

namespace Tzor::Simulation {

namespace {

bool RunsBefore(const InputLog::Play& a, const InputLog::Play& b)
{
    return std::tie(a.command->tick, a.command->slot, a.actionNumber) <
           std::tie(b.command->tick, b.command->slot, b.actionNumber);
}

} // namespace

bool InputLog::Knows(const std::string& actionID) const
{
    return !actionID.empty() &&
           std::ranges::any_of(plays, [&](const Play& play) { return play.command->actionID == actionID; });
}

bool InputLog::CanRun(const UseCardAISystemCommand& play) const
{
    return play.lastActionID.empty() || Knows(play.lastActionID);
}

void InputLog::Add(Play play)
{
    // The search gives the place behind plays with the same key, so that these stay in order of
    // arrival.
    plays.insert(std::upper_bound(plays.begin(), plays.end(), play, RunsBefore), std::move(play));
}

std::span<InputLog::Play> InputLog::PlaysOf(int tick)
{
    const auto startOf = [&](int64_t wanted) {
        const auto isEarlier = [=](const Play& play) { return play.command->tick < wanted; };
        return std::partition_point(plays.begin(), plays.end(), isEarlier);
    };
    // For tick 7 the span ends before the first play of tick 8 or later. The wider type keeps tick
    // + 1 from overflowing.
    return {startOf(tick), startOf(int64_t{tick} + 1)};
}

InputLog::Play* InputLog::NextPlay(int tick)
{
    for (Play& play : PlaysOf(tick))
        if (!play.executed && !play.refused)
            return &play;
    return nullptr;
}

std::optional<int> InputLog::FirstTickWithoutItsPlays(int begin, int end) const
{
    std::optional<int> waiting; // a tick with a play that can't run yet, so that the tick's later plays wait too
    for (const Play& play : plays) {
        const int tick = play.command->tick;
        if (play.executed || play.refused || tick < begin || tick >= end || tick == waiting)
            continue;
        if (CanRun(*play.command))
            return tick;
        // If tick 5 holds a waiting play and then a runnable one, both are passed over, but a
        // runnable play in tick 6 gives 6.
        waiting = tick;
    }
    return {};
}

void InputLog::Restore(int tick)
{
    const auto undone = [&](const Play& play) { return play.byBot && play.command->tick >= tick; };
    // This must come before the plays are erased, since it looks the commands up there.
    std::erase_if(recorded, [&](const AISystemCommand& command) {
        const auto* play = std::get_if<std::shared_ptr<UseCardAISystemCommand>>(&command);
        return play && std::ranges::any_of(plays, [&](const Play& p) { return p.command == *play && undone(p); });
    });
    std::erase_if(plays, undone);
    for (Play& play : plays)
        play.executed = play.executed && play.command->tick < tick;
    for (Tower& tower : towers)
        tower.executed = tower.executed && tower.command->tick < tick;
}

} // namespace Tzor::Simulation
