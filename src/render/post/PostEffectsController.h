#pragma once
// Applies bloom and vignette to the picture of the camera on its object. RenderGlobals writes their strengths in every
// frame; the render profile switches them on or off. Without the vignette nothing is applied at all.
//
// Distortion stays off: the controller clears its switch before every frame, since it would cost a second pass over the
// scene. The code for it is in extras/render/Distortion.h.

#include "engine/scene/Codecs.h"
#include "graphics/cameras/Camera.h"
#include "graphics/materials/Material.h"

class PostEffectsController : public Engine::Component, public Engine::ImageEffect
{
public:
    enum Pass // the passes of the shader, by their numbers
    {
        BLUR,
        BRIGHT_PARTS,
        VIGNETTE,
        BLOOM_AND_VIGNETTE,
        BLOOM_VIGNETTE_AND_DISTORTION,
        DISTORTED_BRIGHT_PARTS,
        PLAIN,
    };
    using TexturePointer = std::shared_ptr<Engine::RenderTexture>;

    bool enableBloom = true;
    bool enableVignette = true;
    bool enableDistortion = false;

    float threshold = 0.25f; // only colours above this brightness bloom
    float intensity = 0.75f;
    float blurSize = 1;
    int blurIterations = 2;
    Engine::Color bloomColor;
    float bloomColorIntensity = 1;

    glm::vec2 center{0.5f, 0.5f};
    float sharpness = 32;                      // where the vignette begins: 0 at the centre, 100 in the corners
    float darkness = 28;                       // 0 to 100
    float contrast = 20;                       // 0 to 200
    glm::vec3 contrastCoeff{0.5f, 0.5f, 0.5f}; // contrast moves colours away from this one
    float edgeBlending = 0;                    // 0 to 200: how far the contrast reaches towards the centre

    float distortionScale = 1; // by how many pixels a full colour in the distortion texture shifts the picture

    std::string pfxShader = "Tzor/Tzor_PostEffectsUltimate";

    bool IsUsed() const { return enableBloom || enableVignette || enableDistortion; }

    // Also draws the next frame, with its effects, into the texture.
    void CopyToRenderTexture(TexturePointer texture);

    // The steps of OnRenderImage. There is no material before CheckResources has returned true.
    bool CheckResources();
    Engine::Material* PfxMaterial() const { return pfxMaterial.get(); }
    TexturePointer SetupBloom(Engine::RenderTexture& source, const TexturePointer& distortion = nullptr);
    void SetupVignette();
    void PerformCopyToExternalRenderTexture(const Engine::RenderTexture& source, int pass);

    template <class F> static void Fields(F& f)
    {
        f("enableBloom", &PostEffectsController::enableBloom);
        f("enableVignette", &PostEffectsController::enableVignette);
        f("enableDistortion", &PostEffectsController::enableDistortion);
        f("threshold", &PostEffectsController::threshold);
        f("intensity", &PostEffectsController::intensity);
        f("blurSize", &PostEffectsController::blurSize);
        f("blurIterations", &PostEffectsController::blurIterations);
        f("bloomColor", &PostEffectsController::bloomColor);
        f("bloomColorIntensity", &PostEffectsController::bloomColorIntensity);
        f("center", &PostEffectsController::center);
        f("sharpness", &PostEffectsController::sharpness);
        f("darkness", &PostEffectsController::darkness);
        f("contrast", &PostEffectsController::contrast);
        f("contrastCoeff", &PostEffectsController::contrastCoeff);
        f("edgeBlending", &PostEffectsController::edgeBlending);
        f("distortionScale", &PostEffectsController::distortionScale);
        f("pfxShader", &PostEffectsController::pfxShader);
    }

private:
    void OnStart() override;
    void OnDisable() override;
    void OnRenderImage(Engine::RenderTexture& source, Engine::RenderTexture& destination) override;

    std::unique_ptr<Engine::Material> pfxMaterial;
    TexturePointer externalRenderTexture; // the texture for the next copy; null if none is asked for
};
