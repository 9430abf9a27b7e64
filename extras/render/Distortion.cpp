/*
 * Draws the distorting objects into a texture of normals with a second camera.
 * CreateDistortionCamera must come first: it copies the camera on this object, and OnUpdate then
 * keeps the copy in the same place. SetupDistortion renders it by hand and returns the texture,
 * while the strength goes to the controller's material.
 */
#include "extras/render/Distortion.h"

#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"
#include "graphics/Graphics.h"

#include <glm/matrix.hpp>

using namespace Engine;

namespace {

const ComponentClasses<Distortion> distortionClass;

// Turns the colour of a flat normal map onto the z axis.
glm::mat4 ColorNormalRotation()
{
    // The rows of the result are right, up and flat, so the colour (0.5, 0.5, 1) becomes (0, 0,
    // 1.5): flat isn't normalized, and its squared length is 1.5.
    const glm::vec3 flat(0.5f, 0.5f, 1);
    const glm::vec3 right = glm::normalize(glm::cross({0, 1, 0}, flat));
    return glm::transpose(glm::mat4(glm::mat3(right, glm::normalize(glm::cross(flat, right)), flat)));
}

} // namespace

void Distortion::OnUpdate()
{
    if (SceneObject* follower = distortionCamera.Get()) {
        follower->SetWorldPosition(Object().WorldPosition());
        follower->SetWorldRotation(Object().WorldRotation());
        // Kept disabled, so that it draws only when SetupDistortion calls Render.
        if (Camera* camera = follower->Get<Camera>())
            camera->SetEnabled(false);
    }
}

void Distortion::CreateDistortionCamera()
{
    constexpr const char* NAME = "Distortion Camera";
    // An object that already has this name is reused with its settings.
    distortionCamera = World::Instance().Find(NAME);
    if (distortionCamera)
        return;
    const Camera* mainCamera = Object().Get<Camera>();
    if (!mainCamera)
        return LogError("Unable to create Camera");

    Camera& camera = World::Instance().Create(NAME).Add<Camera>();
    camera.CopyFrom(*mainCamera);
    camera.clear = CameraClear::COLOR;
    // The colour of a flat normal, so pixels without a distorting object don't bend. Set after
    // CopyFrom, which would overwrite it.
    camera.backgroundColor = {0.5f, 0.5f, 1, 1};
    camera.SetEnabled(false);
    distortionCamera = &camera.Object();
}

void Distortion::DestroyDistortionCamera()
{
    if (SceneObject* object = std::exchange(distortionCamera, nullptr).Get())
        object->Destroy();
}

PostEffectsController::TexturePointer Distortion::SetupDistortion(const RenderTexture& source)
{
    auto* effects = Object().Get<PostEffectsController>();
    Camera* camera = distortionCamera ? distortionCamera.Get()->Get<Camera>() : nullptr;
    if (!effects || !camera)
        return nullptr;

    // A fraction below 1 counts as 1, which also prevents a division by zero; 2 turns 1920x1080
    // into 960x540.
    RenderTextureFormat format{source.Size() / std::max(distortionFraction, 1), false, ColorFormat::RGBA_HALF};
    if (!Graphics::SupportsHalfFloat()) {
        LogError("ARGBHalf is not supported on this device - distortion should already be disabled, but it is not");
        // This call still draws, in the source's colour format and with a scale of at most 100.
        effects->distortionScale = std::min(effects->distortionScale, 100.f);
        format.color = source.Format().color;
        effects->enableDistortion = false;
    }
    const auto distortion = RenderTexture::Temporary(format);
    const Shader* layerShader = Shader::Find("Tzor/Internal/Tzor_DistortionLayer");
    if (!layerShader)
        LogError("-=-=-=-  Tzor/Internal/Tzor_DistortionLayer: SHADER NOT FOUND  -=-=-=-");

    // Layers 9 and 10 give 512 and 1024, together 1536. The 64-bit shift keeps layer 32 defined;
    // the cast makes it 0.
    const auto bitOf = [](int layer) { return static_cast<int>(uint64_t{1} << std::clamp(layer, 0, 32)); };
    ShaderGlobals::Instance().SetMatrix("_ColorNormalRotationMatrix", ColorNormalRotation());
    camera->cullingMask = bitOf(distortionLayer) | bitOf(distortionAndColorLayer);
    camera->target = distortion;
    camera->Render(layerShader);
    // The camera must not keep the temporary texture as its target.
    camera->target = nullptr;

    effects->PfxMaterial()->SetVector("_DistortionParameters", {effects->distortionScale, 0, 0, 0});
    return distortion;
}
