/*
 * Checks older building blocks of agent programs: condition lists, instruction groups and the rule
 * for when an agent's data amounts to a hit. These are free functions that work on plain agent
 * data, so no match is needed. The group builders share the program they are given and add to its
 * end, which makes the order of the calls the order of the instructions.
 */
#include "extras/simulation/OlderModules.h"

#include "simulation/agents/AIAgent.h"
#include "simulation/programs/BuiltInModules.h"

#include <gtest/gtest.h>

namespace Tzor::Simulation {

TEST(OlderModulesTest, OneListOfConditionsIsJoinedByAndOrByOr)
{
    const AgentData data = {.moveType = 1, .health = 100};
    struct Case
    {
        std::vector<std::string> conditions;
        bool all, any;
    };
    // The count passed to CheckOld is 2, so "count>=3" fails and "count>=2" holds. A mix of true
    // and false separates the two ways of joining: false for and, true for or.
    for (const auto& [conditions, all, any] : std::vector<Case>{{{"bmv==1", "hhp>=100"}, true, true},
                                                                {{"bmv==1", "hhp<100"}, false, true},
                                                                {{"bmv==2", "count>=3"}, false, false},
                                                                {{"nonsense", "count>=2"}, true, true}}) {
        // Both calls parse the same list, and the flag alone decides between and (true) and or
        // (false).
        EXPECT_EQ(ParseConditionWrapperOld(conditions, true)->CheckOld(data, 2), all) << conditions[1];
        EXPECT_EQ(ParseConditionWrapperOld(conditions, false)->CheckOld(data, 2), any) << conditions[1];
    }
    // A condition that can't be read is skipped, as in the last case above. If none is left, the
    // result is null and not a condition that holds by default, so callers must test it before
    // use.
    EXPECT_FALSE(ParseConditionWrapperOld({"nonsense"}, true));
}

TEST(OlderModulesTest, BlobsSplitAndComeTogether)
{
    using enum InstructionCode;
    // The program starts with an instruction so that a builder that cleared it would be noticed.
    AIProgram program = {{LABL}};
    BuildGroup_SpecialMiniBlobSpawn(program);
    BuildGroup_SpecialMiniBlobAct(program);
    // Times are in milliseconds and waits in ticks of 33 ms: 330 becomes WAIT 10 and 660 becomes
    // WAIT 20.
    BuildGroup_SpecialBlobDeath({.customTime = 330, .destroyTime = 660}, program);
    EXPECT_EQ(program, (AIProgram{{LABL},
                                  {EVENT, 8},
                                  {TARG_LINKED},
                                  {CHANGEPROG, 2},
                                  {GETMOVE},
                                  {ADDMOVE},
                                  {EVENT, 2},
                                  {SPAWN_LINKED, 3},
                                  {DEACTIVATE},
                                  {HIDE_AGENT},
                                  {WAIT, 10},
                                  {GET_LINKED},
                                  {SPAWN_MOD, 4},
                                  {WAIT, 20},
                                  {DESTROY}}));
}

TEST(OlderModulesTest, AHitNeedsSomethingToCarry)
{
    struct Case
    {
        AgentData data;
        // The one state in which the data makes a hit, or -1 for none, since no state has that
        // number.
        int state;
    };
    // Each case sets a single field, so the result can be traced to it. Damage and stun count
    // while acting, spawn knockback on spawning and the slow on death.
    for (const auto& [data, only] : std::vector<Case>{{{.damage = 5}, AIAgent::ACT},
                                                      {{.stunDuration = 5}, AIAgent::ACT},
                                                      {{.spawnKnockbackForce = 5}, AIAgent::SPAWN},
                                                      {{.slowDurationOnDeath = 5}, AIAgent::DEATH},
                                                      {{.transformationSchedule = 2}, AIAgent::ACT},
                                                      {{.boostDuration = 5}, -1}}) // a boost alone is no hit
        for (int state = AIAgent::DEPLOY; state <= AIAgent::CUSTOM_STATE; ++state)
            EXPECT_EQ(CanCreateDamageOrder(data, state), state == only) << state << " " << only;
}

} // namespace Tzor::Simulation
