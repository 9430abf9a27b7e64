#pragma once
// Measures frames and ticks a second over periods of 30 s, and reports a battle that runs below its profile's target.
// Start-up adds it; it lives for the whole run.

#include "engine/scene/Singleton.h"

class PerformanceStats : public Engine::Singleton<PerformanceStats>
{
public:
    static constexpr double SAMPLE_SECONDS = 30;

    // What was measured in the last complete period. The time of a tick is infinite if there was no tick.
    struct Sample
    {
        int fps = 0;
        int tps = 0;
        float msFrame = 0;
        float msTick = 0;
    };
    Sample last;

    int targetFPS = 60;
    int threshold = 6; // how many frames a second may be missing from the target; if negative, nothing is reported
    int MinimumFPS() const { return targetFPS - threshold; }

    // These do nothing while there is no instance.
    static void SetTargetFPS(int value);
    static void SetThreshold(int value);

    bool AllowTelemetry() const { return allowTelemetry; }
    void SetAllowTelemetry(bool value); // if this changes the setting, the current period is discarded

private:
    void OnStart() override;
    Engine::Routine Measure();
    void Judge(double seconds, double frames, double ticks);

    bool allowTelemetry = false;
    bool discardPartialResults = false;
};

// Sets the target frame rate when its object starts.
class SetTargetFPS : public Engine::Component
{
public:
    int targetFPS = 60;

    template <class F> static void Fields(F& f) { f("targetFPS", &SetTargetFPS::targetFPS); }

private:
    void OnStart() override;
};
