/*
 * Helpers that act on the loaded scene: they hand its point lights to a RenderGlobals, copy one
 * directional light onto another, and set up the water before saving.
 */
#include "extras/render/SceneTools.h"

#include "render/profiles/RenderProfile.h"

void SceneTools::GatherPointLightsInScene(RenderGlobals& globals)
{
    for (const Engine::SceneObject* root : Engine::World::Instance().Roots()) {
        for (auto* light : root->GetAllBelow<EnvironmentPointLightController>())
            globals.SetupPointLight(*light);
        for (auto* light : root->GetAllBelow<CharacterPointLightController>())
            globals.SetupPointLight(*light);
    }
}

void SceneTools::CopyLightValuesTo(const DirectionalLightController& source, DirectionalLightController& target)
{
    target.diffuseColor = source.diffuseColor;
    target.specularColor = source.specularColor;
    target.diffuseIntensity = source.diffuseIntensity;
    // The pose is copied in world space, so the two lights may have different parents.
    target.Object().SetWorldPosition(source.Object().WorldPosition());
    target.Object().SetWorldRotation(source.Object().WorldRotation());
}

void SceneTools::PrepareForBuild()
{
    // Without a RenderGlobals in existence there is nothing to prepare, and the call does nothing.
    if (RenderGlobals* globals = RenderGlobals::Existing()) {
        const RenderProfile highest = RenderProfile::Preset(RenderPreset::HIGHEST);
        globals->CheckReplaceWaterShaderForLowEnd(&highest);
        globals->DisableLowPerformanceWarning();
    }
}
