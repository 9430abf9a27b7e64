/*
 * Rebuilds the property block of a renderer from its team, opacity, scrolling speed and newest
 * override. Init records the values of the materials, and Evaluate blends from these towards the
 * override in each late update. Setters store their value and raise `needsDefaultBlock`, without
 * which Evaluate skips its work while no override is registered. An override that fades out stays
 * registered until its routine, or something that interrupts it, calls EndFade.
 */
#include "render/materials/MaterialOverrideMixer.h"

#include "engine/scene/ComponentClass.h"
#include "engine/time/Clock.h"
#include "graphics/cameras/MeshRenderer.h"

using namespace Engine;

static const ComponentClasses<MaterialOverrideMixer> overrideMixerClasses;

namespace {

// The same material with a shader that can fade. If there is none, the material itself.
AssetRef<Material> Fading(const AssetRef<Material>& opaque)
{
    const Material* original = opaque.Get();
    const Shader* shader = original ? Shader::Find(original->GetShader().Name() + " Transparent MasterAlpha") : nullptr;
    if (!shader)
        return opaque;
    auto copy = std::make_shared<Material>(*shader);
    // Assigns only the ShaderValues part, so the copy keeps the new shader.
    static_cast<ShaderValues&>(*copy) = *original;
    copy->keywords = original->keywords;
    return copy;
}

} // namespace

void MaterialOverrideMixer::SetTeam(Renderer* renderer, int team)
{
    SetTeam(renderer ? &renderer->Object() : nullptr, team);
}

void MaterialOverrideMixer::SetTeam(SceneObject* object, int team)
{
    if (object)
        object->GetOrAdd<MaterialOverrideMixer>().SetTeamIndex(team);
}

void MaterialOverrideMixer::SetTeamIndex(int team)
{
    teamIndex = team;
    needsDefaultBlock = true;

    // Sets the colour at once, or a unit that is created late in a frame would have the wrong one until the next.
    if (Renderer* renderer = thisRenderer ? thisRenderer.Get() : Object().Get<Renderer>(); renderer && IsEnabled())
        renderer->properties.SetFloat("_TeamIndex", static_cast<float>(team));
}

void MaterialOverrideMixer::SetUVSpeed(glm::vec2 speed)
{
    uvSpeed = speed;
    needsDefaultBlock = true;
}

void MaterialOverrideMixer::SetOpacity(SceneObject& figure, float value)
{
    for (MeshRenderer* renderer : figure.GetAllBelow<MeshRenderer>())
        renderer->Object().GetOrAdd<MaterialOverrideMixer>().SetOpacity(value);
}

void MaterialOverrideMixer::SetOpacity(float value)
{
    // The mixer may have just been added by the call for the whole figure, before Init has found
    // the renderer.
    Renderer* renderer = thisRenderer ? thisRenderer.Get() : Object().Get<Renderer>();
    if (!renderer || value == opacity)
        return;
    // Materials are swapped only when the opacity crosses 1. Going from 1 to 0.5 saves them and
    // puts in copies, 0.5 to 0.3 changes just the number, and a return to 1 puts the saved ones
    // back.
    if (opacity >= 1) {
        opaqueMaterials = renderer->materials;
        std::ranges::transform(opaqueMaterials, renderer->materials.begin(), Fading);
    } else if (value >= 1) {
        renderer->materials = std::exchange(opaqueMaterials, {});
    }
    opacity = value;
    needsDefaultBlock = true;
}

void MaterialOverrideMixer::Init()
{
    if (!thisRenderer)
        thisRenderer = Object().Get<Renderer>();
    // Cleared so that Init can be called again without doubling the entries.
    originalProperties.clear();
    if (const Renderer* renderer = thisRenderer.Get())
        for (const AssetRef<Material>& material : renderer->materials)
            originalProperties.emplace_back().CopyFromMaterial(material.Get());
    isInitialised = needsDefaultBlock = true;
}

