/*
 * Keeps one UI root alive and routes static calls to its parts: the layers, the loading view, the
 * fader and the canvas. Calls that show or ask for something mostly go through Instance, which
 * loads the root when it is missing, while calls that remove, hide or close go through Existing,
 * so that they don't create a root just to find nothing on it. Open ties a window to its layer and
 * to RemoveFromCanvas, which ends it. The rest turns the back key into an event and converts
 * points between the battle's camera, the screen and the canvas.
 */
#include "ui/framework/windows/WindowsManager.h"

#include "camera/SuperCamManager.h"
#include "canvas/Canvas.h"
#include "canvas/pointer/EventSystem.h"
#include "canvas/text/Keyboard.h"
#include "engine/device/Input.h"
#include "engine/device/Screen.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "graphics/cameras/Camera.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/windows/FaderController.h"
#include "ui/framework/windows/LoadingLayerController.h"
#include "ui/framework/windows/UILayersController.h"

namespace Krel::UI {

using Engine::SceneObject;

static const Engine::ComponentClasses<WindowsManager> windowsManagerClasses;

namespace {

constexpr char ROOT_TEMPLATE[] = "Krel/MainUI";
constexpr int BASE_DRAG_THRESHOLD = 10; // pixels
constexpr float BASE_DPI = 160;

// Can load the root as a side effect, since it asks Instance. Null means that there is no root, no
// canvas or no camera on the canvas.
Engine::Camera* RootCamera()
{
    const WindowsManager* manager = WindowsManager::Instance();
    return manager ? manager->UICamera() : nullptr;
}

template <class T> T* RootPart()
{
    const WindowsManager* manager = WindowsManager::Instance();
    return manager ? manager->Object().Get<T>() : nullptr;
}

} // namespace

WindowsManager* WindowsManager::Instance()
{
    // Existing is asked again after the load, so a failed load gives null here and is tried again
    // at the next call.
    if (!Existing())
        UIPrefabsManager::Load<WindowsManager>(ROOT_TEMPLATE);
    return Existing();
}

void WindowsManager::OnCreate()
{
    Object().name = "MainUI";
    Object().keptAcrossScenes = true;
    SetMultiTouchEnabled(false);
    UpdateDragThreshold();
}

Engine::Canvas* WindowsManager::UICanvas() const
{
    return canvas.Get();
}

Engine::Camera* WindowsManager::UICamera() const
{
    return canvas ? canvas.Get()->camera.Get() : nullptr;
}

LoadingLayerController* WindowsManager::LoadingLayer() const
{
    return Object().Get<LoadingLayerController>();
}

FaderController* WindowsManager::Fader() const
{
    return Object().Get<FaderController>();
}

UILayersController* WindowsManager::Layers()
{
    return RootPart<UILayersController>();
}

SceneObject* WindowsManager::Open(std::string_view path, UILayer layer, bool resourceLoad)
{
    UILayersController* layers = Layers();
    if (!layers)
        return nullptr;
    auto* window =
        UIPrefabsManager::Load<WindowController>(path, layers->GetLayer(layer), {.resourceLoad = resourceLoad});
    if (!window) {
        Engine::LogError("the window {} can't be opened", path);
        return nullptr;
    }

    window->Object().name = path;
    layers->AddToLayer(window->Object(), layer);
    // Init comes after AddToLayer, so the window is already on its layer when it learns how to
    // leave it. The callback captures nothing and finds the layers anew when the window closes.
    window->Init([](WindowController& closed) { RemoveFromCanvas(closed.Object()); }, layer);
    return &window->Object();
}

void WindowsManager::ForceToggleLayers(std::initializer_list<UILayer> layers, bool shown)
{
    for (const UILayer layer : layers) {
        SceneObject* container = GetLayer(layer);
        // A layer is hidden by a disabled canvas of its own. Showing it destroys that canvas
        // instead of enabling it, so the layer belongs to the root's canvas again. Hiding twice
        // reuses the same canvas, and showing a layer that has none does nothing.
        if (container && !shown)
            container->GetOrAdd<Engine::Canvas>().SetEnabled(false);
        else if (auto* veil = container ? container->Get<Engine::Canvas>() : nullptr)
            veil->Destroy();
    }
}

int WindowsManager::CanvasSortOrder()
{
    const Engine::Canvas* root = Instance() ? Instance()->UICanvas() : nullptr;
    return root ? root->SortingOrder() : 0;
}

void WindowsManager::SetCanvasSortOrder(int order)
{
    if (Engine::Canvas* root = Instance() ? Instance()->UICanvas() : nullptr)
        root->SetSortingOrder(order);
}

void WindowsManager::AddToCanvas(SceneObject& object, UILayer layer)
{
    if (UILayersController* layers = Layers())
        layers->AddToLayer(object, layer);
}

// Components call this from OnDestroy while the world ends, when Instance() would make a new root.
void WindowsManager::RemoveFromCanvas(SceneObject& object)
{
    if (UILayersController* layers = Existing() ? Layers() : nullptr)
        layers->RemoveFromLayers(object);
}

void WindowsManager::CloseAllOnLayer(UILayer layer)
{
    if (UILayersController* layers = Existing() ? Layers() : nullptr)
        layers->CloseAllOnLayer(layer);
}

int WindowsManager::GetWindowCountForLayer(UILayer layer)
{
    const UILayersController* layers = Layers();
    return layers ? layers->GetWindowCountForLayer(layer) : 0;
}

SceneObject* WindowsManager::GetLayer(UILayer layer)
{
    const UILayersController* layers = Layers();
    return layers ? layers->GetLayer(layer) : nullptr;
}

void WindowsManager::ShowLoading(LoadingViewType type, bool blockInput, bool alwaysShow)
{
    if (auto* loading = RootPart<LoadingLayerController>())
        loading->ShowLoading(type, blockInput, alwaysShow);
}

void WindowsManager::HideLoading(LoadingViewType type)
{
    // Without a root no view can be open, so none is loaded just to hide something.
    if (LoadingLayerController* loading = Existing() ? Existing()->LoadingLayer() : nullptr)
        loading->HideLoading(type);
}

void WindowsManager::FadeOut(Callback callback)
{
    // Without a fader the callback runs at once, so that a caller who continues in it doesn't get
    // stuck.
    if (auto* fader = RootPart<FaderController>())
        fader->FadeOut(std::move(callback));
    else if (callback)
        callback();
}

void WindowsManager::FadeIn(Callback callback)
{
    if (auto* fader = RootPart<FaderController>())
        fader->FadeIn(std::move(callback));
    else if (callback)
        callback();
}

bool WindowsManager::IsFading()
{
    const FaderController* fader = Existing() ? Existing()->Fader() : nullptr;
    return fader && fader->CurrentState() != FaderController::FaderState::IDLE;
}

void WindowsManager::OnUpdate()
{
    // The back key counts on release, and not when the keyboard has used it or the screen is
    // fading or covered.
    if (!Engine::Input::WasKeyReleased(Engine::Key::ESCAPE) || Engine::Keyboard::HasTakenBackKey() || IsFading())
        return;
    // While a loading view is up the press is dropped, not kept for later.
    if (const LoadingLayerController* loading = LoadingLayer();
        loading && (loading->Showing() || loading->HasAnyView()))
        return;
    Tzor::Trevane::GameEventsManager::Instance().BroadcastMessage(
        Tzor::Trevane::GameEventsConstants::BACK_BUTTON_PRESSED);
}

bool WindowsManager::MultiTouchEnabled()
{
    return Engine::EventSystem::Instance().multiTouch;
}

void WindowsManager::SetMultiTouchEnabled(bool enabled)
{
    Engine::EventSystem::Instance().multiTouch = enabled;
}

void WindowsManager::UpdateDragThreshold()
{
    // Scales the threshold with the density so that a drag needs about the same finger movement on
    // each screen: 320 dpi gives 10 * 320 / 160 = 20 pixels. At 120 dpi the result would be 7, so
    // the maximum keeps it at 10, which also covers a density of 0.
    Engine::EventSystem::Instance().dragThreshold =
        std::max(BASE_DRAG_THRESHOLD, static_cast<int>(BASE_DRAG_THRESHOLD * Engine::Screen::dpi / BASE_DPI));
}

glm::vec2 WindowsManager::ViewSize()
{
    const WindowsManager* manager = Instance();
    return manager && manager->canvas ? manager->UICanvas()->Size() : glm::vec2(0);
}

glm::vec3 WindowsManager::WorldToUIScreen(const glm::vec3& point)
{
    const Engine::Camera* camera = RootCamera();
    return camera ? camera->WorldToScreenPoint(point) : point;
}

glm::vec3 WindowsManager::UIScreenToWorldPoint(const glm::vec3& screenPoint)
{
    const Engine::Camera* camera = RootCamera();
    if (!camera)
        return screenPoint;
    // The canvas can be used unchecked here, because RootCamera has just found its camera through
    // it.
    const float distance = screenPoint.z == 0 ? Existing()->UICanvas()->planeDistance : screenPoint.z;
    return camera->ScreenToWorldPoint({screenPoint.x, screenPoint.y, distance});
}

glm::vec2 WindowsManager::ScreenPointToUIRect(const glm::vec3& screenPoint)
{
    const Engine::Camera* camera = RootCamera();
    // Viewport points run from 0 to 1 across the view, so subtracting 0.5 moves the origin to the
    // middle. On a canvas of 1000 by 600, the viewport point (0.75, 0.5) becomes (250, 0).
    return camera ? (glm::vec2(camera->ScreenToViewportPoint(screenPoint)) - 0.5f) * ViewSize()
                  : glm::vec2(screenPoint);
}

glm::vec2 WindowsManager::SuperCamToUIRect(const glm::vec3& point)
{
    const Engine::Camera* battle = SuperCamManager::BattleCamera();
    // The point goes from the battle's world to screen pixels and from there to canvas units. If
    // either camera is missing, its x and y come back unconverted.
    return battle && RootCamera() ? ScreenPointToUIRect(battle->WorldToScreenPoint(point)) : glm::vec2(point);
}

glm::vec3 WindowsManager::SuperCamToUICam(const glm::vec3& point)
{
    const Engine::Camera* battle = SuperCamManager::BattleCamera();
    // The depth seen by the battle's camera is replaced with 0, which UIScreenToWorldPoint reads
    // as the plane of the canvas. Keeping it would place the result at the battle's distance from
    // the UI camera.
    return battle && RootCamera() ? UIScreenToWorldPoint({glm::vec2(battle->WorldToScreenPoint(point)), 0}) : point;
}

} // namespace Krel::UI
