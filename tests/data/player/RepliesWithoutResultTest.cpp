/*
 * Checks that a successful reply whose result is null leaves the inventory, settings, cards, decks
 * and tournament as they were. The test first fills the managers with known values, then switches
 * the answers to null, repeats the requests and compares the values.
 */
#include "PlayerTest.h"

#include "data/events/TournamentManager.h"
#include "data/player/SettingsManager.h"

using namespace Tzor::Client;

TEST_F(PlayerTest, AnswersWithoutAResultTakeNothingAway)
{
    Krel::SettingsManager settings;
    Krel::TournamentManager tournaments;
    Own(R"([{"id":"chest","qty":1}])");
    Answer("/settings", R"({"result":{"options":{"music":0.5},"rate":true}})");
    Answer("/tournament/get",
           R"({"result":{"a_id":"draft","wins":2,"available_tournaments":[{"end_time":1500000060}]}})");
    LogInWith(R"("cards":{"cards":[{"id":"card1","level":1}]},"deck":{"selected_deck":1,"decks":[{"id":0},{"id":1}]})");
    EXPECT_FALSE(Finish([&](const Done& done) { tournaments.GetTournament(done); }));

    // The login sets the server's time to 1500000000 seconds and the listed tournament ends at
    // 1500000060, so 61 seconds take the clock just past its end.
    Frame(61);
    EXPECT_TRUE(tournaments.HasListChanged());
    // Only now may the answers change, since the values above had to be loaded first.
    for (const char* path : {"/inventory", "/settings", "/tournament/get"})
        Answer(path, R"({"result":null})"); // as the test server answers all other paths
    for (const std::function<void(Done)>& request : std::initializer_list<std::function<void(Done)>>{
             [&](Done done) { inventory.GetInventory(done); },
             [&](Done done) { inventory.SellItem("chest", 1, done); },
             [&](Done done) { inventory.UsePotion("potion", "card1", done); },
             [&](Done done) { settings.GetSettings(done); },
             [&](Done done) { settings.BatchUpdateFTE(done); },
             [&](Done done) { cards.CallGetUserCards(done); },
             [&](Done done) { cards.CallGetUserDecks(done); },
             [&](Done done) { tournaments.GetTournament(done); },
             [&](Done done) { tournaments.QuitTournament([done](const Error& error, const auto&) { done(error); }); },
         })
        EXPECT_FALSE(Finish(request));

    // The sale of one chest succeeded, yet the count stays 1: it follows the list in the reply and
    // isn't lowered locally.
    EXPECT_EQ(inventory.GetQuantity("chest"), 1);
    EXPECT_EQ(settings.settings.options.musicVol, 0.5f);
    EXPECT_TRUE(settings.settings.rateMyAppComplete);
    EXPECT_TRUE(cards.GetUserCardById("card1"));
    EXPECT_EQ(cards.Decks()->selectedDeckId, 1);
    EXPECT_EQ(tournaments.Tournament()->wins, 2);
    EXPECT_FALSE(tournaments.HasListChanged()) << "the open list would ask again at once, and never stop";
}
