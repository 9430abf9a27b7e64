#pragma once
// Writes the events of a battle as lines of text. Never changes the battle.

#include "battle/game/KrelGame.h"
#include "simulation/match/AIEvent.h"

#include <set>
#include <string>

namespace Krel {

class MatchNarrator : public Engine::Component
{
public:
    void Follow(KrelGame& battle); // the battle must be on the same object

private:
    void OnAIEvent(const Tzor::Simulation::AIEvent& event);
    void OnGameEvent(const KrelGameEvent& event);
    int RegularTimer() const; // the length of regular time in seconds
    void Tell(const std::string& what);

    KrelGame* battle = nullptr;
    std::set<std::string> told; // lines written so far; a late play makes the battle repeat some events
};

} // namespace Krel
