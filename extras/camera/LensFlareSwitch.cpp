/*
 * Finds the flares below the main camera's rig and sets them and their separate camera to the same
 * state; a missing manager, rig or flare batch ends the call early.
 */
#include "extras/camera/LensFlareSwitch.h"

#include "camera/SuperCamManager.h"
#include "particles/LensFlare.h"

void SuperCamUtility::ToggleLensFlare(bool active)
{
    const SuperCamController* rig = SuperCamManager::Existing() ? SuperCamManager::Instance().MainCamera() : nullptr;
    auto* flares = rig ? rig->Object().GetBelow<Engine::LensFlareBatch>(Engine::Search::ALL) : nullptr;
    if (!flares)
        return;
    flares->SetEnabled(active);
    // The battle's own camera stays on if it draws the flares itself.
    if (flares->flareCamera && flares->flareCamera.Get() != rig->Cam())
        flares->flareCamera.Get()->SetEnabled(active);
    if (active)
        flares->Refresh();
}
