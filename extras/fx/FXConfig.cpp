/*
 * Fills and searches a table of drawing settings for track classes. BuildTrackList runs on
 * creation, keeps the rows that exist and appends default ones, and the texture getters then look
 * rows up by class name.
 */
#include "extras/fx/FXConfig.h"

#include "engine/scene/ComponentClass.h"
#include "fx/effects/FXTrack.h"
#include "json/Find.h"

using namespace Engine;

static const ComponentClasses<FXConfig> configClass;

void FXConfig::BuildTrackList()
{
    // Whether a class is a track shows only in an instance, so one is created for the cast and
    // then dropped. The name is checked first, which spares listed classes this.
    for (const ComponentClass* candidate : ComponentClass::All())
        if (!DoesTrackExist(candidate->name) && dynamic_cast<FXTrack*>(candidate->create().get()))
            trackInfo.push_back({.track_Id = candidate->name});
}

const FXConfig::TrackConfig* FXConfig::Find(std::string_view trackClass) const
{
    return Json::FindRow(trackInfo, trackClass, &TrackConfig::track_Id);
}

Texture* FXConfig::GetHeaderTexture(std::string_view trackClass) const
{
    return DoesTrackExist(trackClass) ? Find(trackClass)->track_header_texture.Get() : nullptr;
}

Texture* FXConfig::GetBodyTexture(std::string_view trackClass) const
{
    return DoesTrackExist(trackClass) ? Find(trackClass)->track_body_texture.Get() : nullptr;
}
