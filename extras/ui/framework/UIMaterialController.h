#pragma once
// Greys and tints all images that it finds on and below its object at its start. A change of its fields shows in the
// next frame. It overwrites the images' own colours, so this game uses CanvasGroup::SetGrey instead.

#include "canvas/Image.h"

class UIMaterialController : public Engine::Component
{
public:
    using Images = std::vector<Engine::Handle<Engine::Image>>;

    float desaturation = 0; // above 0, the images lose all colour
    float brightness = 0;   // has no effect itself; a change only applies the other fields again
    Engine::Color tint;
    Engine::AssetRef<Engine::Material> desatMaterial;
    Engine::AssetRef<Engine::Material> regularMaterial;

    void RegisterCanvasRenderers(const Images& added);
    void UnRegisterCanvasRenderers(const Images& removed);
    void ForceUpdate() { forceUpdate = true; }

    static bool SkipComponent(const Engine::SceneObject& object); // an object with a Label is skipped
    static Images ImagesBelow(const Engine::SceneObject& object); // also inactive ones; none that SkipComponent skips

    template <class F> static void Fields(F& f)
    {
        f("desaturation", &UIMaterialController::desaturation);
        f("brightness", &UIMaterialController::brightness);
        f("tint", &UIMaterialController::tint);
        f("desatMaterial", &UIMaterialController::desatMaterial);
        f("regularMaterial", &UIMaterialController::regularMaterial);
    }

private:
    void OnStart() override;
    void OnUpdate() override;

    Images images;
    std::tuple<float, float, Engine::Color> applied{0, 0, {}};
    bool forceUpdate = false;
};

// Registers the images on and below its object with the controller above it, for objects that are added after the
// controller has started.
class UIMaterialConnector : public Engine::Component
{
public:
    void RegisterSelf();
    void UnRegisterSelf();

private:
    void OnStart() override;
    void OnEnable() override { AskForUpdate(); }
    void OnDisable() override { AskForUpdate(); }
    void OnDestroy() override { UnRegisterSelf(); }
    void AskForUpdate();

    UIMaterialController::Images images;
    Engine::Handle<UIMaterialController> controller;
};
