/*
 * Measures what the engine itself costs when the work it calls is almost nothing. Each benchmark
 * builds a crew of workers that only count calls, then steps their world, calls them through
 * listeners, or registers those listeners. The number of items is passes times workers, so results
 * for different sizes can be compared.
 */
#include "engine/events/Listeners.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"

#include <benchmark/benchmark.h>

namespace {

using namespace Engine;

class Worker : public Component
{
public:
    int64_t calls = 0;
    void OnCall() { calls++; }

private:
    void OnUpdate() override { calls++; }
};

// Never returns: it does one call, then waits for the next frame. The worker has to outlive it,
// since only a pointer is kept.
Routine WorkEachFrame(Worker* worker)
{
    while (true) {
        worker->OnCall();
        co_await NextFrame();
    }
}

struct Crew
{
    ManualClock clock;
    World world;
    std::vector<Worker*> workers;

    explicit Crew(int64_t size)
    {
        for (int64_t i = 0; i < size; i++)
            workers.push_back(&world.Create("worker").Add<Worker>());
    }
};

void StepWorld(benchmark::State& state, bool withRoutines)
{
    Crew crew(state.range(0));
    // Workers keep their own update, so the run with routines has both kinds of work.
    if (withRoutines)
        for (Worker* worker : crew.workers)
            worker->StartRoutine(WorkEachFrame(worker));
    for (auto _ : state) {
        crew.clock.Advance(1.0 / 60);
        crew.world.Step();
    }
    state.SetItemsProcessed(state.iterations() * state.range(0));
}
BENCHMARK_CAPTURE(StepWorld, components, false)->Name("engine/frame of components")->Arg(10'000);
BENCHMARK_CAPTURE(StepWorld, routines, true)->Name("engine/frame of routines")->Arg(1'000);

void CallListeners(benchmark::State& state)
{
    Crew crew(state.range(0));
    Listeners<> listeners;
    for (Worker* worker : crew.workers)
        listeners.Add({worker, &Worker::OnCall});
    for (auto _ : state)
        listeners.Call();
    state.SetItemsProcessed(state.iterations() * state.range(0));
}
BENCHMARK(CallListeners)->Name("engine/call listeners")->Arg(1'000);

void AddListeners(benchmark::State& state)
{
    Crew crew(state.range(0));
    for (auto _ : state) {
        // The list is new in each pass, so growing and destroying it are timed too.
        Listeners<> listeners;
        for (Worker* worker : crew.workers)
            listeners.Add({worker, &Worker::OnCall});
    }
    state.SetItemsProcessed(state.iterations() * state.range(0));
}
BENCHMARK(AddListeners)->Name("engine/add listeners")->Arg(5'000);

} // namespace
