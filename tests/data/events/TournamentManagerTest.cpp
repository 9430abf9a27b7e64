/*
 * Follows a player through a tournament and checks what entering costs and what the prizes hold.
 * Answer sets the server's replies for a path, and Finish runs one request and tells whether it
 * ended in an error. The first test depends on its order, since joining, drafting, claiming and
 * quitting each work on the tournament left by the step before. The second needs no server replies
 * of its own: it changes the player's tickets and the product in the store, and reads the texts
 * again.
 */
#include "data/events/TournamentManager.h"

#include "../player/PlayerTest.h"

using namespace Tzor::Client;
using Krel::TournamentManager;

namespace {

class TournamentManagerTest : public PlayerTest
{
protected:
    TournamentManagerTest()
    {
        entry->id = "entry";
        entry->recipeName = "ticket";
        entry->price = 50;
        entry->currencyType = Consumables::Types::HARD_CURRENCY;
        store.products = {entry};
    }

    // The store holds this same object, so a test that changes its price or tokens changes what
    // the manager finds there.
    const std::shared_ptr<Model::Product> entry = std::make_shared<Model::Product>();
    const TournamentManager::Row row{.id = "draft", .entryProduct = "entry", .productReward = "prize"};
    TournamentManager tournaments;
};

} // namespace

TEST_F(TournamentManagerTest, PlaysOneFromItsEntryToItsPrize)
{
    Own(R"([{"id":"ticket","qty":2}])");
    LogInWith(R"("cards":{"cards":[{"id":"card1"}]})");
    Answer("/tournament/get", R"({"result":{"available_tournaments":[{"_id":"i1","gamedata_id":"draft"}]}})");
    EXPECT_FALSE(Finish([&](const Done& done) { tournaments.GetTournament(done); }));
    // Kept from before joining, to show later that replies fill this object instead of putting a
    // new one in its place.
    const auto held = tournaments.Tournament();
    EXPECT_FALSE(tournaments.GetTournamentConfigForCurrentInstance());

    // The first attempt gets the refusal and the second the good reply. A ticket is taken only
    // when joining succeeds, so the quantity goes 2, 2, 1, and the success also clears the
    // outdated mark.
    Answer("/tournament/join", ErrorReply(400),
           {R"({"result":{"a_id":"draft","i_id":"i1","draft_card_options":["card1","tower"]}})"});
    EXPECT_TRUE(Finish([&](const Done& done) { tournaments.JoinTournament("i1", true, done); }));
    EXPECT_EQ(inventory.GetQuantity("ticket"), 2);
    EXPECT_TRUE(tournaments.IsOutdated()) << "the server may have let them in all the same";
    EXPECT_FALSE(Finish([&](const Done& done) { tournaments.JoinTournament("i1", true, done); }));
    EXPECT_EQ(inventory.GetQuantity("ticket"), 1);
    EXPECT_FALSE(tournaments.IsOutdated());
    EXPECT_EQ(LastRequest("/tournament/join").target(), "/tournament/join?tournament_id=i1&free_token=True");
    EXPECT_EQ(held->draftCardOptions.size(), 2u) << "screens hold the same object";
    EXPECT_EQ(tournaments.GetTournamentConfigForCurrentInstance()->gamedataId, "draft");

    // The unknown card "?" must not turn up under any type, so each of the three types finds
    // exactly one card.
    Answer("/tournament/draft-card",
           R"({"result":{"loadout":[{"id":"card1"},{"id":"tower"},{"id":"heal"},{"id":"?"}]}})");
    EXPECT_FALSE(Finish([&](const Done& done) { tournaments.DraftCard("card1", done); }));
    using Types = Model::Tournament::CardTypes;
    for (const auto& [type, id] :
         {std::pair(Types::TOWER, "tower"), {Types::SPECIAL, "heal"}, {Types::CARD, "card1"}}) {
        const auto found = Model::GetCardsForType(*held, type);
        ASSERT_EQ(found.size(), 1u);
        EXPECT_EQ(found[0]->id, id);
    }

    // Two drops of the same card add up, 2 + 3 = 5, and the drop without key or value does no
    // harm. An instance without claimed wins, such as "i2", gives 0.
    Answer("/tournament/claim", R"({"result":{"tournament":{"i_wins_claimed":{"i1":3}},
        "drops":{"drops":[{"type":24,"key":"card1","value":2},{"type":24,"key":"card1","value":3},{"type":6}]}}})");
    EXPECT_FALSE(Finish(
        [&](const Done& done) { tournaments.ClaimReward([done](const Error& error, const auto&) { done(error); }); }));
    EXPECT_EQ(cards.GetUserCardById("card1")->accumulated, 5);
    EXPECT_EQ(tournaments.GetHighestWinsClaimed("i1"), 3);
    EXPECT_EQ(tournaments.GetHighestWinsClaimed("i2"), 0);

    Answer("/tournament/quit", ErrorReply(400));
    EXPECT_FALSE(tournaments.IsOutdated());
    EXPECT_TRUE(Finish([&](const Done& done) {
        tournaments.QuitTournament([done](const Error& error, const auto&) { done(error); });
    }));
    EXPECT_TRUE(tournaments.IsOutdated()) << "the server may have let them go all the same";
}

