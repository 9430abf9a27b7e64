#include "arena/actors/ActorEffects.h"
#include "arena/animation/AIEventConditions.h"
#include "arena/animation/AnimatorHelpers.h"
#include "arena/indicators/PlacementGhosts.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "graphics/cameras/MeshRenderer.h"
#include "render/Layers.h"
#include "simulation/agents/StatusEffects.h"

#include <gtest/gtest.h>

namespace Krel {
namespace {

using Tzor::Simulation::AgentData;
using Tzor::Simulation::AIEventTypes;

class ArenaParts : public testing::Test
{
protected:
    void Run(double seconds)
    {
        for (double passed = 0; passed < seconds - 1e-6; passed += 0.05) {
            clock.Advance(0.05);
            world.Step();
        }
    }

    Engine::ManualClock clock;
    Engine::World world;
};

TEST(EventConditions, TestTheNumberOfTheirEvents)
{
    const auto either = AnimEventConditionSet::Parse("HEALTH_PERCENT < 50 | HEALTH_PERCENT > 90");
    const auto both = AnimEventConditionSet::Parse("HEALTH_PERCENT >= 50 & HEALTH_PERCENT <= 90");
    for (const auto& [health, isOutside] : {std::pair(30, true), {50, false}, {90, false}, {95, true}}) {
        EXPECT_EQ(either.Matches({1, AIEventTypes::HEALTH_PERCENT, health}), isOutside) << health;
        EXPECT_EQ(both.Matches({1, AIEventTypes::HEALTH_PERCENT, health}), !isOutside) << health;
    }
    EXPECT_TRUE(both.Matches({1, AIEventTypes::HEALTH_PERCENT, {}}));
    EXPECT_FALSE(either.Matches({1, AIEventTypes::DEATH, 30}));
    for (const char* wrong : {"DEATHS", "< 5", "DEATH <", "DEATH < many"})
        EXPECT_THROW(AnimEventConditionSet::Parse(wrong), Json::Error) << wrong;
}

TEST(StatusLooks, NameTheirEffect)
{
    EXPECT_EQ(Json::Parse<CustomFXConfig>(R"({"effect": "ec_chill", "status": "freeze"})").status,
              Tzor::Simulation::StatusEffects::Find("freeze"));
    EXPECT_EQ(Json::Parse<CustomFXConfig>(R"({"effect": "ec_chill"})").status, nullptr);
    EXPECT_THROW(Json::Parse<CustomFXConfig>(R"({"status": "frost"})"), Json::Error);
}

TEST(PlacementRings, AreAsWideAsTheUnitReaches)
{
    for (const auto& [stats, diameter] :
         std::vector<std::pair<const char*, float>>{{R"({"bmv": 0, "hrn": 12, "ssz": 3, "hsd": 2})", 13.5f},
                                                    {R"({"bmv": 0, "dsi": 4, "hsd": 2})", 4},
                                                    {R"({"bmv": 0, "tdi": 5})", 0},
                                                    {R"({"bmv": 3, "ddi": 3, "hsd": 6})", 3},
                                                    {R"({"bmv": 3, "tdi": 5})", 5},
                                                    {R"({"bmv": 1, "hrn": 12, "hsd": 6})", 0}})
        EXPECT_EQ(PlacementGhosts::GetRangeDiameter(Json::Parse<AgentData>(stats)), diameter) << stats;
}

TEST_F(ArenaParts, WhatIsHiddenTwiceComesBackOnItsOwnLayer)
{
    Engine::SceneObject& unit = world.Create("unit");
    Engine::SceneObject& sparks = world.Create("sparks", &unit);
    unit.layer = Layers::Character;
    unit.Add<Engine::MeshRenderer>();
    sparks.Add<Engine::MeshRenderer>();
    for (const bool show : {false, false, true})
        KrelUtils::ToggleRenders(unit, show);
    EXPECT_EQ(unit.layer, Layers::Character);
    EXPECT_EQ(sparks.layer, Layers::Default);
}

TEST_F(ArenaParts, ASpawnedPropHidesAfterItsTimeAndGoesASecondLater)
{
    const Engine::Handle prop = &world.Create("prop");
    const Engine::Handle model = &world.Create("model", prop.Get());
    prop.Get()->Add<KrelAnimatorPropDestroy>().Set(2, "");
    Run(1.9);
    EXPECT_TRUE(model.Get()->IsActive());
    Run(0.2);
    EXPECT_FALSE(model.Get()->IsActive());
    Run(1);
    EXPECT_FALSE(prop);
}

} // namespace
} // namespace Krel
