/*
 * Runs one ImGui frame in each late update: the engine's input goes in, the listeners in `passes`
 * add their controls, and the resulting triangles are copied into one mesh with a list of draws.
 * Collect hands out these draws, which point to the mesh and the font texture that the component
 * owns. A camera on the same object shows them, its view sized so that one unit is one pixel.
 */
#include "devmenu/DeveloperGui.h"

#include "engine/device/Input.h"
#include "engine/device/Screen.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Clock.h"
#include "graphics/cameras/Camera.h"
#include "graphics/materials/Material.h"

#include <imgui.h>

#include <cstring>

using namespace Engine;

namespace {

constexpr float FONT_PIXELS = 26; // the built-in font at twice its own size; SetFontSize scales it
constexpr float ABOVE_ALL = 1000;
constexpr float MIN_BUTTON_PIXELS = 60;

void FeedInput(ImGuiIO& io)
{
    static const std::map<Key, ImGuiKey> keys{{Key::BACKSPACE, ImGuiKey_Backspace}, {Key::DELETE, ImGuiKey_Delete},
                                              {Key::LEFT, ImGuiKey_LeftArrow},      {Key::RIGHT, ImGuiKey_RightArrow},
                                              {Key::HOME, ImGuiKey_Home},           {Key::END, ImGuiKey_End},
                                              {Key::ENTER, ImGuiKey_Enter}};
    io.DisplaySize = ImVec2(Screen::Width(), Screen::Height());
    // ImGui needs a time step above zero, so a frame without any counts as a millisecond.
    io.DeltaTime = std::max<float>(Clock::Instance().RealFrameTime(), 0.001f);
    // ImGui counts y from the top, the engine from the bottom.
    io.MousePos = {Input::PointerPosition().x, Screen::Height() - Input::PointerPosition().y};
    io.MouseDown[0] = Input::IsPointerDown() || Input::WasPointerPressed(); // a tap within one frame counts
    io.MouseWheel = Input::Wheel().y;
    io.AddInputCharactersUTF8(Input::TypedText().c_str());
    for (const auto& [key, guiKey] : keys) {
        const bool isDown = Input::IsKeyDown(key) || Input::WasKeyPressed(key);
#if IMGUI_VERSION_NUM >= 18700
        io.AddKeyEvent(guiKey, isDown);
#else
        // Without key events, ImGui looks up its keys in KeysDown at the index that KeyMap gives,
        // here the engine's own key number.
        io.KeyMap[guiKey] = static_cast<int>(key);
        io.KeysDown[static_cast<int>(key)] = isDown;
#endif
    }
}

} // namespace

void DeveloperGui::OnCreate()
{
    context = ImGui::CreateContext();
    ImGuiIO& io = ImGui::GetIO();
    io.IniFilename = nullptr;
    ImFontConfig config;
    config.SizePixels = FONT_PIXELS;
    io.Fonts->AddFontDefault(&config);
    unsigned char* pixels = nullptr;
    int width = 0, height = 0;
    io.Fonts->GetTexDataAsRGBA32(&pixels, &width, &height);
    Picture picture(width, height);
    // The atlas owns these bytes, so they are copied. Rows stay top first, hence the flipped v in
    // CopyDrawData.
    std::memcpy(static_cast<void*>(picture.pixels.data()), pixels, picture.pixels.size() * sizeof(Pixel));
    font = std::make_shared<Texture>(std::move(picture), "developer font");
    SetMaterial(std::make_shared<Material>(*Shader::Find("Tzor/UI/Regular")));

    Object().keptAcrossScenes = true;
    auto& camera = Object().Add<Camera>();
    camera.depth = ABOVE_ALL;
    camera.clear = CameraClear::DEPTH;
    // The mask selects no layer, so the camera adds nothing of the scene; IsSeenBy admits this
    // renderer.
    camera.cullingMask = 0;
    camera.orthographic = true;
}

void DeveloperGui::OnDestroy()
{
    ImGui::DestroyContext(context);
}

void DeveloperGui::SetFontSize(float pixels)
{
    // The atlas is made once at 26 pixels and then scaled: 52 gives a factor of 2. The lower limit
    // keeps the factor above zero.
    ImGui::SetWindowFontScale(std::max(pixels, 1.0f) / FONT_PIXELS);
}

