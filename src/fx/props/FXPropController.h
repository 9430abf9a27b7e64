#pragma once
// On a unit: what it holds, for effects to hide and show by index. In the game, one without slots takes itself off.

#include "engine/scene/Codecs.h"
#include "graphics/cameras/Renderer.h"

class FXPropController final : public Engine::Component
{
public:
    struct FXPropState
    {
        Engine::Handle<Engine::SceneObject> propTransform;
        bool propEnable = true;       // its renderer follows in the next update
        bool propChildUpdate = false; // and those below it

        // Found at the first update.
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
    void RestorePropStates(); // shows all again
    void StorePropStates();   // notes how those renderers stand that haven't followed yet

    template <class F> static void Fields(F& f) { f("propList", &FXPropController::propList); }

private:
    void OnCreate() override;
    void OnUpdate() override;
    static Engine::Renderer* RendererThatLags(FXPropState& slot);
};
