#pragma once
// Shows a list of renderers only while another renderer, the master, is enabled. It checks once in each frame.

#include "engine/scene/Codecs.h"
#include "graphics/cameras/Renderer.h"

class FXVisibilityTracker : public Engine::Component
{
public:
    Engine::Handle<Engine::Renderer> masterRenderer; // if there is none, nothing happens
    Engine::Handle<Engine::Renderer> renderer;
    std::vector<Engine::Handle<Engine::Renderer>> childRenderers;

    template <class F> static void Fields(F& f)
    {
        f("masterRenderer", &FXVisibilityTracker::masterRenderer);
        f("renderer", &FXVisibilityTracker::renderer);
        f("childRenderers", &FXVisibilityTracker::childRenderers);
    }

private:
    void OnUpdate() override;
};

// On a track's instance: shows the renderers below it only while its own renderer is enabled. Does nothing if the track
// has a bone.
class FXAutoVisibilityTracker final : public FXVisibilityTracker
{
public:
    void SetupRenderer(const Engine::SceneObject* parent);
};
