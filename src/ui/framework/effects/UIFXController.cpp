/*
 * Starts, watches and ends one effect through UIFXManager, which holds the effect itself. PlayEC
 * sets isWatching, and OnUpdate then asks the manager until the effect has ended and calls StopEC,
 * which calls the callbacks. Occluders are only scheduled on the way and change in OnLateUpdate.
 * Refresh, called by an event, stops a looping effect under another window and notes in `stopped`
 * that it must start again.
 */
#include "ui/framework/effects/UIFXController.h"

#include "assets/AssetManager.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "fx/FXManager.h"
#include "ui/framework/effects/UIFXManager.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Krel::UI {

static const Engine::ComponentClasses<UIFXController> uiFXControllerClasses;

using Tzor::Trevane::GameEventsConstants;
using Tzor::Trevane::GameEventsManager;

void UIFXController::PlayEC()
{
    if (ecString.empty())
        return;
    // Going through StopEC ends an effect that still plays and calls the callbacks, so nobody
    // waits for an effect that can't start.
    if (!Object().IsActive() || !Listens())
        return StopEC();
    SetOccludingState(true);
    if (UIFXManager* manager = UIFXManager::Instance())
        manager->PlayEC(*this);
    isWatching = isNew = true;
    // Checks at once, so that an effect that couldn't be loaded reports its end within this call.
    OnUpdate();
}

void UIFXController::StopEC()
{
    isWatching = false;
    if (UIFXManager* manager = UIFXManager::Existing())
        manager->StopEC(*this);
    SetOccludingState(false);
    // The list is emptied before the calls, so a callback can register again or restart the effect
    // without being called twice.
    std::exchange(completeActions, {}).Call();
}

void UIFXController::SetOccludingState(bool lifted)
{
    if (!isRenderTexture)
        occluders.Schedule(lifted);
}

bool UIFXController::ECExists(std::string_view id)
{
    return FXManager::Instance().DoesFXExist(id);
}

void UIFXController::OnEnable()
{
    GameEventsManager::Instance().RegisterListener(GameEventsConstants::ON_REFRESH_UIFX,
                                                   {this, &UIFXController::Refresh});
    if (playOnEnable)
        PlayEC();
}

void UIFXController::OnUpdate()
{
    if (isWatching && (!UIFXManager::Existing() || UIFXManager::Existing()->IsECFinished(*this)))
        StopEC();
}

void UIFXController::OnLateUpdate()
{
    occluders.Apply(occludingObjects, fxSortOrder);
    if (std::exchange(isNew, false)) // by now the window knows whether it is the topmost
        HideUnderPopup();
}

void UIFXController::OnDisable()
{
    GameEventsManager::Instance().UnregisterListener(GameEventsConstants::ON_REFRESH_UIFX,
                                                     {this, &UIFXController::Refresh});
    stopped = false;
    StopEC();
    // Carries out the lowering that StopEC has just scheduled, without waiting for a late update.
    OnLateUpdate();
}

// OnDisable is not enough: the effect may have been started while the controller was disabled.
void UIFXController::OnDestroy()
{
    if (UIFXManager* manager = UIFXManager::Existing())
        manager->StopEC(*this);
}

void UIFXController::Refresh()
{
    const auto* window = Object().GetAbove<WindowController>();
    const UIFXManager* manager = UIFXManager::Existing();
    if (isRenderTexture || !window || !manager || !IsActive())
        return;
    if (window->TopMostWindow() && !WindowsManager::IsFading()) {
        if (std::exchange(stopped, false))
            PlayEC();
    } else if (manager->IsECLooping(*this) && !manager->IsECFinished(*this)) {
        stopped = true;
        StopEC();
    } else {
        HideUnderPopup();
    }
}

// Hides a non-looping effect while it plays to its end, since it would show over the popup. Refresh stops looping ones.
void UIFXController::HideUnderPopup()
{
    const auto* window = Object().GetAbove<WindowController>();
    const UIFXManager* manager = UIFXManager::Existing();
    if (!isRenderTexture && window && !window->TopMostWindow() && manager && !manager->IsECLooping(*this) &&
        WindowsManager::GetWindowCountForLayer(UILayer::POPUP) > 0)
        manager->HideEC(*this);
}

} // namespace Krel::UI
