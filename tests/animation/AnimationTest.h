#pragma once
// An object with a child, and a component on it that records its calls.

#include "../engine/SceneTest.h"
#include "animation/Clip.h"
#include "engine/scene/Codecs.h"

struct EventNotes : Engine::Component
{
    std::string* events = nullptr;
    std::function<void()> then = [] {};

    void Ping()
    {
        *events += "ping ";
        then();
    }
    void Count(int number) { *events += fmt::format("{} ", number + 1); }
    void Say(const std::string& text) { *events += text + " "; }

    template <class F> static void Fields(F& f)
    {
        f.Method("Ping", &EventNotes::Ping);
        f.Method("Count", &EventNotes::Count);
        f.Method("Say", &EventNotes::Say);
    }
};

struct AnimationTest : SceneTest
{
    Engine::SceneObject& object = world.Create("object");
    Engine::SceneObject& child = world.Create("Child", &world.Create("Middle", &object));
    EventNotes& notes = object.Add<EventNotes>();

    AnimationTest() { notes.events = &events; }

    static std::shared_ptr<Engine::Clip> ReadClip(const std::string& text)
    {
        return Engine::Clip::FromJson(Json::ParseText(text));
    }

    std::function<void()> Noting(std::string text)
    {
        return [this, text] { events += text + " "; };
    }

    // Steps through this many frames of a tenth of a second, and returns what the component has recorded.
    std::string Run(int frames)
    {
        std::string all;
        for (int i = 0; i < frames; i++)
            all += Step(0.1);
        return all;
    }
};

inline testing::AssertionResult IsNear(const glm::vec3& actual, const glm::vec3& expected)
{
    if (glm::distance(actual, expected) < 1e-3f)
        return testing::AssertionSuccess();
    return testing::AssertionFailure() << actual.x << ", " << actual.y << ", " << actual.z;
}
