// Tournaments: the list, the entry, the draft, the matches, and what is won.

#include "../player/Fighter.h"
#include "EventsJourney.h"
#include "data/events/TournamentManager.h"
#include "data/gamedata/Gamedata.h"
#include "data/gamedata/LoadContent.h"
#include "engine/device/Screen.h"
#include "peers/PlainClient.h"
#include "server/rules/TournamentCalendar.h"
#include "simulation/SandboxAISystemHelper.h"
#include "support/Folders.h"
#include "ui/cards/decks/PlayerDeckDisplayController.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/hub/MainHub.h"
#include "ui/framework/windows/WindowsManager.h"

#include <gmock/gmock.h>

namespace Journeys {

namespace {

using Krel::TournamentManager;
namespace LocalPlayer = Krel::LocalPlayer;
using testing::HasSubstr;
using Tzor::Server::Account;

// When the journeys begin, the Windfall Cup and the Lantern Cup are running, the Mayfly Cup is coming, and the Old Oak
// Cup has just ended.
constexpr char WINDFALL_CUP[] = "ID_TOURNAMENT_DRAFT";
constexpr char LANTERN_CUP[] = "ID_TOURNAMENT_LANTERN";
constexpr char MAYFLY_CUP[] = "ID_TOURNAMENT_MAYFLY";
constexpr char OLD_OAK_CUP[] = "ID_TOURNAMENT_CLASSIC";
constexpr char REWARD_TOOLTIP[] = "*TournamentOneTimeRewardTooltip";

class Contestant : public Fighter
{
public:
    explicit Contestant(PlayerOptions options = {}) : Fighter({.seconds = 60, .overtime = 5}, std::move(options)) {}

    static const TournamentManager::State& Run() { return *TournamentManager::Instance().Tournament(); }

    void OpenPage()
    {
        StartInMenu();
        Tap("Tab_rankings");
    }

    void LeavePageAndReturn()
    {
        Tap("Tab_battle");
        Wait(1); // until the tabs have taken their new places
        Tap("Tab_rankings");
    }

    void GiveTickets(int count)
    {
        EditAccount([=](Account& account) {
            account.inventory.Change().recipes.push_back({"tournament_token", count});
        });
    }

    // Puts the player into the Windfall Cup with a full deck. To be called before the start.
    void Enlist(int wins, int losses, int winsClaimed)
    {
        const auto gamedata =
            Tzor::Client::Gamedata::LoadGamedata(Tzor::Client::Gamedata::LoadContent(SourcePath("content")).gamedata);
        EditAccount([&](Account& account) {
            const auto instance = Tzor::Server::ListTournaments(*gamedata).front();
            const auto& deck = *account.deck->userDecks.front();
            std::vector<std::string> cards = deck.cards;
            cards.insert(cards.end(), {deck.towers[1], deck.abilities[0]});
            account.tournament = {.activeTournamentId = instance.gamedataId,
                                  .instanceTournamentId = instance.id,
                                  .loadout = Tzor::Server::AtTournamentLevel(*gamedata, cards),
                                  .wins = wins,
                                  .losses = losses,
                                  .winsClaimed = {{instance.id, winsClaimed}}};
        });
    }

    // Picks a troop if there is one, so that the deck can win.
    void Pick()
    {
        WaitFor("DraftCardContainer/Card");
        WaitUntil([&] { return FindAll("DraftCardContainer/Card").size() == Run().draftCardOptions.size(); },
                  "the answer to the pick before");
        const auto& options = Run().draftCardOptions;
        const auto troop = std::ranges::find_if(options, [](const std::string& id) {
            return Krel::UI::CardRules::Find(id)->cardType == GameplayCommon::CardTypes::TROOP;
        });
        Tap(*FindAll("DraftCardContainer/Card").at(troop == options.end() ? 0 : troop - options.begin()));
        Wait(1);
    }

    int CardsInDeck()
    {
        const auto& cells = WaitFor("DeckController").Get<Krel::UI::PlayerDeckDisplayController>()->Cards();
        return std::ranges::count_if(cells, [](const auto& cell) { return cell.Get()->Card() != nullptr; });
    }

