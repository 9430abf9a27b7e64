#pragma once
// For tracks that only some devices can afford.

#include "foundation/Setup.h"
#include "fx/effects/FXTrack.h"
#include "render/profiles/RenderProfileManager.h"

#include <functional>

// Makes the track active exactly if the device's profile allows it. `allows` is a member of RenderProfile, or a
// function that takes one. Without a profile, and outside the game, the track stays as it is.
template <class Allows> void GateByProfile(FXTrack& track, const Allows& allows)
{
    if (const RenderProfile* profile = Setup::fromMenu ? RenderProfileManager::GetActiveProfile() : nullptr)
        track.isActive = std::invoke(allows, *profile);
}
