#pragma once
// Shows renderers exactly while another one is enabled. Looks once a frame.

#include "engine/scene/Codecs.h"
#include "graphics/cameras/Renderer.h"

class FXVisibilityTracker : public Engine::Component
{
public:
    Engine::Handle<Engine::Renderer> masterRenderer; // without one it does nothing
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

// Added by a track. On an instance that has no bone, the instance's own renderer leads those below it.
class FXAutoVisibilityTracker final : public FXVisibilityTracker
{
public:
    void SetupRenderer(const Engine::SceneObject* parent);
};
