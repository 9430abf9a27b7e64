/*
 * Keeps the loading layer's hold in a slot that all copies share; without a manager or layer the
 * slot stays null.
 */
#include "ui/framework/windows/HeldLoadingView.h"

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

HeldLoadingView::HeldLoadingView(LoadingViewType type)
{
    if (LoadingLayerController* layer = LoadingLayer())
        *hold = layer->Hold(type);
}

void HeldLoadingView::Release() const
{
    // This only lets the hold expire; HideReleased then closes the view without waiting for the
    // layer's late update.
    hold->reset();
    if (LoadingLayerController* layer = LoadingLayer())
        layer->HideReleased();
}

} // namespace Krel::UI
