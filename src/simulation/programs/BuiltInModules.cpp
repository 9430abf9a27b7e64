#include "simulation/programs/BuiltInModules.h"

#include "simulation/agents/AIAgent.h"
#include "simulation/agents/StatusEffects.h"
#include "simulation/data/GameplayCommon.h"
#include "simulation/match/AIEvent.h"
#include "simulation/programs/AIProgramHelper.h"

#include <algorithm>

// A program is a chain of groups of instructions. Jumps count from the start of their group, so a jump to the group's
// length leads to the first instruction of the next group, and a jump to its length + 1 to the second.
//
// After an attack, the attack's group jumps to the first instruction of the next group; if no target was in range, to
// the second. A unit doesn't move after an attack, so the group for movement begins with a jump to its own end. Groups
// that run in both cases begin with two instructions that do nothing.

namespace Tzor::Simulation {

namespace {

using enum InstructionCode;

struct Step
{
    InstructionCode code;
    int parameter = 0;
};

int Number(AIEventTypes type)
{
    return static_cast<int>(type);
}

class ProgramBuilder
{
public:
    explicit ProgramBuilder(const AgentData& data) : data(data) {}

    void Deploy()
    {
        Add({{EVENT, Number(AIEventTypes::DEPLOY)}, {WAIT, data.deployTime}, {CHANGEPROG, AIAgent::SPAWN}});
    }

    void Spawn()
    {
        Add({{EVENT, Number(AIEventTypes::SPAWN)}});
        if (!data.spawnOnSpawnUnitID.empty())
            Add({{SPAWN, AIAgent::SPAWN}});
        // Passes the spawn damage as the strike's range. That isn't logical, but units are balanced with it.
        if (CanCreateDamageOrder(data, AIAgent::SPAWN))
            Damage(AIEventTypes::SPAWN_DAMAGE, data.spawnDamage, AIAgent::SPAWN);
        if (data.canPush == 1 && data.lifetime != 0)
            Add({{SET_INTERACT, 1}});
        Add({{CHANGEPROG, AIAgent::ACT}});
    }

    void Act()
    {
        const GameplayCommon::MovementTypes moveType = data.GetMoveType();
        if (data.hitSpeed > 0) {
            Attack();
            if (data.dieOnAttack == 1) // kills it after its strike, and also at once if no target is in range
                Add({{LABL}, {LABL}, {KILL}, {GOTO, 4}});
            if (moveType == GameplayCommon::MovementTypes::BUILDING)
                Add({{GOTO, 3}, {LABL}, {EVENT, Number(AIEventTypes::IDLE)}});
        }
        if (data.IsTroop())
            Move();
        if (moveType == GameplayCommon::MovementTypes::SPELL)
            Spell();
        if (!data.spawnUnitID.empty())
            Add({{LABL}, {LABL}, {CHECK_SUB}, {GOTO_Z, 7}, {SPAWN, AIAgent::ACT}, {SET_SUB, data.spawnFrequency}});
        if (data.energyGenerationTime > 0)
            Add({{LABL},
                 {LABL},
                 {CHECK_TIMER, data.energyGenerationTime},
                 {GOTONZ, 6},
                 {COUNT_TIMER},
                 {GOTO, 9},
                 {GAIN_ENERGY},
                 {CLEAR_TIMER}});
        if (program.empty())
            Add({data.lifetime > 0 ? Step{LABL} : Step{CHANGEPROG, AIAgent::DEATH}});
    }

    void Death()
    {
        Add({{EVENT, Number(AIEventTypes::DEATH)}});
        if (!data.spawnOnDeathUnitID.empty())
            Add({{SPAWN, AIAgent::DEATH}});
        if (data.removeTime > 0)
            Add({{WAIT, data.removeTime}});
        if (CanCreateDamageOrder(data, AIAgent::DEATH))
            Damage(AIEventTypes::DEATH_DAMAGE, data.deathDamageDiameter, AIAgent::DEATH);
        Add({{DEACTIVATE}});
        if (data.destroyTime > 0)
            Add({{WAIT, data.destroyTime}});
        Add({{DESTROY}});
    }

    AIProgram program;

private:
    void Add(std::initializer_list<Step> group)
    {
        const int offset = static_cast<int>(program.size());
        for (const Step& step : group)
            program.push_back(AIProgramHelper::MakeInstruction(step.code, step.parameter, offset));
    }

