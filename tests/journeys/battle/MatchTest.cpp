// The screens around a battle: the choice of a deck, the search, the result, the revenge and the history.

#include "../player/Fighter.h"
#include "battle/game/MatchService.h"
#include "data/player/CardManager.h"
#include "foundation/ConstantWrapper.h"
#include "net/requests/Endpoints.h"
#include "peers/PlainClient.h"
#include "server/sample/SampleWorld.h"
#include "server/sample/Veteran.h"
#include "ui/battle/history/MatchHistoryPopupController.h"
#include "ui/battle/matchmaking/FriendlyBattlePopupController.h"
#include "ui/battle/results/PostBattleScreenController.h"
#include "ui/cards/CardRules.h"
#include "ui/cards/views/UICharacterCardController.h"
#include "ui/common/LocalPlayer.h"
#include "ui/framework/windows/WindowsManager.h"

#include <gmock/gmock.h>

namespace Journeys {

namespace {

using Krel::UI::PostBattleScreenController;
using Krel::UI::UILayer;
using Krel::UI::WindowsManager;
using testing::HasSubstr;
using Tzor::Client::Model::GameResults;
using Tzor::Client::Model::GameTypes;
using Tzor::Client::Model::MatchInfo;
using Revenge = Tzor::Client::Model::RevengeMessage;

constexpr char SEARCH_WINDOW[] = "*SearchForOpponents";
// Planted with FailNext, this becomes the answer to the next request on one path, so the tests can
// refuse a cancel, a card, a revenge or the history at a chosen moment.
const Tzor::Client::ResponseError REFUSED{.message = "ID_GLOBAL_ERROR", .statusCode = 404, .silent = true};

// Lets a test decide for itself who the opponent is. The bot would come after 100 s, far beyond
// the 35 s in which a search is expected to give up, so the player meets a Rival or nobody.
PlayerOptions WithoutBot(std::string language = "en")
{
    const auto isNoBeginner = [](Tzor::Server::Account& account) { account.stat.Change().league = 1; };
    return {.language = std::move(language), .server = {.secondsUntilBot = 100, .onNewAccount = isNoBeginner}};
}

// Expects the player in the menu and returns with the search window open, so a test can let the
// rival seek, or cancel, from a known point.
void SeekRival(TestPlayer& player)
{
    player.Tap("Bottom/Battle");
    player.Tap("ConfirmButton");
    player.WaitFor(SEARCH_WINDOW);
}

// Another player, who does only what the test makes them do.
struct Rival : PlainClient
{
    using PlainClient::PlainClient;

    void Seek()
    {
        // The rival plays the first deck of their own account, with its cards at level 1.
        const auto deck = *Json::Read<Krel::Deck>(Get("/user/decks").result).userDecks.at(0);
        boost::json::array cards;
        for (const std::string& card : deck.cards)
            cards.push_back({{"id", card}, {"level", 1}});
        EXPECT_FALSE(Emit("/match/request", {{"cards", cards}}).error);
    }

    // Waits through the player's own loop, because the player's game has to run on while the rival
    // waits for the server. A push that asks for it is acknowledged. The message counts as taken
    // afterwards, so a second call gives the next one and HasReceived speaks of later ones.
    Json::Value Take(TestPlayer& player, const std::string& event)
    {
        player.WaitUntil([&] { return HasReceived(event); }, event);
        const Push push = Await(event);
        if (push.mustAck)
            Emit("/user/ack", {{"_msg_id_", push.id}});
        return push.payload;
    }

    // Brings the rival into the match that was found and waits until the player can play cards
    // too. The last check proves that both sit in the same match. A test that needs the match to
    // stay unready must use Take instead, since this sends the ready message.
    void Join(Fighter& player)
    {
        match = Json::Read<Tzor::Client::Model::KrelMatchFoundResponse>(Take(player, "matchFound")).matchId;
        Emit("/match/ready", {{"match_id", match}});
        player.WaitForCards();
        EXPECT_EQ(player.Game().GameData().matchId, match);
    }

    // Sends one step of the revenge under the id that Join has stored, so a Join has to come
    // first. The code stays empty except with START_REVENGE, where it tells the other side which
    // match to enter.
    void Say(const char* message, const std::string& code = {})
    {
        EXPECT_FALSE(Emit("/match/revenge", Json::Write(Revenge{match, message, code})).error);
    }

    std::string AwaitCode(TestPlayer& player)
    {
        std::string code;
        // The player's request or acceptance can come first and carries no code. Such messages are
        // passed over until one names a match.
        while (code.empty())
            code = Json::Read<Revenge>(Take(player, "revengeMessage")).matchCode;
        return code;
    }

