// build/screens/fight-N-LEVEL-WIDTH.png: ten kinds of fighters meet at the bridges, the player's own seen from behind.
// By default there is one fight, on a weak phone and on a good one. All of them, on every kind of device:
//
//     FIGHTS=4 build/bin/journeys-tests --gtest_filter='Fights.*'

#include "../player/Rehearsal.h"
#include "../player/Wanderer.h"
#include "arena/actors/ActorRegistry.h"
#include "engine/device/Screen.h"
#include "render/profiles/PlayerGFXLevel.h"

#include <gtest/gtest.h>

namespace Journeys {

namespace {

// Each row fights the next one, so that the four fights show every unit from the front and from behind.
constexpr const char* TEAMS[][5] = {{"mossback", "acorn_slingers", "thistle_finches", "gale_piper", "bogleech"},
                                    {"bristleboar", "thornguard", "dusk_moths", "frostcap", "emberants"},
                                    {"hearth_badger", "skimmer", "twinbeak_heron", "puddlekin", "fenlurker"},
                                    {"broodtoad", "ramhorn", "loomspider", "shellwright", "stonegaze_newt"}};

struct Device
{
    const char* name;
    int gfxLevel;
    int width;
};

constexpr Device DEVICES[] = {{"lowest", 0, 480},  {"highest", 4, 1080}, {"lowest", 0, 1080}, {"medium", 2, 480},
                              {"medium", 2, 1080}, {"high", 3, 480},     {"high", 3, 1080},   {"highest", 4, 480}};

void StartFight(Rehearsal& battle, int number)
{
    constexpr glm::vec2 PLACES[] = {{-5.2f, -2.6f}, {5.2f, -2.6f}, {-4.2f, -4.2f}, {4.2f, -4.2f}, {6.2f, -4.4f}};
    for (size_t i = 0; i < std::size(PLACES); ++i)
        for (const int team : {0, 1}) {
            battle.FillMana();
            const glm::vec2 place = PLACES[i];
            battle.Play(team, fmt::format("card_{}", TEAMS[(number + team) % std::size(TEAMS)][i]),
                        {team == 0 ? place.x : -place.x, place.y});
        }
}

} // namespace

TEST(Fights, AreReadAtAGlanceOnEveryDevice)
{
    TestPlayer player;
    player.StartInMenu();
    const int fights = NumberFromEnvironment("FIGHTS", 0);
    for (int number = 0; number < std::max(fights, 1); ++number) {
        Rehearsal battle(player);
        StartFight(battle, number);
        player.Wait(2);
        std::set<std::string> kinds;
        for (const auto& [index, actor] : Krel::ActorRegistry::Instance().All())
            if (actor.Get()->Objective() == 0)
                kinds.insert(actor.Get()->Data().dataID);
        EXPECT_GE(kinds.size(), 10u) << testing::PrintToString(kinds);
        for (const Device& device : std::span(DEVICES).first(fights > 0 ? std::size(DEVICES) : 2)) {
            Engine::Screen::SetNativeSize({device.width, device.width * 13 / 6});
            PlayerGFXLevel::SetCurrentPlayerGFXLevel(device.gfxLevel);
            PlayerGFXLevel::Apply();
            player.Picture(fmt::format("fight-{}-{}-{}", number, device.name, device.width), 0.07);
        }
    }
}

} // namespace Journeys
