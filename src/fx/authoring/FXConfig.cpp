/*
 * Keeps a list of settings for each track class, filled from the registered component classes and
 * searched by class name.
 */
#include "fx/authoring/FXConfig.h"

#include "engine/scene/ComponentClass.h"
#include "fx/effects/FXTrack.h"

using namespace Engine;

static const ComponentClasses<FXConfig> configClass;

void FXConfig::BuildTrackList()
{
    // Entries that exist are kept with their textures. To learn whether a class is a track, a
    // temporary instance is made and cast.
    for (const ComponentClass* candidate : ComponentClass::All())
        if (!DoesTrackExist(candidate->name) && dynamic_cast<FXTrack*>(candidate->create().get()))
            trackInfo.push_back({.track_Id = candidate->name});
}

// The result points into trackInfo, so don't keep it while entries are added.
const FXConfig::TrackConfig* FXConfig::Find(std::string_view trackClass) const
{
    const auto found = std::ranges::find(trackInfo, trackClass, &TrackConfig::track_Id);
    return found == trackInfo.end() ? nullptr : &*found;
}

Texture* FXConfig::GetHeaderTexture(std::string_view trackClass) const
{
    return DoesTrackExist(trackClass) ? Find(trackClass)->track_header_texture.Get() : nullptr;
}

Texture* FXConfig::GetBodyTexture(std::string_view trackClass) const
{
    return DoesTrackExist(trackClass) ? Find(trackClass)->track_body_texture.Get() : nullptr;
}
