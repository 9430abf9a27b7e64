#pragma once
// Bends the picture of a scene as hot air or a shock wave does: by the objects on the distortion layers, whose textures
// are normal maps. Belongs on the PostEffectsController's object. That controller keeps enableDistortion off in this
// game, since distortion would draw the scene's objects twice. A game that wants it calls, after the scene is drawn and
// before the pass BLOOM_VIGNETTE_AND_DISTORTION:
//
//     effects.SetupBloom(source, distortion.SetupDistortion(source));

#include "render/post/PostEffectsController.h"

class Distortion : public Engine::Component
{
public:
    int distortionLayer = 9;
    int distortionAndColorLayer = 10;
    int distortionFraction = 1; // divides the size of the distortion's texture

    void CreateDistortionCamera();
    void DestroyDistortionCamera();

    // Null without distortionCamera. The controller's CheckResources must have returned true.
    PostEffectsController::TexturePointer SetupDistortion(const Engine::RenderTexture& source);

    template <class F> static void Fields(F& f)
    {
        f("distortionLayer", &Distortion::distortionLayer);
        f("distortionAndColorLayer", &Distortion::distortionAndColorLayer);
        f("distortionFraction", &Distortion::distortionFraction);
    }

private:
    void OnUpdate() override;
    void OnDisable() override { DestroyDistortionCamera(); }

    Engine::Handle<Engine::SceneObject> distortionCamera;
};
