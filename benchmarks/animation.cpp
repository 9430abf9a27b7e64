/*
 * Times one frame of skeletal animation, from advancing the clock to reading each bone's world
 * matrix. One looping clip is built in code and shared by all units, each of which has an animator
 * on its root above 24 bones. The clock moves only when told to, so each pass animates exactly a
 * sixtieth of a second. Allocations are counted beside the time.
 */
#include "animation/Animator.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "support/Allocations.h"

#include <benchmark/benchmark.h>

namespace {

using namespace Engine;

constexpr int BONES = 24; // the most that a model has

std::shared_ptr<Clip> WalkOfAllBones()
{
    // Tracks find their bones by name, so the paths "0" to "23" must match the names that
    // PoseSkeletons gives to its objects.
    auto clip = std::make_shared<Clip>();
    clip->name = "walk";
    clip->wrap = WrapMode::LOOP;
    for (int bone = 0; bone < BONES; bone++) {
        for (const char* property : {"position", "orientation", "scale"}) {
            ClipTrack track{.path = std::to_string(bone), .property = property};
            for (int key = 0; key <= 30; key++) {
                track.times.push_back(float(key) / 30);
                // The same four numbers serve all three properties; they are normalized because an
                // orientation has to be a unit quaternion. Adding the bone's number shifts the
                // wave, so bones differ.
                track.values.push_back(glm::normalize(glm::vec4(std::sin(float(key + bone)), 1, 1, 1)));
            }
            clip->AddTrack(std::move(track));
        }
    }
    return clip;
}

// Poses skeletons for one frame, up to the matrices that skinning reads.
void PoseSkeletons(benchmark::State& state)
{
    ManualClock clock;
    World world;
    const auto controller = AnimatorController::FromJson(Json::ParseText(R"({"states": {"walk": {}}})"));
    const auto clip = WalkOfAllBones();
    std::vector<SceneObject*> bones;
    for (int64_t i = 0; i < state.range(0); i++) {
        SceneObject& unit = world.Create("unit");
        // Bones 0, 4, 8 and so on hang from the unit and the others from the bone before them,
        // which gives six chains of four.
        for (int bone = 0; bone < BONES; bone++)
            bones.push_back(&world.Create(std::to_string(bone), bone % 4 == 0 ? &unit : bones.back()));
        auto& animator = unit.Add<Animator>();
        animator.SetController(controller);
        animator.SetClips({clip});
    }
    // This first step stays outside the timed loop and the count.
    world.Step();

    int64_t allocations = 0;
    for (auto _ : state) {
        const int64_t before = AllocationCount();
        clock.Advance(1.0 / 60);
        world.Step();
        for (const SceneObject* bone : bones)
            benchmark::DoNotOptimize(&bone->WorldMatrix());
        allocations += AllocationCount() - before;
    }
    // This is the sum over all timed frames, not an average.
    state.counters["allocations"] = static_cast<double>(allocations);
}
BENCHMARK(PoseSkeletons)->Name("animation/skeletons")->Arg(50);

} // namespace
