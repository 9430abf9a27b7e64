/*
 * Times effects and particles once they have settled. Both benchmarks build their templates from
 * JSON, fill a world with copies and hand one step of work to a shared helper, which warms up,
 * counts allocations and then runs the timed loop. Effects are ticked directly through their
 * manager, while particles go through a whole step of the world.
 */
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "foundation/Setup.h"
#include "fx/FXManager.h"
#include "graphics/cameras/Camera.h"
#include "particles/ParticleRenderer.h"
#include "render/RenderGlobals.h"
#include "support/Allocations.h"

#include <benchmark/benchmark.h>

namespace {

using namespace Engine;

// The 200 warm-up calls let lists reach their size. Allocations are then counted over exactly 100
// calls outside the timed loop, so the number doesn't depend on how many iterations the library
// chooses.
template <class Work> void MeasureWarmEffects(benchmark::State& state, const Work& work)
{
    for (int step = 0; step < 200; step++)
        work();
    const int64_t before = AllocationCount();
    for (int step = 0; step < 100; step++)
        work();
    state.counters["allocations"] = static_cast<double>(AllocationCount() - before);
    for (auto _ : state)
        work();
}

// Looping effects of five tracks, each on a unit of its own.
void TickEffects(benchmark::State& state)
{
    ManualClock clock;
    World world;
    // This switch is global, so it's put back at the end.
    Setup::fromMenu = true;
    world.Create("globals").Add<RenderGlobals>();
    const auto sparks = std::make_shared<Template>(Json::ParseText(
        R"({"name": "sparks", "components": [{"type_name": "ParticleSystem", "loop": true, "rate": 10}]})"));
    const Template effect(Json::ParseText(R"({"name": "ec_aura", "components": [
        {"type_name": "FX", "length": 1, "useStandardUpdate": false},
        {"type_name": "FXParticleTrack", "place": {"bone": "FX_Root"}, "events": [{"eventId": "FXSpawnParticleEvent"}]},
        {"type_name": "FXMaterialTrack", "overrideMix": {"0": 0, "0.5": 1, "1": 0}},
        {"type_name": "FXBloomTrack", "base": {"contribution": {"0": 0, "0.5": 1, "1": 0}}},
        {"type_name": "FXAudioTrack", "events": [{"eventId": "FXPlayAudioEvent", "trigger": 0.2}]},
        {"type_name": "FXHitTrack", "events": [{"eventId": "FXHitEvent", "trigger": 0.5, "duration": 0.2}]}]})"));
    // The JSON doesn't say which particles the track spawns, so the prefab is set on the template.
    // This has to happen before LoadFX is given that template below.
    effect.Root().Get<FXTrack>()->srcPrefab = sparks;
    for (int64_t i = 0; i < state.range(0); i++)
        FXManager::Instance().LoadFX(effect, world.Create("unit"))->Play();

    // The effect has a length of 1, so a round takes 30 ticks and the warm-up covers more than six
    // rounds.
    MeasureWarmEffects(state, [] { FXManager::Instance().UpdateTick(1.f / 30); });
    Setup::fromMenu = false;
}
BENCHMARK(TickEffects)->Name("fx/tick")->Arg(200);

// Fountains with a hundred particles each: a whole frame, but without the graphics driver's work.
void ShowParticles(benchmark::State& state)
{
    ManualClock clock;
    World world;
    world.Create("camera").Add<Camera>().Object().SetPosition({0, 0, -30});
    // At 400 particles a second and a life of at least 0.8 seconds, a fountain would hold 320 or
    // more. The limit of 100 therefore keeps it full.
    const Template fountain(Json::ParseText(R"({"components": [
        {"type_name": "ParticleSystem", "playOnAwake": true, "loop": true, "rate": 400, "maxParticles": 100, "life": [0.8, 1.2],
         "speed": [2, 5], "gravity": 9, "drag": 1, "spin": [-90, 90], "sizeOverLife": {"0": 0, "0.2": 1, "1": 0},
         "colorOverLife": ["#ffffff", "#ff880000"]},
        {"type_name": "ParticleRenderer"}]})"));
    // The argument counts particles: 5000 makes 50 fountains.
    for (int64_t i = 0; i < state.range(0) / 100; i++)
        fountain.Instantiate();

    MeasureWarmEffects(state, [&] {
        clock.Advance(1.0 / 60);
        world.Step();
    });
}
BENCHMARK(ShowParticles)->Name("fx/particles")->Arg(5000);

} // namespace
