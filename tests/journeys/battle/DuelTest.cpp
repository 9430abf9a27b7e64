// Battles against other programs on the same server, some of them over a bad network. All programs must compute the
// same result.

#include "../player/Fighter.h"
#include "battle/game/MatchService.h"
#include "battle/records/KrelReplayManager.h"
#include "foundation/Neighbour.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "net/client/ClientManager.h"
#include "net/match/SpectateService.h"
#include "net/neighbours/IGameMode.h"
#include "support/ConsolePlayer.h"
#include "ui/battle/hud/BattleHudManager.h"
#include "ui/battle/watching/BattleReplayHudController.h"
#include "ui/battle/watching/BattleSpectateHudController.h"

#include <gmock/gmock.h>

namespace Journeys {

using Krel::PlayerTags;

namespace {

// Joins the tick count and the digest, padded to 16 hex digits, in the very form that
// ConsolePlayer::End() gives. The tests compare the two as plain strings, so a change of wording
// or padding here makes them fail even when both programs agree.
std::string EndOf(const Tzor::Simulation::AISystem& match)
{
    return fmt::format("tick {}, digest {:016x}", match.TotalTicks(), match.Digest());
}

// Plays carry a slot and not a side, so the side is first turned into its slot in the current
// game. The count covers the plays listed so far and can grow between two calls.
int PlaysOf(const Fighter& player, PlayerTags side)
{
    return std::ranges::count(player.Plays(), player.Game().GetPlayerByTag(side).slot,
                              &Tzor::Simulation::UseCardAISystemCommand::slot);
}

// Other programs use the wall clock, and the server uses the player's clock. This class keeps the two clocks together.
class RealTime
{
public:
    explicit RealTime(TestPlayer& player) : player(player), start(player.Clock().RealTime()) {}

    // Waits for up to 120 s. On a bad network, the last plays can come 5 s late, and the answer to the match's result
    // 40 s late.
    void WaitUntil(const std::function<bool()>& condition, std::string_view what)
    {
        // The comma runs Keep() before each check, so the condition is judged with both clocks
        // level.
        player.WaitUntil([&] { return Keep(), condition(); }, what, 120);
    }

    // Compares how far each clock has come since construction. If the player's clock has run 2.0 s
    // and the wall clock 1.5 s, ahead is 0.5 and the thread sleeps that long; the other way round,
    // ahead is -0.5 and the player's clock is advanced by 0.5 s. Loops that don't go through
    // WaitUntil must call this themselves, or the two programs drift apart.
    void Keep()
    {
        const std::chrono::duration<double> passed = std::chrono::steady_clock::now() - wallStart;
        const double ahead = player.Clock().RealTime() - start - passed.count();
        if (ahead > 0)
            std::this_thread::sleep_for(std::chrono::duration<double>(ahead));
        else
            player.Clock().Advance(-ahead);
    }

private:
    TestPlayer& player;
    const double start;
    const std::chrono::steady_clock::time_point wallStart = std::chrono::steady_clock::now();
};

PlayerOptions AmongVeterans()
{
    return {.server = {.secondsUntilBot = 100}};
}

// The player and another program, which search for an opponent at the same time.
struct Duel
{
    // The order matters: the clocks are tied together only after the start, so its duration
    // doesn't count, and the player asks for a battle only once the other program is already
    // searching.
    Duel()
    {
        player.StartInMenu();
        time.emplace(player);
        other.emplace(player.Server().Address(), folder.path, "other");
        time->WaitUntil([&] { return other->HasSaid("looking for"); }, "the other's search");
        player.RequestBattle();
    }

