/*
 * Draws the camera's picture through one material, whose parameters and textures are set anew in
 * every frame. OnRenderImage makes sure of the material, picks the final pass from the switches,
 * lets SetupBloom prepare a small blurred texture if that pass needs it, sets up the vignette and
 * draws. The requested copy uses the same material and pass, so it has to come before the textures
 * are released.
 */
#include "render/post/PostEffectsController.h"

#include "engine/scene/ComponentClass.h"
#include "graphics/Graphics.h"
#include "render/RenderGlobals.h"

using namespace Engine;

namespace {

const ComponentClasses<PostEffectsController> postEffectsClasses;

const ShaderProperty BLOOM_TEXTURE("_Bloom"), DISTORTION_TEXTURE("_Distortion");

} // namespace

void PostEffectsController::OnStart()
{
    enableDistortion = false;
    if (RenderGlobals* globals = RenderGlobals::Existing())
        globals->RegisterPostEffectsController(this);
    else
        LogError("No RenderGlobals found.");
}

void PostEffectsController::OnDisable()
{
    // CheckResources then builds a new material at the next use, and only then looks up pfxShader
    // again.
    pfxMaterial.reset();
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
    // The current frame isn't lost: on false, OnRenderImage copies the picture without effects.
    SetEnabled(false);
    return false;
}

void PostEffectsController::OnRenderImage(RenderTexture& source, RenderTexture& destination)
{
    if (!CheckResources()) {
        Graphics::Blit(source, destination);
        return LogError("-=-=-=-  PFX SHADER NOT SUPPORTED  -=-=-=-");
    }
    enableDistortion = false;

    // The vignette's switch is asked first, so bloom without vignette gives PLAIN, and SetupBloom
    // doesn't run.
    const Pass pass = !enableVignette ? PLAIN : enableBloom ? BLOOM_AND_VIGNETTE : VIGNETTE;
    if (pass == BLOOM_AND_VIGNETTE)
        SetupBloom(source);
    SetupVignette();
    Graphics::Blit(source, destination, *pfxMaterial, pass);
    PerformCopyToExternalRenderTexture(source, pass);

    // Once the material releases the textures, they return to the pool.
    pfxMaterial->SetTexture(BLOOM_TEXTURE, nullptr);
    pfxMaterial->SetTexture(DISTORTION_TEXTURE, nullptr);
}

// The material holds on to the returned texture, which is why OnRenderImage can ignore the result.
PostEffectsController::TexturePointer PostEffectsController::SetupBloom(RenderTexture& source,
                                                                        const TexturePointer& distortion)
{
    static const ShaderProperty PARAMETERS("_BloomParameters"), TINT("_BloomColor");
    const auto setSpread = [&](int step) {
        // With a blurSize of 1, the spread is 0.3 in step 0 and 1.3 in step 1. The other three
        // numbers share the vector, so they are written again each time.
        const float spread = blurSize * 0.6f * 0.5f + static_cast<float>(step);
        pfxMaterial->SetVector(PARAMETERS, {spread, bloomColorIntensity, threshold, intensity});
    };
    setSpread(0);
    pfxMaterial->SetColor(TINT, bloomColor);
    if (distortion)
        pfxMaterial->SetTexture(DISTORTION_TEXTURE, distortion);

    const RenderTextureFormat quarter{.size = source.Size() / 4, .color = source.Format().color};
    source.filter = TextureFilter::BILINEAR;
    TexturePointer bloom = RenderTexture::Temporary(quarter);
    Graphics::Blit(source, *bloom, *pfxMaterial, distortion ? DISTORTED_BRIGHT_PARTS : BRIGHT_PARTS);
    // Each step draws into a second texture, since a pass can't read the one it writes, and then
    // lets go of the first. With no iterations, the bright parts are used unblurred.
    for (int step = 0; step < blurIterations; ++step) {
        setSpread(step);
        TexturePointer blurred = RenderTexture::Temporary(quarter);
        Graphics::Blit(*bloom, *blurred, *pfxMaterial, BLUR);
        bloom = std::move(blurred);
    }
    // Takes back the spread of the last step, as the later passes use the same material.
    setSpread(0);
    pfxMaterial->SetTexture(BLOOM_TEXTURE, bloom);
    return bloom;
}

void PostEffectsController::SetupVignette()
{
    static const ShaderProperty PARAMETERS("_VignetteParameters"), COEFFS("_VignetteCoeffs"), CENTER("_VignetteCenter");
    // Turns percentages into fractions. The defaults 32, 28, 20 and 0 become 0.32, 0.56, 0.2 and
    // 0.
    pfxMaterial->SetVector(PARAMETERS, glm::vec4(sharpness, darkness * 2, contrast, edgeBlending) * 0.01f);
    pfxMaterial->SetVector(COEFFS, {contrastCoeff, 0});
    pfxMaterial->SetVector(CENTER, {center, 0, 0});
}

void PostEffectsController::CopyToRenderTexture(TexturePointer texture)
{
    externalRenderTexture = std::move(texture);
    if (externalRenderTexture)
        Graphics::KeepNextFrame();
}

void PostEffectsController::PerformCopyToExternalRenderTexture(const RenderTexture& source, int pass)
{
    // Taking the pointer out makes each request good for one frame only.
    const TexturePointer texture = std::exchange(externalRenderTexture, nullptr);
    // Pass 0 or a negative one means a plain copy. OnRenderImage passes 2, 3 or 6, so its copies
    // go through the material.
    if (texture && pass < 1)
        Graphics::Blit(source, *texture);
    else if (texture)
        Graphics::Blit(source, *texture, *pfxMaterial, pass);
}
