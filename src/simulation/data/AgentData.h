#pragma once
// The stats of one unit at one level. GameDataCache reads them from the unit's stats text and raises them to the level.
// All agents of that unit, card and level share them, so nobody may change them during a match; what differs between
// two agents is in AIRegisters. Card screens work on copies of their own.
//
// AgentData.def tells how each stat is measured. A tile has 1000 simulation units.

#include "simulation/data/GameplayCommon.h"
#include "simulation/programs/AIProgram.h"
#include "json/Fields.h"

#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace Tzor::Simulation {

struct AgentData
{
    using INT = int;
    using REAL = float;
    using TEXT = std::string;
    using INTS = std::vector<int>;
    using TEXTS = std::vector<std::string>;

#define FIELD(type, member, key, access) type member{};
#include "simulation/data/AgentData.def"
#undef FIELD

    std::string cardID; // the card that puts the unit on the field
    int level = 0;

    // Computed from the stats above when a match first needs them.
    int gridSpeed = 0; // moveSpeed in simulation units per tick
    int chargeGridSpeed = 0;
    int stealthGridSpeed = 0;
    std::vector<std::pair<int, int>> damageCurveValues; // earlier hits on the same target, and the damage in percent
    std::vector<AIProgram> programs;                    // by program state

    // The behaviour program for that state; empty if the unit has none.
    const AIProgram& GetProgram(int state) const
    {
        static const AIProgram none;
        return state >= 0 && state < static_cast<int>(programs.size()) ? programs[state] : none;
    }

    // What the numbers of moveType and agentType stand for.
    enum AgentTypes // the other types have no rules of their own
    {
        SPELL = 2,
        SPECIAL = 4,
    };
    GameplayCommon::MovementTypes GetMoveType() const
    {
        return static_cast<GameplayCommon::MovementTypes>(moveType);
    }
    bool IsTroop() const // on the ground or in the air
    {
        return GetMoveType() == GameplayCommon::MovementTypes::GROUND ||
               GetMoveType() == GameplayCommon::MovementTypes::AIR;
    }
    bool IsSpellOrSpecial() const
    {
        return agentType == SPELL || agentType == SPECIAL;
    }

    // The two halves of an attack: ticks before and after the hit.
    int GetAttackStartWaitTicks() const;
    int GetAttackEndWaitTicks() const;

    template <class F> static void Fields(F& f)
    {
#define FIELD(type, member, key, access) f(key, &AgentData::member);
#include "simulation/data/AgentData.def"
#undef FIELD
    }
};

using AgentDataPtr = std::shared_ptr<const AgentData>;

} // namespace Tzor::Simulation
