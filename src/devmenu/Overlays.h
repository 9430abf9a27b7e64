#pragma once
// What developers lay over the running game. The start menu adds both, for the rest of the run.

#include "engine/Math.h"
#include "engine/scene/Singleton.h"

// The time of a frame and of a tick as PerformanceStats last measured them. F1 shows and hides it.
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

// Wire spheres in the world that vanish after a time, drawn as the main camera sees them.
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

    // For any place in the code, while somebody looks for a fault there. Does nothing unless there is a manager.
    static void DrawSphere(glm::vec3 position, float radius, Engine::Color color, float duration);
    void AddDebug(const Sphere& sphere) { spheres.push_back(sphere); }

private:
    void OnCreate() override;
    void OnUpdate() override;
    void OnGui();

    std::vector<Sphere> spheres;
};