    void Damage(AIEventTypes event, int range, int state)
    {
        Add({{TARG}, {EVENT, Number(event)}, {INRANGE, range}, {GOTO_Z, 5}, {REG_DAMAGE, state}});
    }

    void Attack()
    {
        Add({{LABL},
             {TARG},
             {INRANGE, data.sight},
             {GOTONZ, 6},
             {CLEAR_TARG},
             {GOTO, 14},
             {INRANGE, data.range},
             {GOTO_Z, 14},
             {REG_DAMAGE, AIAgent::ACT},
             {ATK_DELAY},
             {GOTO_Z, 13},
             {ATK_END},
             {GOTO, 13}});
    }

    void Move()
    {
        const auto entrance = [&](int length) { return program.empty() ? Step{LABL} : Step{GOTO, length}; };
        const bool charges = data.chargeTime > 0, hides = data.stealthTime > 0;
        if (charges == hides) {
            Add({entrance(8), {LABL}, {HAS_TARG}, {GOTONZ, 5}, {GETOBJ}, {GETMOVE}, {ADDMOVE}, {GOTO, 9}});
            return;
        }
        const int time = charges ? data.chargeTime : data.stealthTime;
        Add({entrance(21),
             {LABL},
             {HAS_TARG},
             {GOTONZ, 5},
             {GETOBJ},
             {GETMOVE},
             {ADDMOVE},
             {GET_PARAM, data.moveDamage},
             {GOTO_Z, 10},
             {DMG_MOVE},
             {GET_PARAM, time},
             {GOTO_Z, 22},
             {charges ? GET_CHARGE : GET_STEALTH},
             {GOTONZ, 22},
             {CHECK_TIMER, time},
             {GOTONZ, 18},
             {COUNT_TIMER},
             {GOTO, 22},
             {charges ? SET_CHARGE : SET_STEALTH, 1},
             {CLEAR_TIMER},
             {GOTO, 22}});
    }

    void Spell()
    {
        if (data.damage > 0 && data.hitSpeed == 0)
            Add({{TARG},
                 {INRANGE, data.splashDiameter},
                 {GOTO_Z, 8},
                 {REG_DAMAGE, AIAgent::ACT},
                 {WAIT, data.spellTime},
                 {WAIT_PRJTL},
                 {EVENT, Number(AIEventTypes::DAMAGE)},
                 {WAIT, data.spellEndTime}});
        if (data.canPush == 1 && data.lifetime == 0)
            Add({{SET_INTERACT, 1}, {WAIT, data.customTime}, {SET_INTERACT, 0}});
        if (data.lifetime == 0)
            Add({{KILL}, {CHANGEPROG, AIAgent::DEATH}});
    }

    const AgentData& data;
};

} // namespace

bool CanCreateDamageOrder(const AgentData& data, int state)
{
    struct Strike // the stats that make a strike in one state
    {
        int AgentData::*StatusEffect::Durations::*duration;
        int AgentData::*damage;
        int AgentData::*knockbackForce;
    };
    using Durations = StatusEffect::Durations;
    static constexpr Strike STRIKES[] = {
        {&Durations::onSpawn, &AgentData::spawnDamage, &AgentData::spawnKnockbackForce},
        {&Durations::onAttack, &AgentData::damage, &AgentData::knockbackForce},
        {&Durations::onDeath, &AgentData::deathDamage, &AgentData::deathKnockbackForce}};
    if (state < AIAgent::SPAWN || state > AIAgent::DEATH)
        return false;
    const Strike& strike = STRIKES[state - AIAgent::SPAWN];
    const auto hasEffect = [&](const StatusEffect& effect) {
        const auto duration = effect.durations.*strike.duration;
        return effect.makesHit && duration && data.*duration > 0;
    };
    return data.*strike.damage > 0 || data.*strike.knockbackForce > 0 || data.transformationSchedule == state ||
           std::ranges::any_of(StatusEffects::All(), hasEffect);
}

AIProgram BuildBuiltInProgram(const AgentData& data, int state)
{
    static constexpr void (ProgramBuilder::*modules[])() = {&ProgramBuilder::Deploy, &ProgramBuilder::Spawn,
                                                            &ProgramBuilder::Act, &ProgramBuilder::Death};
    ProgramBuilder builder(data);
    if (state >= 0 && state < static_cast<int>(std::size(modules)))
        (builder.*modules[state])();
    return std::move(builder.program);
}

} // namespace Tzor::Simulation
