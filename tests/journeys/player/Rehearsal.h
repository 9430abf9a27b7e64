#pragma once
// A battle on screen against a bot that plays nothing, in which the test puts down any card for either side. Each side
// gets one point of mana a second.

#include "TestPlayer.h"
#include "battle/game/KrelGame.h"

namespace Journeys {

class Rehearsal
{
public:
    static Krel::KrelData Record(); // of a battle that begins at once, without an intro

    // Starts from the menu, and returns when the battle runs.
    explicit Rehearsal(TestPlayer& player, const Krel::KrelData& record = Record());
    ~Rehearsal();

    Krel::KrelGame& Game() const { return Krel::KrelGame::Instance(); }
    Tzor::Simulation::AISystem& Match() const { return Game().Simulation(); }

    void FillMana(); // for both sides, at once

    // Waits for the mana, then plays the card in the next tick. The place is in world coordinates, turned around for
    // team 1, so that a team's own half always has a negative y.
    void Play(int team, const std::string& cardId, glm::vec2 place);

private:
    TestPlayer& player;
};

} // namespace Journeys
