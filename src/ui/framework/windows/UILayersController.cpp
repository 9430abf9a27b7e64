/*
 * Lists the windows in the order in which they were added, and derives from that which is topmost
 * and where the dimmer goes. Adding or removing a window leads to RefreshDimmer, which drops dead
 * entries, marks the topmost window and passes the front one to ShowDimmer. OnLateUpdate catches
 * windows that went away by other means, and sends the refresh event at most once per call,
 * however many changes asked for it.
 */
#include "ui/framework/windows/UILayersController.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/Neighbour.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "net/neighbours/IBattle.h"
#include "ui/framework/windows/WindowController.h"
#include "ui/framework/windows/WindowsManager.h"
#include "json/Find.h"

#include <algorithm>

namespace Krel::UI {

using Engine::SceneObject;

static const Engine::ComponentClasses<UILayersController> layersClasses;

SceneObject* UILayersController::GetLayer(UILayer layer) const
{
    const auto index = static_cast<size_t>(layer);
    return index < layers.size() ? layers[index].Get() : nullptr;
}

void UILayersController::AddToLayer(SceneObject& object, UILayer layer)
{
    object.SetParent(GetLayer(layer), Engine::Placement::LOCAL);
    if (auto* window = object.Get<WindowController>()) {
        // A window that is added again gives up its old entry and counts as the newest.
        std::erase_if(orderedConfigs, [&](const Config& config) { return config.window.Get() == window; });
        orderedConfigs.push_back({window, layer});
        RefreshDimmer();
    }
}

void UILayersController::RemoveFromLayers(SceneObject& object)
{
    // Asked before Destroy, while the object still has its components.
    const bool isWindow = object.Get<WindowController>() != nullptr;
    object.Destroy();
    if (isWindow)
        RefreshDimmer();
}

void UILayersController::CloseAllOnLayer(UILayer layer)
{
    const SceneObject* container = GetLayer(layer);
    if (!container)
        return;
    // A copy, because closing windows can change the container's own list. Reversed, so that the
    // last child goes first.
    std::vector<SceneObject*> children = container->Children();
    std::ranges::reverse(children);
    for (SceneObject* child : children) {
        if (!child->Listens()) // the object was destroyed together with an earlier one
            continue;
        if (auto* window = child->Get<WindowController>())
            window->Close();
        else if (IsValidObject(*child))
            RemoveFromLayers(*child);
    }
}

int UILayersController::GetWindowCountForLayer(UILayer layer) const
{
    const SceneObject* container = GetLayer(layer);
    const auto isWindow = [](const SceneObject* child) { return child->Get<WindowController>() != nullptr; };
    return container ? static_cast<int>(std::ranges::count_if(container->Children(), isWindow)) : 0;
}

bool UILayersController::IsValidObject(const SceneObject& object) const
{
    const auto* image = object.Get<Engine::Image>();
    // Without the test for null, an object that has no image would equal a dimmer that isn't set,
    // and CloseAllOnLayer would spare it.
    return !image || (image != popupDimmer.Get() && image != criticalDimmer.Get());
}

const UILayersController::Config* UILayersController::NewestOn(UILayer layer) const
{
    const auto newest = std::find_if(orderedConfigs.rbegin(), orderedConfigs.rend(),
                                     [&](const Config& config) { return config.layer == layer; });
    // Points into orderedConfigs, so it is valid only until that list changes.
    return newest == orderedConfigs.rend() ? nullptr : &*newest;
}

void UILayersController::RefreshDimmer()
{
    // Must come first: the code below uses the handles unchecked, and erasing later would
    // invalidate `front`.
    std::erase_if(orderedConfigs, [](const Config& config) { return !config.window; });
    const Config* front = NewestOn(UILayer::CRITICAL);
    if (!front)
        front = NewestOn(UILayer::POPUP);

    // Exactly one window gets true. With A on SCREEN, B on POPUP and then C on SCREEN, it is B;
    // without B, it is C. back() is reached only inside the loop, so not for an empty list.
    for (const Config& config : orderedConfigs)
        config.window.Get()->topMostWindow = &config == (front ? front : &orderedConfigs.back());
    ShowDimmer(front);
    sendEvent = true;
}

// Puts the dimmer right under the window `front`. If that is null, hides both dimmers.
void UILayersController::ShowDimmer(const Config* front)
{
    const bool isCritical = front && front->layer == UILayer::CRITICAL;
    Engine::Image* dimmer = !front ? nullptr : isCritical ? criticalDimmer.Get() : popupDimmer.Get();
    if (dimmer) {
        constexpr int LAST = std::numeric_limits<int>::max();
        // The order of the two moves matters: with front A, the children dimmer, A, B become A, B,
        // dimmer and then B, dimmer, A.
        dimmer->Object().SetSiblingIndex(LAST);
        front->window.Get()->Object().SetSiblingIndex(LAST);
    }

    IBackgroundBlur* blurring = blur.Get();
    // With a blur component, only a dimmer that isn't in use is switched off here; the other is
    // left to the component.
    for (Engine::Image* each : {popupDimmer.Get(), criticalDimmer.Get()})
        if (each && (each != dimmer || !blurring))
            each->Object().SetActive(each == dimmer);
    if (!blurring)
        return;
    if (!front)
        return blurring->UnBlurBackground();

    LayerObjects all;
    // If fewer than seven layers are set, the remaining handles stay empty.
    std::copy_n(layers.begin(), std::min(layers.size(), all.size()), all.begin());
    const bool inGame = !isCritical && Tzor::Client::Neighbour<Tzor::Client::IBattle>().IsRunning();
    blurring->PrepareToBlur(all, static_cast<int>(front->layer), dimmer, inGame);
    blurring->BlurBackground();
}

void UILayersController::OnLateUpdate()
{
    // A window that was destroyed without Close, or hidden during its outro, mustn't leave its dimmer behind.
    for (size_t i = 0; i < orderedConfigs.size(); ++i) {
        // Goes by index, because RefreshDimmer erases entries during the loop, which would
        // invalidate iterators.
        WindowController* window = orderedConfigs[i].window.Get();
        if (!window)
            RefreshDimmer();
        else if (window->IsClosing() && !window->Object().IsActive())
            window->FinishClosing();
    }

    // Looping effects pause during a fade, and must be told when it is over, even if no window opens or closes then.
    const bool isFading = WindowsManager::IsFading();
    // The right side is true only on the update that finds the fade over; `|=` keeps a request
    // that RefreshDimmer has made.
    sendEvent |= std::exchange(wasFading, isFading) && !isFading;
    if (std::exchange(sendEvent, false))
        Tzor::Trevane::GameEventsManager::Instance().BroadcastMessage(
            Tzor::Trevane::GameEventsConstants::ON_REFRESH_UIFX);
}

} // namespace Krel::UI
