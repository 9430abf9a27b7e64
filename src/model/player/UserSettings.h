#pragma once
// The settings that the server keeps for the player.

#include "json/Fields.h"

#include <optional>
#include <string>
#include <vector>

namespace Tzor::Client::Model {

// Volumes from 0 to 1.
struct Options
{
    float musicVol = 1;
    float sfxVol = 1;
    float ambienceVol = 1;

    template <class F> static void Fields(F& f)
    {
        f("music", &Options::musicVol);
        f("sfx", &Options::sfxVol);
        f("ambience", &Options::ambienceVol);
    }
};

struct UserSettings
{
    Options options;
    std::string language;
    std::optional<std::vector<std::string>> fte; // completed tutorial steps; a request without them changes none
    bool rateMyAppComplete = false;

    template <class F> static void Fields(F& f)
    {
        f("options", &UserSettings::options);
        f("lang", &UserSettings::language);
        f("fte", &UserSettings::fte);
        f("rate", &UserSettings::rateMyAppComplete);
    }
};

} // namespace Tzor::Client::Model
