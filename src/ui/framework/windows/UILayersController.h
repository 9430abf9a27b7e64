#pragma once
// On the UI root: the seven layers, and the dimmer under the newest popup or alert. Screens don't call it, but use
// WindowsManager.

#include "canvas/Image.h"
#include "ui/framework/windows/UILayer.h"

#include <array>

namespace Krel::UI {

class WindowController;

using LayerObjects = std::array<Engine::Handle<Engine::SceneObject>, static_cast<size_t>(UILayer::NUM_UILayer)>;

// A component on the UI camera's object that shows a blurred picture of the background in a dimmer. It switches the
// dimmers on and off by itself. Without such a component the dimmers are plain shades.
class IBackgroundBlur
{
public:
    virtual ~IBackgroundBlur() = default;

    virtual void PrepareToBlur(const LayerObjects& layers, int currentLayer, Engine::Image* dimmer, bool inGame) = 0;
    virtual void BlurBackground() = 0;
    virtual void UnBlurBackground() = 0;
};

class UILayersController : public Engine::Component
{
public:
    Engine::SceneObject* GetLayer(UILayer layer) const; // null for a value that is no layer

    // Keeps the object's local placement. Only a window can be topmost or have a dimmer under it.
    void AddToLayer(Engine::SceneObject& object, UILayer layer);
    void RemoveFromLayers(Engine::SceneObject& object); // also destroys it

    void CloseAllOnLayer(UILayer layer);             // also destroys the objects that are no windows
    int GetWindowCountForLayer(UILayer layer) const; // includes those that play their outro
    void RefreshDimmer();

    template <class F> static void Fields(F& f)
    {
        f("layers", &UILayersController::layers);
        f("popupDimmer", &UILayersController::popupDimmer);
        f("criticalDimmer", &UILayersController::criticalDimmer);
        f("blur", &UILayersController::blur);
    }

private:
    struct Config
    {
        Engine::Handle<WindowController> window;
        UILayer layer;
    };

    void OnLateUpdate() override;
    const Config* NewestOn(UILayer layer) const;
    void ShowDimmer(const Config* front);
    bool IsValidObject(const Engine::SceneObject& object) const;

    std::vector<Engine::Handle<Engine::SceneObject>> layers; // in the order of UILayer
    Engine::Handle<Engine::Image> popupDimmer;               // each dimmer is a child of its layer
    Engine::Handle<Engine::Image> criticalDimmer;
    Engine::Handle<IBackgroundBlur> blur;

    std::vector<Config> orderedConfigs; // oldest first
    bool sendEvent = false;
    bool wasFading = false;
};

} // namespace Krel::UI