void MaterialOverrideMixer::Evaluate()
{
    static const ShaderProperty TEAM("_TeamIndex"), MASTER_ALPHA("_MasterAlpha"), SPEED_X("_MainTexUVSpeedX"),
        SPEED_Y("_MainTexUVSpeedY");

    Renderer* renderer = thisRenderer.Get();
    if (!isInitialised || !renderer || (registry.empty() && !needsDefaultBlock))
        return;
    PropertyBlock& block = renderer->properties;
    // Drops whatever an earlier override wrote, so everything that should last must be set again
    // below.
    block.Clear();
    block.SetFloat(TEAM, static_cast<float>(teamIndex));
    if (opacity < 1)
        block.SetFloat(MASTER_ALPHA, opacity);
    // Stays true while there is an override. The first frame after the last one has gone therefore
    // still rewrites the block, which removes its traces.
    needsDefaultBlock = !registry.empty();

    if (!registry.empty()) {
        const float fadeIn = Clamp01(static_cast<float>(Clock::Instance().RealTime() - fadeInStart) / FADE_IN_SECONDS);
        for (const MaterialProperties& original : originalProperties) {
            // Squaring makes the fade begin gently: half a second in, the factor is 0.25, so a mix
            // of 0.8 counts as 0.2.
            original.LerpTo(result, *registry.back().second, overrideMix * fadeIn * fadeIn, normalizedTime);
            result.CopyToMaterialPropertyBlock(block);
        }
    } else if (uvSpeed != glm::vec2(0)) { // 0 leaves the material's own speed
        block.SetFloat(SPEED_X, uvSpeed.x);
        block.SetFloat(SPEED_Y, uvSpeed.y);
    }
}

void MaterialOverrideMixer::SetupFadeIn()
{
    fadeInStart = Clock::Instance().RealTime();
}

void MaterialOverrideMixer::RegisterNewOverride(Track track, Override record)
{
    if (!record)
        return;
    // A fade still running would go on lowering `overrideMix`, which now belongs to the new
    // override.
    EndFade();
    registry.emplace_back(track, std::move(record));
}

void MaterialOverrideMixer::SetOverrideMix(Track track, float mix)
{
    if (IsNewest(track))
        overrideMix = mix;
}

void MaterialOverrideMixer::SetNormalizedTime(Track track, float time)
{
    if (IsNewest(track))
        normalizedTime = time;
}

void MaterialOverrideMixer::SetOverrideMixAndNormalizedTime(Track track, float mix, float time)
{
    SetOverrideMix(track, mix);
    SetNormalizedTime(track, time);
}

// The fade needs a positive time, an active object and this override as the sole one. An override
// that isn't registered is ignored.
void MaterialOverrideMixer::UnregisterOverride(Track track, const Override& record, float seconds)
{
    const Registration registration(track, record);
    if (seconds <= 0 || registry.size() != 1 || registry.front() != registration || !Object().IsActive() || !Listens())
        return fading == registration ? EndFade() : Remove(registration);
    // Leaves just one routine writing `overrideMix` if the same override is already fading.
    StopRoutines();
    fading = registration;
    StartRoutine(FadeToNormal(seconds));
}

Routine MaterialOverrideMixer::FadeToNormal(float seconds)
{
    const double start = Clock::Instance().RealTime();
    for (float elapsed = 0; elapsed < seconds; elapsed = static_cast<float>(Clock::Instance().RealTime() - start)) {
        // Half a second into a fade of 2 seconds, the mix is 0.75.
        overrideMix = (seconds - elapsed) / seconds;
        co_await EndOfFrame();
    }
    EndFade();
}

void MaterialOverrideMixer::EndFade()
{
    // Empties `fading` first, so a second call does nothing. The local copy keeps the registration
    // for the removal.
    if (const auto ended = std::exchange(fading, std::nullopt)) {
        Remove(*ended);
        StopRoutines();
    }
}

// Ends the fade, whose routine stops when the object is switched off. Otherwise the fading override would stay on a
// pooled unit.
void MaterialOverrideMixer::OnDisable()
{
    if (!Object().IsActive())
        EndFade();
}

void MaterialOverrideMixer::Remove(const Registration& registration)
{
    // Both track and override must match. Erasing keeps the order, so the last entry is still the
    // newest.
    if (const auto found = std::ranges::find(registry, registration); found != registry.end())
        registry.erase(found);
}

std::string MaterialOverrideMixer::GetHierarchy(const SceneObject& object)
{
    return (object.Parent() ? GetHierarchy(*object.Parent()) : "") + object.name + "/";
}
