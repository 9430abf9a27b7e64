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
    // Flares that the game's own camera draws have no camera to switch.
    if (flares->flareCamera && flares->flareCamera.Get() != rig->Cam())
        flares->flareCamera.Get()->SetEnabled(active);
    if (active)
        flares->Refresh();
}