    // Returns when the player has left the result's screen.
    void Fight(bool toWin)
    {
        Tzor::Simulation::SandboxAISystemHelper::BotInactive = toWin;
        Tap("BattleButton");
        WaitForCards();
        if (toWin)
            AttackUntilTheEnd();
        WaitFor("ContinueButton", 150);
        Tap("ContinueButton");
    }

    void SkipTo(double utcTime)
    {
        Clock().Advance(utcTime - Clock().UtcTime());
        WaitForNewOffers(*this);
    }
};

} // namespace

TEST(Events, PlaysATournamentFromItsDraftToItsPrize)
{
    Contestant player;
    player.GiveTickets(2);
    player.OpenPage();
    const int dewdrops = LocalPlayer::Stat().premiumCurrency;
    player.Tap(WINDFALL_CUP);
    EXPECT_THAT(player.TextOf("Join"), HasSubstr("2 free entries"));
    player.Tap("Join");
    for (int left = 10; left > 0; --left) {
        EXPECT_EQ(player.TextOf("CardsLeftText"), fmt::format("Cards left: {}", left));
        EXPECT_EQ(player.CardsInDeck(), 10 - left);
        player.Pick();
    }
    player.WaitFor("BattleButton");
    EXPECT_EQ(player.CardsInDeck(), 10);
    EXPECT_EQ(TournamentManager::GetDraftEntryTokensCount(), 1);
    EXPECT_EQ(LocalPlayer::Stat().premiumCurrency, dewdrops);

    // The first win is counted up on the screen, and brings gold.
    const int gold = LocalPlayer::Stat().softCurrency;
    player.Fight(true);
    player.EditAccount([](Account& account) {
        EXPECT_EQ(account.matches.at(0).playerTowers.at(1)->level, 9) << "in the history, as every tower there";
    });
    player.WaitFor("0/9 wins");
    player.WaitFor("1/9 wins");
    EXPECT_EQ(player.TextOf("Counter"), "1");
    player.Tap("Button/Claim");
    player.WaitUntilGone(REWARD_TOOLTIP);
    EXPECT_EQ(LocalPlayer::Stat().softCurrency, gold + 250);

    player.Fight(false);
    player.WaitFor("LossPip/Cross");
    EXPECT_EQ(player.FindAll("LossPip/Cross").size(), 1u);
    EXPECT_EQ(player.FindAll("LossPip/Cross").at(0)->Parent(), player.FindAll("LossPip").at(0));
    EXPECT_EQ(player.TextOf("ProgressText"), "1/9 wins");

    // The last win brings a chest of its own before the prize.
    player.EditAccount([](Account& account) { account.tournament.wins = 8; });
    player.Fight(true);
    player.WaitFor("8/9 wins");
    EXPECT_FALSE(player.Sees("ClaimButton"));
    player.Tap("Button/Claim");
    TapThroughChest(player);
    player.WaitFor("MaxWinFx/Rays");
    EXPECT_THAT(player.TextOf("PrizeGroup"), HasSubstr("590"));
    player.Picture("tournament-won");
    const int goldBeforePrize = LocalPlayer::Stat().softCurrency;
    player.Tap("ClaimButton");
    player.Picture("tournament-chest", 2);
    TapThroughChest(player);
    EXPECT_GE(LocalPlayer::Stat().softCurrency, goldBeforePrize + 590);
    EXPECT_EQ(LocalPlayer::Stat().tournamentStats->wins, 2);

    player.Tap(WINDFALL_CUP);
    EXPECT_THAT(player.TextOf("Join"), HasSubstr("1 free entry"));
    EXPECT_EQ(player.FindAll("ClaimedIcon").size(), 4u);
    player.Picture("tournament-entry-again");
}

TEST(Events, EntersATournamentOnlyWhileItRunsAndForItsPrice)
{
    Contestant player;
    player.EditAccount([](Account& account) {
        account.stat.Change().softCurrency = 260;
        account.stat.Change().premiumCurrency = 19;
    });
    player.OpenPage();
    player.TapAt(player.PlaceOf(OLD_OAK_CUP));
    player.Wait(0.5);
    EXPECT_EQ(Krel::UI::WindowsManager::GetWindowCountForLayer(Krel::UI::UILayer::POPUP), 0);
    player.Tap(MAYFLY_CUP);
    player.WaitFor("*TournamentInfo");
    player.Picture("tournament-info-coming");
    player.PressBack();

    // The player closes the offers of dewdrops and of gold without buying. If the game asked to join anyway, the
    // server would refuse, and the logged error would fail the test.
    for (const char* cup : {WINDFALL_CUP, LANTERN_CUP}) {
        player.Tap(cup);
        player.Tap("Join");
        player.WaitFor("*Upsell");
        player.Wait(0.5);
        player.PressBack();
        player.WaitUntilGone("*Upsell");
        player.Wait(1);
        EXPECT_TRUE(player.CanTap("Join")) << cup;
        player.Tap("Header/Close");
    }

    const auto next = Contestant::Run().availableTournaments->at(2);
    player.SkipTo(next.startTime);
    player.LeavePageAndReturn();
    player.WaitFor(MAYFLY_CUP);
    player.Wait(1); // until the page has come to rest
    EXPECT_EQ(Contestant::Run().availableTournaments->at(1).id, next.id) << "the list has moved on";
    FailOnce(player, "/tournament/join");
    player.Tap(MAYFLY_CUP);
    player.Tap("Join");
    player.Tap("Use");
    player.WaitUntilGone("*TournamentConfirmCard");
    player.Wait(1);
    EXPECT_EQ(LocalPlayer::Stat().softCurrency, 300) << "the join has failed";
    player.Tap(MAYFLY_CUP);
    player.Tap("Join");
    player.WaitFor("CardsLeftText");
    EXPECT_EQ(LocalPlayer::Stat().softCurrency, 0);
}

TEST(Events, TheOpenListOfTournamentsFollowsTheCalendar)
{
    Contestant player;
    player.OpenPage();
    player.WaitFor(WINDFALL_CUP);
    FailOnce(player, "/tournament/get");
    for (const size_t place : {1, 0}) { // the Lantern Cup ends before the weekly one
        const auto listed = [&] { return Contestant::Run().availableTournaments->at(place); };
        const auto old = listed();
        player.SkipTo(old.endTime - 4);
        player.WaitFor("ID_TOURNAMENT_MAIN_HAS_ENDED");
        EXPECT_EQ(listed().id, old.id);
        player.WaitUntil([&] { return listed().id != old.id; }, "the next one", 65);
        player.WaitFor(WINDFALL_CUP, 1);
    }
    WaitForNewOffers(player);
    player.Tap(WINDFALL_CUP);
    player.WaitFor("Join");
}

TEST(Events, GoesOnWithADraftAfterAFailedPickASlowReplyAndARestart)
{
    Contestant player;
    player.OpenPage();
    player.Tap(LANTERN_CUP);
    player.Tap("Join");
    player.Tap("DraftCardContainer/Info");
    player.Tap("Header/Close");
    player.Pick();
    const glm::vec2 card = player.PlaceOf("DraftCardContainer/Card");
    player.TapAt(card);
    player.Wait(0.5);
    player.TapAt(card);
    player.Wait(1);
    EXPECT_EQ(player.CardsInDeck(), 2) << "an impatient second tap takes none of the next cards";

    const std::string offer = player.TextOf("Offer/CardContainer");
    FailOnce(player, "/tournament/draft-card");
    player.Pick();
    EXPECT_EQ(player.TextOf("Offer/CardContainer"), offer);
    EXPECT_EQ(player.CardsInDeck(), 2);

    player.Server().SetHostility({.delayMs = 2000});
    player.Pick();
    EXPECT_EQ(player.FindAll("DraftCardContainer/Card").size(), 2u) << "the picked one is gone, and no new one there";
    player.Server().SetHostility({});
    player.WaitFor("Cards left: 7");
    player.TapAt(card);
    player.Wait(1);

    player.Quit();
    player.OpenPage();
    EXPECT_EQ(player.CardsInDeck(), 3);

    // As if the server had taken a pick and its answer had been lost: the server now offers another card, and refuses
    // the three that the player still sees.
    const std::vector<std::string> some = {"card_mossback", "card_ramhorn", "card_skimmer", "card_bogleech"};
    const auto next = *std::ranges::find_if(some, [](const std::string& id) {
        return std::ranges::find(Contestant::Run().draftCardOptions, id) == Contestant::Run().draftCardOptions.end();
    });
    player.EditAccount([&](Account& account) { account.tournament.draftCardOptions = {next}; });
    player.AllowError("/tournament/draft-card");
    player.Pick();
    player.Tap("ID_BUTTON_CONTINUE");
    player.LeavePageAndReturn();
    player.Pick();
    EXPECT_EQ(player.CardsInDeck(), 4);

    player.SkipTo(Contestant::Run().availableTournaments->at(1).endTime);
    player.Pick();
    player.WaitFor("ClaimButton");
}

TEST(Events, PutsOffAOneTimeRewardThatFailsAndGivesUpTheTournament)
{
    Contestant player;
    player.Enlist(3, 1, 1);
    player.OpenPage();
    FailOnce(player, "/tournament/claim-one-time-reward");
    player.WaitFor(REWARD_TOOLTIP);
    player.PressBack();
    EXPECT_FALSE(player.Sees("Later"));
    player.Tap("Button/Claim");
    player.Picture("tournament-reward-failed");
    player.Tap("Later");

    const auto pips = player.FindAll("OneTimeRewardPip");
    player.Tap(*pips.at(2));
    EXPECT_THAT(player.TextOf(REWARD_TOOLTIP), HasSubstr("Wins: 6"));
    EXPECT_FALSE(player.Sees("Button/Claim"));
    player.Tap(*pips.at(1));
    player.Tap("Button/Claim");
    player.WaitUntilGone(REWARD_TOOLTIP);
    player.Tap(*pips.at(1));
    player.WaitFor("ID_ALREADY_CLAIMED");

    player.Tap("BattleButton");
    player.Picture("tournament-search", 1);
    player.Tap("Cancel");
    player.Tap("Quit");
    player.Tap("Header/Close");
    FailOnce(player, "/tournament/quit");
    for (const bool fails : {true, false}) {
        player.Tap("Quit");
        player.Tap("ID_BUTTON_CONFIRM");
        player.Wait(1);
        EXPECT_EQ(player.Sees("BattleButton"), fails);
    }
    EXPECT_THAT(player.TextOf("PrizeGroup"), HasSubstr("230"));
    EXPECT_FALSE(player.Sees("MaxWinFx/Rays"));

    FailOnce(player, "/tournament/claim");
    player.Tap("ClaimButton");
    player.Wait(1);
    player.Tap("ClaimButton");
    TapThroughChest(player);
    player.WaitFor(LANTERN_CUP);
}

TEST(Events, TheRewardOfTheLastWinStaysAtItsPlaceWhileTheWindowChangesItsShape)
{
    Contestant player;
    player.Enlist(9, 1, 6);
    player.OpenPage();
    const Engine::SceneObject& tail = *player.WaitFor(REWARD_TOOLTIP).Find("Tail");
    for (const glm::ivec2 screen : {glm::ivec2(450, 975), glm::ivec2(675, 900), glm::ivec2(420, 980)}) {
        Engine::Screen::SetNativeSize(screen);
        player.Picture(fmt::format("tournament-reward-{}", screen.x));
        EXPECT_NEAR(tail.WorldPosition().x, player.FindAll("OneTimeRewardPip").back()->WorldPosition().x, 0.2);
        EXPECT_TRUE(player.CanTap("Button/Claim"));
    }
}

TEST(Events, BringsAnOwnDeckToATournamentWhoseTimeRunsOut)
{
    Contestant player;
    player.Clock().SetUtcTime(player.Clock().UtcTime() + 4 * 86400);
    player.OpenPage();
    player.Tap(OLD_OAK_CUP);
    player.Picture("tournament-entry-plain");
    player.Tap("Join");
    player.WaitFor("BattleButton");
    EXPECT_EQ(player.CardsInDeck(), 10);
    player.Tap("Banner/Info");
    player.Picture("tournament-info", 3);
    player.PressBack();

    player.LeavePageAndReturn();
    player.WaitFor("BattleButton");
    player.SkipTo(TournamentManager::Instance().GetTournamentConfigForCurrentInstance()->endTime);
    player.Picture("tournament-over");
    EXPECT_EQ(player.TextOf("TournamentTimer"), "This tournament is over");
    player.Tap("ClaimButton");
    TapThroughChest(player);
    player.WaitFor("ID_TOURNAMENTS_TITLE");
}

TEST(Events, PresentsTheLastTournamentMatchAlsoWhenTheStateComesLate)
{
    Contestant player;
    player.Enlist(0, 2, 0);
    player.OpenPage();
    player.Fight(false);
    player.Server().SetHostility({.delayMs = 3000});
    player.WaitUntil([&] { return player.IsInMenu(); }, "the menu");
    EXPECT_FALSE(player.Sees("ProgressText"));
    player.WaitUntil([&] { return player.CanTap("ClaimButton"); }, "the prize");
    EXPECT_EQ(player.FindAll("LossPip/Cross").size(), 3u);
}

TEST(Events, PresentsATournamentMatchWhoseStateCameWhileThePageWasLeft)
{
    Contestant player;
    player.Enlist(0, 2, 0);
    player.OpenPage();
    player.Fight(false);
    player.Server().SetHostility({.delayMs = 6000});
    player.WaitUntil([&] { return player.IsInMenu(); }, "the menu");
    player.Tap("Tab_battle");
    ASSERT_FALSE(Contestant::Run().completed) << "the state must still be on its way";
    player.WaitUntil([] { return Contestant::Run().completed; }, "the state");
    Krel::UI::IMainHub::Find()->GoToTab(Tzor::Client::Model::HubScreens::RANKINGS);
    player.Step(0.1); // a frame so long that the page comes into view and is the hub's current one at once
    player.WaitUntil([&] { return player.CanTap("ClaimButton"); }, "the prize");
    EXPECT_EQ(player.FindAll("LossPip/Cross").size(), 3u);
}

// A rejoined match returns to the battle page, so its result waits until the player opens the tournament.
TEST(Events, WinsATournamentMatchAgainstAnotherPlayerDespiteARestart)
{
    Contestant player({.server = {.secondsUntilBot = 100}});
    player.Enlist(3, 0, 3);
    player.OpenPage();
    player.Tap("BattleButton");
    PlainClient rival(player.Server());
    player.Server().Edit(rival.id, [](Account& account) {
        account.stat.Change().league = 1;
        account.tournament = Contestant::Run();
    });
    ASSERT_FALSE(
        rival.Emit("/match/request/tournament", {{"tournament", Contestant::Run().instanceTournamentId}}).error);
    player.WaitUntil([&] { return rival.HasReceived("matchFound"); }, "the match");
    rival.Emit("/match/ready", {{"match_id", rival.Await("matchFound").payload.at("match_id")}});
    player.WaitForCards();

    player.Start();
    player.WaitUntil([&] { return player.CanTap("Slot3") && !player.Sees("LoadingScreen"); }, "the battle again");
    player.AttackUntilTheEnd();
    player.Picture("tournament-result", 4);
    player.Tap("ContinueButton");
    player.WaitUntil([&] { return player.IsInMenu(); }, "the menu");
    player.Tap("Tab_rankings");
    player.WaitFor("4/9 wins");
}

// While the page presents the last win it ignores taps, but a deep link can still open another page.
TEST(Events, ATournamentsPrizeStaysInReachIfThePageIsLeftDuringTheLastWin)
{
    using Tzor::Client::Model::HubScreens;
    Contestant player;
    player.Enlist(8, 0, 6);
    player.OpenPage();
    player.Fight(true);
    player.WaitUntil([&] { return player.Sees("Counter") && player.TextOf("Counter") == "9"; }, "the count");
    Krel::UI::IMainHub::Find()->GoToTab(HubScreens::BATTLE);
    player.Wait(2);
    player.Tap("Tab_rankings");
    player.Tap("Button/Claim");
    TapThroughChest(player);
    EXPECT_EQ(player.TextOf("ProgressText"), "9/9 wins");
    player.WaitUntil([&] { return player.CanTap("ClaimButton"); }, "the prize");
}

TEST(Events, TowersFightATournamentAtTheLevelThatTheirCardsShow)
{
    Contestant player;
    player.Enlist(0, 0, 0);
    player.OpenPage();
    player.Tap("BattleButton");
    player.WaitForCards();

    std::vector<int> levels;
    for (const auto& command : player.Match().GetSerializedCommands())
        if (const auto* tower = std::get_if<std::shared_ptr<Tzor::Simulation::CreateTowerAISystemCommand>>(&command))
            levels.push_back((*tower)->level);
    ASSERT_EQ(levels.size(), 6u);
    ASSERT_NE(levels.front(), LocalPlayer::Stat().level);
    for (const auto& card : Tzor::Client::Gamedata::CurrentGamedata()->cards.items)
        if (card.cardType == GameplayCommon::CardTypes::TOWER) {
            EXPECT_THAT(levels, testing::Each(Krel::UI::CardRules::TournamentLevel(card.rarity))) << card.id;
        }
}

TEST(Events, ADrawnTournamentMatchCountsForNothing)
{
    Contestant player;
    player.Enlist(2, 2, 1);
    player.OpenPage();
    Tzor::Simulation::SandboxAISystemHelper::BotInactive = true;
    player.Tap("BattleButton");
    player.WaitFor("ContinueButton", 150);
    ASSERT_EQ(player.Game().GameResult(), Tzor::Client::Model::GameResults::DRAW);
    player.Tap("ContinueButton");
    EXPECT_EQ(player.TextOf("ProgressText"), "2/9 wins");
    EXPECT_EQ(player.FindAll("LossPip/Cross").size(), 2u);
    player.WaitUntil([&] { return player.CanTap("BattleButton"); }, "the next match");
}

TEST(Events, PaysForEntryPicksAndPrizeOnceThoughEveryRequestIsRepeated)
{
    Contestant player;
    player.OpenPage();
    const int gold = LocalPlayer::Stat().softCurrency;
    player.Tap(LANTERN_CUP);
    player.WaitFor("Join");
    player.Server().SetHostility({.path = "/tournament/", .cut = 1, .perRequest = 1});
    player.Tap("Join");
    player.Pick();
    player.WaitFor("Cards left: 9");

    player.SkipTo(Contestant::Run().availableTournaments->at(1).endTime);
    player.Pick();
    player.Picture("tournament-over-in-draft", 1);
    EXPECT_EQ(player.CardsInDeck(), 1);
    player.Tap("ClaimButton");
    TapThroughChest(player);
    player.WaitFor(MAYFLY_CUP);
    player.EditAccount([&](Account& account) { EXPECT_EQ(account.stat->softCurrency, gold - 300 + 50); });
}

// Taking a picture also checks that all texts fit.
TEST(Events, ShowsTheTournamentScreensInEveryLanguageAndShape)
{
    std::vector<PlayerOptions> devices;
    for (const char* language : {"en", "de", "ru"})
        for (const glm::ivec2 screen : {glm::ivec2(450, 1050), glm::ivec2(675, 900)})
            devices.push_back({.language = language, .screen = screen});
    for (const PlayerOptions& device : AndOtherLanguages(devices)) {
        Contestant player(device);
        const auto picture = [&](const char* name) {
            player.Picture(fmt::format("tournament-{}-{}-{}", name, device.language, device.screen.x), 1);
        };
        player.GiveTickets(12);
        FailOnce(player, "/tournament/get");
        player.OpenPage();
        EXPECT_THAT(player.TextOf("TicketsAmount"), HasSubstr("12"));
        picture("none");
        player.LeavePageAndReturn();
        player.WaitFor(LANTERN_CUP);
        picture("list");
        player.Tap(LANTERN_CUP);
        picture("entry-card");
        player.Tap("Header/Close");
        player.Tap(WINDFALL_CUP);
        picture("entry");
        player.Tap("Join");
        for (int picks = 0; picks < 3; ++picks)
            player.Pick();
        picture("draft");

        player.Quit();
        player.Enlist(3, 1, 1);
        player.OpenPage();
        player.WaitFor(REWARD_TOOLTIP);
        picture("reward");
        player.Tap("Button/Claim");
        player.Wait(3);
        picture("run");
        player.Tap("PrizesButton");
        picture("prizes");
    }
}

} // namespace Journeys
