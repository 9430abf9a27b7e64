// Players can get from the server what the store, the news and the tables of game data promise.

#include "data/gamedata/Cards.h"
#include "data/gamedata/Gamedata.h"
#include "data/gamedata/Leagues.h"
#include "data/gamedata/LoadContent.h"
#include "data/gamedata/TableLookup.h"
#include "data/store/Products.h"
#include "data/store/ReceiptFormats.h"
#include "foundation/text/Base64.h"
#include "model/events/Tournament.h"
#include "model/guild/ChatMessage.h"
#include "model/player/Login.h"
#include "model/player/Quest.h"
#include "model/store/Mailbox.h"
#include "model/store/News.h"
#include "model/store/Purchase.h"
#include "peers/PlainClient.h"
#include "server/Calendar.h"
#include "server/rules/Rewards.h"
#include "server/sample/SampleWorld.h"
#include "support/Folders.h"

#include <gmock/gmock.h>

using namespace Tzor;
using namespace Client::Model;
using Client::Gamedata::FindByPK;
using Client::Gamedata::GamedataWrapper;
using Client::Gamedata::ProductContents;

namespace {

using Drops = std::vector<ProductDrop>;

// A reply without drops counts as an empty list, which ExpectContents then reports.
Drops DropsOf(const Json::Value& reply)
{
    return Json::Read<ProductDropWrapper>(reply).drops.value_or(Drops());
}

// The tests bring an account into the state they need with server.Edit, claim or buy as a client
// would, and compare the drops with the tables. Those are loaded here from the same content folder
// that the server uses, so no expected amounts are written into the tests.
struct Promises : testing::Test
{
    // A constructor can't use ASSERT, so a failed start is recorded but doesn't stop the test.
    Promises() { EXPECT_EQ(server.Start(), ""); }

    // Checks that the drops include everything that the store's page lists for the product.
    void ExpectContents(const Drops& drops, const Product& product) const
    {
        EXPECT_FALSE(drops.empty()) << product.id;
        // Adds up all drops with this key, including what overflowed: drops of 3 and of 2 with 1
        // overflowing count as 6. More than promised is accepted.
        const auto expect = [&](const std::string& key, int quantity) {
            int given = 0;
            for (const ProductDrop& drop : drops)
                given += drop.key == key ? drop.quantity + drop.overflowQty : 0;
            EXPECT_GE(given, quantity) << product.id << " promises " << key;
        };
        // A featured chest isn't looked for among the drops; a product must then still bring at
        // least one drop.
        for (const ProductDrop& item : product.featuredItems)
            if (item.type != Client::Consumables::Types::CHEST)
                expect(item.key, item.quantity);
        // The catalog can promise more than the page features. A product without a row, or whose
        // contents aren't a list, adds nothing here. The amounts are texts, hence stoi.
        if (const auto* row = FindByPK(gamedata->catalog, product.id); row && row->productContents.is_array())
            for (const auto& line : Json::Read<std::vector<ProductContents>>(row->productContents))
                expect(line.id, std::stoi(line.value));
    }
    void ExpectContents(const Drops& drops, const std::string& id) const
    {
        // Searches the products of the content folder, not the server's current offers, so that
        // rewards which aren't for sale are found as well.
        const auto product = std::ranges::find_if(products, [&](const auto& each) { return each->id == id; });
        // Guards the dereference below. ASSERT leaves only this function, so the calling test goes
        // on.
        ASSERT_NE(product, products.end()) << id;
        ExpectContents(drops, **product);
    }

    // Stricter than ExpectContents: one single drop must cover a reward, as amounts spread over
    // several drops aren't added up.
    static void ExpectRewards(const Drops& drops,
                              const std::vector<Client::Gamedata::GamedataKeyValueStringInteger>& rewards,
                              const std::string& giver)
    {
        for (const auto& reward : rewards)
            EXPECT_TRUE(std::ranges::any_of(drops,
                                            [&](const ProductDrop& drop) {
                                                return drop.key == reward.key &&
                                                       drop.quantity + drop.overflowQty >= GetValue(reward);
                                            }))
                << giver << " promises " << reward.key;
    }

    // Gives the player the league, and so much money that no offer is closed to them.
    void MakeRich(const PlainClient& client, int league)
    {
        server.Edit(client.id, [&](Server::Account& account) {
            UserStat& stat = account.stat.Change();
            stat.softCurrency = stat.premiumCurrency = stat.prismCurrency = 1'000'000;
            stat.league = league;
            // Buy signs its receipts with this key, so a test must call MakeRich before it buys
            // anything for real money.
            billingKey = account.store.billingKey;
        });
    }

