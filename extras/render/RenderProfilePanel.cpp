/*
 * Draws a render profile as coloured buttons and applies the profile as soon as one of them
 * changes it. ROWS ties each button to a field of the record through a member pointer, and
 * DrawControl reads and writes the field through it. Draw collects whether anything changed and
 * then runs the whole setup again. The anti-aliasing button and the two pickers stand apart from
 * this: they change only the value they are given or the global sample count, and leave the rest
 * to the caller.
 */
#include "extras/render/RenderProfilePanel.h"

#include "engine/device/Screen.h"
#include "graphics/Quality.h"
#include "render/RenderGlobals.h"

#include <imgui.h>
#include <strings.h>

namespace RenderProfilePanel {
namespace {

using Record = Tzor::Client::Model::RenderProfile;

const ImVec4 GREY(0.6f, 0.6f, 0.6f, 1), RED(1, 0.3f, 0.3f, 1), YELLOW(1, 0.9f, 0.2f, 1), GREEN(0.3f, 1, 0.3f, 1);

struct Step
{
    const char* value;
    ImVec4 color;
};

const Step DETAILS[] = {{"Off", GREY}, {"Low", RED}, {"Medium", YELLOW}, {"High", GREEN}};
const Step FRAME_RATES[] = {{"0", GREY}, {"30", YELLOW}, {"60", GREEN}};

// A switch, or a text with the values that a press steps through.
struct Control
{
    const char* name;
    bool Record::*flag;
    std::string Record::*text = nullptr;
    std::span<const Step> steps = DETAILS;
};

const std::vector<Control> ROWS[] = {
    {{"general_lowest", &Record::generalLowest},
     {"fps_target", nullptr, &Record::generalFpsTarget, FRAME_RATES},
     {"postfx_shadows", &Record::postfxShadows}},
    {{"character_outline", &Record::characterOutline},
     {"character_normalmap", &Record::characterNormalmap},
     {"character_specular", &Record::characterSpecular}},
    {{"character_fresnel", &Record::characterFresnel}, {"character_reflections", &Record::characterReflections}},
    {{"enviro_normalmap", &Record::enviroNormalmap}, {"enviro_specular", &Record::enviroSpecular}},
    {{"enviro_fresnel", &Record::enviroFresnel}, {"enviro_reflections", &Record::enviroReflections}},
    {{"enviro_fog", &Record::enviroFog},
     {"enviro_vertex_animation", &Record::enviroVertexAnimation},
     {"enviro_detail", nullptr, &Record::enviroDetail}},
    {{"postfx_bloom", &Record::postfxBloom},
     {"postfx_vignette", &Record::postfxVignette},
     {"postfx_fsaa", &Record::postfxFsaa}},
    {{"fx_flare", &Record::fxFlare},
     {"fx_particles", nullptr, &Record::fxParticles},
     {"fx_trails", nullptr, &Record::fxTrails}},
};

// The pushed colour must be popped before returning, or it would tint whatever is drawn next.
bool ColoredButton(const std::string& label, const ImVec4& color)
{
    ImGui::PushStyleColor(ImGuiCol_Text, color);
    const bool pressed = ImGui::Button(label.c_str());
    ImGui::PopStyleColor();
    return pressed;
}

bool DrawControl(const Control& control, Record& profile)
{
    if (control.flag) {
        bool& on = profile.*control.flag;
        const bool pressed = ColoredButton(fmt::format("{} {}", control.name, on ? "ON" : "OFF"), on ? GREEN : RED);
        // Flips the switch only on a press. Label and colour were chosen before that, so they show
        // the new state from the next frame on.
        on = on != pressed;
        return pressed;
    }
    std::string& text = profile.*control.text;
    for (size_t index = 0; index < control.steps.size(); ++index) {
        const Step& step = control.steps[index];
        // Case is ignored, so a stored "high" matches "High", and the press leads from index 3 to
        // (3 + 1) % 4 = 0, "Off". A text that matches no step gets no button and can't be changed
        // here.
        if (strcasecmp(step.value, text.c_str()) == 0 && ColoredButton(control.name + (":" + text), step.color)) {
            text = control.steps[(index + 1) % control.steps.size()].value;
            // Leaving at once matters: after a press on "Off" the text is "Low", which the next
            // round would match and draw as a second button.
            return true;
        }
    }
    return false;
}

} // namespace

void Draw(RenderProfile& profile, bool inRows)
{
    using Engine::Screen;
    ImGui::Text("%s, ShaderLOD: %d %dx%d", profile.id.c_str(), Engine::ShaderGlobals::Instance().maximumLod,
                Screen::Width(), Screen::Height());

    bool changed = false;
    for (const std::vector<Control>& row : ROWS) {
        for (const Control& control : row) {
            if (inRows && &control != &row.front())
                ImGui::SameLine();
            // DrawControl must run for each control even after a change, since a skipped one would
            // vanish for a frame.
            changed |= DrawControl(control, profile);
        }
    }
    // The button comes first in the condition so that it is drawn in every frame, whether or not
    // something changed.
    if (!ImGui::Button("Re-apply existing settings") && !changed)
        return;

    profile.SetupShaders(&RenderGlobals::GetShaderDictionary());
    profile.SetupEveryCamera();
    profile.SetupScene();
    profile.SetupVsync();
    if (RenderGlobals* globals = RenderGlobals::Existing())
        globals->CheckReplaceWaterShaderForLowEnd(&profile);
}

void DrawAntiAliasing()
{
    int& samples = Engine::Quality::samples;
    // Steps through 1, 2, 4 and back to 1. A higher count also returns to 1.
    if (ImGui::Button(samples > 1 ? fmt::format("{}x", samples).c_str() : "Off"))
        samples = samples >= 4 ? 1 : samples * 2;
}

bool DrawCyclingPicker(const char* label, float& value, std::span<const float> choices)
{
    if (!ImGui::Button(fmt::format("{}:{:.2f}", label, value).c_str()) || choices.empty())
        return false;
    // A value that isn't among the choices gives a position past the end, and so leads to the
    // first choice, as the last one does. With choices 0.5, 1 and 2, a value of 1 becomes 2, and 2
    // becomes 0.5.
    const auto next = static_cast<size_t>(std::ranges::find(choices, value) - choices.begin()) + 1;
    value = choices[next < choices.size() ? next : 0];
    return true;
}

bool DrawRowPicker(const char* label, float& value, std::span<const float> choices)
{
    // Kept so that the highlight stays on the old choice for the whole row, and so that a press on
    // the current choice doesn't count as a change.
    const float before = value;
    ImGui::TextUnformatted(label);
    for (const float choice : choices) {
        ImGui::SameLine();
        // The part after ## is not shown. It keeps the buttons of two pickers with equal numbers
        // apart.
        if (ColoredButton(fmt::format("{:.2f}##{}", choice, label), choice == before ? GREEN : GREY))
            value = choice;
    }
    return value != before;
}

} // namespace RenderProfilePanel
