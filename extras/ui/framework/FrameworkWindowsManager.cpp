/*
 * Keeps the list of open windows and derives from it which one is on top, how dark the dimmer is
 * and whether the critical layer is on. Opening goes through FindWindow, a load and Adopt; a
 * closing window reports back through OnWindowClosed; both paths end in RefreshDimmer. The fader
 * and the loading view share the LOADING layer, and their order there decides what covers what.
 * Objects are held by handles that turn empty when their target is gone, so they are tested before
 * use and loaded again when needed.
 */
#include "extras/ui/framework/FrameworkWindowsManager.h"

#include "audio/AudioManager.h"
#include "camera/SuperCamManager.h"
#include "canvas/CanvasGroup.h"
#include "engine/scene/World.h"
#include "extras/ui/framework/FrameworkFaderController.h"
#include "extras/ui/framework/ThrobberController.h"
#include "modes/GameModeManager.h"
#include "net/telemetry/TelemetryManager.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/windows/WindowsManager.h"

#include <algorithm>

namespace Tzor::Trevane::UI {

using Engine::SceneObject;
using GameWindows = Krel::UI::WindowsManager;

namespace {

constexpr char DEFAULT_LOADING_VIEW[] = "UI/LoadingView/LoadingView";

void BringToFront(SceneObject* object)
{
    // The huge index stands for the last place among the siblings, which is drawn on top.
    if (object)
        object->SetSiblingIndex(std::numeric_limits<int>::max());
}

} // namespace

WindowsManager& WindowsManager::Instance()
{
    return Engine::World::Instance().System<WindowsManager>();
}

void WindowsManager::SetUp()
{
    SceneObject* canvas = Engine::World::Instance().Find("MainUICanvas");
    if (SceneObject* root = canvas ? nullptr : UIPrefabsManager::Load("UI/MainUI")) {
        // The canvas made here has to outlive the scene in which SetUp ran, together with the
        // windows on it.
        root->keptAcrossScenes = true;
        canvas = root->Find("MainUICanvas");
    }
    if (!canvas)
        return;
    mainCanvas = canvas->Get<Engine::Canvas>();
    canvas->GetOrAdd<ThrobberController>();
}

SceneObject* WindowsManager::GetLayer(UILayer layer) const
{
    const auto* own = OnCanvas<MainUIController>();
    return own ? own->GetLayer(layer) : nullptr;
}

void WindowsManager::AddToCanvas(SceneObject& object, UILayer layer)
{
    if (SceneObject* container = GetLayer(layer))
        object.SetParent(container, Engine::Placement::LOCAL);
}

// Leaves out windows that play their outro, so that opening the path again makes a new window.
SceneObject* WindowsManager::FindWindow(const std::string& path) const
{
    for (const Config& config : windows)
        if (const WindowController* window = config.controller.Get();
            window && config.path == path && !window->IsClosing())
            return &window->Object();
    return nullptr;
}

SceneObject* WindowsManager::OpenWindow(const std::string& path, UILayer layer)
{
    // An open window is returned as it is: it keeps its old layer and its place among its
    // siblings, and `layer` is ignored.
    if (SceneObject* open = FindWindow(path))
        return open;
    SceneObject* object = UIPrefabsManager::Load(path);
    return object ? Adopt(object->GetOrAdd<WindowController>(), path, layer) : nullptr;
}

// The load happens within this call, so the callback has already run when the function returns. It
// runs after the loading view is released, and gets null if no window could be made.
void WindowsManager::OpenWindowAsync(const std::string& path, std::function<void(SceneObject*)> callback, UILayer layer)
{
    GameWindows::ShowLoading(LoadingViewType::SERVER);
    SceneObject* object = FindWindow(path);
    if (auto* window = object ? nullptr : UIPrefabsManager::Load<WindowController>(path))
        object = Adopt(*window, path, layer);
    GameWindows::HideLoading(LoadingViewType::SERVER);
    if (callback)
        callback(object);
}

SceneObject* WindowsManager::Adopt(WindowController& window, const std::string& path, UILayer layer)
{
    SceneObject& object = window.Object();
    object.name = path;
    // The canvas is the fallback parent. AddToCanvas below moves the window on to its layer, but
    // does nothing if that layer doesn't exist.
    if (Engine::Canvas* canvas = MainCanvas())
        object.SetParent(&canvas->Object(), Engine::Placement::LOCAL);
    window.Init(*this);
    // The window must be in the list before RefreshDimmer, which counts it for the opacity and the
    // topmost flag.
    windows.push_back({&window, layer, path});
    RefreshDimmer();

    AddToCanvas(object, layer);
    // RefreshDimmer has just moved the dimmer to the end of its siblings, so the window is raised
    // after it.
    BringToFront(&object);
    object.SetActive(true);
    // A window opened during a fade must not show above the cover. The loading view is raised
    // last, so it ends up above the fader.
    if (Fading()) {
        BringToFront(&fader.Get()->Object());
        BringToFront(loadingView.Get());
    }
    if (layer == UILayer::POPUP)
        AudioManager::PlayIdFromAudioBank("ui_panel_woosh");
    return &object;
}

void WindowsManager::RefreshDimmer()
{
    // Has to come first, as the loops below use the controllers without testing them.
    std::erase_if(windows, [](const Config& config) { return !config.controller; });
    const Config* front = nullptr;
    float opacity = 0;
    // The opacity is the largest of all windows, while `front` is the newest popup or critical
    // window. With a screen of 0.3, a popup of 0.5 and then a screen of 0.7, the popup is in front
    // and the dimmer shows at 0.7.
    for (const Config& config : windows) {
        opacity = std::max(opacity, config.controller.Get()->dimmerOpacity);
        if (config.layer == UILayer::POPUP || config.layer == UILayer::CRITICAL)
            front = &config;
    }
    // Without a popup or critical window, the newest window is topmost. An empty list never
    // reaches back().
    for (const Config& config : windows)
        config.controller.Get()->topMostWindow = &config == (front ? front : &windows.back());

    if (auto* dimmer = OnCanvas<DimmerController>()) {
        // First the dimmer goes to the end, then the front popup is raised over it, which leaves
        // older popups beneath the dimmer.
        dimmer->SetAsLastSibling();
        dimmer->EnableDimmer(front != nullptr);
        dimmer->SetDimmerOpacity(opacity);
    }
    if (front && front->layer == UILayer::POPUP)
        BringToFront(&front->controller.Get()->Object());
    if (auto* layers = OnCanvas<MainUIController>())
        layers->ToggleCriticalComponents(std::ranges::count(windows, UILayer::CRITICAL, &Config::layer) > 0);
}

void WindowsManager::OnWindowClosed()
{
    RefreshDimmer();
    // The list has just been purged, so its last entry is alive. The window moves only among the
    // siblings in its own layer.
    if (!windows.empty())
        BringToFront(&windows.back().controller.Get()->Object());
}

void WindowsManager::CloseAllWindows(UILayer layer)
{
    // Works on a copy, because a Close without an outro calls OnWindowClosed at once, which erases
    // entries from `windows`. For the same reason the loop tests each handle again.
    std::vector<Config> open = windows;
    std::ranges::reverse(open);
    for (const Config& config : open)
        if (config.layer == layer && config.controller)
            config.controller.Get()->Close();
    // The loading layer is spared because the fader and the loading view live there.
    if (layer != UILayer::NONE && layer != UILayer::BATTLE && layer != UILayer::LOADING)
        RemoveLayerObjects(layer);
}

void WindowsManager::RemoveLayerObjects(UILayer layer)
{
    const auto* dimmer = OnCanvas<DimmerController>();
    const SceneObject* container = dimmer ? GetLayer(layer) : nullptr;
    if (!container)
        return;
    // This also removes objects that came through AddToCanvas and were never in `windows`. The
    // dimmer is a child of the popup layer and has to survive.
    for (SceneObject* child : container->Children())
        if (child != dimmer->DimmerObject())
            child->Destroy();
    RefreshDimmer();
}

int WindowsManager::ActiveWindows() const
{
    // Counts windows that are still playing their outro. The overload below counts the children of
    // a layer instead, so it includes objects that aren't windows.
    return static_cast<int>(
        std::ranges::count_if(windows, [](const Config& config) { return config.controller.Get(); }));
}

int WindowsManager::ActiveWindows(UILayer layer) const
{
    const auto* layers = OnCanvas<MainUIController>();
    return layers ? layers->GetWindowCount(layer) : 0;
}

void WindowsManager::ForceToggleLayers(bool toggle, UILayer ignoreLayer)
{
    for (const UILayer layer : {UILayer::SCREEN, UILayer::OVERLAY, UILayer::POPUP, UILayer::DIALOGUE})
        if (SceneObject* container = layer == ignoreLayer ? nullptr : GetLayer(layer))
            container->SetActive(toggle);
}

void WindowsManager::ShowThrobber(std::string_view, bool blockInput)
{
    GameWindows::ShowLoading(LoadingViewType::SERVER, blockInput);
}

void WindowsManager::HideThrobber(std::string_view, bool)
{
    GameWindows::HideLoading(LoadingViewType::SERVER);
}

void WindowsManager::ToggleInputBlock(bool on)
{
    // Calls aren't counted: a single call with false ends the block, however many calls with true
    // came before.
    if (!inputBlocker && on)
        inputBlocker = UIPrefabsManager::Load("UI/LoadingView/InputBlocker", GetLayer(UILayer::DIALOGUE));
    else if (inputBlocker && !on)
        inputBlocker.Get()->Destroy();
}

bool WindowsManager::BlockingInput() const
{
    return inputBlocker || (ThrobberControl() && ThrobberControl()->BlockingInput());
}

ThrobberController* WindowsManager::ThrobberControl() const
{
    return OnCanvas<ThrobberController>();
}

FaderController* WindowsManager::InitFader()
{
    // Loads the fader on first use, and again if it has been destroyed since. Init hides it until
    // a fade out needs it.
    if (!fader &&
        (fader = UIPrefabsManager::Load<FaderController>("UI/LoadingView/FaderView", GetLayer(UILayer::LOADING))))
        fader.Get()->Init(false);
    return fader.Get();
}

bool WindowsManager::Fading() const
{
    return fader && fader.Get()->Fading();
}

void WindowsManager::FadeOut(bool hasThrobber, Callback callback)
{
    if (FaderController* cover = InitFader())
        cover->FadeOut(hasThrobber, std::move(callback));
    else if (callback)
        callback();
}

void WindowsManager::FadeIn(std::function<void(bool)> callback)
{
    if (FaderController* cover = InitFader())
        cover->FadeIn(std::move(callback));
    else if (callback)
        callback(true);
}

void WindowsManager::FadeOutToLoadingView(Callback callback, const std::string& path, bool showLoadingView)
{
    using State = FaderController::State;
    const FaderController* cover = InitFader();
    // The screen is covered or about to be, so no second fade starts and no loading view is shown.
    // During FADING_OUT the callback therefore runs before the cover is complete.
    if (cover && (cover->FaderState() == State::FADING_OUT || cover->FaderState() == State::FADE_OUT_IDLE))
        return callback ? callback() : void();
    // Comes before the fade, so that the view is the last child when FadeOut puts the fader one
    // place below it.
    if (showLoadingView)
        ShowLoadingView(path);
    FadeOut(true, std::move(callback));
}

void WindowsManager::FadeInFromLoadingView(Callback callback)
{
    const FaderController* cover = InitFader();
    // Only a fully covered screen is uncovered. In other states the callback runs at once, and the
    // loading view stays as it is.
    if (!cover || cover->FaderState() != FaderController::State::FADE_OUT_IDLE)
        return callback ? callback() : void();
    FadeIn([this, callback](bool isLast) {
        // If another fade is still running, the view stays for it.
        if (isLast)
            HideLoadingView();
        if (callback)
            callback();
    });
}

void WindowsManager::ShowLoadingView(const std::string& path)
{
    const std::string wanted = path.empty() ? DEFAULT_LOADING_VIEW : path;
    // A different path discards the old view, and the next step loads the new one. With the same
    // path the view that HideLoadingView switched off is used again.
    if (std::exchange(loadingPrefab, wanted) != wanted && loadingView)
        loadingView.Get()->Destroy();
    if (!loadingView)
        loadingView = UIPrefabsManager::Load(wanted, GetLayer(UILayer::LOADING));
    if (SceneObject* view = loadingView.Get())
        view->SetActive(true);
    BringToFront(loadingView.Get());
}

void WindowsManager::HideLoadingView()
{
    if (SceneObject* view = loadingView.Get())
        view->SetActive(false);
}

void WindowsManager::SendSlowConnectionTelemetry()
{
    const GameModeManager* modes = GameModeManager::Existing();
    Client::TelemetryManager::Instance().Send(
        {.eventType = "slow_connection", .userId = {}, .object = std::string(modes ? modes->CurrentModeName() : "")});
}

void WindowsManager::TriggerTutorial(bool on)
{
    inTutorial = on;
    if (auto* group = OnCanvas<Engine::CanvasGroup>())
        group->blocksHits = !on;
    // The order matters, since only the first object found is switched, even if it has no
    // raycaster.
    for (const char* path : {"HubMap(Clone)/MapCanvas", "MapCanvas", "Quax_Book_Canvas", "TreeGroup(Clone)"})
        if (const SceneObject* map = Engine::World::Instance().Find(path)) {
            if (auto* raycaster = map->Get<Engine::Raycaster>())
                raycaster->SetEnabled(!on);
            return;
        }
}

Engine::Canvas* WindowsManager::MainCanvas() const
{
    return mainCanvas.Get();
}

Engine::Camera* WindowsManager::GetUICamera() const
{
    return mainCanvas ? mainCanvas.Get()->camera.Get() : nullptr;
}

int WindowsManager::CanvasSortOrder() const
{
    return MainCanvas() ? MainCanvas()->SortingOrder() : 0;
}

void WindowsManager::SetCanvasSortOrder(int order)
{
    if (Engine::Canvas* canvas = MainCanvas())
        canvas->SetSortingOrder(order);
}

glm::vec3 WindowsManager::ScreenToUIPoint(const glm::vec3& pixel) const
{
    return MainCanvas() ? MainCanvas()->ScreenToWorld(pixel) : pixel;
}

glm::vec3 WindowsManager::SuperCamToUICam(const glm::vec3& point) const
{
    const Engine::Camera* battle = SuperCamManager::BattleCamera();
    // Goes from the battle's world to a screen pixel, and from there to the canvas's world. The
    // point comes back unchanged if the camera or the canvas is missing.
    return battle && MainCanvas() ? ScreenToUIPoint(battle->WorldToScreenPoint(point)) : point;
}

float WindowsManager::GetScaleFactor() const
{
    return MainCanvas() ? MainCanvas()->ScaleFactor() : 1;
}

float WindowsManager::GetPlaneDistance() const
{
    return MainCanvas() ? MainCanvas()->planeDistance : 0;
}

float WindowsManager::GetCamUnit() const
{
    // Measures the distance between two neighbouring pixels. Without a canvas the pixels aren't
    // converted, and the result is 1.
    return glm::distance(ScreenToUIPoint({0, 0, 0}), ScreenToUIPoint({1, 0, 0}));
}

ScreenRatio WindowsManager::GetScreenRatio() const
{
    const Engine::Rect pixels = MainCanvas() ? MainCanvas()->PixelRect() : Engine::Rect{0, 0, 1, 1};
    // The limit of 1.7 lies just below 16:9. 1920 by 1080 passes, as 1920 is over 1836; 1600 by
    // 1000 doesn't, as 1600 is under 1700. Without a canvas the square fallback gives RATIO_4_3.
    return pixels.width < 1.7f * pixels.height ? ScreenRatio::RATIO_4_3 : ScreenRatio::RATIO_16_9;
}

} // namespace Tzor::Trevane::UI
