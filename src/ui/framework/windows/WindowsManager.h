#pragma once
// Owns the UI root "Krel/MainUI", and opens every window:
//
//     if (auto* popup = WindowsManager::Open<GuildInfoPopup>("Krel/Guild/GuildInfo", UILayer::POPUP))
//         popup->Init(guild);
//
// The root is made at the first use and lives for the whole run. While it can't be made, because "ui_bundle" isn't
// loaded, the static functions do nothing and give null, 0 or their input. Main thread only.

#include "engine/scene/SceneObject.h"
#include "engine/scene/Singleton.h"
#include "ui/framework/windows/LoadingViewType.h"
#include "ui/framework/windows/UILayer.h"
#include "ui/framework/windows/WindowController.h"

namespace Engine {
class Camera;
class Canvas;
} // namespace Engine

namespace Krel::UI {

class FaderController;
class LoadingLayerController;
class UILayersController;

class WindowsManager : public Engine::Singleton<WindowsManager>
{
public:
    using Callback = std::function<void()>;

    // Makes the root if there is none; null if that fails. Code that runs in every frame uses Existing instead.
    static WindowsManager* Instance();

    // Each call opens another window, named like its path. Null, with an error in the log, if the template is missing
    // or its root is no window. With resourceLoad the path is that of a built-in resource.
    static Engine::SceneObject* Open(std::string_view path, UILayer layer, bool resourceLoad = false);
    template <class T> static T* Open(std::string_view path, UILayer layer, bool resourceLoad = false)
    {
        Engine::SceneObject* window = Open(path, layer, resourceLoad);
        return window ? window->Get<T>() : nullptr;
    }

    // For objects that aren't opened and closed as windows. RemoveFromCanvas destroys them.
    static void AddToCanvas(Engine::SceneObject& object, UILayer layer);
    static void RemoveFromCanvas(Engine::SceneObject& object);

    static void CloseAllOnLayer(UILayer layer);
    static int GetWindowCountForLayer(UILayer layer);
    static Engine::SceneObject* GetLayer(UILayer layer);

    // Hidden layers take no touches, but the objects on them stay active.
    static void ForceToggleLayers(std::initializer_list<UILayer> layers, bool shown);
    static int CanvasSortOrder();
    static void SetCanvasSortOrder(int order);

    // The first T among the components of the layer's children, in drawing order. Null if none has a T.
    template <class T> static T* GetLayerComponent(UILayer layer)
    {
        if (const Engine::SceneObject* container = GetLayer(layer))
            for (int i = 0; i < container->ChildCount(); ++i)
                if (T* found = container->Child(i).Get<T>())
                    return found;
        return nullptr;
    }

    // Calls aren't counted: one HideLoading ends the view. With alwaysShow, the view stays visible when a later one
    // opens.
    static void ShowLoading(LoadingViewType type, bool blockInput = true, bool alwaysShow = false);
    static void HideLoading(LoadingViewType type);

    // FadeOut covers the screen, FadeIn uncovers it; see FaderController. Without a root they call back at once.
    static void FadeOut(Callback callback = {});
    static void FadeIn(Callback callback = {});
    static bool IsFading(); // also while the screen is covered

    static bool MultiTouchEnabled();
    static void SetMultiTouchEnabled(bool enabled);
    static void UpdateDragThreshold(); // adapts it to the density of the screen

    static glm::vec2 ViewSize(); // the size of the canvas, in its units

    // Screen points are pixels; a "UIRect" is in canvas units from the middle of the canvas; "SuperCam" takes a point
    // of the world as the battle's camera sees it.
    static glm::vec3 WorldToUIScreen(const glm::vec3& point);
    static glm::vec3 UIScreenToWorldPoint(const glm::vec3& screenPoint); // a z of 0 means the plane of the canvas
    static glm::vec2 ScreenPointToUIRect(const glm::vec3& screenPoint);
    static glm::vec2 SuperCamToUIRect(const glm::vec3& point);
    static glm::vec3 SuperCamToUICam(const glm::vec3& point);

    // The parts of the root.
    Engine::Camera* UICamera() const;
    Engine::Canvas* UICanvas() const;
    LoadingLayerController* LoadingLayer() const;
    FaderController* Fader() const;

    template <class F> static void Fields(F& f) { f("canvas", &WindowsManager::canvas); }

private:
    static UILayersController* Layers();

    void OnCreate() override;
    void OnUpdate() override;

    Engine::Handle<Engine::Canvas> canvas;
};

} // namespace Krel::UI
