/*
 * Samples the clock's frame count and the simulation's tick count at both ends of a period, and
 * turns the differences into rates. OnStart launches the endless routine Measure, which hands each
 * complete period to Judge; that stores the sample and decides whether to report it. A change of
 * the telemetry setting only marks the running period, and Measure drops it when it ends.
 */
#include "render/profiles/PerformanceStats.h"

#include "engine/device/Screen.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Clock.h"
#include "modes/GameModeManager.h"
#include "net/telemetry/TelemetryManager.h"
#include "render/profiles/RenderProfileManager.h"
#include "simulation/AISystem.h"

using namespace Engine;

static const ComponentClasses<PerformanceStats, SetTargetFPS> performanceClasses;

void PerformanceStats::SetTargetFPS(int value)
{
    if (PerformanceStats* stats = Existing())
        stats->targetFPS = value;
}

void PerformanceStats::SetThreshold(int value)
{
    if (PerformanceStats* stats = Existing())
        stats->threshold = value;
}

void PerformanceStats::SetAllowTelemetry(bool value)
{
    // Setting the same value again doesn't cost a period. After a real change, `last` keeps the
    // older sample until a full period has passed.
    if (std::exchange(allowTelemetry, value) != value)
        discardPartialResults = true;
}

void PerformanceStats::OnStart()
{
    StartRoutine(Measure());
}

Routine PerformanceStats::Measure()
{
    using Tzor::Simulation::AISystem;
    for (;;) {
        const double start = Clock::Instance().RealTime();
        const uint64_t frames = Clock::Instance().FrameCount();
        const int ticks = AISystem::GetTotalFixedUpdateCount();
        co_await RealSeconds(SAMPLE_SECONDS);

        // The count of ticks begins again with each match, so the difference may be below 0.
        if (!std::exchange(discardPartialResults, false))
            Judge(Clock::Instance().RealTime() - start, static_cast<double>(Clock::Instance().FrameCount() - frames),
                  std::max(AISystem::GetTotalFixedUpdateCount() - ticks, 0));
    }
}

// Uses the measured time, since a wait may last longer than asked. 1650 frames in 30 s give 55
// frames a second and about 18.2 ms a frame.
void PerformanceStats::Judge(double seconds, double frames, double ticks)
{
    last = {.fps = static_cast<int>(std::lround(frames / seconds)),
            .tps = static_cast<int>(std::lround(ticks / seconds)),
            .msFrame = static_cast<float>(seconds / frames * 1000),
            .msTick = ticks > 0 ? static_cast<float>(seconds / ticks * 1000) : INFINITY};

    const auto* modes = Tzor::Trevane::GameModeManager::Existing();
    const bool inBattle = modes && modes->CurrentModeType == Tzor::Trevane::GameModeType::KrelMode;
    // With a target of 60 and a threshold of 6, 54 passes and 53 is reported. The mode is checked
    // only now, so a battle that began during the period counts too.
    if (last.fps < MinimumFPS() && threshold >= 0 && allowTelemetry && inBattle) {
        const RenderProfile* profile = RenderProfileManager::GetActiveProfile();
        Tzor::Client::TelemetryManager::Instance().ReportLowFramerate(static_cast<float>(last.fps),
                                                                      profile ? profile->id : "");
    }
}

void SetTargetFPS::OnStart()
{
    // This is the component's own targetFPS. The target that PerformanceStats judges by isn't
    // touched.
    Screen::targetFrameRate = targetFPS;
}