    PlainClient::Reply Buy(PlainClient& client, const Product& product)
    {
        BuyProductRequest request{.productId = product.id};
        // Products for real money need a signed receipt. The product's id serves as the order's
        // id, so that different products never share an order.
        if (IsIAP(product))
            request.receipt = Trevane::ToBase64(
                SignTestPurchase({.orderId = product.id, .productId = product.productBundleId}, billingKey));
        return client.Post("/products/buy", Json::Write(request));
    }

    // The members depend on their order: the tables and the products below are read from this.
    const Client::Gamedata::Content content = Client::Gamedata::LoadContent(SourcePath("content"));
    const std::shared_ptr<const GamedataWrapper> gamedata = Client::Gamedata::LoadGamedata(content.gamedata);
    const Products products = Json::Parse<ProductWrapper>(content.products).products;
    std::string billingKey;
    Server::GameServer server{{.contentFolder = SourcePath("content"), .inhabited = true}};
};

} // namespace

TEST_F(Promises, EveryProductCanBeHadAndHoldsWhatItSays)
{
    PlainClient client(server);
    MakeRich(client, 5);
    ASSERT_TRUE(server.AddToGuild(client.id, Server::SAMPLE_GUILD));
    int bought = 0;
    // The list is fetched once, before the first purchase changes anything. Binding the loop to
    // the member keeps the whole temporary wrapper alive.
    for (const auto& product : Json::Read<ProductWrapper>(client.Get("/products").result).products) {
        const bool waitsInSlot = product->category == "PVP_CHEST";
        const bool isWon = product->category.starts_with("HIDDEN");
        if (isWon && (product->recipeName.empty() || product->tokenRefresh > 0))
            continue; // a reward that is paid out at once, or another league's free chest
        server.Edit(client.id, [&](Server::Account& account) {
            account.store.subscription = {}; // a player can have only one at a time
            // These products aren't simply paid for with money: the player gets one of what the
            // recipe names before asking for them.
            if (isWon || waitsInSlot)
                Server::Give(account, *gamedata, product->recipeName, 1, Server::Told::BY_SERVER);
        });
        const PlainClient::Reply reply = Buy(client, *product);
        // The first refused purchase ends the test, since there would be no drops to compare.
        ASSERT_FALSE(reply.error) << product->id;
        ExpectContents(DropsOf(reply.result), *product);
        ++bought;
    }
    // Without this, an empty list of offers would pass.
    EXPECT_GT(bought, 20);
}

TEST_F(Promises, EachChestHoldsTheCardsThatItLists)
{
    // This test calls the server's rules directly, without a client. They take their content from
    // this network, so it must be published first.
    Server::ContentNetwork network;
    network.Publish(content, "");
    int chests = 0;
    for (const auto& product : products) {
        const auto chest = GetChestDataForProduct(*product);
        if (!chest)
            continue;
        // The number behind the last underscore: an id ending in "_7" gives 7. Without an
        // underscore, npos + 1 wraps to 0 and atoi reads the whole id, which gives 0 unless it
        // begins with a number.
        const int number = std::atoi(product->id.substr(product->id.rfind('_') + 1).c_str());
        // The numbers of season and tournament chests aren't leagues, so these chests are opened
        // in league 1.
        const bool isOfLeague = !product->id.starts_with("season") && !product->id.starts_with("tournament");
        // A new account for each chest, so that cards from one can't influence the next.
        Server::Account account;
        account.stat.Change().league = isOfLeague ? number : 1;
        int cards = 0;
        std::array<int, 4> ofRarity{};
        // Drops that aren't in the table of cards, such as money, are left out of both counts.
        for (const ProductDrop& drop : GiveProduct(account, network, product->id))
            if (const auto* card = FindByPK(gamedata->cards, drop.key)) {
                cards += drop.quantity + drop.overflowQty;
                ofRarity.at(card->rarity) += drop.quantity + drop.overflowQty;
            }
        // The total must match exactly, while the counts by rarity are lower bounds: the remaining
        // cards may be of any rarity.
        EXPECT_EQ(cards, chest->totalCards) << product->id;
        for (size_t rarity = 0; rarity < chest->guaranteedCountForRarity.size(); ++rarity)
            EXPECT_GE(ofRarity.at(rarity), chest->guaranteedCountForRarity[rarity]) << product->id;
        ++chests;
    }
    EXPECT_GT(chests, 20);
}

