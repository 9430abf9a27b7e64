/*
 * The first test compares the labels and colours that an editor shows for arena rules, mostly
 * built from default or nearly empty values to fix the fallback texts. The second checks helpers
 * that switch child objects and read level progress and agent states.
 */
#include "extras/arena/RuleEditor.h"

#include "engine/scene/World.h"
#include "extras/arena/ActorTools.h"

#include <gtest/gtest.h>

using namespace Krel;

TEST(RuleEditor, NamesWhatARuleDoesAndWhenItStarts)
{
    AIEventResponder rule;
    EXPECT_EQ(DisplayName(rule), "ERROR - NO ACTIVATION EVENT");
    // The set holds two conditions, of which the first alone gives the rule its name.
    rule.when = AnimEventConditionSet::Parse("HEALTH_PERCENT <= 50 | DEATH");
    EXPECT_EQ(DisplayName(rule), "HEALTH_PERCENT");
    EXPECT_EQ(ToString(rule.when.conditions[0]), "HEALTH_PERCENT: <= 50");
    EXPECT_EQ(ArgType(rule.when.conditions[0].eventType), "Health %");
    EXPECT_EQ(ArgType(rule.when.conditions[1].eventType), "Arg");

    EXPECT_EQ(DisplayName(KrelAnimator::AnimMoveSet{}), "NO MOVE");
    EXPECT_EQ(DisplayName(CustomFXConfig{.effect = "ec_hit"}), "ec_hit");
    EXPECT_EQ(DisplayName(KrelAnimator::MaterialConfig{}), "Null Material");
    EXPECT_EQ(ToString(ScaleUnitConfig{.scale = {1, 0.5, 1}, .enterSeconds = 0.25f}),
              "ScaleUnitConfig\nVector: 1,0.5,1\nEnter: 0.25\nExit: 0\nDuration: 0");
    EXPECT_EQ(GetColor(RuleStyle::MOVE), glm::vec4(0, 0, 0.3f, 0.4f));
}

TEST(ActorTools, SwitchOnlyDirectChildrenAndKnowLevelsByTheirEntry)
{
    Engine::World world;
    Engine::SceneObject& unit = world.Create("unit");
    Engine::SceneObject& body = world.Create("body", &unit);
    Engine::SceneObject& hat = world.Create("hat", &body);
    ToggleChildren(unit, false);
    // IsActiveSelf tells an object's own switch, so hat stays on although its parent is now off.
    EXPECT_TRUE(unit.IsActiveSelf() && hat.IsActiveSelf());
    EXPECT_FALSE(body.IsActiveSelf());

    auto& levels = unit.Add<LevelInfoList>();
    // The entry sets only the intro flag; the outro keeps its default, which counts as run.
    levels.levels.push_back({"nook", {.playerHasRunIntro = false}});
    EXPECT_FALSE(HasRunIntro(levels, "nook"));
    EXPECT_TRUE(HasRunOutro(levels, "nook"));
    EXPECT_FALSE(AgentStunned({}) || AgentIsFrozen({})) << "without an agent";
}
