/*
 * Makes controllers in two ways: Make gives one that the test plays itself, and ThroughTexture one
 * that already plays through a texture. What became of them is asked of the one UIFXManager by
 * GroupHeights and Plays.
 */
#pragma once
// For tests of effects on the SCREEN layer. They play as in the running game, not as in a tool (Setup::fromMenu).

#include "../windows/WindowScene.h"
#include "foundation/Setup.h"
#include "ui/framework/effects/UIFXManager.h"

struct ScreenEffects : WindowScene
{
    static constexpr const char* BURST = "ec_ui_burst_default";
    static constexpr const char* LOOPING = "ec_ui_glow_default";

    // Set before the constructor's body runs, and put back by the destructor, because the flag is
    // shared by all tests of the program.
    const bool wasFromMenu = std::exchange(Setup::fromMenu, true);
    Engine::SceneObject& screen = *Windows::GetLayer(UILayer::SCREEN);

    // Loaded before the test begins, so that its first play doesn't have to wait for the effects.
    ScreenEffects() { Tzor::AssetManager::Instance().LoadBundleNow("fx_bundle"); }
    ~ScreenEffects() override { Setup::fromMenu = wasFromMenu; }

    template <class T> T& Make(Engine::SceneObject& parent, const char* effect = "")
    {
        Engine::SceneObject& object = world.Create("Effect", &parent);
        object.Add<Engine::RectTransform>();
        T& controller = object.Add<T>();
        controller.ecString = effect;
        // The effect hangs below the controller's own object, so it moves and ends with it.
        controller.ecParent = &object;
        return controller;
    }

    Krel::UI::UIFXController& ThroughTexture(const char* effect, float resolution)
    {
        auto& controller = Make<Krel::UI::UIFXController>(screen, effect);
        controller.isRenderTexture = true;
        controller.textureResolution = glm::vec2(resolution);
        // Comes last, after the fields that decide how the effect is played.
        controller.PlayEC();
        return controller;
    }

    static std::vector<float> GroupHeights()
    {
        // Left in the order of the objects and not sorted, so a test can also see which group came
        // later.
        std::vector<float> heights;
        for (const auto* group : Krel::UI::UIFXManager::Instance()->Object().GetAllBelow<Krel::UI::UIFXGroup>())
            heights.push_back(group->Object().Position().y);
        return heights;
    }

    static bool Plays(const Krel::UI::UIFXController& controller)
    {
        return !Krel::UI::UIFXManager::Instance()->IsECFinished(controller);
    }
};
