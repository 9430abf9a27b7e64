#pragma once
// Dear ImGui inside the engine: it gets the engine's input and is drawn by a camera of its own, above everything. Made
// at its first use, and kept across scenes. The game's screens get the same input.
//
//     DeveloperGui::Instance().passes.Add({this, &Overlay::OnGui}); // calls ImGui once a frame

#include "engine/scene/Singleton.h"
#include "graphics/cameras/Renderer.h"
#include "graphics/meshes/Mesh.h"

struct ImGuiContext;

class DeveloperGui : public Engine::LazySingleton<DeveloperGui, Engine::Renderer>
{
public:
    Engine::Listeners<> passes;

    // Sets the text size of the current window in pixels. Like DebugFontUpdate and DrawButton, to be called within a
    // pass.
    static void SetFontSize(float pixels);
    // Sizes the text, the scroll bars and the sliders' thumbs by the width of the screen.
    static void DebugFontUpdate();
    // Draws a button that is at least 60 pixels high and grows with its text. With a width of 0 it is as wide as its
    // text.
    static bool DrawButton(const std::string& label, float width = 0);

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

// The sizes of controls in pixels, for all developers' screens. Each is a share of the screen, less the gap to the next
// control.
struct DebugVector
{
    static float WidthHalf() { return OfWidth(0.5f); }
    static float WidthButton() { return OfWidth(0.4f); }
    static float WidthQuarter() { return OfWidth(0.25f); }
    static float WidthFifth() { return OfWidth(0.2f); }
    static float WidthNarrow() { return OfWidth(0.1f); }
    static float Height() { return OfRows(18); }
    static float HeightNarrow() { return OfRows(36); }

private:
    static constexpr int GAP = 4;

    static float OfWidth(float share);
    static float OfRows(int rows);
};
