// How long ticks, matches and snapshots take. As a baseline for the tick with 50 agents, a physics engine pushes 50
// discs apart.

#include "../tests/simulation/TestMatch.h"

#include <benchmark/benchmark.h>
#include <box2d/box2d.h>

#include <cmath>

namespace {

using namespace Tzor::Simulation;

void TickBrawl(benchmark::State& state)
{
    // The brawl is made once and fought on through all iterations, so later ticks meet a later
    // state of it.
    const auto system = MakeBrawl(static_cast<int>(state.range(0)));
    for (auto _ : state) {
        system->Tick();
        system->LateTick();
    }
    // Read after the last tick, so it needn't equal the argument.
    state.counters["agents"] = static_cast<double>(system->Agents().size());
}
BENCHMARK(TickBrawl)->Name("simulation/tick")->Arg(10)->Arg(50)->Arg(200);

void TakeSnapshot(benchmark::State& state)
{
    const auto system = MakeBrawl(50);
    for (auto _ : state)
        benchmark::DoNotOptimize(system->CreateSnapshot());
}
BENCHMARK(TakeSnapshot)->Name("simulation/snapshot");

void RollBack(benchmark::State& state)
{
    const auto system = MakeBrawl(50);
    const auto snapshot = system->CreateSnapshot();
    // Runs ahead once before the timing, so that the first restore, like the later ones, starts
    // 150 ticks after the snapshot. A measured iteration is the restore plus these 150 ticks
    // again.
    TickTo(*system, snapshot.totalTicks + 150);
    for (auto _ : state) {
        system->RestoreAISystemState(snapshot);
        TickTo(*system, snapshot.totalTicks + 150);
    }
}
BENCHMARK(RollBack)->Name("simulation/rollback150")->Unit(benchmark::kMillisecond);

// Plays a match to the end of overtime, with towers that can't fall.
void PlayMatch(benchmark::State& state)
{
    const auto data = std::make_shared<TestGameData>();
    data->manaInterval = 20;
    for (const char* tower : {"turret", "keep"})
        data->AddUnit(tower, R"({"bmv":0,"btg":4,"hhp":100000000,"dbd":60,"hhs":800,"hrn":15,"hsi":15,"ssz":4})");
    for (auto _ : state) {
        // Each iteration needs a fresh match, so building it and adding its commands is part of
        // the measured time.
        const auto system = MakeMatch(data);
        AddTowers(*system);
        for (int i = 0; i < 400; ++i) {
            const char* cards[] = {"guard", "archers", "wasps", "barracks"};
            // Plays come in pairs, one for each value of `i % 2`, with the same card. For i = 9
            // the values are 30 + 4 * 35 = 170, 1, "guard" and 1500 + 71271 % 15000 = 12771. The
            // first value ends at 6995 for i = 399, below the 7200 ticks of the run.
            const TestPlay play{30 + i / 2 * 35, i % 2, cards[i / 2 % 4], 1500 + i * 7919 % 15000, 9000};
            system->AddAISystemCommand(MakePlay(*system, play, i + 1));
        }
        TickTo(*system, 7200);
        if (system->TotalTicks() < 7200)
            state.SkipWithError("the match ended early");
    }
}
BENCHMARK(PlayMatch)->Name("simulation/match")->Unit(benchmark::kMillisecond);

// Discs that are all pulled towards the middle.
void StepDiscs(benchmark::State& state)
{
    b2World world({0, 0});
    std::vector<b2Body*> discs;
    for (int i = 0; i < state.range(0); ++i) {
        b2BodyDef body;
        body.type = b2_dynamicBody;
        // Rows of ten, one unit apart: disc 23 starts at (3, 2). With a radius of 0.5, neighbours
        // just touch.
        body.position = {static_cast<float>(i % 10), static_cast<float>(i / 10)};
        b2CircleShape shape;
        shape.m_radius = 0.5F;
        discs.push_back(world.CreateBody(&body));
        discs.back()->CreateFixture(&shape, 1);
        // The engine skips sleeping bodies, so discs at rest would make the step look cheaper.
        discs.back()->SetSleepingAllowed(false);
    }
    const auto step = [&] {
        // The pull grows with the distance from (5, 3): a disc at (0, 0) gets the force (5, 3).
        for (b2Body* disc : discs)
            disc->ApplyForceToCenter(b2Vec2(5, 3) - disc->GetPosition(), true);
        world.Step(1.0F / 30, 8, 3);
    };
    // Ten simulated seconds, so that the discs are already crowded together when the timing
    // starts.
    for (int i = 0; i < 300; ++i)
        step();
    for (auto _ : state)
        step();
}
BENCHMARK(StepDiscs)->Name("baseline/box2d")->Arg(50);

} // namespace