void DeveloperGui::DebugFontUpdate()
{
    // A screen 1536 pixels wide gives a scale of 1.5: text of 30 pixels, bars and thumbs of 45.
    // The style applies to all windows, the text size to the current one.
    const float scale = static_cast<float>(Screen::Width()) / 1024;
    SetFontSize(std::trunc(scale * 20));
    ImGui::GetStyle().ScrollbarSize = ImGui::GetStyle().GrabMinSize = scale * 30;
}

bool DeveloperGui::DrawButton(const std::string& label, float width)
{
    const float textHeight = ImGui::CalcTextSize(label.c_str()).y + 2 * ImGui::GetStyle().FramePadding.y;
    return ImGui::Button(label.c_str(), {width, std::max(textHeight, MIN_BUTTON_PIXELS)});
}

void DeveloperGui::OnLateUpdate()
{
    ImGuiIO& io = ImGui::GetIO();
    // The engine's flag is written only on a change, so a value set elsewhere isn't overwritten in
    // each frame.
    const bool wantedText = io.WantTextInput;
    FeedInput(io);
    ImGui::NewFrame();
    passes.Call();
    ImGui::Render();
    if (io.WantTextInput != wantedText)
        Input::wantsText = io.WantTextInput;
    CopyDrawData();
}

// Copies the GUI's triangles into `mesh`, in pixels from the middle of the screen.
void DeveloperGui::CopyDrawData()
{
    const glm::vec2 screen = Screen::Size();
    Object().Get<Camera>()->orthographicSize = screen.y / 2;
    mesh.Clear();
    draws.clear();
    const ImDrawData& data = *ImGui::GetDrawData();
    for (int part = 0; part < data.CmdListsCount; ++part) {
        const ImDrawList* list = data.CmdLists[part];
        // ImGui numbers vertices from 0 in each list, but the mesh holds all lists: after a list
        // of 100 vertices, index 3 becomes 103.
        const auto firstVertex = static_cast<uint32_t>(mesh.vertices.size());
        const auto firstIndex = static_cast<int>(mesh.indices.size());
        for (const ImDrawVert& vertex : list->VtxBuffer)
            mesh.vertices.push_back({.position = {vertex.pos.x - screen.x / 2, screen.y / 2 - vertex.pos.y, 1},
                                     .uv = {vertex.uv.x, 1 - vertex.uv.y},
                                     .color = Pixel(vertex.col, vertex.col >> 8, vertex.col >> 16, vertex.col >> 24)});
        for (const ImDrawIdx index : list->IdxBuffer)
            mesh.indices.push_back(firstVertex + index);
        for (const ImDrawCmd& command : list->CmdBuffer) {
            const ImVec4 clip = command.ClipRect;
            // The clip rectangle is left, top, right and bottom in pixels from the top; the
            // scissor is position and size as shares, from the bottom. On 800 by 600, (200, 0,
            // 600, 150) becomes x 0.25, y 0.75, width 0.5, height 0.25. The rising sortingOrder
            // keeps ImGui's own order of drawing.
            draws.push_back({.mesh = &mesh,
                             .range = {firstIndex + int(command.IdxOffset), int(command.ElemCount)},
                             .material = FirstMaterial(),
                             .texture = font.get(),
                             .scissor = Rect{clip.x / screen.x, 1 - clip.w / screen.y, (clip.z - clip.x) / screen.x,
                                             (clip.w - clip.y) / screen.y},
                             .sortingOrder = static_cast<int>(draws.size())});
        }
    }
    mesh.Changed();
}

bool DeveloperGui::IsSeenBy(const Camera& camera) const
{
    return &camera.Object() == &Object();
}

void DeveloperGui::Collect(DrawList& list)
{
    for (const Draw& draw : draws)
        list.Add(draw);
}

// On 1000 pixels a share of 0.5 gives 496.
float DebugVector::OfWidth(float share)
{
    return static_cast<float>(Screen::Width()) * share - GAP;
}

float DebugVector::OfRows(int rows)
{
    return static_cast<float>(Screen::Height() / rows - GAP);
}
