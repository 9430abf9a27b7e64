#pragma once
// Dear ImGui inside the engine: it hears the engine's input and is drawn by a camera of its own, above everything.
// Made at its first use, and kept across scenes. The game's screens hear the same input.
//
//     DeveloperGui::Instance().passes.Add({this, &Overlay::OnGui}); // calls ImGui once a frame

#include "engine/Singleton.h"
#include "graphics/Mesh.h"
#include "graphics/Renderer.h"

struct ImGuiContext;

class DeveloperGui : public Engine::LazySingleton<DeveloperGui, Engine::Renderer>
{
public:
    Engine::Listeners<> passes;

    // Within a pass: the size of the present window's text, in pixels.
    static void SetFontSize(float pixels);

private:
    void OnCreate() override;
    void OnDestroy() override;
    void OnLateUpdate() override;
    bool IsSeenBy(const Engine::Camera& camera) const override;
    void Collect(Engine::DrawList& list) override;
    void CopyDrawData();

    ImGuiContext* context = nullptr;
    std::shared_ptr<Engine::Texture> font;
    Engine::Mesh mesh;
    std::vector<Engine::Draw> draws;
};
