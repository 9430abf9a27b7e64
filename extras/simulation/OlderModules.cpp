/*
 * Builds groups of instructions for units that split, and evaluates the single condition list of
 * older modules. The BuildGroup functions append through Add, so several groups can follow one
 * another in a program.
 */
#include "extras/simulation/OlderModules.h"

#include "simulation/agents/AIAgent.h"
#include "simulation/match/AIEvent.h"

#include <algorithm>

namespace Tzor::Simulation {

namespace {

using enum InstructionCode;

void Add(AIProgram& program, std::initializer_list<Instruction> group)
{
    // Taken before the loop, because the program grows with each instruction and the whole group
    // must share one offset: the index of its first instruction.
    const int offset = static_cast<int>(program.size());
    for (const auto& [code, parameter] : group)
        program.push_back(AIProgramHelper::MakeInstruction(code, parameter, offset));
}

} // namespace

bool AIProgramConditionWrapper::CheckOld(const AgentData& data, int count) const
{
    const auto holds = [&](const AIProgramHelper::Condition& condition) { return condition.Check(data, count); };
    return joinedByAnd ? std::ranges::all_of(conditionsOld, holds) : std::ranges::any_of(conditionsOld, holds);
}

std::optional<AIProgramConditionWrapper> ParseConditionWrapperOld(const std::vector<std::string>& texts,
                                                                  bool joinedByAnd)
{
    // The texts are parsed first, since only the result shows whether any of them was a condition.
    AIProgramConditionWrapper wrapper{AIProgramHelper::ParseConditions(texts), joinedByAnd};
    return wrapper.conditionsOld.empty() ? std::nullopt : std::optional(std::move(wrapper));
}

void BuildGroup_SpecialBlobDeath(const AgentData& data, AIProgram& program)
{
    // The order matters: the blob is deactivated and hidden before the first wait, and GET_LINKED
    // comes after it, so that it finds the small blobs as they are then. The unit's data sets just
    // the two waits.
    Add(program, {{EVENT, static_cast<int>(AIEventTypes::DEATH)},
                  {SPAWN_LINKED, AIAgent::DEATH},
                  {DEACTIVATE},
                  {HIDE_AGENT},
                  {WAIT, data.customTime},
                  {GET_LINKED},
                  {SPAWN_MOD, AIAgent::CUSTOM_STATE},
                  {WAIT, data.destroyTime},
                  {DESTROY}});
}

void BuildGroup_SpecialMiniBlobSpawn(AIProgram& program)
{
    Add(program, {{EVENT, static_cast<int>(AIEventTypes::SPAWN)}, {TARG_LINKED}, {CHANGEPROG, AIAgent::ACT}});
}

void BuildGroup_SpecialMiniBlobAct(AIProgram& program)
{
    Add(program, {{GETMOVE}, {ADDMOVE}});
}

} // namespace Tzor::Simulation