TEST_F(Promises, TournamentsPayThePrizeOfEachWin)
{
    PlainClient client(server);
    for (const auto& row : gamedata->tournamentData.items)
        for (int wins = 0; wins <= row.maxWins; ++wins) {
            server.Edit(client.id, [&](Server::Account& account) {
                // Replaces the whole state of the tournament, so nothing is left over from the
                // claim of the round before.
                account.tournament = {.activeTournamentId = row.id, .instanceTournamentId = "over", .wins = wins};
            });
            const Drops drops = DropsOf(client.Get("/tournament/claim").result.at("drops"));
            // The prize's id ends in the number of wins: a productReward of "prize" with 3 wins
            // becomes "prize_3".
            ExpectContents(drops, fmt::format("{}_{}", row.productReward, wins));
            // The two lists run in parallel. Rewards of all thresholds reached so far are
            // expected, not just the newest: with thresholds 3 and 5, 4 wins must bring the first
            // and 5 wins both.
            for (size_t i = 0; i < row.oneTimeRewardsAtWins.size(); ++i)
                if (row.oneTimeRewardsAtWins[i] <= wins)
                    ExpectContents(drops, row.oneTimeRewardsProduct[i]);
            if (wins == row.maxWins && !row.topReward.empty())
                ExpectContents(drops, row.topReward);
        }
}

TEST_F(Promises, FullRowsOfStampsPayTheirReward)
{
    PlainClient client(server);
    MakeRich(client, 5);
    // Takes the goals from the server's own answer, and only those of the first stamp event.
    const auto stamps = Json::Read<StoreResponse>(client.Get("/store").result).userStampEvents->at(0).stampEvent;
    // Fills all three rows exactly to their goals, once. Claiming one row must therefore leave the
    // others full.
    server.Edit(client.id, [&](Server::Account& account) {
        account.store.stamps.hcCount = stamps.hcCount;
        account.store.stamps.scCount = stamps.scCount;
        account.store.stamps.chestCount = stamps.chestCount;
    });
    // The first element names std::pair so that the list's type can be deduced; the others are
    // converted to it.
    for (const auto& [type, reward] :
         {std::pair("hc_count", stamps.hcReward), {"sc_count", stamps.scReward}, {"chest_count", stamps.chestReward}}) {
        const auto reply = client.Post("/stamp-event/claim", {{"type", type}});
        ASSERT_FALSE(reply.error) << type;
        ExpectContents(Json::Read<ClaimStampEventResponse>(reply.result).drops, reward);
    }
}

// Each quest and achievement also brings a chest of the player's league.
TEST_F(Promises, QuestsAndAchievementsPayWhatTheyShow)
{
    for (const auto& league : gamedata->pvpLeaguesData.items) {
        // A new player for each league, as the last one has already claimed these achievements.
        PlainClient client(server);
        ASSERT_TRUE(server.AddToGuild(client.id, Server::SAMPLE_GUILD));
        server.Edit(client.id, [&](Server::Account& account) {
            UserStat& stat = account.stat.Change();
            stat.league = league.number;
            // Together with the card's level and the progress below, this has to satisfy every
            // achievement that is claimed. One whose goal lies higher makes its claim fail, and
            // then these numbers must grow with the table.
            stat.highestLeague = stat.totalWins = 100;
            account.cards.Change().userCards.front()->level = 5;
            for (const auto& row : gamedata->achievements.items)
                account.questProgress[row.id].Add(100);
        });
        for (const auto& row : gamedata->achievements.items) {
            if (row.type == Client::Gamedata::AchievementType::GUILD)
                continue; // a quest of the whole guild
            const auto reply = client.Post("/achievements/claim", {{"a_id", row.id}});
            ASSERT_FALSE(reply.error) << row.id;
            const Drops drops = Json::Read<ClaimQuestResponse>(reply.result).rewards.value().drops.value();
            // The chest depends on the league: a productReward of "chest" becomes "chest_3" in
            // league 3.
            ExpectContents(drops, fmt::format("{}_{}", row.productReward, league.number));
            ExpectRewards(drops, row.rewards, row.id);
        }
    }
}

