// Measures a frame of the sample glade with 50 walking fighters, once with the graphics driver's work and once without
// it. The graphics settings are those for devices without a graphics chip.

#include "animation/ClipPlayer.h"
#include "assets/AssetLibrary.h"
#include "engine/device/Screen.h"
#include "engine/scene/Template.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "graphics/Graphics.h"
#include "graphics/Quality.h"
#include "graphics/driver/HeadlessContext.h"
#include "render/RenderGlobals.h"
#include "render/profiles/RenderProfile.h"
#include "support/Allocations.h"

#include <benchmark/benchmark.h>

namespace {

using namespace Engine;

void DrawBattle(benchmark::State& state, bool withDriver)
{
    // Declared first, so it is destroyed last, after the world and the assets that may use it.
    // Without the driver it stays empty.
    std::optional<HeadlessContext> context;
    if (withDriver)
        context.emplace();
    Screen::Reset();
    ManualClock clock;
    AssetLibrary assets;
    World world;
    world.scenes.Open(*assets.Load<Template>("samples_bundle/sampleglade.scene"), "SampleGlade", SceneMode::REPLACE);
    for (const char* side : {"Friends", "Foes"})
        for (ClipPlayer* player : world.Find(side)->GetAllBelow<ClipPlayer>())
            player->Play("an_chr_move_default");

    RenderProfile profile{Tzor::Client::Model::SoftwareRenderProfile()};
    profile.SetupShaders();
    profile.SetQualityLevel();
    profile.SetupEveryCamera();

    // One frame is a thirtieth of a second on the manual clock, so the fighters move equally far
    // in every run, however fast the machine is.
    const auto frame = [&] {
        clock.Advance(1.0 / 30);
        world.Step();
        Graphics::Finish();
    };
    // Three frames run before the count is read, which keeps what they allocate out of the result.
    for (int warming = 0; warming < 3; ++warming)
        frame();
    const int64_t allocations = AllocationCount();
    for (auto _ : state)
        frame();
    const auto allocated = static_cast<double>(AllocationCount() - allocations);
    // The library divides this total by the iterations: 1200 allocations in 400 frames are shown
    // as 3. The two counters below are shown as read.
    state.counters["allocations"] = {allocated, benchmark::Counter::kAvgIterations};
    state.counters["draw_calls"] = Graphics::Counts().drawCalls;
    state.counters["triangles"] = Graphics::Counts().triangles;

    // Both settings outlive this function and would otherwise carry over into the next benchmark
    // of the process.
    ShaderGlobals::Instance().Reset();
    Quality::SetLevel(Quality::DEFAULT_LEVEL);
}

BENCHMARK_CAPTURE(DrawBattle, , true)->Name("render/battle/50")->UseRealTime()->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(DrawBattle, , false)->Name("render/battle/50/without_driver")->Unit(benchmark::kMillisecond);

} // namespace
