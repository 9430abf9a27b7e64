#include "render/post/PostEffectsController.h"

#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"
#include "graphics/Graphics.h"
#include "render/RenderGlobals.h"

#include <glm/matrix.hpp>

using namespace Engine;

namespace {

const ComponentClasses<PostEffectsController> postEffectsClasses;

const ShaderProperty BloomTexture("_Bloom"), DistortionTexture("_Distortion");

// Turns the colour of a flat normal map onto the z axis.
glm::mat4 ColorNormalRotation()
{
    const glm::vec3 flat(0.5f, 0.5f, 1);
    const glm::vec3 right = glm::normalize(glm::cross({0, 1, 0}, flat));
    return glm::transpose(glm::mat4(glm::mat3(right, glm::normalize(glm::cross(flat, right)), flat)));
}

} // namespace

void PostEffectsController::OnStart()
{
    enableDistortion = false;
    if (RenderGlobals* globals = RenderGlobals::Existing())
        globals->RegisterPostEffectsController(this);
    else
        LogError("No RenderGlobals found.");
}

void PostEffectsController::OnUpdate()
{
    if (SceneObject* follower = distortionCamera.Get()) {
        follower->SetWorldPosition(Object().WorldPosition());
        follower->SetWorldRotation(Object().WorldRotation());
        if (Camera* camera = follower->Get<Camera>())
            camera->SetEnabled(false);
    }
}

void PostEffectsController::OnDisable()
{
    pfxMaterial.reset();
    DestroyDistortionCamera();
}

bool PostEffectsController::CheckResources()
{
    if (pfxMaterial)
        return true;
    if (const Shader* shader = Shader::Find(pfxShader)) {
        pfxMaterial = std::make_unique<Material>(*shader);
        return true;
    }
    LogError("Could not find shader");
    SetEnabled(false);
    return false;
}

void PostEffectsController::OnRenderImage(RenderTexture& source, RenderTexture& destination)
{
    static const ShaderProperty Rotation("_ColorNormalRotationMatrix");
    static const glm::mat4 rotation = ColorNormalRotation();

    if (!CheckResources()) {
        Graphics::Blit(source, destination);
        return LogError("-=-=-=-  PFX SHADER NOT SUPPORTED  -=-=-=-");
    }
    ShaderGlobals::Instance().SetMatrix(Rotation, rotation);
    enableDistortion = false;

    const Pass pass = !enableVignette ? PLAIN : enableBloom ? BLOOM_AND_VIGNETTE : VIGNETTE;
    if (pass == BLOOM_AND_VIGNETTE)
        SetupBloom(source);
    SetupVignette();
    Graphics::Blit(source, destination, *pfxMaterial, pass);
    PerformCopyToExternalRenderTexture(source, pass);

    // Once the material lets go of the textures, they return to the pool.
    pfxMaterial->SetTexture(BloomTexture, nullptr);
    pfxMaterial->SetTexture(DistortionTexture, nullptr);
}

PostEffectsController::TexturePointer PostEffectsController::SetupBloom(RenderTexture& source,
                                                                        const TexturePointer& distortion)
{
    static const ShaderProperty Parameters("_BloomParameters"), Tint("_BloomColor");
    const auto setSpread = [&](int step) {
        const float spread = blurSize * 0.6f * 0.5f + static_cast<float>(step);
        pfxMaterial->SetVector(Parameters, {spread, bloomColorIntensity, threshold, intensity});
    };
    setSpread(0);
    pfxMaterial->SetColor(Tint, bloomColor);
    if (distortion)
        pfxMaterial->SetTexture(DistortionTexture, distortion);

    const RenderTextureFormat quarter{.size = source.Size() / 4, .color = source.Format().color};
    source.filter = TextureFilter::BILINEAR;
    TexturePointer bloom = RenderTexture::Temporary(quarter);
    Graphics::Blit(source, *bloom, *pfxMaterial, distortion ? DISTORTED_BRIGHT_PARTS : BRIGHT_PARTS);
    for (int step = 0; step < blurIterations; ++step) {
        setSpread(step);
        TexturePointer blurred = RenderTexture::Temporary(quarter);
        Graphics::Blit(*bloom, *blurred, *pfxMaterial, BLUR);
        bloom = std::move(blurred);
    }
    setSpread(0);
    pfxMaterial->SetTexture(BloomTexture, bloom);
    return bloom;
}

