/*
 * Draws two debugging displays in the passes of DeveloperGui, where both register in OnCreate.
 * OnUpdate changes their state: F1 flips the frame display, and spheres age until they are erased.
 * OnGui draws from that state, and draws nothing while there are no PerformanceStats or no main
 * camera.
 */
#include "devmenu/Overlays.h"

#include "devmenu/DeveloperGui.h"
#include "engine/device/Input.h"
#include "engine/device/Screen.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Clock.h"
#include "graphics/cameras/Camera.h"
#include "render/profiles/PerformanceStats.h"

#include <imgui.h>

// The flag belongs to the object, so it also covers other components there, such as the
// KrelDebugManager that StartGame adds.
void FPSDisplay::OnCreate()
{
    Object().keptAcrossScenes = true;
    DeveloperGui::Instance().passes.Add({this, &FPSDisplay::OnGui});
}

void FPSDisplay::OnUpdate()
{
    if (Engine::Input::WasKeyPressed(Engine::Key::F1))
        Toggle();
}

void FPSDisplay::OnGui()
{
    const PerformanceStats* stats = PerformanceStats::Existing();
    if (!showDisplay || !stats)
        return;
    // The pivot {1, 0} pins the window's top right corner, so it grows to the left as the text
    // gets longer.
    ImGui::SetNextWindowPos({Engine::Screen::Width() - 100.0f, 0}, ImGuiCond_Always, {1, 0});
    ImGui::Begin("Frames", nullptr,
                 ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_NoInputs | ImGuiWindowFlags_AlwaysAutoResize);
    DeveloperGui::SetFontSize(Engine::Screen::Height() * 2 / 100);
    ImGui::Text("%.1f ms (%d fps)", stats->last.msFrame, stats->last.fps);
    ImGui::Text("%.1f ms (%d tps)", stats->last.msTick, stats->last.tps);
    ImGui::End();
}

void KrelDebugManager::DrawSphere(glm::vec3 position, float radius, Engine::Color color, float duration)
{
    if (KrelDebugManager* manager = Existing())
        manager->AddDebug({position, radius, color, duration});
}

void KrelDebugManager::OnCreate()
{
    DeveloperGui::Instance().passes.Add({this, &KrelDebugManager::OnGui});
}

void KrelDebugManager::OnUpdate()
{
    // Erasing comes first: a sphere with 0.01 seconds left stays through a step of 0.016, can be
    // drawn once more and goes in the next update.
    std::erase_if(spheres, [](const Sphere& sphere) { return sphere.lifetime <= 0; });
    for (Sphere& sphere : spheres)
        sphere.lifetime -= static_cast<float>(Engine::Clock::Instance().FrameTime());
}

// Draws each sphere as three circles, one for each pair of axes.
void KrelDebugManager::OnGui()
{
    constexpr int CORNERS = 24;
    const Engine::Camera* camera = Engine::Camera::Main();
    if (!camera)
        return;
    for (const Sphere& sphere : spheres)
        for (int axis = 0; axis < 3; ++axis) {
            ImVec2 circle[CORNERS];
            for (int i = 0; i < CORNERS; ++i) {
                glm::vec3 point = sphere.position;
                point[axis] += sphere.radius * std::cos(glm::two_pi<float>() * i / CORNERS);
                // The modulo pairs the axes as xy, yz and zx.
                point[(axis + 1) % 3] += sphere.radius * std::sin(glm::two_pi<float>() * i / CORNERS);
                const glm::vec3 pixel = camera->WorldToScreenPoint(point);
                // Screen points count y from the bottom, ImGui from the top.
                circle[i] = {pixel.x, Engine::Screen::Height() - pixel.y};
            }
            const glm::vec4 color = sphere.wireColor.Rgba();
            ImGui::GetBackgroundDrawList()->AddPolyline(circle, CORNERS, ImColor(color.r, color.g, color.b, color.a),
                                                        ImDrawFlags_Closed, 1);
        }
}
