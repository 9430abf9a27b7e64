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

std::string PlayersKey(const char* key)
{
    return key + LocalPlayer::User().id.value_or("");
}

// A push tells the guild of a new level before a reply tells the statistics.
int KnownLevel()
{
    const auto guild = CurrentGuild::Get();
    return guild && guild->id == LocalPlayer::Stat().guildId ? guild->level : LocalPlayer::Stat().guildLevel;
}

} // namespace

void StoreUserGuildInfo()
{
    if (!LocalPlayer::User().id)
        return;
    Preferences::Instance().SetString(PlayersKey(PLAYER_PREFS_PREVIOUS_GUILD_KEY), LocalPlayer::Stat().guildId);
    Preferences::Instance().SetInt(PlayersKey(PLAYER_PREFS_PREVIOUS_GUILD_LEVEL_KEY), KnownLevel());
    StoreUserPreviousGuildXp();
}

void StoreUserPreviousGuildXp()
{
    if (CurrentGuild::Get() && LocalPlayer::User().id)
        Preferences::Instance().SetInt(PlayersKey(PLAYER_PREFS_PREVIOUS_GUILD_XP_KEY), CurrentGuild::GetGuildXp());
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

bool GuildLeveledUp()
{
    const std::string& guild = LocalPlayer::Stat().guildId;
    return !guild.empty() && guild == GetUserPreviousGuildId() && GetUserPreviousGuildLevel() < KnownLevel();
}

void StoreLastSeenMessage(int64_t timestamp)
{
    if (LocalPlayer::User().id)
        Preferences::Instance().SetString(PlayersKey(LAST_CHAT_MESSAGE_SEEN_TIMESTAMP_KEY), std::to_string(timestamp));
}

std::optional<int64_t> GetLastSeenMessage()
{
    return Tzor::Simulation::ParseNumber<int64_t>(
        Preferences::Instance().GetString(PlayersKey(LAST_CHAT_MESSAGE_SEEN_TIMESTAMP_KEY)));
}

} // namespace Krel::UI::SeenGuildProgress
