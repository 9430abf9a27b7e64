/*
 * Stores a hold from the loading layer in a slot common to all copies, which stays null without a
 * manager or layer.
 */
#include "ui/framework/windows/HeldView.h"

#include "ui/framework/windows/LoadingLayerController.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Krel::UI {

namespace {

LoadingLayerController* LoadingLayer()
{
    const WindowsManager* manager = WindowsManager::Existing();
    return manager ? manager->LoadingLayer() : nullptr;
}

} // namespace

HeldView::HeldView(LoadingViewType type)
{
    if (LoadingLayerController* layer = LoadingLayer())
        *hold = layer->Hold(type);
}

void HeldView::Release() const
{
    // The hold must be dropped first, since HideReleased looks for holds that have expired.
    hold->reset();
    if (LoadingLayerController* layer = LoadingLayer())
        layer->HideReleased();
}

} // namespace Krel::UI
