/*
 * Checks that a mesh in the distortion layer changes the picture behind it, by comparing a copy
 * taken without the lens with one blitted through the final effect pass.
 */
#include "extras/render/Distortion.h"

#include "../../render/Pictures.h"

using namespace Engine;

using DistortedPictures = Pictures;

TEST_F(DistortedPictures, ALensBendsWhatIsBehindIt)
{
    const auto copy = std::make_shared<RenderTexture>(RenderTextureFormat{.size = SIZE});
    Effects().enableVignette = true;
    Effects().CopyToRenderTexture(copy);
    const Picture shown = Take();
    MeshRenderer& lens = AddMesh("Tzor/Particles/Additive");
    auto& distortion = Camera::Main()->Object().Add<Distortion>();
    // Puts the lens into the layer that the distortion camera is to draw.
    lens.Object().layer = distortion.distortionLayer;
    lens.Object().SetScale({8, 8, 8});
    lens.FirstMaterial()->SetTexture("_MainTex", std::make_shared<Texture>(Picture(1, 1, {255, 128, 200, 255})));
    distortion.CreateDistortionCamera();
    // The distortion is set up first, as its result is an argument for the bloom.
    Effects().SetupBloom(*copy, distortion.SetupDistortion(*copy));
    // Both are set to zero so that the change comes from the lens.
    Effects().darkness = Effects().intensity = 0;
    Effects().SetupVignette();
    RenderTexture bent({.size = SIZE});
    Graphics::Blit(*copy, bent, *Effects().PfxMaterial(), PostEffectsController::BLOOM_VIGNETTE_AND_DISTORTION);
    ExpectChange(shown.Cut({100, 130, 40, 40}), bent.Read().Cut({100, 130, 40, 40}), "within the lens");
    ExpectChange(shown, bent.Read(), "distortion");
}