TEST_F(TournamentManagerTest, TellsWhatAnEntryCosts)
{
    Own(R"([{"id":"ticket","qty":1}])");
    LogInWith();
    // Worked out anew at each call, so it shows the changes made in between.
    const auto fee = [&] { return TournamentManager::GetEntryFeeText(row); };
    EXPECT_EQ(fee(), "ID_TOURNAMENT_1FREE_ENTRTY");
    // Together with the ticket there is now more than one free entry, which changes the text.
    entry->tokens = Model::ProductTokens{.inventory = 1, .count = 1};
    EXPECT_EQ(fee(), "ID_TOURNAMENT_FREE_ENTRIES");

    // There are three free entries to begin with: one ticket, one token in the inventory and one
    // in count. So the first removal leaves 2.
    for (const int free : {2, 1, 0}) { // uses the ticket first, then the tokens
        TournamentManager::ForceRemoveToken(row);
        EXPECT_EQ(TournamentManager::HasFreeEntry(row), free > 0) << free;
    }
    // One removal too many: the count stops at 0 instead of turning negative.
    TournamentManager::ForceRemoveToken(row);
    EXPECT_EQ(entry->tokens->count, 0);
    EXPECT_EQ(fee(), R"(<sprite="currency" index=2>50)");
    entry->price = 1500;
    EXPECT_EQ(fee(), R"(<sprite="currency" index=2>1500)");
    // A currency without a sprite for this text gives an empty one, not a bare number, and so does
    // a product that the store doesn't have.
    entry->currencyType = Consumables::Types::PRISM_CURRENCY;
    EXPECT_EQ(fee(), "");
    EXPECT_EQ(TournamentManager::GetEntryFeeText({.entryProduct = "unknown"}), "");

    const auto prize = std::make_shared<Model::Product>();
    // The id is the row's productReward, an underscore and the number of wins, so 3 wins find
    // "prize_3", and 2 wins find nothing.
    prize->id = "prize_3";
    prize->payload = R"({"chest":{"sc":"10-20","t_cards":4,"g_rar":[3,1]}})";
    store.products.push_back(prize);
    EXPECT_EQ(TournamentManager::GetPrizeChestData(row, 3)->totalCards, 4);
    EXPECT_FALSE(TournamentManager::GetPrizeChestData(row, 2));
    // The same product was read well a moment ago, so this also shows that the payload is parsed
    // at each call.
    prize->payload = "no JSON";
    EXPECT_FALSE(TournamentManager::GetPrizeChestData(row, 3));
}
