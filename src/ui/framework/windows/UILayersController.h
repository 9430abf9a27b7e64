#pragma once
// The component on the UI root that has the seven layers, and puts a dimmer under the newest popup or alert. Screens
// use WindowsManager instead.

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
    Engine::SceneObject* GetLayer(UILayer layer) const; // null if there is no such layer

    // Keeps the object's local placement. Only a window can be topmost or have a dimmer under it.
    void AddToLayer(Engine::SceneObject& object, UILayer layer);
    void RemoveFromLayers(Engine::SceneObject& object); // also destroys it

    void CloseAllOnLayer(UILayer layer);             // also destroys objects that aren't windows
    int GetWindowCountForLayer(UILayer layer) const; // includes windows that are closing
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
