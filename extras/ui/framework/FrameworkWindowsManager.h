#pragma once
// The window manager of the older framework, for windows that were written for it; this game's screens use
// Krel::UI::WindowsManager. Each world has one. SetUp finds or makes its canvas. Before that, functions that need the
// canvas do nothing. ShowThrobber shows the game's own loading view, LoadingViewType::SERVER. Callbacks may be empty.

#include "extras/ui/framework/MainUIController.h"

namespace Tzor::Trevane::UI {

class FaderController;
class ThrobberController;
class WindowController;

class WindowsManager : public Engine::Tracked
{
public:
    using Callback = std::function<void()>;

    static WindowsManager& Instance();

    void SetUp(); // uses the scene's "MainUICanvas", or makes one from the template "UI/MainUI"

    // One window for each path: an open one is returned again. Null if the template is missing.
    Engine::SceneObject* OpenWindow(const std::string& path, UILayer layer);
    void OpenWindowAsync(const std::string& path, std::function<void(Engine::SceneObject*)> callback, UILayer layer);
    void AddToCanvas(Engine::SceneObject& object, UILayer layer);
    void CloseAllWindows(UILayer layer);
    void OnWindowClosed();

    int ActiveWindows() const;
    int ActiveWindows(UILayer layer) const;
    bool IsWindowOpen(const std::string& path) const { return FindWindow(path) != nullptr; }

    // Shows or hides the layers from SCREEN to DIALOGUE, except for `ignoreLayer`.
    void ForceToggleLayers(bool toggle, UILayer ignoreLayer = UILayer::NONE);

    // The key is ignored.
    static void ShowThrobber(std::string_view key, bool blockInput);
    static void HideThrobber(std::string_view key, bool blockInput);
    void ToggleInputBlock(bool on);
    bool BlockingInput() const;
    ThrobberController* ThrobberControl() const; // null before SetUp

    void FadeOut(bool hasThrobber, Callback callback);
    void FadeIn(std::function<void(bool isLast)> callback);
    void FadeOutToLoadingView(Callback callback, const std::string& path, bool showLoadingView);
    void FadeInFromLoadingView(Callback callback);
    void ShowLoadingView(const std::string& path = {});
    void HideLoadingView();
    bool Fading() const;

    static void SendSlowConnectionTelemetry();

    // During the tutorial, this manager's canvas takes no input, and neither does the map of the scene.
    void TriggerTutorial(bool on);
    bool InTutorial() const { return inTutorial; }

    Engine::Canvas* MainCanvas() const;  // null before SetUp
    Engine::Camera* GetUICamera() const; // null before SetUp
    int CanvasSortOrder() const;
    void SetCanvasSortOrder(int order);
    glm::vec3 ScreenToUIPoint(const glm::vec3& pixel) const;
    glm::vec3 SuperCamToUICam(const glm::vec3& point) const;
    float GetScaleFactor() const;
    float GetPlaneDistance() const;
    float GetCamUnit() const;           // the size of a pixel in the world
    ScreenRatio GetScreenRatio() const; // RATIO_4_3 for all screens narrower than 16:9, even upright ones

private:
    struct Config
    {
        Engine::Handle<WindowController> controller;
        UILayer layer;
        std::string path;
    };

    template <class T> T* OnCanvas() const
    {
        return mainCanvas ? mainCanvas.Get()->Object().template Get<T>() : nullptr;
    }
    Engine::SceneObject* GetLayer(UILayer layer) const;
    Engine::SceneObject* FindWindow(const std::string& path) const;
    Engine::SceneObject* Adopt(WindowController& window, const std::string& path, UILayer layer);
    void RefreshDimmer();
    void RemoveLayerObjects(UILayer layer);
    FaderController* InitFader();

    Engine::Handle<Engine::Canvas> mainCanvas;
    std::vector<Config> windows; // oldest first
    Engine::Handle<FaderController> fader;
    Engine::Handle<Engine::SceneObject> loadingView;
    Engine::Handle<Engine::SceneObject> inputBlocker;
    std::string loadingPrefab;
    bool inTutorial = false;
};

} // namespace Tzor::Trevane::UI
