#pragma once
// The components on the main canvas of the older framework, "UI/MainUI".

#include "canvas/Canvas.h"
#include "canvas/Image.h"

namespace Tzor::Trevane::UI {

// The layers of the canvas "UI/MainUI". The layers of the game's own canvas are in Krel::UI::UILayer.
enum class UILayer
{
    NONE,
    BATTLE,
    SCREEN,
    OVERLAY,
    POPUP,
    DIALOGUE,
    LOADING,
    CRITICAL,
};

enum class ScreenRatio
{
    RATIO_16_9,
    RATIO_4_3,
    RATIO_3_2,
};

// Holds the layers, and handles the back key.
class MainUIController : public Engine::Component
{
public:
    Engine::SceneObject* GetLayer(UILayer layer) const; // null for NONE
    int GetWindowCount(UILayer layer) const;            // all children but the dimmer
    void ToggleCriticalComponents(bool on);
    static bool IgnoreBackButton();

    template <class F> static void Fields(F& f) { f("layers", &MainUIController::layers); }

private:
    void OnUpdate() override;

    std::vector<Engine::Handle<Engine::SceneObject>> layers; // in the order of UILayer, without NONE
};

class DimmerController : public Engine::Component
{
public:
    Engine::SceneObject* DimmerObject() const; // a child of the popup layer; may be null
    void EnableDimmer(bool enable);
    void SetAsLastSibling();
    void SetDimmerOpacity(float opacity);

    template <class F> static void Fields(F& f) { f("dimmer", &DimmerController::dimmer); }

private:
    void OnCreate() override { EnableDimmer(false); }

    Engine::Handle<Engine::Image> dimmer;
};

// Makes the canvas on its object 337 units wide on a tall screen, and 600 high on any other.
class AdjustCanvasScaler : public Engine::Component
{
private:
    void OnCreate() override;
};

} // namespace Tzor::Trevane::UI