void PostEffectsController::SetupVignette()
{
    static const ShaderProperty Parameters("_VignetteParameters"), Coeffs("_VignetteCoeffs"), Center("_VignetteCenter");
    pfxMaterial->SetVector(Parameters, glm::vec4(sharpness, darkness * 2, contrast, edgeBlending) * 0.01f);
    pfxMaterial->SetVector(Coeffs, {contrastCoeff, 0});
    pfxMaterial->SetVector(Center, {center, 0, 0});
}

PostEffectsController::TexturePointer PostEffectsController::SetupDistortion(const RenderTexture& source)
{
    Camera* camera = distortionCamera ? distortionCamera.Get()->Get<Camera>() : nullptr;
    if (!camera)
        return nullptr;

    RenderTextureFormat format{source.Size() / std::max(distortionFraction, 1), false, ColorFormat::RGBA_HALF};
    if (!Graphics::SupportsHalfFloat()) {
        LogError("ARGBHalf is not supported on this device - distortion should already be disabled, but it is not");
        distortionScale = std::min(distortionScale, 100.f);
        format.color = source.Format().color;
        enableDistortion = false;
    }
    const TexturePointer distortion = RenderTexture::Temporary(format);
    const Shader* layerShader = Shader::Find("Tzor/Internal/Tzor_DistortionLayer");
    if (!layerShader)
        LogError("-=-=-=-  Tzor/Internal/Tzor_DistortionLayer: SHADER NOT FOUND  -=-=-=-");

    const auto bitOf = [](int layer) { return static_cast<int>(uint64_t{1} << std::clamp(layer, 0, 32)); };
    ShaderGlobals::Instance().SetMatrix("_ColorNormalRotationMatrix", ColorNormalRotation());
    camera->cullingMask = bitOf(distortionLayer) | bitOf(distortionAndColorLayer);
    camera->target = distortion;
    camera->Render(layerShader);
    camera->target = nullptr;

    pfxMaterial->SetVector("_DistortionParameters", {distortionScale, 0, 0, 0});
    pfxMaterial->SetTexture(DistortionTexture, distortion);
    return distortion;
}

void PostEffectsController::CopyToRenderTexture(TexturePointer texture)
{
    externalRenderTexture = std::move(texture);
    if (externalRenderTexture)
        Graphics::KeepNextFrame();
}

void PostEffectsController::PerformCopyToExternalRenderTexture(const RenderTexture& source, int pass)
{
    const TexturePointer texture = std::exchange(externalRenderTexture, nullptr);
    if (texture && pass < 1)
        Graphics::Blit(source, *texture);
    else if (texture)
        Graphics::Blit(source, *texture, *pfxMaterial, pass);
}

void PostEffectsController::CreateDistortionCamera()
{
    constexpr const char* Name = "Distortion Camera";
    distortionCamera = World::Instance().Find(Name);
    if (distortionCamera)
        return;
    const Camera* mainCamera = Object().Get<Camera>();
    if (!mainCamera)
        return LogError("Unable to create Camera");

    Camera& camera = World::Instance().Create(Name).Add<Camera>();
    camera.CopyFrom(*mainCamera);
    camera.clear = CameraClear::COLOR;
    camera.backgroundColor = {0.5f, 0.5f, 1, 1};
    camera.SetEnabled(false);
    distortionCamera = &camera.Object();
}

void PostEffectsController::DestroyDistortionCamera()
{
    if (SceneObject* object = std::exchange(distortionCamera, nullptr).Get())
        object->Destroy();
}