TEST_F(Promises, EachDayOfTheCalendarPaysWhatItShows)
{
    PlainClient client(server);
    const auto now = static_cast<int>(Server::UtcSeconds());
    const int dayBefore = now - Server::SECONDS_IN_DAY, dayAfter = now + Server::SECONDS_IN_DAY;
    int claimed = 0;
    for (const auto& day : gamedata->dailyLoginRewards.items) {
        server.Edit(client.id, [&](Server::Account& account) {
            User& user = account.user.Change();
            // The last claim must lie on another day of the same month. That is yesterday, except
            // on the first: on 1 March, yesterday belongs to February, so 2 March is taken
            // instead.
            user.lastLoginRewardClaimed = Server::MonthOf(dayBefore) == Server::MonthOf(now) ? dayBefore : dayAfter;
            // The account holds the number of days claimed before this one, so the first day
            // starts with 0. After the increment, the messages below count from 1.
            user.monthlyLogins = claimed++;
        });
        const auto reply = client.Get("/user/checkDailyRewards");
        const Drops drops = Json::Read<CheckLoginRewardResponse>(reply.result).drops;
        ExpectRewards(drops, day.rewards, fmt::format("day {}", claimed));
        // The calendar's chests have no league: their ids end in "_0".
        if (!day.chest.empty())
            ExpectContents(drops, fmt::format("{}_0", day.chest));
    }
}

TEST_F(Promises, EachNewLevelBringsWhatItsPopupLists)
{
    PlainClient client(server);
    // All of this happens within one Edit, so balances can be compared directly before and after
    // each level.
    server.Edit(client.id, [&](Server::Account& account) {
        // The balance of a currency, or the copies of a card. A card that the player doesn't have
        // yet counts as 0, so its first copies are measured as well.
        const auto owned = [&](const std::string& key) {
            const UserCard* card = Server::FindCard(account, key);
            return key == "sc"   ? account.stat->softCurrency
                   : key == "hc" ? account.stat->premiumCurrency
                   : card        ? card->accumulated
                                 : 0;
        };
        // Relies on rows in ascending order of level, because the same account climbs through
        // them.
        for (const auto& row : gamedata->playerExperience.items) {
            std::vector<int> before;
            for (const auto& reward : row.levelUpRewards)
                before.push_back(owned(reward.key));
            // The starting level is already reached, so nothing is granted for it, and its row
            // passes only if its rewards come to nothing. For the others, xpReq is a total and
            // just the difference is added: with 150 of 400 points, 250.
            if (row.level > account.stat->level)
                Server::GainExperience(account, *gamedata, row.xpReq - account.stat->xp);
            EXPECT_EQ(account.stat->level, row.level);
            // The gain must be exact here. Anything beyond the popup's list that changes one of
            // these balances fails the test, too.
            for (size_t i = 0; i < before.size(); ++i)
                EXPECT_EQ(owned(row.levelUpRewards[i].key) - before[i], GetValue(row.levelUpRewards[i])) << row.level;
        }
    });
}

TEST_F(Promises, EachTierOfASeasonPaysItsChest)
{
    PlainClient client(server);
    for (const auto& tier : gamedata->seasonTiersData.items) {
        server.Edit(client.id, [&](Server::Account& account) {
            UserStat& stat = account.stat.Change();
            stat.league = 5;
            // Exactly the tier's threshold, so a tier must already count when it is just reached.
            stat.trophies = tier.trophiesForPromo;
            stat.pvpSeason = 1;
        });
        // Nothing happens between the edit and this request, so asking for the mail must be enough
        // to bring the reward.
        const auto mail = Json::Read<GetGiftsResponse>(client.Get("/gifts").result).gifts.value();
        // Takes the first gift of this type. As one player goes through all tiers, this relies on
        // claimed gifts leaving the mailbox; otherwise an earlier tier's reward would be found
        // again.
        const auto reward = std::ranges::find(mail, "pvp_seasons", &Gift::type);
        ASSERT_NE(reward, mail.end()) << tier.id;
        const auto claimed = client.Post("/gifts/claim", {{"gift_uid", reward->uid}});
        ExpectContents(DropsOf(claimed.result), tier.reward);
    }
}