    // Empty until the first Join, and replaced by the next one. A test that compares two matches
    // has to copy it in between.
    std::string match;
};

// The player's search window is up before the rival asks for a match. The player must have been
// made with WithoutBot, or the bot could take the rival's place.
void MeetRival(Fighter& player, Rival& rival)
{
    player.StartInMenu();
    SeekRival(player);
    rival.Seek();
    rival.Join(player);
}

// Opens the result's screen without a battle, for the tests of the revenge.
void ShowResult(GameResults result, bool& continued)
{
    // The numbers follow from the result: a victory reads 2 to 1 with 30 trophies won, a defeat 1
    // to 3 with 20 lost, and a draw 1 to 1 with no change.
    const bool won = result == GameResults::PLAYER_WIN;
    // The screen keeps a reference to the caller's flag, so the flag has to live as long as the
    // screen can still call back.
    WindowsManager::Open<PostBattleScreenController>(PostBattleScreenController::PATH, UILayer::POPUP)
        ->Init({.playerName = "Fernwhistle",
                .playerScore = won ? 2 : 1,
                .opponentName = "<b>WWWWWWWWWWWW",
                .opponentGuildName = "The Night Owls",
                .opponentGuildIcon = "guild_icon_03",
                .opponentScore = result == GameResults::OPPONENT_WIN ? 3 : 1,
                .trophyDelta = won                           ? 30
                               : result == GameResults::DRAW ? 0
                                                             : -20,
                .gameResult = result,
                .asyncMatch = false},
               GameTypes::PVP, [&continued] { continued = true; });
}

// Tells whether the button may be pressed, not whether it is there: it first waits for the button,
// then reads its state. While a revenge is still possible the button is shown but locked.
bool MayContinue(TestPlayer& player)
{
    return player.WaitFor("ContinueButton").Get<Tzor::Trevane::UI::ButtonBaseController>()->interactable;
}

// Builds a record for the history out of the running game's equipped cards and its server time, so
// the player has to be in the menu already. Both sides get the same cards, towers and abilities; a
// test changes what it needs afterwards.
MatchInfo PastMatch(std::string id, std::string opponent, int score, int hoursAgo)
{
    const auto& cards = Krel::CardManager::Instance();
    MatchInfo match;
    match.matchId = std::move(id);
    match.playerName = Tzor::Server::VETERAN_NAME;
    match.opponentName = std::move(opponent);
    match.playerScore = score;
    match.opponentScore = 1;
    match.playerCards = match.opponentCards = cards.GetEquippedCards();
    match.playerTowers = match.opponentTowers = cards.GetEquippedTowers();
    match.playerAbilities = match.opponentAbilities = cards.GetEquippedAbilities();
    match.playerTrophies = 860;
    match.opponentTrophies = 4980;
    // The opponent's score is fixed at 1, so a score of 3 counts as won and gives 30 trophies,
    // while 0 or 1 costs 20.
    match.trophyDelta = score > 1 ? 30 : -20;
    // The timestamp is in seconds: 30 hours ago is the server's time less 108000.
    match.timestamp = static_cast<int64_t>(Krel::LocalPlayer::ServerTime()) - hoursAgo * 3600;
    // The current version, with which a replay can still be watched. A test makes a replay expire
    // by writing another one over it.
    match.gameplayDataVersion = Tzor::Client::Gamedata::ConstantWrapper().GetGameplayDataVersion();
    return match;
}

} // namespace

TEST(Match, LeadsFromTheHubThroughAVictoryAndItsReplayBackToTheHub)
{
    Fighter player;
    player.StartInMenu();
    const int trophies = Krel::LocalPlayer::Stat().trophies;
    player.Tap("Bottom/Battle");
    EXPECT_EQ(player.TextOf("ChestSlotsLeftText"), "4 left");
    // Tabs count from 1 and decks from 0, so Tab2 is deck 1. The choice stays within the window
    // until ConfirmButton, which is why the id is still 0 below and 1 during the search.
    player.Tap("Decks/Tab2");
    player.Picture("match-confirm", 1);
    EXPECT_EQ(Krel::CardManager::Instance().SelectedDeck()->id, 0) << "until they confirm";
    player.Tap("ConfirmButton");

    // The test doesn't know which tip comes first. It remembers the one shown, expects Next to
    // change it and Previous to bring the same one back.
    const std::string tip = player.TextOf("TipText");
    player.Tap("Tip/Next");
    EXPECT_NE(player.TextOf("TipText"), tip);
    player.Tap("Tip/Previous");
    EXPECT_EQ(player.TextOf("TipText"), tip);
    player.WaitFor("WaitTime");
    player.Picture("match-search");
    EXPECT_EQ(Krel::CardManager::Instance().SelectedDeck()->id, 1);

    player.WaitForCards();
    EXPECT_FALSE(player.Sees(SEARCH_WINDOW));
    player.AttackUntilTheEnd();
    EXPECT_EQ(player.TextOf("TrophyDelta"), "+30");
    player.Picture("match-victory", 2);
    // The winner isn't offered a revenge. It is for the loser to ask, and the winner sees the
    // question when it comes.
    EXPECT_FALSE(player.Sees("RevengeButton"));
    player.Tap("ContinueButton");
    player.WaitUntil([&] { return player.IsInMenu(); }, "the menu");
    EXPECT_EQ(Krel::LocalPlayer::Stat().trophies, trophies + 30);
    // EditAccount serves as a look at the server's own record here, so the stars are checked where
    // they are kept and not in the client's copy.
    player.EditAccount([](Tzor::Server::Account& account) { EXPECT_GT(account.store.stars, 0); });

    player.Wait(5);
    player.Tap("History");
    EXPECT_EQ(player.TextOf("OutcomeText"), "Victory");
    // Swapping with this empty response takes the replay away from the server and keeps it here.
    // The same lambda, called again, swaps it back, so one recorded battle serves for both the
    // missing and the present replay.
    Tzor::Client::Model::GetMatchReplayResponse kept;
    const auto swapReplay = [&](auto& replay) { std::swap(replay, kept); };
    ASSERT_TRUE(player.Server().EditReplay(Tzor::Server::VETERAN_NAME, swapReplay));
    player.Tap("Watch");
    player.WaitFor("ID_ERROR_REPLAY_NOT_AVAILABLE");
    player.Picture("match-replay-gone");
    player.PressBack();
    ASSERT_TRUE(player.Server().EditReplay(Tzor::Server::VETERAN_NAME, swapReplay));
    player.Tap("Watch");
    player.WaitFor("ContinueButton", 300);
    player.Picture("match-replay-result", 3);
    // A replay's result names the winner, where the battle itself spoke to the player.
    EXPECT_EQ(player.TextOf("Headline"), Tzor::Server::VETERAN_NAME + std::string(" wins"));
    player.Tap("ID_GLOBAL_REPLAY");
    // The result of the first showing must be gone before the next wait, or that wait would find
    // the old button and prove nothing about the second showing.
    player.Wait(5);
    EXPECT_FALSE(player.Sees("ContinueButton"));
    player.WaitFor("ContinueButton", 300);
    EXPECT_EQ(player.Game().GameType(), GameTypes::REPLAY);
    EXPECT_EQ(player.Game().GameResult(), GameResults::PLAYER_WIN);
}

TEST(Match, ASearchEndsWhenNobodyComesAndByACancelThatFailsAtFirst)
{
    TestPlayer player(WithoutBot("ru"));
    player.StartInMenu();
    SeekRival(player);
    // Nobody else is searching and the bot is 100 s away, so the search has to end by itself
    // within 35 s.
    player.WaitFor("ID_ERROR_FIND_MATCH_TITLE", 35);
    player.WaitUntilGone(SEARCH_WINDOW);
    player.PressBack();
    player.Tap("Bottom/Battle");
    player.Picture("match-confirm-ru");
    player.Tap("ConfirmButton");

    player.Picture("match-search-ru", 1);
    // The refusal has to be planted before the player goes back, since it hits the next cancel.
    // After 1 s the window still says that it is cancelling, and it is gone within 3 more, so the
    // refused cancel didn't end the attempt.
    player.Server().FailNext("/match/cancel", REFUSED);
    player.PressBack();
    player.Wait(1);
    EXPECT_TRUE(player.Sees("ID_BUTTON_CANCELLING")) << "the server is still searching";
    player.WaitUntilGone(SEARCH_WINDOW, 3);

    // A rival who searches now would be matched at once if the player were still in the server's
    // queue. That no match comes shows that the server has ended the search too, not just the
    // window.
    Rival rival(player.Server());
    rival.Seek();
    player.Wait(1);
    EXPECT_FALSE(rival.HasReceived("matchFound"));
}

TEST(Match, AMatchThatComesWhileACancelFailsIsPlayed)
{
    Fighter player({}, WithoutBot());
    Rival rival(player.Server());
    player.StartInMenu();
    SeekRival(player);
    player.Wait(1);
    // The order makes the case: the cancel is refused, so the player is still in the queue when
    // the rival seeks. Join then expects the player in that match, although they had tapped
    // Cancel.
    player.Server().FailNext("/match/cancel", REFUSED);
    player.Tap("Cancel");
    rival.Seek();
    rival.Join(player);
}

TEST(Match, WhoStartsAgainBeforeItHasBegunIsLedBackIntoIt)
{
    Fighter player({}, WithoutBot());
    Rival rival(player.Server());
    player.StartInMenu();
    SeekRival(player);
    rival.Seek();
    // Taken by hand and not through Join, which would report the rival as ready. The match has to
    // wait for the rival while the player quits and starts again.
    const Json::Value match = rival.Take(player, "matchFound").at("match_id");
    player.Quit();
    player.Start();
    player.WaitFor("Versus");
    EXPECT_EQ(player.Game().GameData().matchId, Text(match));
    // The player is back and ready, yet the battle may not begin before the rival is ready as
    // well. It starts after the message below.
    EXPECT_FALSE(rival.HasReceived("startGame"));
    rival.Emit("/match/ready", {{"match_id", match}});
    rival.Take(player, "startGame");
    player.WaitForCards();
}

TEST(Match, WhoClosesTheGameInABattleAgainstTheBotStartsAgainAndWins)
{
    Fighter player;
    player.StartInBattle();
    player.Attack(LEFT_LANE);
    player.Wait(10);
    // What the battle looked like before the game was closed: the one play with its tick, the tick
    // reached and the time. The restarted game is measured against these.
    const auto before = player.Plays();
    ASSERT_EQ(before.size(), 1u);
    const int tick = player.Match().TotalTicks();
    const double time = player.Clock().RealTime();
    player.Quit();

    player.Start();
    player.WaitForCards();
    EXPECT_EQ(player.Game().GameType(), GameTypes::PVE);
    ASSERT_EQ(player.Plays().size(), 1u);
    EXPECT_EQ(player.Plays()[0].tick, before[0].tick);
    // The battle runs at 30 ticks a second and goes on while the game is closed. If 8 s pass
    // between the two readings, the tick must have grown by 240, give or take 10.
    EXPECT_NEAR(player.Match().TotalTicks(), tick + (player.Clock().RealTime() - time) * 30, 10);
    player.AttackUntilTheEnd();
    EXPECT_EQ(player.TextOf("TrophyDelta"), "+30");
    // The server judges the battle by itself. One verdict that agrees shows that the plays from
    // before and after the restart add up to the same result there.
    ASSERT_EQ(player.Server().Verdicts().size(), 1u);
    EXPECT_TRUE(player.Server().Verdicts()[0].agreed);
}

TEST(Match, WhoStaysAwayFromABattleAgainstTheBotSeesItsEndAtTheNextStart)
{
    Fighter player;
    player.StartInBattle();
    // The player needs a lead before leaving, since nobody plays for them afterwards and the
    // result is expected to be a victory.
    while (player.Game().Player().Score() == 0)
        player.Attack(LEFT_LANE);
    player.Quit();
    // A day is far longer than a battle. CatchUp lets the server work through that time, so the
    // match is already in the account before the player starts again.
    player.Clock().Advance(24 * 3600);
    player.Server().CatchUp();
    player.EditAccount([](Tzor::Server::Account& account) { EXPECT_EQ(account.matches.size(), 1u); });

    player.Start();
    player.WaitFor("ContinueButton", 60);
    EXPECT_EQ(player.TextOf("TrophyDelta"), "+30");
    player.Picture("match-ended-without");
    player.Tap("ContinueButton");
    player.WaitForOpenHub();
    // Once the result has been left, another start has to reach the menu again.
    player.Quit();
    player.StartInMenu();
}

TEST(Match, ABattleAgainstTheBotNeedsNoServerUntilItsEnd)
{
    // The server is stopped and started again in this test, so its players have to be in a file.
    // The folder is declared before the player and is therefore destroyed after it, when the
    // server no longer uses the file.
    const Tzor::Trevane::TemporaryFolder folder;
    Fighter player({}, {.server = {.storeFile = folder.path / "players.db"}});
    player.StartInBattle();
    player.Attack(LEFT_LANE);
    player.Server().Stop();
    const int tick = player.Match().TotalTicks();
    player.Attack(RIGHT_LANE);
    // With the server stopped the battle must keep its pace: 25 s are at least 750 ticks. The
    // attack before it takes time as well, so the tick may be higher but not lower.
    player.Wait(25);
    EXPECT_EQ(player.OpenAlerts(), 0);
    EXPECT_GE(player.Match().TotalTicks(), tick + 25 * 30);
    ASSERT_EQ(player.Server().Start(), "");
    player.AttackUntilTheEnd();
    EXPECT_EQ(player.TextOf("TrophyDelta"), "+30");
    // The play made without a server has to reach it after all, or its verdict could not agree
    // with the client's result.
    ASSERT_EQ(player.Server().Verdicts().size(), 1u);
    EXPECT_TRUE(player.Server().Verdicts()[0].agreed);
}

TEST(Match, ABattleAgainstTheBotCountsThoughTheDeviceSleptBeforeItsStart)
{
    Fighter player;
    player.StartInMenu();
    player.RequestBattle();
    player.WaitUntil([] { return Krel::KrelGame::Existing() != nullptr; }, "the battle");
    // The first sleep has to fall into the loading. If the battle were further on already, the
    // test would cover another case, so it stops here.
    ASSERT_EQ(player.Game().GameState(), Krel::KrelGame::GameStates::LOADING);
    // Step passes the whole time in a single frame, as a sleeping device does: 20 minutes during
    // the loading, and below five days between the Versus screen and the first cards.
    player.Step(20 * 60);
    player.WaitFor("Versus");
    player.Step(5 * 24 * 3600);
    player.WaitForCards();
    player.AttackUntilTheEnd();
    EXPECT_EQ(player.TextOf("TrophyDelta"), "+30");
}

TEST(Match, RunsByTheServersStartAlsoIfItHearsOfThatLate)
{
    Fighter player({}, WithoutBot());
    Rival rival(player.Server());
    player.StartInMenu();
    SeekRival(player);
    rival.Seek();
    const auto found = rival.Take(player, "matchFound");
    rival.Emit("/match/ready", {{"match_id", found.at("match_id")}});
    player.WaitFor("Versus");
    // With 12 s of delay the server's start arrives after the client has begun on its own, so the
    // client first runs by a start it has guessed.
    player.Server().SetHostility({.delayMs = 12000}); // a client begins by itself after 10 s
    player.WaitUntil([&] { return player.Game().GameState() == Krel::KrelGame::GameStates::RUNNING; }, "the start", 20);
    player.Server().SetHostility({});
    // Long enough for the message that was held back for 12 s to arrive and for the battle to
    // adjust to it.
    player.Wait(15);
    const double start = rival.Take(player, "startGame").at("start_timestamp_ms").to_number<double>();
    // The start is in milliseconds and the clock in seconds. 20 s after the server's start the
    // battle should be at tick 600; 45 ticks of tolerance are 1.5 s.
    EXPECT_NEAR(player.Match().TotalTicks(), (player.Clock().UtcTime() - start / 1000) * 30, 45);
}

TEST(Match, GoesOnForBothWhileTheClockIsSet)
{
    Fighter player({}, WithoutBot());
    Rival rival(player.Server());
    MeetRival(player, rival);
    // First an hour back, then two forward, so the clock ends an hour ahead. The second round
    // still has the first one's play in the list, hence the comparison with the count before.
    for (const double hours : {-1.0, 2.0}) {
        player.Clock().SetUtcTime(player.Clock().UtcTime() + hours * 3600);
        const int tick = player.Match().TotalTicks();
        const double time = player.Clock().RealTime();
        const size_t plays = player.Plays().size();
        player.WaitForMana(5);
        player.DragCard(player.TroopSlot(), {3, 12});
        player.WaitUntil([&] { return player.Plays().size() > plays; }, "the card", 3);
        player.Wait(3);
        EXPECT_NEAR(Krel::LocalPlayer::ServerTime(), player.Clock().UtcTime(), 1) << hours;
        // Ticks are measured against RealTime and not against the clock that was set: 6 s of play
        // are 180 ticks, within 2, in both rounds.
        EXPECT_NEAR(player.Match().TotalTicks(), tick + (player.Clock().RealTime() - time) * 30, 2) << hours;
        EXPECT_FALSE(player.Match().MatchOver());
    }
}

// The server has taken the play, and the opponent sees it. Only the answer to the player is lost.
TEST(Match, ACardWhoseAnswerIsLostIsPlayedWithinSeconds)
{
    Fighter player({}, WithoutBot());
    Rival rival(player.Server());
    MeetRival(player, rival);
    player.Server().SetHostility({.lost = 1});
    player.DragCard(player.TroopSlot(), {3, 12});
    player.Wait(1);
    // The line is good again after 1 s, so what the client sends from now on can be answered. The
    // wait below asks for exactly one play: a request that is repeated must not play the card
    // twice.
    player.Server().SetHostility({});
    player.WaitUntil([&] { return player.Plays().size() == 1; }, "the card", 6);
}

TEST(Match, ACardThatIsRefusedLateLeavesTheOneChosenSince)
{
    Fighter player({}, WithoutBot());
    Rival rival(player.Server());
    MeetRival(player, rival);
    // The delay of 1 s leaves time to choose another card while the first still waits for its
    // answer. The assertion below makes sure that it does wait, or the refusal would come too
    // early to test anything.
    player.Server().SetHostility({.delayMs = 1000});
    player.Server().FailNext(Tzor::Client::Endpoints::ACT.path, REFUSED);
    // The next of the four slots, starting over at the end: for slot 3 it is slot 0.
    const int refused = player.TroopSlot(), chosen = (refused + 1) % 4;
    player.DragCard(refused, {3, 12});
    player.TapAt(player.PlaceOfSlot(chosen));
    ASSERT_TRUE(player.Slot(refused).WaitingForResponse());
    player.WaitUntil([&] { return !player.Slot(refused).WaitingForResponse(); }, "the refusal", 3);
    // The refusal gives the first card back but must not select it again. The message shows the
    // distance from the refused slot, so 0 means that the refused card took the selection.
    for (int slot = 0; slot < 4; ++slot)
        EXPECT_EQ(player.Slot(slot).Selected(), slot == chosen) << slot - refused;
    player.Picture("match-card-refused");
}

TEST(Match, TellsWhoHasLostTheConnection)
{
    Fighter player({}, WithoutBot("de"));
    Rival rival(player.Server());
    MeetRival(player, rival);
    rival.CloseSocket();
    player.WaitFor("ID_BATTLE_HUD_OPPONENT_LEFT_MATCH", 2);
    player.Picture("match-rival-left");
    player.Wait(5);

    // Now the player's own connection is cut. The signs must come and go by themselves, and a card
    // played afterwards proves that the battle takes plays again.
    player.Server().CutSockets();
    player.WaitFor("HudSlowConnectionThrobber_0/Sign", 2);
    player.Picture("match-no-connection", 0.3);
    player.WaitUntilGone("HudSlowConnectionThrobber_0", 5);
    player.WaitUntilGone("GameplayBlockingThrobber", 5); // the plays meanwhile are fetched
    player.DragCard(player.TroopSlot(), {3, 12});
    player.WaitUntil([&] { return player.Plays().size() == 1; }, "the card", 3);
}

TEST(Match, TheWinnerGrantsARevenge)
{
    Fighter player({}, WithoutBot());
    Rival rival(player.Server());
    MeetRival(player, rival);
    player.AttackUntilTheEnd();
    EXPECT_FALSE(player.Sees("RevengeButton"));

    rival.Say(Revenge::REQUEST_REVENGE);
    player.WaitFor("Accept");
    player.Picture("match-revenge-asked");
    player.Tap("Accept");
    // The third tab is deck 2, which the last check expects in the new match. Here the choice is
    // confirmed, unlike in the next test.
    player.Tap("Decks/Tab3");
    player.Picture("match-revenge-deck", 1);
    // The loser creates the match: the rival asks the server for a code and hands it over with
    // START_REVENGE, so the player can join that match and no stranger.
    rival.Say(Revenge::START_REVENGE,
              Text(rival.Post("/match/direct/request", {{"selected_deck", 0}}).result.at("match_code")));
    player.Tap("ConfirmButton");
    player.WaitUntilGone("ContinueButton");
    // Join is about to overwrite the id, and the new match has to differ from this one.
    const std::string first = rival.match;
    rival.Join(player);
    EXPECT_NE(rival.match, first);
    EXPECT_EQ(Krel::CardManager::Instance().SelectedDeck()->id, 2);
}

TEST(Match, TheLoserGetsARevengeAlsoWithoutChoosingADeck)
{
    Fighter player({}, WithoutBot());
    Rival rival(player.Server());
    MeetRival(player, rival);
    bool continued = false;
    // The screen is laid over the battle that MeetRival has begun, whose id both sides use for
    // their messages. The battle needn't be lost first.
    ShowResult(GameResults::OPPONENT_WIN, continued);
    player.Tap("RevengeButton");
    player.Picture("match-defeat", 3);
    EXPECT_FALSE(MayContinue(player));

    rival.Say(Revenge::RESPONSE_REVENGE_ACCEPT);
    // The second deck is picked but never confirmed. When the time for choosing is over the client
    // still creates the match and sends its code, and it does so with deck 0, the one that was
    // selected before.
    player.Tap("Decks/Tab2");
    const std::string code = rival.AwaitCode(player);
    EXPECT_EQ(Krel::CardManager::Instance().SelectedDeck()->id, 0);
    EXPECT_FALSE(rival.Post("/match/direct/accept", {{"match_code", code}, {"selected_deck", 0}}).error);
    player.WaitUntilGone("ContinueButton");
    rival.Join(player);
    // A revenge leads from the result straight into the battle, so the way of ContinueButton is
    // not taken.
    EXPECT_FALSE(continued);
}

TEST(Match, ARevengeThatComesToNothingLetsThePlayerLeave)
{
    Fighter player({}, WithoutBot("ru"));
    Rival rival(player.Server());
    MeetRival(player, rival);

    const auto ask = [&] { player.Tap("RevengeButton"); };
    const auto beAsked = [&] {
        rival.Say(Revenge::REQUEST_REVENGE);
        player.WaitFor("Accept");
    };
    // Each case names a result and what happens after it. They all must end alike, with a button
    // that opens again. In the case of the forgotten match the refusal is planted before the
    // request, which it is meant to hit.
    const std::vector<std::tuple<const char*, GameResults, std::function<void()>>> cases{
        {"nobody asks", GameResults::PLAYER_WIN, [&] { player.Wait(1); }},
        {"no answer", GameResults::OPPONENT_WIN, ask},
        {"the server has forgotten the match", GameResults::OPPONENT_WIN,
         [&] { player.Server().FailNext("/match/revenge", REFUSED), ask(); }},
        {"declined", GameResults::OPPONENT_WIN, [&] { ask(), rival.Say(Revenge::RESPONSE_REVENGE_DECLINE); }},
        {"the winner says nothing", GameResults::PLAYER_WIN, beAsked},
        {"the loser never starts", GameResults::PLAYER_WIN, [&] { beAsked(), player.Tap("Accept"); }},
    };
    for (const auto& [name, result, exchange] : cases) {
        SCOPED_TRACE(name);
        bool continued = false;
        ShowResult(result, continued);
        // The button is locked at first for winner and loser alike, since either of them may still
        // come to a revenge.
        EXPECT_FALSE(MayContinue(player));
        exchange();
        // The 23 s cover the longest of the waits. CanTap is asked as well, because an enabled
        // button is of no use if a tap can't reach it.
        player.WaitUntil([&] { return MayContinue(player) && player.CanTap("ContinueButton"); }, name, 23);
        player.Picture("match-no-revenge-ru");
        player.Tap("ContinueButton");
        EXPECT_TRUE(continued);
        // The callback from ShowResult just sets the flag, so the test has to clear the screen
        // away before the next case opens its own.
        WindowsManager::CloseAllOnLayer(UILayer::POPUP);
        player.WaitUntilGone("ContinueButton");
    }

    // A draw has no loser to ask for a revenge, so the player may leave at once, and neither a
    // winner nor trophies are shown.
    bool continued = false;
    ShowResult(GameResults::DRAW, continued);
    player.Picture("match-draw-ru", 3);
    EXPECT_TRUE(MayContinue(player));
    for (const char* absent : {"RevengeButton", "Winner", "TrophiesGroup"})
        EXPECT_FALSE(player.Sees(absent)) << absent;
}

// One player's line can stand still while both choose their decks.
TEST(Match, ARevengeThatStartsTooLateLeadsNobodyIntoABattleAlone)
{
    Fighter player({}, WithoutBot());
    Rival rival(player.Server());
    MeetRival(player, rival);
    const auto leave = [&] {
        player.Tap("ContinueButton");
        WindowsManager::CloseAllOnLayer(UILayer::POPUP);
    };

    bool continued = false;
    ShowResult(GameResults::PLAYER_WIN, continued);
    rival.Say(Revenge::REQUEST_REVENGE);
    player.Tap("Accept");
    player.Tap("ConfirmButton");
    // The player has accepted and confirmed, but the rival's code doesn't come. The wait must end
    // within 15 s and free the button.
    player.WaitUntil([&] { return MayContinue(player); }, "the end of the wait", 15);
    const Json::Value code = rival.Post("/match/direct/request", {{"selected_deck", 0}}).result.at("match_code");
    rival.Say(Revenge::START_REVENGE, Text(code));
    EXPECT_EQ(rival.AwaitCode(player), Text(code)) << "their own comes back to them";
    player.Wait(2);
    // Join took the first match's message, so this one would belong to a new match, into which the
    // late code must not lead.
    EXPECT_FALSE(rival.HasReceived("matchFound"));
    leave();

    ShowResult(GameResults::OPPONENT_WIN, continued);
    player.Tap("RevengeButton");
    rival.Say(Revenge::RESPONSE_REVENGE_ACCEPT);
    player.Tap("ConfirmButton");
    // The roles are changed: now the player has created the match and the rival is silent. With
    // the delay, the withdrawal takes a while to be answered, and until then the button has to
    // stay locked.
    player.Server().SetHostility({.delayMs = 1000});
    player.WaitFor("ID_REVENGE_NOT_ACCEPTED", 15);
    EXPECT_FALSE(MayContinue(player)) << "the rival may have accepted at the last moment";
    player.Server().SetHostility({});
    player.WaitUntil([&] { return MayContinue(player); }, "the withdrawal", 3);
    player.Wait(1); // the rival's delayed messages are sent only while the clock runs
    const std::string late = rival.AwaitCode(player);
    // The code reaches the rival, but the match behind it has been withdrawn. The server must
    // refuse it, or the rival would wait there alone.
    EXPECT_TRUE(rival.Post("/match/direct/accept", {{"match_code", late}, {"selected_deck", 0}}).error);
    leave();
}

TEST(Match, TheHistoryListsTheNewestFirstAndSharesOncePerCooldown)
{
    TestPlayer player;
    player.Server().AddToGuild(Tzor::Server::VETERAN_NAME, Tzor::Server::SAMPLE_GUILD);
    // The player must not own the two cards that are put into the opponents' decks below, so that
    // tapping them shows what is said about cards one lacks.
    player.EditAccount([](Tzor::Server::Account& account) {
        std::erase_if(account.cards.Change().userCards,
                      [](const auto& card) { return card->id == "card_loomspider" || card->id == "card_mirror_pool"; });
    });
    player.StartInMenu();
    player.Tap("History");
    player.WaitFor("ID_HISTORY_EMPTY");
    player.Picture("match-history-empty");
    player.PressBack();

    // The ages are 300, 1 and 30 hours, so neither this order nor its reverse is the right one.
    // The list has to sort by time to pass.
    std::vector matches{PastMatch("a1b2c3d4e5f6", "Oldest", 1, 300), PastMatch("a1b2c3d4e5f7", "WWWWWWWWWWWW", 3, 1),
                        PastMatch("abcdef", "Middle", 0, 30)};
    // Any version but the current one makes the replay unwatchable, which the last check of this
    // test looks for.
    matches[2].gameplayDataVersion = "0";
    matches[2].gameMode = "friendly";
    matches[0].gameMode = "TOURNAMENT";
    matches[0].tournamentId = "tournament_classic";
    for (MatchInfo& match : matches) {
        match.opponentCards[0] = Krel::UI::CardRules::DisplayCard("card_loomspider", 1);
        match.opponentCards[1] = Krel::UI::CardRules::DisplayCard("card_mirror_pool", 1);
    }
    player.EditAccount([&](Tzor::Server::Account& account) { account.matches = matches; });
    // The first request for the history fails, so the list can appear only by way of Retry.
    player.Server().FailNext(Tzor::Client::Endpoints::MATCH_HISTORY.path, REFUSED);
    player.Tap("History");
    player.Tap("Retry");
    player.WaitFor("Victory");
    player.Picture("match-history");
    // Places count upwards, so the greater y is higher in the list. The victory is an hour old and
    // has to stand above the defeat of 30 hours ago.
    EXPECT_GT(player.PlaceOf("Victory").y, player.PlaceOf("Defeat").y);
    // The entry shows the last five characters of the id a1b2c3d4e5f7. The oldest match ends in
    // 4e5f6, so the two can't be confused.
    EXPECT_TRUE(player.Sees("ID: 4e5f7"));

    // Looks through the cells of the opponent's deck, some of which may hold no card. The wanted
    // card has to be there, which the loop above has seen to.
    const auto tapCard = [&](std::string_view id) {
        const auto cells = player.WaitFor("Opponent/Well").GetAllBelow<Krel::UI::UICharacterCardController>();
        const auto isWanted = [&](const auto* cell) { return cell->Card() && cell->Card()->id == id; };
        player.Tap((*std::ranges::find_if(cells, isWanted))->Object());
    };
    tapCard("card_mirror_pool");
    EXPECT_THAT(player.TextOf("*HudTextCallout"), HasSubstr("from league 5 on"));
    tapCard("card_loomspider"); // isn't owned either, but the player has reached its league
    player.WaitFor("ID_CARD_LOOMSPIDER");
    player.PressBack();
    player.WaitUntilGone("ID_CARD_LOOMSPIDER");

    player.Tap("Share");
    player.Picture("match-share");
    player.Tap("Buttons/Confirm");
    player.WaitFor("ID_GUILD_REPLAY_SHARED");
    // After 3 s the cooldown still holds and the tap brings a hint. After 120 more it is over and
    // the window for sharing opens again.
    player.Wait(3);
    player.Tap("Share");
    EXPECT_THAT(player.TextOf("*HudTextCallout"), HasSubstr("You can share again"));
    player.Wait(120);
    player.Tap("Share");
    player.WaitFor("ID_HISTORY_SHARE_TITLE");
    player.PressBack();

    player.ScrollTo("Middle", "List");
    player.Tap("Middle");
    player.WaitFor("ID_BUTTON_VIEW_PROFILE");
    player.Drag("List", {0, 250});
    EXPECT_TRUE(player.Sees("ID_HISTORY_REPLAY_EXPIRED"));
}

TEST(Match, AFriendlyChallengeCarriesMessageArenaAndDeck)
{
    using Popup = Krel::UI::FriendlyBattlePopupController;
    TestPlayer player;
    player.StartInMenu();
    // Stays empty until the popup calls back, so the assertion after Fight also proves that the
    // call has come.
    std::optional<Popup::Config> chosen;
    WindowsManager::Open<Popup>(Popup::PATH, UILayer::POPUP)->Init([&](const Popup::Config& config) {
        chosen = config;
    });
    EXPECT_EQ(player.TextOf("StageNumberSelector"), "League 3");
    player.Picture("match-friendly");
    player.Tap("StageNameSelector/Next");
    player.Tap("Decks/Tab3");
    player.Wait(0.5);
    EXPECT_EQ(player.TextOf("StageNameSelector"), "Seedling Nook") << "higher ones aren't offered";
    EXPECT_EQ(player.TextOf("StageNumberSelector"), "League 3");
    player.Tap("Fight");
    ASSERT_TRUE(chosen);
    // The third tab is deck 2. The test never enters a message, so the one expected here is what
    // the popup offers by itself.
    EXPECT_EQ(std::tuple(chosen->message, chosen->levelId, chosen->selectedDeck),
              std::tuple("Who dares?", "sc_lvl_nook_merged", 2));
}

} // namespace Journeys
