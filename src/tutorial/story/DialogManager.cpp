/*
 * Runs one story at a time in a container that is loaded when needed. ShowDialogs passes the lines
 * through Show to the DialogController, HideDialogs starts the fade-out and runs the caller's
 * callback, and OnContainerGone puts back the screen settings that Initialize changed. A story
 * requested during a fade-out is kept in onFade until the old container has been removed.
 */
#include "tutorial/story/DialogManager.h"

#include "assets/AssetManager.h"
#include "camera/SuperCamManager.h"
#include "engine/device/Screen.h"
#include "engine/scene/World.h"
#include "graphics/cameras/Camera.h"
#include "tutorial/story/DialogController.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Dialogs {

using Krel::UI::UILayer;
using Krel::UI::WindowsManager;

static void ShowLayersBehindStory(bool shown)
{
    WindowsManager::ForceToggleLayers({UILayer::SCREEN, UILayer::OVERLAY, UILayer::POPUP}, shown);
}

DialogManager& DialogManager::Instance()
{
    return Engine::World::Instance().System<DialogManager>();
}

void DialogManager::ShowDialogs(const std::vector<const Tzor::Client::Gamedata::DialogueData*>& dialogs,
                                Callback completion, bool manualClose)
{
    // The lines are copied, since a story that has to wait is shown only after this call has
    // returned.
    Lines lines;
    for (const auto* line : dialogs)
        lines.push_back(*line);
    onComplete = std::move(completion);
    if (fading)
        onFade = [=, this] { Show(lines, manualClose); };
    else
        Show(std::move(lines), manualClose);
}

void DialogManager::Show(Lines lines, bool manualClose)
{
    closesManually = manualClose;
    // A container that is still open, such as one kept by manualClose, is used again, so the
    // screen settings aren't saved a second time over the originals.
    if (!dialogController)
        Initialize();
    // If the container couldn't be loaded, HideDialogs still runs the callback, so the caller
    // isn't left waiting.
    if (dialogController)
        dialogController.Get()->Show(std::move(lines));
    else
        HideDialogs();
}

void DialogManager::Initialize()
{
    if (auto* assets = Tzor::AssetManager::Existing())
        assets->LoadBundleNow("dialog_bundle"); // it holds only templates, of a few bytes each
    dialogController =
        UIPrefabsManager::Load<DialogController>("UI/DialogContainer", WindowsManager::GetLayer(UILayer::DIALOGUE));
    if (!dialogController)
        return;

    keptAwake = std::exchange(Engine::Screen::keepAwake, false);
    ShowLayersBehindStory(false);
    originalSortOrder = WindowsManager::CanvasSortOrder();
    WindowsManager::SetCanvasSortOrder(0);

    const SuperCamManager* cameras = SuperCamManager::Existing();
    const SuperCamController* rig = cameras ? cameras->MainCamera() : nullptr;
    auto* camera = rig ? rig->Object().GetBelow<Engine::Camera>() : nullptr;
    // Only a camera found switched on is remembered, so one that was already off isn't switched on
    // at the end.
    if (camera && camera->IsEnabled() && dialogController.Get()->HasBackground()) {
        camera->SetEnabled(false);
        superCamera = camera;
    }
}

void DialogManager::HideDialogs()
{
    onFade = nullptr;
    if (!closesManually)
        ManualHideDialogs();
    // The callback leaves the member before it runs, so it can itself start another story, which
    // sets onComplete anew.
    if (const Callback completion = std::exchange(onComplete, nullptr))
        completion();
}

// The screens behind the story are shown again at once, so that the story fades out over them.
void DialogManager::ManualHideDialogs()
{
    // The flag is set only if there is a container, and a second call during the fade-out does
    // nothing.
    if (!dialogController || std::exchange(fading, true))
        return;
    ShowLayersBehindStory(true);
    if (superCamera)
        superCamera.Get()->SetEnabled(true);
    dialogController.Get()->FadeOut([this] {
        // Taken before the removal, because OnContainerGone clears onFade.
        const Callback waiting = std::exchange(onFade, nullptr);
        WindowsManager::RemoveFromCanvas(dialogController.Get()->Object());
        if (waiting)
            waiting();
    });
}

void DialogManager::OnContainerGone()
{
    dialogController = nullptr;
    onFade = nullptr;
    closesManually = fading = false;
    Engine::Screen::keepAwake = keptAwake;
    // The camera is still off here if the container goes without a fade-out.
    if (const auto camera = std::exchange(superCamera, nullptr))
        camera.Get()->SetEnabled(true);
    if (WindowsManager::Existing()) {
        ShowLayersBehindStory(true);
        WindowsManager::SetCanvasSortOrder(originalSortOrder);
    }
}

} // namespace Dialogs
