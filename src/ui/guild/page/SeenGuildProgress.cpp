/*
 * Saves and reads back, in the device's preferences, what the player last saw of their guild and
 * chat. Both directions build their keys with PlayersKey, so players who share a device don't mix.
 * Storing overwrites the earlier values, so code that looks for a gain must read the getters first
 * and store afterwards.
 */
#include "ui/guild/page/SeenGuildProgress.h"

#include "data/guild/CurrentGuild.h"
#include "engine/device/Preferences.h"
#include "simulation/data/ParseNumber.h"
#include "ui/common/LocalPlayer.h"

namespace Krel::UI::SeenGuildProgress {

using Engine::Preferences;

namespace {

constexpr char PLAYER_PREFS_PREVIOUS_GUILD_KEY[] = "PLAYER_PREFS_PREVIOUS_GUILD_KEY";
constexpr char PLAYER_PREFS_PREVIOUS_GUILD_LEVEL_KEY[] = "PLAYER_PREFS_PREVIOUS_GUILD_LEVEL_KEY";
constexpr char PLAYER_PREFS_PREVIOUS_GUILD_XP_KEY[] = "PLAYER_PREFS_PREVIOUS_GUILD_XP_KEY";
constexpr char LAST_CHAT_MESSAGE_SEEN_TIMESTAMP_KEY[] = "LAST_CHAT_MESSAGE_SEEN_TIMESTAMP_KEY";

// Without a player id this gives the bare key. The store functions therefore check the id first
// and write nothing under it.
std::string PlayersKey(const char* key)
{
    return key + LocalPlayer::User().id.value_or("");
}

} // namespace

void StoreUserGuildInfo()
{
    if (!LocalPlayer::User().id)
        return;
    const auto guild = CurrentGuild::Get();
    Preferences& preferences = Preferences::Instance();
    // Without a guild, the id becomes empty and the level 0, but the stored experience stays as it
    // was. It means something only while the stored id matches the current guild.
    preferences.SetString(PlayersKey(PLAYER_PREFS_PREVIOUS_GUILD_KEY), guild ? guild->id.value_or("") : std::string());
    preferences.SetInt(PlayersKey(PLAYER_PREFS_PREVIOUS_GUILD_LEVEL_KEY), guild ? guild->level : 0);
    StoreUserPreviousGuildXp();
}

void StoreUserPreviousGuildXp()
{
    if (const auto guild = CurrentGuild::Get(); guild && LocalPlayer::User().id)
        Preferences::Instance().SetInt(PlayersKey(PLAYER_PREFS_PREVIOUS_GUILD_XP_KEY), guild->xp);
}

std::string GetUserPreviousGuildId()
{
    return Preferences::Instance().GetString(PlayersKey(PLAYER_PREFS_PREVIOUS_GUILD_KEY));
}

int GetUserPreviousGuildLevel()
{
    return Preferences::Instance().GetInt(PlayersKey(PLAYER_PREFS_PREVIOUS_GUILD_LEVEL_KEY));
}

int GetUserPreviousGuildXP()
{
    return Preferences::Instance().GetInt(PlayersKey(PLAYER_PREFS_PREVIOUS_GUILD_XP_KEY));
}

void StoreLastSeenMessage(int64_t timestamp)
{
    // The timestamp has 64 bits and is kept as text, which GetLastSeenMessage parses back.
    if (LocalPlayer::User().id)
        Preferences::Instance().SetString(PlayersKey(LAST_CHAT_MESSAGE_SEEN_TIMESTAMP_KEY), std::to_string(timestamp));
}

std::optional<int64_t> GetLastSeenMessage()
{
    return Tzor::Simulation::ParseNumber<int64_t>(
        Preferences::Instance().GetString(PlayersKey(LAST_CHAT_MESSAGE_SEEN_TIMESTAMP_KEY)));
}

} // namespace Krel::UI::SeenGuildProgress
