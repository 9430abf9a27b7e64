#pragma once
// Lists the objects that a unit holds, so that effects can hide and show them by index. In the game, the component
// removes itself if its list is empty.

#include "engine/scene/Codecs.h"
#include "graphics/cameras/Renderer.h"

class FXPropController final : public Engine::Component
{
public:
    struct FXPropState
    {
        Engine::Handle<Engine::SceneObject> propTransform;
        bool propEnable = true;       // whether it is shown; the renderer follows in the next update
        bool propChildUpdate = false; // whether the renderers below it follow as well

        // The renderers on and below the object. They are found at the first update.
        Engine::Handle<Engine::Renderer> RendererMain;
        std::vector<Engine::Handle<Engine::Renderer>> childRenderer;

        template <class F> static void Fields(F& f)
        {
            f("propTransform", &FXPropState::propTransform);
            f("propEnable", &FXPropState::propEnable);
            f("propChildUpdate", &FXPropState::propChildUpdate);
        }
    };

    std::vector<FXPropState> propList;
    std::vector<bool> storeState;

    FXPropState* Slot(int index) { return index >= 0 && index < std::ssize(propList) ? &propList[index] : nullptr; }
    void RestorePropStates(); // shows all objects again
    void StorePropStates();   // fills storeState with each RendererMain's IsEnabled() that differs from its propEnable

    template <class F> static void Fields(F& f) { f("propList", &FXPropController::propList); }

private:
    void OnCreate() override;
    void OnUpdate() override;
    static Engine::Renderer* RendererThatLags(FXPropState& slot);
};
