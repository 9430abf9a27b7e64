/*
 * Makes a new pointer for each request and gives the reply a weak one as its ticket, which expires
 * with the next Begin, a Cancel or the end of this object.
 */
#include "ui/framework/windows/ServerRequest.h"

#include "ui/framework/windows/LoadingLayerController.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Krel::UI {

std::weak_ptr<void> ServerRequest::Begin()
{
    const WindowsManager* manager = view ? WindowsManager::Instance() : nullptr;
    LoadingLayerController* loading = manager ? manager->LoadingLayer() : nullptr;
    // The outer pointer is set even without a view, for IsWaiting. The new hold is taken before
    // the old one is dropped.
    waiting = std::make_shared<std::shared_ptr<void>>(loading ? loading->Hold(*view) : nullptr);
    return waiting;
}

void ServerRequest::Cancel()
{
    waiting = nullptr;
    const WindowsManager* manager = WindowsManager::Existing();
    if (LoadingLayerController* loading = manager ? manager->LoadingLayer() : nullptr)
        loading->HideReleased();
}

bool ServerRequest::Finish()
{
    Cancel();
    return owner && owner.Get()->Listens();
}

} // namespace Krel::UI