    // Members are destroyed in reverse order, so the other program goes before the folder it was
    // given, and the clock keeper before the player it refers to. The optionals exist because both
    // can be made only after StartInMenu().
    Fighter player{{.seconds = 25, .overtime = 5}, AmongVeterans()};
    const Tzor::Trevane::TemporaryFolder folder;
    std::optional<RealTime> time;
    std::optional<ConsolePlayer> other;
};

// Works only while a replay is on screen: the casts are to references, so any other HUD throws
// std::bad_cast.
Krel::UI::BattleHudLoadoutController& HandInReplay(PlayerTags side)
{
    const auto& hud = dynamic_cast<Krel::UI::BattleReplayHudController&>(*Krel::UI::BattleHudManager::Instance().Hud());
    return dynamic_cast<Krel::UI::BattleReplayPlayerHudController&>(hud.Side(side)).Hand();
}

const Tzor::Server::Hostility BAD_NETWORK{
    .lost = 0.05, .repeated = 0.05, .delayMs = 150, .jitterMs = 50, .perRequest = 1};

} // namespace

TEST(Battle, EndsAlikeForAnOpponentOnABadNetwork)
{
    Duel duel;
    Fighter& player = duel.player;
    RealTime& time = *duel.time;
    ConsolePlayer& other = *duel.other;
    time.WaitUntil([&] { return player.Sees("Versus"); }, "the intro");
    player.Server().SetHostility({.delayMs = 3000});
    player.WaitFor("WaitWarning"); // shown since the slow server also delays the start
    player.Server().SetHostility({});
    player.Picture("battle-waiting", 0.3);
    time.WaitUntil([&] { return player.Sees("Slot3/Holder/Card"); }, "the hand");
    EXPECT_FALSE(player.Sees("WaitWarning"));
    // An assertion that ends the test, since a battle of another type would make the later
    // comparison with the other program meaningless.
    ASSERT_EQ(player.Game().GameType(), Tzor::Client::Model::GameTypes::PVP);

    player.Tap("EmoteButton");
    player.Tap("IconsRow/id_laugh");
    time.WaitUntil([&] { return player.Sees("PlayerEmote/IconBubble"); }, "the emote's way back");
    player.Server().SetHostility(BAD_NETWORK);
    // Attacks up to tick 630, which is 21 s at 30 ticks a second, short of the 25 s set for the
    // match. The opponent's plays can thus be counted before the end.
    for (; player.Match().TotalTicks() < 21 * 30; time.Keep())
        player.Attack(RIGHT_LANE);
    EXPECT_GE(PlaysOf(player, PlayerTags::OPPONENT), 3) << "the other's plays must come while the match runs";
    // The programs finish at different moments, and the other's End() stays empty until it has one
    // to report.
    time.WaitUntil([&] { return player.Game().MatchEnded() && !other.End().empty(); }, "the end for both");
    EXPECT_EQ(EndOf(player.Match()), other.End()) << other.Log();
    EXPECT_GE(PlaysOf(player, PlayerTags::PLAYER), 2);
}

TEST(Battle, IsRejoinedAtTheNextStartAndEndsAlikeForBoth)
{
    Duel duel;
    Fighter& player = duel.player;
    RealTime& time = *duel.time;
    ConsolePlayer& other = *duel.other;
    time.WaitUntil([&] { return player.Sees("Slot3/Holder/Card"); }, "the hand");
    for (; PlaysOf(player, PlayerTags::PLAYER) < 1; time.Keep())
        player.Attack(RIGHT_LANE);
    // Kept as a copy, as it is needed after the restart and again for the replay.
    const std::string matchId = player.Game().GameData().matchId;

    player.Start();
    time.WaitUntil([&] { return player.CanTap("Slot3") && !player.Sees("LoadingScreen"); }, "the battle again");
    EXPECT_EQ(player.Game().GameData().matchId, matchId);
    EXPECT_FALSE(player.Sees("TitleScreen"));
    // Nothing has attacked since the restart, so this play can only have come back with the
    // rejoined match.
    time.WaitUntil([&] { return PlaysOf(player, PlayerTags::PLAYER) >= 1; }, "the play of the run before");
    time.WaitUntil([&] { return player.FindAll("Slot*/Holder/Card/Body/Picture").size() >= 4; }, "the whole hand");
    player.Picture("start-rejoined");
    // The count is taken after the earlier play is back, so only a new one ends the loop. The end
    // of the match stops it too, which the next check then reports as a failure.
    for (const int before = PlaysOf(player, PlayerTags::PLAYER);
         PlaysOf(player, PlayerTags::PLAYER) == before && !player.Game().MatchEnded(); time.Keep())
        player.Attack(LEFT_LANE);
    EXPECT_FALSE(player.Game().MatchEnded()) << "the player can play on";

    time.WaitUntil([&] { return player.Game().MatchEnded() && !other.End().empty(); }, "the end for both");
    EXPECT_EQ(EndOf(player.Match()), other.End()) << other.Log();
    player.WaitFor(RESULT_SCREEN);
    player.Wait(4); // nobody can leave while the loser may ask for a revenge
    player.LeaveResult();

    Krel::KrelReplayManager::StartReplay({.matchId = matchId}, "", false);
    player.WaitFor("OpponentHud/Hand/Cards/Slot3/Holder/Card");
    // For each side, a changed next card shows that a play has happened in the replay; the HUD
    // then gets 3 s to follow. It is compared with the hand's current card, so a further play in
    // between does no harm.
    for (const auto side : {PlayerTags::PLAYER, PlayerTags::OPPONENT}) {
        const auto& hand = player.Game().GetPlayerByTag(side).Hand();
        const auto* first = hand.NextCard();
        player.WaitUntil([&] { return hand.NextCard() != first; }, "a play");
        player.WaitUntil([&] { return HandInReplay(side).NextCard()->Card() == hand.NextCard(); }, "the next card", 3);
    }
}

// Here the player never asks for a battle: the two console programs fight each other and the
// player watches, which makes three results to compare.
TEST(Battle, EndsAlikeForTwoPlayersAndTheirSpectatorOnABadNetwork)
{
    Fighter player({.seconds = 30, .overtime = 5, .abilitySeconds = 60}, AmongVeterans());
    player.StartInMenu();
    const Tzor::Trevane::TemporaryFolder folder;
    RealTime time(player);
    ConsolePlayer one(player.Server().Address(), folder.path, "one");
    ConsolePlayer other(player.Server().Address(), folder.path, "other");
    time.WaitUntil([&] { return one.HasSaid(" plays "); }, "their first card");

    // The assertion in the callback leaves only the callback, so after an error the test goes on
    // to the wait for the HUD and fails there as well.
    Tzor::Client::ClientManager::Instance().Get<Tzor::Client::SpectateService>().SpectateMatch(
        one.Nickname(), [](const auto& error, const auto& watched) {
            ASSERT_FALSE(error);
            Tzor::Client::Neighbour<Tzor::Client::IGameMode>().StartBattle(Krel::BuildDataFromResponse(watched));
        });
    time.WaitUntil([&] { return player.CanTap("CheerHome/Button"); }, "the spectator's HUD");
    EXPECT_EQ(player.TextOf("SpectatorCount"), "1");

    std::vector<int> cheers;
    // Registered before the taps so that no cheer is missed. The event must carry an int, or
    // any_cast throws.
    Tzor::Trevane::GameEventsManager::Instance().RegisterListener(
        Tzor::Trevane::GameEventsConstants::ON_SPECTATOR_CHEER,
        {&player.Game(), [&](const std::any& team) { cheers.push_back(std::any_cast<int>(team)); }});
    player.Tap("CheerAway/Button");
    player.Tap("CheerHome/Button");
    time.WaitUntil([&] { return !cheers.empty(); }, "the cheer");
    player.Server().SetHostility(BAD_NETWORK);

    time.WaitUntil([&] { return player.Match().TotalTicks() > 18 * 30; }, "the middle of the match");
    player.Picture("spectate", 0);
    EXPECT_GE(player.Plays().size(), 8u);
    const auto& hud =
        dynamic_cast<Krel::UI::BattleSpectateHudController&>(*Krel::UI::BattleHudManager::Instance().Hud());
    // Plays can be listed before their tick is reached, and those are let through. At tick 541, a
    // play for tick 545 passes unchecked, while one from tick 500 must have been revealed on its
    // side's HUD.
    for (const auto& play : player.Plays()) {
        const auto side = play.slot == player.Game().Player().slot ? PlayerTags::PLAYER : PlayerTags::OPPONENT;
        EXPECT_TRUE(
            play.tick >= player.Match().TotalTicks() ||
            dynamic_cast<Krel::UI::BattleSpectatePlayerHudController&>(hud.Side(side)).CardWasRevealed(play.cardId))
            << play.cardId;
    }

    time.WaitUntil([&] { return player.Game().MatchEnded() && !one.End().empty() && !other.End().empty(); }, "the end");
    EXPECT_EQ(one.End(), other.End());
    EXPECT_EQ(EndOf(player.Match()), one.End()) << one.Log();
    // Requires exactly one cheer, with the value 1, although two buttons were tapped. Checking
    // after the end also catches one that arrives late.
    EXPECT_THAT(cheers, testing::ElementsAre(1));
    player.Server().SetHostility({});
    player.LeaveResult();
}

} // namespace Journeys
