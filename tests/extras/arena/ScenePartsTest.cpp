// Components that templates of our other games put on arenas and units.

#include "extras/arena/SceneParts.h"

#include "engine/device/Input.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "extras/arena/KrelObjectives.h"
#include "extras/arena/Shifts.h"
#include "extras/arena/TowerMeshes.h"
#include "graphics/cameras/MeshRenderer.h"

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
    void Run(double seconds)
    {
        // Sums of 0.05 can end a hair below the target, and the small margin keeps that from
        // adding a frame.
        for (double passed = 0; passed < seconds - 1e-6; passed += 0.05)
            Frame(0.05);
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
    // The frame must pull the target from here back to the stored position.
    target.SetPosition({5, 5, 5});
    Frame();
    EXPECT_EQ(target.Position(), glm::vec3(0, 2, 0));

    Engine::SceneObject& hand = world.Create("bone_17", &object);
    auto& optimizer = object.Add<KrelAnimatorOptimizer>();
    // The list gives "hand" to an object with another name. A name that isn't listed, such as
    // "target", is looked up among the objects themselves, and null means neither knew it.
    optimizer.bones.push_back({"hand", &hand});
    EXPECT_EQ(optimizer.GetBoneList(), std::vector<std::string>{"hand"});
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
    // One event is fed before each frame, so each frame makes one note: a move while pressed is
    // heard as held, and the release gives no further "held".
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
    // Handles are used because the shot is gone by the end, and a handle can still be asked then,
    // unlike a reference.
    const Engine::Handle burst = &world.Create("burst", &object);
    burst.Get()->SetActive(false);
    const Engine::Handle shot = &object.Add<ProtoProjectile>();
    shot.Get()->deathFX = burst;
    shot.Get()->deathTime = 1;
    shot.Get()->Init({0, 0, 0}, {4, 0, 0}, 2);
    // A second Init on a flying shot must change nothing, so the end is checked against the first
    // one's target.
    shot.Get()->Init({9, 9, 9}, {0, 0, 0}, 1);
    // These are 2.2 seconds, enough to cover the 4 units and burst; the 12 frames further down
    // outlast the deathTime of 1.
    for (int i = 0; i < 22; ++i)
        Frame();
    EXPECT_EQ(object.WorldPosition(), glm::vec3(4, 0, 0));
    EXPECT_TRUE(burst.Get()->IsActive());
    for (int i = 0; i < 12; ++i)
        Frame();
    EXPECT_FALSE(shot);
}

TEST_F(SceneParts, AMergedTowerShowsItsPlatformWithItsBase)
{
    Engine::SceneObject& tower = world.Create("tower_king");
    const auto part = [&](const char* name, float height) {
        auto& renderer = world.Create(name, &tower).Add<Engine::MeshRenderer>();
        renderer.Object().SetPosition({0, height, 0});
        renderer.mesh = Engine::Mesh::Quad();
        return &renderer;
    };
    const auto *platform = part("oak_platform", 3), *base = part("oak_base", 1), *crown = part("crown", 9);
    MergeTowers(tower);
    EXPECT_FALSE(platform->IsEnabled());
    EXPECT_TRUE(base->IsEnabled() && crown->IsEnabled());
    // The platform stands 3 - 1 = 2 above the base, and its quad reaches 0.5 higher, which gives
    // 2.5 in the base's own space.
    EXPECT_EQ(base->ShownMesh()->LocalBounds().max.y, 2.5f);
    // Two quads of four vertices make eight, so the second one's indices must have been moved up
    // to end at 7.
    EXPECT_EQ(std::ranges::max(base->ShownMesh()->indices), 7u);
}

TEST_F(SceneParts, AShiftGoesThereAndBackOnce)
{
    // This hides the fixture's object on purpose of the test, as the shift destroys what it sits
    // on.
    const Engine::Handle object = &world.Create("leaf");
    auto& shift = object.Get()->Add<ShiftPosition>();
    shift.delta = {4, 0, 0};
    shift.pingPong = shift.destroyAtLifetimeEnd = true;
    shift.Activate();
    // The way out takes about a second. Half a second later it's halfway back, near 2, and the
    // last 0.7 go past the end of the return.
    Run(1.05);
    EXPECT_NEAR(object.Get()->Position().x, 4, 0.01);
    Run(0.5);
    EXPECT_NEAR(object.Get()->Position().x, 2, 0.3);
    Run(0.7);
    EXPECT_FALSE(object);
}

TEST_F(SceneParts, OnlyAKingTowerCompletesTheObjectives)
{
    std::vector<Engine::Handle<Engine::SceneObject>> towers;
    // All six have the same name, so only the place in the list tells them apart: the fall of
    // number 4 just scores, while that of number 0 also reports a beaten side.
    for (int i = 0; i < 6; ++i)
        towers.emplace_back(&world.Create("tower"));
    auto& objectives = world.Create("objectives").Add<KrelObjectivesManager>();
    std::vector<PlayerTags> beaten;
    objectives.Init(towers, {&objectives, [&](PlayerTags side) { beaten.push_back(side); }});
    towers[4].Get()->Destroy();
    // No frame has run, so the score follows the destruction at once.
    EXPECT_EQ(objectives.opponentScore, 1);
    EXPECT_TRUE(beaten.empty());
    towers[0].Get()->Destroy();
    EXPECT_EQ(objectives.playerScore, 1);
    EXPECT_EQ(beaten, std::vector{PlayerTags::PLAYER});
    // The callback writes to the local list, which ends before the world does, so the manager has
    // to go before the remaining towers fall with the world.
    objectives.Destroy();
}

} // namespace
} // namespace Krel
