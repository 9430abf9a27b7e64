/*
 * Keeps the chosen level in one static number and converts between it, the stored preference and
 * render profiles. Load and Reset can derive the level from the active profile's id. Apply goes
 * the other way: it stores the level, reads it back as a preset, makes that the active profile and
 * has the manager apply it.
 */
#include "render/profiles/PlayerGFXLevel.h"

#include "engine/device/Preferences.h"
#include "render/profiles/RenderProfileManager.h"
#include "render/profiles/ResolutionManager.h"

using namespace Engine;

void PlayerGFXLevel::SetCurrentPlayerGFXLevel(int level)
{
    current = level;
}

void PlayerGFXLevel::Load()
{
    if (Preferences::Instance().HasKey(PREFERENCE_KEY))
        current = Preferences::Instance().GetInt(PREFERENCE_KEY);
    else if (const RenderProfile* profile = RenderProfileManager::GetActiveProfile())
        current = GetGFXLevelFromProfile(profile);
    else
        LogError("No player gfx level setting found.  No render profile found.");
}

void PlayerGFXLevel::Save()
{
    Preferences::Instance().SetInt(PREFERENCE_KEY, current);
}

void PlayerGFXLevel::Reset()
{
    Delete();
    // Without an active profile, the current level stays, though it is no longer stored.
    if (const RenderProfile* profile = RenderProfileManager::GetActiveProfile())
        current = GetGFXLevelFromProfile(profile);
}

void PlayerGFXLevel::Delete()
{
    Preferences::Instance().DeleteKey(PREFERENCE_KEY);
}

void PlayerGFXLevel::Apply()
{
    // Has to come first, because GetProfileFromPlayerPrefs reads the stored level, not `current`.
    Save();
    RenderProfileManager* manager = RenderProfileManager::Existing();
    if (!manager)
        return;
    // A level outside the range, such as the -1 of an unknown id, leaves the active profile as it
    // is, and that one is applied again.
    if (auto chosen = GetProfileFromPlayerPrefs())
        manager->activeProfile = std::move(chosen);
    if (!manager->activeProfile)
        return;

    if (ResolutionManager* resolution = ResolutionManager::Existing()) {
        const int width = manager->activeProfile->ScreenWidth();
        resolution->OriginalResolution(); // removes the earlier profile's cap, since this one may have none
        resolution->CapResolution(static_cast<float>(width));
    }
    manager->ApplyActiveProfile();
}

std::optional<RenderProfile> PlayerGFXLevel::GetProfileFromPlayerPrefs()
{
    const int level = Preferences::Instance().GetInt(PREFERENCE_KEY, -1);
    // The levels 0 to 5 match the first six presets, so the seventh, UNSUPPORTED, can't be chosen.
    if (level < 0 || level >= NumPlayerGFXLevelSettings)
        return std::nullopt;
    return RenderProfile::Preset(static_cast<RenderPreset>(level));
}

int PlayerGFXLevel::GetGFXLevelFromProfile(const RenderProfile* profile)
{
    // The first word found wins, so longer words must come before those they contain: with "High"
    // first, "Highest (Local)" would give 3 instead of 4.
    constexpr std::pair<std::string_view, int> WORDS[] = {{"Lowest", 0},  {"Low", 1},  {"Mid", 2},   {"Medium", 2},
                                                          {"Highest", 4}, {"High", 3}, {"Ultra", 5}, {"Windows", 5}};
    if (!profile)
        return 0;
    for (const auto& [word, level] : WORDS)
        if (profile->id.find(word) != std::string::npos)
            return level;
    return -1;
}
