#pragma once
// Parts of behaviour programs for older game data and for our other games. This game doesn't need them: its modules
// have two lists of conditions, and its units don't split into smaller ones.

#include "simulation/programs/AIProgramHelper.h"

#include <optional>
#include <string>
#include <vector>

namespace Tzor::Simulation {

// The one list of conditions that a module had (ProgramData::condition, joinedByAnd).
struct AIProgramConditionWrapper
{
    std::vector<AIProgramHelper::Condition> conditionsOld;
    bool joinedByAnd = false;

    // Whether the conditions hold. They test the unit's stats, or `count`: the number of instructions before the
    // module. Without conditions, returns joinedByAnd.
    bool CheckOld(const AgentData& data, int count) const;
};

// Returns nothing if none of the texts is a condition.
std::optional<AIProgramConditionWrapper> ParseConditionWrapperOld(const std::vector<std::string>& texts,
                                                                  bool joinedByAnd);

// A large blob that dies leaves small ones. Later it comes back, with less health the fewer of them are still alive.
// Each function appends a group of instructions to the program.
void BuildGroup_SpecialBlobDeath(const AgentData& data, AIProgram& program);
void BuildGroup_SpecialMiniBlobSpawn(AIProgram& program);
void BuildGroup_SpecialMiniBlobAct(AIProgram& program);

} // namespace Tzor::Simulation
