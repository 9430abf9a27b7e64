/*
 * Small debugging components that run from per-frame callbacks. Keys and touches both end in
 * SelectFeatureSwitch, which changes the global shader keywords that all materials share.
 * DebugNormals reads those keywords too, and rebuilds its quads each time it is collected.
 */
#include "extras/render/ShaderTools.h"

#include "engine/device/Input.h"
#include "engine/scene/ComponentClass.h"
#include "graphics/cameras/Camera.h"
#include "graphics/cameras/MeshRenderer.h"

using namespace Engine;

namespace {

const ComponentClasses<ShaderSwitchingController, SendObjectPosToMaterial, DebugNormals, ComponentToggle> shaderTools;

struct FeatureSwitch
{
    std::string_view keyword, saysOff, saysOn;
    bool isDefault = true;
};

constexpr FeatureSwitch FEATURE_SWITCHES[] = {
    {"EMISSIVE_ON", "EMISSIVE OFF", "EMISSIVE_ON"},     {"LIGHTWRAP_ON", "LIGHTWRAP OFF", "LIGHTWRAP ON"},
    {"DIFFUSE_ON", "DIFFUSE OFF", "DIFFUSE ON", false}, {"SPECULAR_ON", "SPECULAR OFF", "SPECULAR ON"},
    {"NORMALMAP_ON", "NORMALMAP OFF", "NORMALMAP ON"},
};
// One past the five entries of FEATURE_SWITCHES, whose numbers start at 1.
constexpr int DEFAULTS_SWITCH = 6;

// Only switches features on. DIFFUSE_ON is not a default, and keeps whatever state it has.
void EnableDefaultFeatures()
{
    Keywords& keywords = ShaderGlobals::Instance().keywords;
    for (const FeatureSwitch& feature : FEATURE_SWITCHES)
        if (feature.isDefault)
            keywords.Set(feature.keyword, true);
    keywords.Set("LIGHTMAP_ON", true);
}

void SelectFeatureSwitch(int number)
{
    // Touches can deliver any finger count, so this check also guards the table access below.
    if (number < 1 || number > DEFAULTS_SWITCH)
        return;
    LogInfo("{}", number);
    if (number == DEFAULTS_SWITCH)
        return EnableDefaultFeatures();
    const FeatureSwitch& feature = FEATURE_SWITCHES[number - 1];
    Keywords& keywords = ShaderGlobals::Instance().keywords;
    const bool on = !keywords.Has(feature.keyword);
    keywords.Set(feature.keyword, on);
    LogInfo("{}", on ? feature.saysOn : feature.saysOff);
}

} // namespace

void ShaderSwitchingController::OnStart()
{
    EnableDefaultFeatures();
}

void ShaderSwitchingController::OnUpdate()
{
    for (int number = 1; number <= DEFAULTS_SWITCH; ++number) {
        // Relies on key codes that follow the digit characters: '0' + 3 is the key 3.
        if (Input::WasKeyPressed(Key{'0' + number})) {
            SelectFeatureSwitch(number);
            break;
        }
    }

    // Fingers rarely land or lift together, so the highest count is kept and used only once all
    // are up. Counts of 1, 3, 2, 0 select switch 3, and the exchange resets the count for the next
    // touch.
    maxFingerCount = std::max(maxFingerCount, Input::TouchCount());
    if (Input::TouchCount() == 0 && maxFingerCount > 0) {
        LogInfo("Fingercount = {}", maxFingerCount);
        SelectFeatureSwitch(std::exchange(maxFingerCount, 0));
    }
}

void SendObjectPosToMaterial::OnUpdate()
{
    if (Material* material = targetMaterial.Get())
        material->SetVector(materialGlobalName, {Object().WorldPosition(), 0});
}

void DebugNormals::Collect(DrawList& list)
{
    constexpr float HALF_WIDTH = 0.005f;
    const auto* renderer = Object().Get<MeshRenderer>();
    if (!renderer || !renderer->mesh || !ShaderGlobals::Instance().keywords.Has("EDITOR"))
        return;

    lines.Clear();
    const glm::quat rotation = Object().WorldRotation();
    const glm::vec3 view = list.GetCamera().Object().Forward();
    for (const Vertex& vertex : renderer->mesh.Get()->vertices) {
        const glm::vec3 foot = Object().ToWorld(vertex.position);
        // Only rotated, not scaled, so the line keeps its length on a scaled object.
        const glm::vec3 normal = rotation * vertex.normal;
        // Perpendicular to both the normal and the view direction, which turns the thin quad's
        // width towards the camera.
        const glm::vec3 side = Normalized(glm::cross(normal, view)) * HALF_WIDTH;
        for (const glm::vec3& corner : {foot - side, foot + normal - side, foot + normal + side, foot + side})
            lines.vertices.push_back({.position = corner, .color = ToPixel(col)});
        lines.CloseQuad();
    }
    // The draw list gets a pointer to `lines`, which is why the mesh is a member and not a local
    // variable.
    list.Add(
        {.mesh = &lines, .range = lines.All(), .material = Material::Shared("Tzor/Particles/Alpha Blended").get()});
}

void ComponentToggle::OnUpdate()
{
    if (!Input::WasKeyPressed(Key::SPACE))
        return;
    showsEven = !showsEven;
    for (const auto& [handle, isEven] : {std::pair{odd1, false}, {odd2, false}, {even1, true}, {even2, true}})
        if (Component* component = handle.Get())
            component->SetEnabled(isEven == showsEven);
}
