#pragma once
// A world on a clock that tests move by hand.

#include "engine/scene/World.h"
#include "engine/time/Clock.h"

#include <gtest/gtest.h>

#include <string>

struct SceneTest : testing::Test
{
    std::string events; // what the components of a test have noted
    Engine::ManualClock clock;
    Engine::World world;

    std::string TakeEvents() { return std::exchange(events, {}); }

    std::string Step(double seconds = 0.02)
    {
        clock.Advance(seconds);
        world.Step();
        return TakeEvents();
    }
};
