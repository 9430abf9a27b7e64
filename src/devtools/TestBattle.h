#pragma once
// A short battle with towers, and with single cards in the cells that a test chooses. Team 0 is slot 0. A battle
// belongs to the thread that made it; the rules may be shared.

#include "simulation/AISystem.h"

#include <memory>
#include <string>

namespace Krel {

class TestBattle
{
public:
    // The rules must give both sides enough mana at the start for every card that is put on the field.
    explicit TestBattle(std::shared_ptr<const Tzor::Simulation::IGameDataProvider> rules);

    void CreateTowers(int level);
    // Plays the card in the next tick, in that cell of the arena.
    void CreateAgent(int team, Tzor::Simulation::IntVector2 cell, const std::string& cardID, int level);

    int CountAgents(int team) const { return static_cast<int>(aiSys.GetAllRegistersByTeam(team).size()); }
    int TowerHealth(int team, int objective) const; // 0 once the tower is destroyed
    int UnitHealth(int team) const;                 // the health of all units together
    int FullUnitHealth(int team) const;             // the health that the living units had at first

    Tzor::Simulation::AISystem aiSys;

private:
    template <class Condition, class Value> int Sum(int team, Condition condition, Value value) const;
};

} // namespace Krel
