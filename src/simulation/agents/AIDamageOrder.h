#pragma once
// A hit that hasn't landed yet: who hits whom, how hard, with which effects, and when it lands. Its damage is
// registered on the targets when the match accepts it, and applied at its tick. It is called off if its source dies
// before the attack has left the source, or if another attack will kill the target sooner.
//
// An order keeps its index in MatchState::orders until it is removed at the start of a later tick. Copies have the same
// `number` as their order.

#include "simulation/agents/AgentIndexList.h"
#include "simulation/data/AIConfig.h"

#include <optional>

namespace Tzor::Simulation {

struct AIDamageOrder
{
    static constexpr int PROJECTILE_BUFFER = 1;
    static constexpr int PROJECTILE_THRESHOLD = 5; // minimum flight time in ticks

    // An agent as it was when the order was made. All else is read from `data`, its stats.
    struct AIRegConfig
    {
        int id = 0; // AgentIndex
        int slot = 0;
        int programIndex = 0;
        int posX = 0;
        int posY = 0;
        // Which units the splash hits: the values from `data`, unless AIRegistersPassives.cpp has replaced them.
        int targetFriendly = 0;
        int targetType = 0;
        AgentDataPtr data;
        std::optional<AIConfig_Knockback> knockbackConfig;

        AIRegConfig() = default;
        explicit AIRegConfig(const AIRegisters& registers);
    };

    int number = 0; // within the match, from 1
    int targetID = 0;
    int sourceID = 0;
    int targetCount = 1; // the damage is divided by it
    int tick = 0;        // when it lands
    int createdTick = -1;
    int attackSpeedTick = 0; // ticks until the attack leaves the source
    int projectileTick = 0;  // ticks of flight
    AIConfig_Damage damageConfig;
    bool canHitSelf = false;
    bool wasExecuted = false;
    bool forceRemove = false; // the order was called off
    bool targetIsImmune = false;
    AgentIndexList splashTargetIDs;    // known once it has landed
    AgentIndexList secondaryTargetIDs; // further agents that are hit like the target
    int overrideDamage = 0;            // above 0: every target takes this damage, and there is no splash
    int projectileDestinationX = 0;
    int projectileDestinationY = 0;
    bool damageOrderApplied = false;
    bool damageOrderReverted = false;
    std::optional<AIConfig_Transform> transformConfig;
    AIRegConfig sourceConfig;
    AIRegConfig targetConfig;
    bool spawnsAtImpact = false; // the units of spawnCustomUnitID appear where the hit lands
    bool isBoosted = false;
    bool isSlowed = false;
    bool showSplash = true;

    AIDamageOrder() = default;
    AIDamageOrder(Match& match, const AIRegisters& source, const AIRegisters& target, const AIConfig_Damage& config,
                  int attackTicks, int projectileTicks, bool canHitSelf, int overrideDamage);

    // Executed or called off. Such an order leaves the list before the next tick; until then searches still find it.
    bool IsRetired() const { return wasExecuted || forceRemove; }
    AIRegisters* Source(Match& match) const; // null if gone
    AIRegisters* Target(Match& match) const;

    void RegisterDamage(Match& match);
    void RevertDamage(Match& match);
    void ApplyDamage(Match& match);
    int GetEffectiveDamageForTarget(const AIRegisters& target);

    // Change the tick of the hit when a boost or slow of the source starts or ends, unless the attack has left the
    // source.
    void AdjustTickOnBoost(const Match& match, bool start);
    void AdjustTickOnSlow(const Match& match, bool start);
    void AdjustTickOnStun(int ticks) { tick += ticks; }

private:
    void RegisterDamageToAgent(Match& match, AIRegisters* target);
    void RevertDamageFromAgent(Match& match, AIRegisters* target, bool isNested);
    bool ApplyDamageToAgent(Match& match, AIRegisters* target);
    void ApplyEffects(Match& match, AIRegisters& target);
    void ApplySplash(Match& match, IntVector2 centre);
    void SpawnAtImpact(Match& match, IntVector2 position) const;

    bool SparesSource(const AIRegisters& target) const;
    IntVector2 SplashCentre(Match& match) const;
    // Adds the units that the splash hits to `victims`. If `victims` is null, only tells whether there are any.
    bool FindSplashTargets(const Match& match, IntVector2 centre, AgentIndexList* victims) const;

    AgentIndexList splashVictims; // used only while the splash is applied
    bool isReverting = false;
};

} // namespace Tzor::Simulation
