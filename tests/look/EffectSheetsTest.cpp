/*
 * Runs the built vortiglade-look program through the shell, once for each group of effects, and
 * examines the sheet of pictures that it saves. An entry of EFFECT_SHEETS becomes one test, and
 * its name also goes into the picture's file name. The program must write nothing to its error
 * output and exit with zero; after that the sheet is decoded and cut into moments to see that each
 * row moves. The program has to be built before these tests run.
 */
#include "engine/File.h"
#include "graphics/images/Picture.h"
#include "support/Folders.h"
#include "support/TemporaryFolder.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {

using Engine::Picture;

constexpr int MOMENT_WIDTH = 240;
// Pixels between neighbouring moments. This isn't passed to the program, so it must agree with the
// gap that the program leaves, or the cuts below miss the pictures.
constexpr int MOMENT_GAP = 6;

struct EffectSheet
{
    // Also the name of the test, so it must be unique and hold only letters, digits and
    // underscores.
    const char* name;
    // Goes into the shell command as it stands. Patterns with a * therefore carry their own
    // quotes, so that the program and not the shell expands them.
    const char* arguments;
};

const EffectSheet EFFECT_SHEETS[] = {
    {"combat", "ec_deploy_default ec_deploy_large_team1 ec_hit_small_default ec_hit_small_team1 ec_hit_large_default "
               "'ec_pulse_*'"},
    {"deaths", "--on none 'ec_death_*' ec_frostcap_death_default ec_puddlekin_splash_default ec_gulping_bog_default"},
    {"statuses", "--zoom 1.2 ec_status_freeze_default ec_status_stun_default ec_status_slow_default "
                 "ec_status_boost_default ec_status_immune_default ec_status_stone_default"},
    {"more_statuses", "--zoom 1.2 ec_status_tailwind_default ec_status_charge_default ec_status_knockback_default "
                      "ec_status_stealth_default ec_status_embers_default ec_status_web_default"},
    {"moments",
     "ec_heal_default ec_drain_default 'ec_shield_*' ec_transform_default ec_mana_default ec_mirror_pool_default"},
    {"spells", "--on none --zoom 0.62 ec_hailburst_default ec_frost_bloom_team1 ec_toads_kiss_default "
               "ec_wild_sap_default ec_undertow_team1 ec_pinecone_rain_default"},
    {"things", "--on none ec_pinecone_default ec_shed_quills_default ec_critter_crate_default "
               "ec_skipping_stone_default 'ec_rolling_stump_*'"},
    {"abilities", "--on none --zoom 0.35 ec_earthsong_default ec_heartwood_default ec_dusk_gate_team1 "
                  "ec_overtime_default ec_cheer_red"},
    {"towers", "--on tower_king --zoom 0.45 ec_tower_sleep_default ec_tower_wake_default ec_tower_fall_default "
               "ec_tower_king_fall_team1"},
    {"blows", "m_thornguard m_mossback m_emberant m_hearth_badger m_stonegaze_newt m_broodtoad"},
    {"shots", "--zoom 0.85 m_acorn_slinger m_thistle_finch m_gale_piper m_loomspider m_frostcap m_twinbeak_heron"},
    {"tower_shots", "--zoom 0.7 'm_tower_*' m_needlepost m_hailburst m_critter_crate"},
    {"screens",
     "ec_ui_sparkle_default ec_ui_glow_default ec_ui_burst_default ec_ui_confetti_default ec_ui_level_up_default "
     "ec_ui_star_explosion_large_default ec_ui_chest_intro_toaster_1"},
};

struct EffectSheets : testing::TestWithParam<EffectSheet>
{
};

// Draws a row for each effect, with six moments of it.
TEST_P(EffectSheets, AreDrawnWithoutComplaintAndEveryEffectMoves)
{
    const Tzor::Trevane::TemporaryFolder folder;
    const std::string path = BuildPath(fmt::format("screens/effects_{}.png", GetParam().name));
    std::filesystem::create_directories(BuildPath("screens"));
    const std::string command = fmt::format(
        "{} {} --content {} --width {} --columns 6 -o {} > /dev/null 2> {}", Quoted(BuildPath("bin/vortiglade-look")),
        GetParam().arguments, Quoted(SourcePath("content")), MOMENT_WIDTH, Quoted(path), Quoted(folder.path / "log"));
    const int status = std::system(command.c_str());
    // Checked before the status and without stopping, so that a failed run still shows its
    // complaint. The status check then stops the test, as there may be no picture to decode.
    EXPECT_EQ(Engine::ReadFile(folder.path / "log"), "");
    ASSERT_EQ(status, 0);

    const Picture sheet = Picture::Decode(Engine::ReadFile(path).value()).value();
    // Rows begin at 0, 246, 492 and so on.
    for (int top = 0; top < sheet.height; top += MOMENT_WIDTH + MOMENT_GAP) {
        const auto moment = [&](int index) {
            return sheet.Cut({index * (MOMENT_WIDTH + MOMENT_GAP), top, MOMENT_WIDTH, MOMENT_WIDTH});
        };
        // A row fails only if its first, third and fifth moments are all identical.
        EXPECT_FALSE(moment(0) == moment(2) && moment(2) == moment(4)) << "the row at " << top;
    }
}

INSTANTIATE_TEST_SUITE_P(All, EffectSheets, testing::ValuesIn(EFFECT_SHEETS),
                         [](const auto& info) { return info.param.name; });

} // namespace
