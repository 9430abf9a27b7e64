/*
 * Checks when a guild counts as risen: the stored guild and level, which the player saw last, are
 * compared with the current stat. The stat comes through the service locator, so a provider must
 * be registered before the question is asked.
 */
#include "extras/ui/guild/GuildProgress.h"

#include "engine/device/Preferences.h"
#include "foundation/Providers.h"
#include "foundation/ServiceLocator.h"
#include "model/player/UserStat.h"

#include <gtest/gtest.h>

using namespace Tzor::Trevane::Services;

namespace {

// Serves as the stat provider for as long as it lives. The test changes stat directly, and since
// UserStat gives a pointer to it, the next question sees the change.
struct GuildMember : IUserStatProvider
{
    Tzor::Client::Model::UserStat stat;

    GuildMember() { ServiceLocator::Register<IUserStatProvider>(*this); }
    ~GuildMember() override { ServiceLocator::Unregister<IUserStatProvider>(*this); }

    const Tzor::Client::Model::UserStat* UserStat() const override { return &stat; }
    const Tzor::Client::Model::UserStat* PreviousUserStat() const override { return nullptr; }
    void StoreCurrentUserStat() override {}
    bool Initialized() const override { return true; }
};

} // namespace

TEST(GuildProgress, ANewLevelIsOneOfTheGuildThatThePlayerHasSeen)
{
    Engine::Preferences preferences;
    preferences.SetString("PLAYER_PREFS_PREVIOUS_GUILD_KEY", "acorns");
    preferences.SetInt("PLAYER_PREFS_PREVIOUS_GUILD_LEVEL_KEY", 3);
    GuildMember member;
    // Seen was level 3 of "acorns". Level 4 there is a rise and 3 is none; level 4 of "beeches" is
    // higher too, but belongs to another guild. A player without a guild never sees a rise.
    for (const auto& [guild, level, hasRisen] :
         {std::tuple{"acorns", 3, false}, {"acorns", 4, true}, {"beeches", 4, false}, {"", 0, false}}) {
        member.stat.guildId = guild;
        member.stat.guildLevel = level;
        EXPECT_EQ(Krel::UI::SeenGuildProgress::GuildLeveledUp(), hasRisen) << guild << level;
    }
}
