/*
 * Checks how a unit's data and the state it is in turn into configs for damage, effects, knockback
 * and spawned units. Units are placed with the fixture's Add, their registers are set by hand, and
 * a config is then built from them and compared with fixed numbers. A config reads the registers
 * while it is built, so stealth, charge, combo and programIndex have to be set first. Damage,
 * effects and spawn lists take the state as an argument, whereas knockback takes it from the
 * unit's programIndex.
 */
#include "../TestField.h"

#include "simulation/agents/AgentUtility.h"

namespace Tzor::Simulation {

using AIConfigTest = TestField;

TEST_F(AIConfigTest, DamageDependsOnStateChargeStealthAndCombo)
{
    struct Case
    {
        AgentData data;
        int state, stealth, charge, combo;
        int damage, towerDamage, diameter;
    };
    // Unscoped enumerators convert to int without a cast, so they fit Case::state, which also has
    // to hold -1 for a state without damage.
    enum
    {
        SPAWN = AIAgent::SPAWN,
        ACT = AIAgent::ACT,
        DEATH = AIAgent::DEATH
    };
    // An entry reads combo:percent and holds until the next one starts. Combo 1 still uses 0:50,
    // so 100 becomes 50 and the tower's 40 becomes 20; combo 2 uses 150 percent and gives 150 and
    // 60.
    const std::vector<std::string> curve = {"0:50", "2:150"};
    // A missing tower value falls back to the damage of the same state, as in 200 and 200 for a
    // charge. A charge ignores crownTowerDamage and looks for chargeCrownTowerDamage instead.
    // Stealth replaces the damage to units alone, even by 0 when stealthDamage is unset, so the
    // tower still takes 100. Negative damage ends as 0. With a splashSchedule, ACT has diameter 0
    // despite a splashDiameter of 3, but DEATH keeps its own 5.
    const std::vector<Case> cases = {
        {{.splashDiameter = 3, .damage = 100}, ACT, 0, 0, 0, 100, 100, 3},
        {{.damage = 100, .crownTowerDamage = 40}, ACT, 0, 0, 0, 100, 40, 0},
        {{.damage = 100, .crownTowerDamage = 40}, ACT, 0, 1, 0, 100, 100, 0},
        {{.damage = 100, .chargeDamage = 200}, ACT, 0, 1, 0, 200, 200, 0},
        {{.damage = 100, .chargeDamage = 200, .chargeCrownTowerDamage = 70}, ACT, 0, 1, 0, 200, 70, 0},
        {{.damage = 100, .crownTowerDamage = 40}, ACT, 1, 1, 0, 0, 100, 0},
        {{.damage = 100, .stealthDamage = 300}, ACT, 1, 0, 0, 300, 100, 0},
        {{.damageCurveString = curve, .damage = 100, .crownTowerDamage = 40}, ACT, 0, 0, 1, 50, 20, 0},
        {{.damageCurveString = curve, .damage = 100, .crownTowerDamage = 40}, ACT, 0, 0, 2, 150, 60, 0},
        {{.damageCurveString = curve, .damage = -100}, ACT, 0, 0, 0, 0, 0, 0},
        {{.damage = 9, .deathDamage = 80, .deathDamageDiameter = 5}, DEATH, 0, 0, 0, 80, 80, 5},
        {{.damage = 9, .deathDamage = 80, .deathTurretDamage = 8}, DEATH, 0, 0, 0, 80, 8, 0},
        {{.damage = 9, .spawnDamage = 60, .spawnTurretDamage = 6, .spawnDamageDiameter = 4}, SPAWN, 0, 0, 0, 60, 6, 4},
        {{.splashDiameter = 3, .splashSchedule = 3, .damage = 100, .deathDamageDiameter = 5},
         ACT,
         0,
         0,
         0,
         100,
         100,
         0},
        {{.splashSchedule = 3, .damage = 100, .deathDamageDiameter = 5}, DEATH, 0, 0, 0, 0, 0, 5},
        {{.splashDiameter = 3, .damage = 100}, -1, 0, 0, 0, 0, 0, 0},
    };
    // This reference is used after many further calls of Add, so the fixture must keep registers
    // it has handed out at a fixed address.
    AIRegisters& target = Add({}, 1, {3000, 4000});
    for (const Case& c : cases) {
        AgentData data = c.data;
        // The curve is still text here. It has to be parsed before Add, so that the unit is made
        // from data that holds the parsed values.
        AgentUtility::ParseDamageCurve(data);
        AIRegisters& source = Add(data);
        source.stealth = c.stealth;
        source.charge = c.charge;
        source.combo = c.combo;
        const AIConfig_Damage config(match, source, target, c.state);
        // c refers into the vector, so the pointer difference is the zero-based row of the failing
        // case.
        EXPECT_EQ(config.damage, c.damage) << &c - cases.data();
        EXPECT_EQ(config.towerDamage, c.towerDamage) << &c - cases.data();
        EXPECT_EQ(config.sizeDiameter, c.diameter) << &c - cases.data();
        EXPECT_EQ(IntVector2(config.splashX, config.splashY), IntVector2(3000, 4000));
    }
    target.stoneCount = 1;
    // One stone on the target halves the damage to units, 100 to 50, but not the tower damage.
    const AIConfig_Damage onStone(match, Add({.damage = 100}), target, ACT);
    EXPECT_EQ(onStone.damage, 50);
    EXPECT_EQ(onStone.towerDamage, 100);
}

TEST_F(AIConfigTest, EffectsComeWithTheirStateAndCombo)
{
    AIRegisters& unit = Add({.freezeDuration = 1,
                             .stunDuration = 2,
                             .webDuration = 3,
                             .freezeDurationCombo = 2,
                             .freezeDurationOnSpawn = 4,
                             .stoneDurationOnSpawn = 5,
                             .slowDurationOnDeath = 6});
    const auto effects = [&](int state) {
        const AIConfig_Damage c(match, unit, unit, state);
        return std::vector{c.freezeDuration, c.stunDuration, c.webDuration, c.stoneDuration, c.slowDuration};
    };
    // The freeze waits for its combo of 2, while stun and web apply from the start.
    EXPECT_EQ(effects(AIAgent::ACT), (std::vector{0, 2, 3, 0, 0}));
    unit.combo = 2;
    EXPECT_EQ(effects(AIAgent::ACT), (std::vector{1, 2, 3, 0, 0}));
    EXPECT_EQ(effects(AIAgent::SPAWN), (std::vector{4, 0, 0, 5, 0}));
    EXPECT_EQ(effects(AIAgent::DEATH), (std::vector{0, 0, 0, 0, 6}));
}

TEST_F(AIConfigTest, KnockbackOfTheState)
{
    AIRegisters& unit = Add({.distanceYOnly = 1,
                             .spawnFromBase = 1,
                             .knockbackForce = 300,
                             .knockbackDecay = 250,
                             .spawnKnockbackForce = 400,
                             .spawnKnockbackDecay = 5},
                            1, {3000, 4000});
    // The unit stands on {3000, 4000}, but spawnFromBase moves the origin of the push to the
    // tower. The decay of 250 arrives as 25.
    const auto config = AIConfig_Knockback::CreateConfig(unit);
    ASSERT_TRUE(config);
    EXPECT_EQ(config->force, 300);
    EXPECT_EQ(config->decay, 25);
    EXPECT_EQ(IntVector2(config->posX, config->posY), IntVector2(9000, 29000)) << "its own king tower";
    EXPECT_TRUE(config->distanceYOnly);
    unit.programIndex = AIAgent::SPAWN;
    // The spawn decay applies now, and its 5 is raised to 10.
    EXPECT_EQ(AIConfig_Knockback::CreateConfig(unit)->decay, 10);
    unit.programIndex = AIAgent::DEATH;
    EXPECT_FALSE(AIConfig_Knockback::CreateConfig(unit));

    AIRegisters& bomb = Add({.deathKnockbackForce = 300}, 0, {3000, 4000});
    EXPECT_FALSE(AIConfig_Knockback::CreateConfig(bomb));
    bomb.programIndex = AIAgent::DEPLOY;
    // DEPLOY yields a config even without a force of its own, so a config that exists does not
    // prove that there is a push.
    const auto still = AIConfig_Knockback::CreateConfig(bomb);
    ASSERT_TRUE(still);
    EXPECT_EQ(still->force, 0);
    EXPECT_EQ(still->decay, 10);
    EXPECT_EQ(still->posX, 3000);
}

TEST_F(AIConfigTest, EachStateHasItsSpawnList)
{
    AgentData data{.spawnUnitID = {"guard", "nobody", "archer"},
                   .spawnCount = {2, 3},
                   .spawnLevelOffset = 1,
                   .spawnActDelay = 500,
                   .spawnDeployDelay = 1000,
                   .spawnFrameOffset = 4,
                   .spawnOnDeathUnitID = {"wasp"},
                   .spawnOnDeathLevelOffset = -1,
                   .spawnOnSpawnUnitID = {"meteor"},
                   .spawnCustomUnitID = {"keep"}};
    data.level = 3;
    data.cardID = "house";
    AIRegisters& unit = Add(data);
    const auto units = [&](int state) {
        std::string text;
        // The loop binds to a data member of the temporary config, which keeps the whole config
        // alive until the loop ends. A getter returning a reference would not.
        for (const AgentDataPtr& spawned : AIConfig_Spawn(match, unit, state, false).agentDatas)
            text += spawned->dataID + std::to_string(spawned->level) + " ";
        return text;
    };
    // The units are added after their spawner, which works because the ids are looked up when
    // AIConfig_Spawn is built.
    gameData->AddUnit("keep", R"({"id":"keep"})");
    gameData->AddUnit("meteor", R"({"id":"meteor"})");
    gameData->AddUnit("wasp", R"({"id":"wasp"})");
    gameData->AddUnit("archer", R"({"id":"archer"})");
    // The unknown "nobody" uses up no count, so guard gets 2 and archer 3. The offset of 1 lifts
    // both from level 3 to 4.
    EXPECT_EQ(units(AIAgent::ACT), "guard4 guard4 archer4 archer4 archer4 ") << "counts go by the units that exist";
    EXPECT_EQ(units(AIAgent::DEPLOY), "meteor3 ");
    EXPECT_EQ(units(AIAgent::SPAWN), "meteor3 ");
    EXPECT_EQ(units(AIAgent::DEATH), "wasp1 ");
    EXPECT_EQ(units(AIAgent::CUSTOM_STATE), "keep3 ");

    const AIConfig_Spawn config(match, unit, AIAgent::ACT, true);
    EXPECT_EQ(config.actDelay, 500);
    // The deploy delay is turned into ticks of 33 ms, 1000 / 33 = 30, whereas actDelay keeps the
    // 500 of the data.
    EXPECT_EQ(config.deployDelay, 30);
    EXPECT_EQ(config.spawnInterval, 4);
    EXPECT_EQ(config.agentDatas.front()->cardID, "house");
}

} // namespace Tzor::Simulation