// The ladder shows which cards a league unlocks. Players get its towers and abilities at once, the others from chests.
TEST_F(Promises, EachLeagueBringsWhatTheLadderShows)
{
    using GameplayCommon::CardTypes;
    PlainClient client(server);
    for (const auto& league : gamedata->pvpLeaguesData.items) {
        // Only the highest league rises; the current one stays as it is. Unlocks must follow from
        // the former.
        server.Edit(client.id, [&](Server::Account& account) { account.stat.Change().highestLeague = league.number; });
        // The login is what hands out the unlocked towers and abilities, so it has to stand
        // between the two edits.
        client.LogIn();
        server.Edit(client.id, [&](Server::Account& account) {
            for (const std::string& id : GetCardUnlocks(*gamedata, league)) {
                const CardTypes type = FindByPK(gamedata->cards, id)->cardType;
                const bool isGiven = type == CardTypes::TOWER || type == CardTypes::SPECIAL;
                // Other cards pass whether or not the player has them.
                EXPECT_TRUE(!isGiven || Server::FindCard(account, id)) << league.id << " " << id;
            }
        });
    }
}

// A league's page lists how many copies of each rarity a member may ask for, and give to a request.
TEST_F(Promises, EachLeagueTakesAndGivesTheCardsThatItsPageLists)
{
    PlainClient asking(server), giving(server);
    for (const PlainClient* client : {&asking, &giving})
        ASSERT_TRUE(server.AddToGuild(client->id, Server::SAMPLE_GUILD));
    int requests = 0;
    for (const auto& league : gamedata->pvpLeaguesData.items)
        for (size_t rarity = 0; rarity < league.guildRequestAmounts.size(); ++rarity) {
            // Both lists are indexed by rarity. The second must be at least as long as the first,
            // or at() throws.
            const int wanted = league.guildRequestAmounts[rarity], given = league.guildDonateAmounts.at(rarity);
            // What can be asked for must also be possible to give, and the other way round: both
            // amounts are zero or neither is.
            EXPECT_EQ(wanted > 0, given > 0) << league.id << " " << rarity;
            if (wanted == 0)
                continue;
            // Limited to cards unlocked by arena 1 at the latest, so that the same choice fits all
            // leagues.
            const auto* card = FindFirst(gamedata->cards, [&](const auto& row) {
                return row.rarity == static_cast<int>(rarity) && row.arenaUnlock <= 1 && IsDeckCard(row);
            });
            ASSERT_TRUE(card);
            for (const PlainClient* client : {&asking, &giving})
                server.Edit(client->id, [&](Server::Account& account) {
                    account.stat.Change().league = league.number;
                    account.inventory.Change().tokens.clear(); // as if the player had waited to ask again
                    // Both get a copy in each round, so the giver's stock doesn't depend on what
                    // was sent in earlier rounds.
                    Server::Give(account, *gamedata, card->id, 1, Server::Told::BY_SERVER);
                });
            const auto asked = asking.Post("/guild/donation/ask", {{"itemId", card->id}});
            ASSERT_FALSE(asked.error) << league.id << " " << card->id;
            const auto request = Json::Read<ChatMessageResponseWrapper>(asked.result).message;
            EXPECT_EQ(request->payload->donationMax, wanted);
            // A request is named by the timestamp of its chat message.
            EXPECT_FALSE(giving.Post("/guild/donation/send", {{"messageId", request->timestamp}}).error);
            ++requests;
        }
    // If no league allowed any request, the loops would check nothing.
    EXPECT_GT(requests, 0);
}

TEST_F(Promises, NewsAdvertiseOnlyWhatIsSold)
{
    PlainClient client(server);
    MakeRich(client, 5);
    // Asks the server anew at each call, so that the last check sees the effect of the purchases.
    // News without a product are passed over.
    const auto advertised = [&] {
        std::vector<std::string> products;
        const auto mail = Json::Read<GetGiftsResponse>(client.Get("/gifts").result);
        for (const NewsData& news : mail.newsData.value())
            if (news.payload && !news.payload->productId.empty())
                products.push_back(news.payload->productId);
        return products;
    };
    ASSERT_FALSE(advertised().empty());
    // This list was taken before the first purchase, so the loop isn't disturbed when news
    // disappear while it buys.
    for (const std::string& id : advertised()) {
        // The offers are fetched again for each product, since the purchase before may have
        // changed them.
        const auto products = Json::Read<ProductWrapper>(client.Get("/products").result).products;
        const auto product = std::ranges::find_if(products, [&](const auto& offer) { return offer->id == id; });
        ASSERT_NE(product, products.end()) << id;
        EXPECT_FALSE(Buy(client, **product).error) << id;
    }
    EXPECT_THAT(advertised(), testing::IsEmpty()) << "what was bought is advertised no longer";
}
