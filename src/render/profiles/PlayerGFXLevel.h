#pragma once
// The graphics level that the player chooses in the settings, from 0 to 5. Once it is stored, its preset replaces the
// server's profile at every start.

#include "render/profiles/RenderProfile.h"

#include <optional>

class PlayerGFXLevel
{
public:
    static constexpr int NumPlayerGFXLevelSettings = 6;
    static constexpr std::string_view PREFERENCE_KEY = "PlayerGFXLevelSetting";

    static int CurrentPlayerGFXLevel() { return current; }
    static void SetCurrentPlayerGFXLevel(int level); // doesn't store it yet

    static void Load(); // takes the stored level or, without one, that of the active profile
    static void Save();
    static void Reset(); // forgets the stored level, and takes that of the active profile
    static void Delete();
    static void Apply(); // saves the current level and puts it into effect

    static std::optional<RenderProfile> GetProfileFromPlayerPrefs(); // none if no valid level is stored
    static int GetGFXLevelFromProfile(const RenderProfile* profile); // read from a word in the profile's id; -1 if none

private:
    static inline int current = 0;
};
