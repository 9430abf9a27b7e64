#pragma once
// Two displays for developers, drawn over the running game. The start menu adds both, for the rest of the run.

#include "engine/Math.h"
#include "engine/scene/Singleton.h"

// Shows how long a frame and a tick take, as last measured by PerformanceStats. F1 shows and hides it.
class FPSDisplay : public Engine::Component
{
public:
    bool showDisplay = false;

    void Toggle() { showDisplay = !showDisplay; }

private:
    void OnCreate() override;
    void OnUpdate() override;
    void OnGui();
};

// Draws wire spheres in the world, as the main camera sees them. They vanish after a time.
class KrelDebugManager : public Engine::Singleton<KrelDebugManager>
{
public:
    struct Sphere
    {
        glm::vec3 position;
        float radius;
        Engine::Color wireColor;
        float lifetime; // seconds of game time that are left
    };

    // May be called from anywhere, for debugging. Does nothing if there is no KrelDebugManager.
    static void DrawSphere(glm::vec3 position, float radius, Engine::Color color, float duration);
    void AddDebug(const Sphere& sphere) { spheres.push_back(sphere); }

private:
    void OnCreate() override;
    void OnUpdate() override;
    void OnGui();

    std::vector<Sphere> spheres;
};
