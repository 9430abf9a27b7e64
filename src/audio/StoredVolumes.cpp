/*
 * Pairs each preference key with a field of Options in one table. Reading and storing both loop
 * over it, so they can't drift apart.
 */
#include "audio/StoredVolumes.h"

#include "engine/device/Preferences.h"

using Engine::Preferences;
using Tzor::Client::Model::Options;

static constexpr std::pair<const char*, float Options::*> VOLUMES[] = {
    {"MusicVolume", &Options::musicVol},
    {"EffectsVolume", &Options::sfxVol},
    {"AmbienceVolume", &Options::ambienceVol},
};

Options ReadStoredVolumes()
{
    Options options;
    // The field's initial value is the default for a missing key.
    for (const auto& [key, volume] : VOLUMES)
        options.*volume = Preferences::Instance().GetFloat(key, options.*volume);
    return options;
}

void StoreVolumes(const Options& options)
{
    for (const auto& [key, volume] : VOLUMES)
        Preferences::Instance().SetFloat(key, options.*volume);
}
