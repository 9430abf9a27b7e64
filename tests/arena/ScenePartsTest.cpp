// What templates of the house's other games put on arenas and units.

#include "arena/elsewhere/SceneParts.h"
#include "engine/device/Input.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"

#include <gtest/gtest.h>

namespace Krel {
namespace {

class SceneParts : public testing::Test
{
protected:
    void Frame(double seconds = 0.1)
    {
        clock.Advance(seconds);
        world.Step();
    }

    Engine::ManualClock clock;
    Engine::World world;
    Engine::SceneObject& object = world.Create("object");
};

TEST_F(SceneParts, HoldAndFindTheBonesOfAModel)
{
    Engine::SceneObject& target = world.Create("target", &object);
    auto& pin = object.Add<TargetPlacement>();
    pin.storedPosition = {0, 2, 0};
    target.SetPosition({5, 5, 5});
    Frame();
    EXPECT_EQ(target.Position(), glm::vec3(0, 2, 0));

    Engine::SceneObject& hand = world.Create("bone_17", &object);
    object.Add<KrelAnimatorOptimizer>().bones.push_back({"hand", &hand});
    EXPECT_EQ(KrelAnimatorOptimizer::FindCachedBone("hand", object), &hand);
    EXPECT_EQ(KrelAnimatorOptimizer::FindCachedBone("target", object), &target);
    EXPECT_EQ(KrelAnimatorOptimizer::FindCachedBone("foot", object), nullptr);
}

TEST_F(SceneParts, TellWhereThePointerIs)
{
    auto& input = object.Add<BattleInput>();
    std::string heard;
    input.onScreenInputDown.Add({&input, [&](glm::vec2 at) { heard += fmt::format("down {} ", at.x); }});
    input.onScreenInput.Add({&input, [&](glm::vec2 at) { heard += fmt::format("held {} ", at.x); }});
    input.onScreenInputUp.Add({&input, [&](glm::vec2 at) { heard += fmt::format("up {}", at.x); }});
    Engine::Input::Feed({.kind = Engine::InputEvent::POINTER_DOWN, .position = {4, 0}});
    Frame();
    Engine::Input::Feed({.kind = Engine::InputEvent::POINTER_MOVE, .position = {7, 0}});
    Frame();
    Engine::Input::Feed({.kind = Engine::InputEvent::POINTER_UP, .position = {9, 0}});
    Frame();
    EXPECT_EQ(heard, "down 4 held 7 up 9");
}

TEST_F(SceneParts, AShotFliesOnceBurstsAndGoes)
{
    const Engine::Handle burst = &world.Create("burst", &object);
    burst.Get()->SetActive(false);
    const Engine::Handle shot = &object.Add<ProtoProjectile>();
    shot.Get()->deathFX = burst;
    shot.Get()->deathTime = 1;
    shot.Get()->Init({0, 0, 0}, {4, 0, 0}, 2);
    shot.Get()->Init({9, 9, 9}, {0, 0, 0}, 1);
    for (int i = 0; i < 22; ++i)
        Frame();
    EXPECT_EQ(object.WorldPosition(), glm::vec3(4, 0, 0));
    EXPECT_TRUE(burst.Get()->IsActive());
    for (int i = 0; i < 12; ++i)
        Frame();
    EXPECT_FALSE(shot);
}

} // namespace
} // namespace Krel
