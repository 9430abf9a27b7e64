// The catalogue, purchases and ads of a real client, against the local server and its rules.

#include "../net/ClientFixture.h"
#include "data/CachedDownload.h"
#include "data/gamedata/GamedataManager.h"
#include "data/notifications/NotificationsManager.h"
#include "data/player/CardManager.h"
#include "data/player/InventoryManager.h"
#include "data/player/PlayerRecords.h"
#include "data/store/ReceiptFormats.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "foundation/CurrentGamedata.h"
#include "foundation/ServiceLocator.h"
#include "foundation/events/MainThreadManager.h"
#include "foundation/storage/DevicePreferences.h"
#include "foundation/text/Base64.h"
#include "net/client/ClientManager.h"
#include "net/services/ProductService.h"
#include "peers/PlainClient.h"
#include "server/GameServer.h"
#include "server/rules/Rewards.h"
#include "store/ITestStoreScreens.h"
#include "store/ProductsManager.h"
#include "store/UnconfirmedPurchases.h"
#include "support/Folders.h"
#include "support/TemporaryFolder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <thread>

namespace Krel {

using namespace Tzor;
using namespace Tzor::Client;
using Trevane::Services::ServiceLocator;

namespace {

// One run of the client.
struct Installation
{
    // `downloads` fetches through `client`, and `client` lives in `world`, so the three must stay
    // declared in this order: members are built in the order of their declaration, not in that of
    // this list.
    Installation(const std::filesystem::path& folder, const std::string& server)
        : preferences(folder),
          downloads(folder / "downloads", CachedDownload::FetchOver(client.Network(), client.Http()))
    {
        // Work queued for the main thread then runs within `world.Step`, so it stands still
        // whenever a test doesn't step the world.
        world.At(Engine::FramePhase::QUEUED_WORK)
            .Add({&Trevane::MainThreadManager::Instance(), &Trevane::MainThreadManager::Update});
        client.addresses = {.contentNetwork = server + "/", .defaultServer = server};
        client.Object().Add<ProductsManager>();
        client.Connect();
    }

    Trevane::DevicePreferences preferences;
    Engine::World world;
    ClientManager& client = world.Create("Client").Add<ClientManager>();
    CachedDownload downloads;
    GamedataManager gamedata{downloads};
    CardManager cards;
    InventoryManager inventory;
};

// Holds one server and one folder for the whole test, while `run`, the client, can be ended and
// begun anew; what the client saved in the folder and what the server knows outlives it. The
// fixture also plays the store's screens and answers as `agrees` and `hesitates` say. An `Error`
// is true if something failed, so EXPECT_FALSE around a request means that it succeeded.
struct StoreTest : testing::Test, ITestStoreScreens
{
    StoreTest()
    {
        ServiceLocator::Register<ITestStoreScreens>(*this);
        EXPECT_EQ(server.Start(), "");
        Restart();
    }
    ~StoreTest() override { ServiceLocator::Unregister<ITestStoreScreens>(*this); }

    void ConfirmTestPurchase(const Model::ProductInfo&, std::function<void(bool)> answer) override
    {
        if (hesitates)
            undecided = std::move(answer);
        else
            answer(agrees);
    }
    void PlayTestAd(std::function<void(bool)> answer) override { answer(agrees); }

    void Restart()
    {
        // The old client must be gone before the next is built, as both use the same folder and
        // are reached through the same `Instance`.
        run.reset();
        run.emplace(folder.path, server.Address());
        ASSERT_TRUE(Await([&] { return run->client.IsClientReady(); }));
    }

    bool Await(const std::function<bool()>& condition)
    {
        // The limit counts real time, while the game's clock moves 4 ms a round, whatever the
        // round took. The short sleep leaves the server time to answer.
        const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(60);
        while (!condition() && std::chrono::steady_clock::now() < deadline) {
            clock.Advance(0.004);
            run->world.Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return condition();
    }

    // Calls the request with a callback that takes any kind of answer, and returns the answer's error.
    template <class Request> Error Ask(const Request& request)
    {
        std::optional<Error> answer;
        // Takes answers with any results. Only one that brings a ProductDropWrapper replaces
        // `drops`; others leave the drops of an earlier request in place.
        request([&]<class... Result>(const Error& error, const Result&... result) {
            EXPECT_FALSE(answer) << "answered twice";
            answer = error;
            if constexpr ((std::is_same_v<Result, Model::ProductDropWrapper> || ...))
                drops = (result.drops.value_or(std::vector<Model::ProductDrop>()), ...);
        });
        EXPECT_TRUE(Await([&] { return answer.has_value(); }));
        // No answer in time counts as a failure, so a request that hangs can't pass for a success.
        return answer.value_or(ResponseError::Aborted());
    }

    Error Buy(const std::string& id)
    {
        return Ask([&](auto done) { Store().BuyProduct(Store().GetProductById(id), done); });
    }

    void Edit(const std::function<void(Server::Account&)>& change)
    {
        // Changes the account at the server behind the client's back, then fetches the store so
        // that the client learns of it. Tests that want the client to stay behind call
        // `server.Edit` themselves.
        server.Edit(*run->client.User()->id, change);
        EXPECT_FALSE(Ask([&](auto done) { Store().GetStore(done); }));
    }

    void GiveChest()
    {
        Edit([](auto& account) { account.inventory.Change().recipes = {{CHEST, 1}}; });
    }
    Error StartTimer()
    {
        return Ask([&](auto done) { Store().StartPVPChestTimer(CHEST, CHEST, done); });
    }
    Error OpenUnlocked()
    {
        // The `true` claims that the chest is open already; the server still decides, and refuses
        // while its time isn't over.
        return Ask([&](auto done) { Store().CallBuyProduct(Store().GetProductById(CHEST), true, {}, done); });
    }

    // Leaves the player room for only `room` further copies of a card.
    void FillUp(const std::string& card, int room)
    {
        const auto gamedata = Gamedata::CurrentGamedata();
        Edit([&](Server::Account& account) {
            // Gives all the copies that fit but for `room`: with space for 50 and a `room` of 4,
            // 46 are given.
            const int copies = Server::RoomForCopies(account, *gamedata, card) - room;
            Server::Give(account, *gamedata, card, copies, Server::Told::BY_SERVER);
        });
    }

    // Checks that the client has added the same cards as the server.
    void ExpectSameCards()
    {
        // Reads the server's cards without a refresh, which could bring the client up to date and
        // hide that it had added the drops wrongly by itself.
        server.Edit(*run->client.User()->id, [&](Server::Account& account) { held = *account.cards; });
        for (const auto& card : held.userCards) {
            const auto own = run->cards.GetUserCardById(card->id);
            EXPECT_EQ(own ? own->accumulated : -1, card->accumulated) << card->id;
        }
    }

    static ProductsManager& Store() { return ProductsManager::Instance(); }
    int Hard() const { return GetTotalPremiumCurrency(*run->client.UserStat()); }
    int Soft() const { return run->client.UserStat()->softCurrency; }

    static constexpr const char* CHEST = "pvp_chest_amber_1"; // opens after eight hours, or at once for 48 dewdrops
    // Members are destroyed from the last to the first, so `run` goes before the server, the
    // folder and the clock that it uses.
    Engine::ManualClock clock;
    Trevane::TemporaryFolder folder;
    // Each new account starts with 100 dewdrops and 1000 gold, from which the sums in the tests
    // are reckoned.
    Server::GameServer server{{.contentFolder = SourcePath("content"), .onNewAccount = [](Server::Account& account) {
                                   account.user.Change().requireConsent = false;
                                   account.stat.Change().league = 1;
                                   account.stat.Change().premiumCurrency = 100;
                                   account.stat.Change().softCurrency = 1000;
                               }}};
    std::optional<Installation> run;
    bool agrees = true; // whether the player confirms purchases and watches ads to their end
    bool hesitates = false;
    std::function<void(bool)> undecided; // the purchase about which the player hesitates
    std::vector<Model::ProductDrop> drops;
    Model::Card held;
};

} // namespace

TEST_F(StoreTest, CurrencyBuysWhatItCanAffordAndAnOfferOnlyOnce)
{
    EXPECT_EQ(ProductsManager::FormatPrice(*Store().GetProductById("sc_pouch")), "<sprite=\"currency\" index=2>10");
    EXPECT_FALSE(Buy("sc_pouch"));
    EXPECT_FALSE(Buy("event_harvest"));
    // 100 - 10 - 60 dewdrops, and 1000 + 200 + 1000 gold: the pouch holds 200, the offer 1000.
    EXPECT_EQ(std::pair(Hard(), Soft()), std::pair(30, 2200));
    ExpectSameCards();

    EXPECT_FALSE(ProductsManager::UserCanBuy(*Store().GetProductById("sc_sack")));
    using Consumables::Types;
    for (const auto& [currency, isBuyable] :
         {std::pair(Types::SOFT_CURRENCY, true), {Types::IN_APP_PURCHASE, false}, {Types::GEM, false}})
        EXPECT_EQ(ProductsManager::UserCanBuy({.currencyType = currency, .price = 0}), isBuyable);
    EXPECT_EQ(Buy("sc_sack")->statusCode, 402);
    // Makes the player rich enough, so that each refusal below is due to the product and not to
    // its price.
    Edit([](auto& account) { account.stat.Change().premiumCurrency = 500; });
    for (const char* unsold : {"event_harvest", "season_chest_3", "stamp_reward_hc", "store_chest_amber_2", CHEST})
        EXPECT_TRUE(Buy(unsold)) << unsold;
    EXPECT_FALSE(Ask([&](auto done) { Store().PurchaseEssence(250, done); }));
    EXPECT_EQ(std::pair(Hard(), Soft()), std::pair(487, 2450));
}

TEST_F(StoreTest, ARealMoneyPurchaseIsGrantedOrCancelled)
{
    EXPECT_EQ(ProductsManager::FormatPrice(*Store().GetProductById("hc_bucket")), "$4.99");
    const auto unpriced = std::make_shared<Model::Product>(
        Model::Product{.currencyType = Consumables::Types::IN_APP_PURCHASE, .productBundleId = "another.makers_gems"});
    // This callback has no arguments, so it is wrapped to hand `Ask` an empty error, which means
    // success.
    EXPECT_FALSE(Ask([&](auto done) { Store().UpdateProductsWithIAP({unpriced}, [=] { done(Error()); }); }));
    EXPECT_EQ(Store().Products().size(), 1U) << "the test store sells it all the same";
    // Brings back the real catalogue, which the update above replaced with a single product;
    // `hc_bucket` wouldn't be found otherwise.
    EXPECT_FALSE(Ask([&](auto done) { Store().GetStore(done); }));
    agrees = false;
    // The player's own refusal comes back as an error, but is marked silent.
    EXPECT_TRUE(Buy("hc_bucket")->silent);
    agrees = true;
    EXPECT_FALSE(Buy("hc_bucket"));
    EXPECT_FALSE(Buy("hc_bucket")) << "the first was consumed";
    EXPECT_EQ(Hard(), 1100);
    EXPECT_TRUE(GetLocalPurchases().purchases.empty());

    const auto claim = [&](auto done) { run->client.Get<ProductService>().ClaimStampEvent("hc_count", "", done); };
    EXPECT_FALSE(Ask(claim));
    EXPECT_TRUE(Ask(claim));
    EXPECT_EQ(Hard(), 1180);
}

TEST_F(ClientFixture, AServerWithoutAStoreIsNoFailure)
{
    client.Object().Add<ProductsManager>();
    LogIn(); // the test server answers "/store" without a result
    EXPECT_EQ(display.Messages(), "");
}

TEST_F(StoreTest, AnInterruptedPurchaseIsGrantedExactlyOnceAfterTheNextStart)
{
    const auto begin = [&] { Store().BuyProduct(Store().GetProductById("hc_handful"), [](auto&&...) {}); };
    const auto buyLosingReplies = [&](int lost, double secondsPerFrame) {
        std::optional<Error> answer;
        // Every reply is lost until a request has lost `lost` of them: with 1 the repeated request
        // gets its answer, with 100 the client gives up.
        server.SetHostility({.lost = 1, .perRequest = lost});
        Store().BuyProduct(Store().GetProductById("hc_handful"), [&](const Error& error, auto&&) { answer = error; });
        // Moves the clock further in each round, so that the waits before the client tries again
        // pass quickly.
        EXPECT_TRUE(Await([&] { return clock.Advance(secondsPerFrame), answer.has_value(); }));
        server.SetHostility({});
        return answer.value_or(Error());
    };
    const std::pair<const char*, std::function<void()>> interruptions[] = {
        {"the first reply is lost", [&] { EXPECT_FALSE(buyLosingReplies(1, 0.03)); }},
        {"every reply is lost",
         [&] {
             EXPECT_TRUE(buyLosingReplies(100, 0.3));
             // The receipt stays on the device, since the client can't know whether the server
             // granted it; the next start sends it again.
             EXPECT_EQ(GetLocalPurchases().purchases.size(), 1U);
         }},
        {"killed before the platform's message arrives", begin},
        {"a server error",
         [&] {
             server.FailNext("/products/buy", {.message = "no", .statusCode = 500}, 1);
             EXPECT_TRUE(Buy("hc_handful"));
             EXPECT_EQ(GetLocalPurchases().purchases.size(), 1U);
         }},
        {"killed before the server's answer is read",
         [&] {
             const std::string id = *run->client.User()->id;
             const int before = Hard();
             begin();
             // The receipt must be saved first, or the restart would have nothing to send again.
             Await([] { return !GetLocalPurchases().purchases.empty(); });
             run->world.Step(); // sends the request, if that hasn't happened
             // Watches the account at the server without stepping the world, so the purchase is
             // granted there while the client hasn't read the answer.
             for (int granted = before, tries = 0; granted == before && tries < 5000; ++tries) {
                 std::this_thread::sleep_for(std::chrono::milliseconds(1));
                 server.Edit(id, [&](const auto& account) { granted = account.stat->premiumCurrency; });
             }
         }},
    };
    int expected = Hard();
    for (const auto& [name, interrupt] : interruptions) {
        interrupt();
        expected += 80;
        // The first start settles the purchase; the second shows that it isn't granted once more.
        // Each interruption adds 80, whether it was granted before the restart or after.
        for (int start = 0; start < 2; ++start) {
            Restart();
            ASSERT_TRUE(Await([] { return GetLocalPurchases().purchases.empty(); })) << name;
            EXPECT_EQ(Hard(), expected) << name;
        }
    }
}

TEST_F(StoreTest, AForgedReceiptIsRefusedAndAnUnknownOneDoesntBlockOthers)
{
    const auto forged = Model::SignTestPurchase({.orderId = "1", .productId = "vortiglade.dew_handful.99"}, "guess");
    // Comes first, so that the two behind it are reached only if a receipt for an unknown product
    // doesn't hold up the rest.
    StoreLocalPurchase("gone", "old");
    StoreLocalPurchase("hc_handful", Trevane::ToBase64(forged));
    StoreLocalPurchase("hc_handful", "another");
    Restart();
    // Only the forged receipt is dropped. The other two are kept, though nothing was granted for
    // them.
    ASSERT_TRUE(Await([] { return GetLocalPurchases().purchases.size() == 2; }));
    EXPECT_EQ(GetLocalPurchases().purchases.back().receipt, "another");
    EXPECT_EQ(Hard(), 100);
}

TEST_F(StoreTest, TheAnswerToAnEarlierReceiptIsntTakenForThatOfTheNextPurchase)
{
    StoreLocalPurchase("hc_handful", "old");
    // Leaves the purchase open at the confirmation, so that the old receipt is dealt with while it
    // waits.
    hesitates = true;
    std::optional<Error> answer;
    Store().BuyProduct(Store().GetProductById("hc_bucket"), [&](const Error& error, auto&&) { answer = error; });
    bool isValidated = false;
    Store().ValidateOldReceipts([&] { isValidated = true; });
    ASSERT_TRUE(Await([&] { return isValidated; }));
    EXPECT_FALSE(answer) << "they haven't decided yet";
    undecided(true);
    ASSERT_TRUE(Await([&] { return answer.has_value(); }));
    EXPECT_FALSE(*answer);
    EXPECT_EQ(Hard(), 600);
}

TEST_F(StoreTest, AChestOpensWhenItsTimeIsOverOrForWhatIsLeftOfIt)
{
    EXPECT_TRUE(StartTimer()) << "not owned";
    GiveChest();
    EXPECT_TRUE(OpenUnlocked());
    EXPECT_FALSE(StartTimer());
    EXPECT_TRUE(StartTimer());
    // Two of the eight hours are left, a quarter, so opening now costs a quarter of 48 dewdrops:
    // 12.
    clock.Advance(6 * 3600);
    EXPECT_TRUE(OpenUnlocked());
    EXPECT_FALSE(Ask([&](auto done) { Store().BuyPVPChestWithTimer(Store().GetProductById(CHEST), done); }));
    EXPECT_EQ(Hard(), 100 - 12);
    int cards = 0;
    for (const Model::ProductDrop& drop : drops)
        cards += drop.type == Consumables::Types::CARD ? drop.quantity : 0;
    EXPECT_EQ(cards, 12);
    ExpectSameCards();

    GiveChest();
    EXPECT_FALSE(StartTimer());
    clock.Advance(7 * 3600);
    agrees = false;
    // An ad that wasn't watched to its end takes nothing off the wait; the next one covers the
    // last hour, and the chest opens without dewdrops.
    EXPECT_EQ(Ask([&](auto done) { Store().RequestPVPChestAd(done); })->message, "ID_ERROR_ABORTED");
    EXPECT_TRUE(OpenUnlocked());
    agrees = true;
    EXPECT_FALSE(Ask([&](auto done) { Store().RequestPVPChestAd(done); }));
    EXPECT_FALSE(OpenUnlocked());
    EXPECT_EQ(run->inventory.GetQuantity(CHEST), 0);
    EXPECT_EQ(Hard(), 100 - 12);
}

TEST_F(StoreTest, FreeChestsGatherUpToTheirLimitAndTheStarChestNeedsItsStars)
{
    EXPECT_FALSE(Buy("free_chest_1"));
    EXPECT_TRUE(Buy("free_chest_1"));
    clock.Advance(24 * 3600);
    Edit([](auto& account) { account.store.stars = 10; });
    const auto free = Store().FilterByCategory(ProductCategory::FREE_CHEST);
    ASSERT_EQ(free.size(), 1U);
    EXPECT_EQ(free[0]->tokens->count, 2);
    EXPECT_FALSE(Buy("free_chest_1"));
    EXPECT_EQ(free[0]->tokens->count, 1);

    // Goes past `Edit`, which would fetch the store and with it the new league's catalogue.
    server.Edit(*run->client.User()->id, [](auto& account) { account.stat.Change().league = 2; });
    EXPECT_FALSE(Buy("free_chest_1")) << "the catalogue needn't have followed them into their new league";
    EXPECT_EQ(free[0]->tokens->count, 0);
    EXPECT_FALSE(Ask([&](auto done) { Store().ClaimStarChest(done); }));
    EXPECT_TRUE(Ask([&](auto done) { Store().ClaimStarChest(done); }));
    ExpectSameCards();
    EXPECT_EQ(Hard(), 100);
}

TEST_F(StoreTest, TheCardShopSellsItsStockAndNothingOfAnOlderOne)
{
    const auto first = [&] { return Store().PrismShop()->products.at(0); };
    EXPECT_FALSE(Ask([&](auto done) { Store().BuyPrismShopItem(first(), done); }));
    EXPECT_FALSE(Ask([&](auto done) { Store().BuyMultiplePrismShopItems(first(), done); }));
    EXPECT_EQ(Soft(), 1000 - 10 - 133); // 19 copies at 30 % off
    EXPECT_TRUE(Ask([&](auto done) { Store().BuyPrismShopItem(first(), done); }));
    ExpectSameCards();

    // A copy, so that it still names the old stock after the refresh, which costs 10.
    const Model::PrismShopItem old = Store().PrismShop()->products.at(1);
    EXPECT_FALSE(Ask([&](auto done) { Store().PayToRefreshPrismShop(done); }));
    EXPECT_EQ(Hard(), 90);
    EXPECT_TRUE(Ask([&](auto done) { Store().BuyPrismShopItem(old, done); }));
}

TEST_F(StoreTest, TheCardShopSellsNoMoreCopiesThanThePlayerCanKeep)
{
    const auto first = [&] { return Store().PrismShop()->products.at(0); };
    FillUp(first().key, 3);
    // Asks for the whole stock but gets the 3 copies that fit, at 10 each; after that not even one
    // can be bought.
    EXPECT_FALSE(Ask([&](auto done) { Store().BuyMultiplePrismShopItems(first(), done); }));
    EXPECT_TRUE(Ask([&](auto done) { Store().BuyPrismShopItem(first(), done); }));
    EXPECT_EQ(Soft(), 1000 - 30);
    ExpectSameCards();
}

TEST_F(StoreTest, CopiesThatDontFitBecomeGold)
{
    FillUp("card_acorn_slingers", 4);
    EXPECT_FALSE(Buy("event_harvest")); // 1000 gold, and 30 copies of this common card
    const auto cards = std::ranges::find(drops, "card_acorn_slingers", &Model::ProductDrop::key);
    ASSERT_NE(cards, drops.end());
    // 4 of the 30 copies fit; the other 26 are paid out at 5 gold each, which makes 130.
    EXPECT_EQ(std::tuple(cards->quantity, cards->overflowQty, cards->overflowCurrency), std::tuple(4, 26, 130));
    EXPECT_EQ(Soft(), 1000 + 1000 + 130);
    ExpectSameCards();
}

TEST_F(StoreTest, APotionIsUsedUpOnlyIfItHasAnEffect)
{
    const auto use = [&](const char* id) { return Ask([&](auto done) { run->inventory.UsePotion(id, "", done); }); };
    Edit([](auto& account) {
        account.inventory.Change().potions = {{"xp_potion", 1}, {"energy_potion", 1}, {"revive_potion", 1}};
        account.stat.Change().level = 5;
        account.stat.Change().xp = 0;
        // An hour ahead, so that the energy potion has something to shorten; it brings the time
        // back to now, give or take the second allowed below.
        account.stat.Change().pveEnergyRecoveryTime = Engine::Clock::Instance().UtcTime() + 3600;
    });
    EXPECT_FALSE(use("xp_potion"));
    EXPECT_TRUE(use("xp_potion"));
    EXPECT_EQ(run->client.UserStat()->xp, 25);
    EXPECT_FALSE(use("energy_potion"));
    EXPECT_LE(run->client.UserStat()->pveEnergyRecoveryTime, clock.UtcTime() + 1);
    EXPECT_TRUE(use("revive_potion"));
    Edit([](const auto& account) { EXPECT_TRUE(Server::Owns(account, "revive_potion", 1)); });
}

TEST_F(StoreTest, ASubscriptionPaysOnceADayUntilItEnds)
{
    const auto claim = [&](auto done) { Store().ClaimSubscription(Store().GetProductById("dew_subscription"), done); };
    EXPECT_TRUE(Ask(claim));
    for (int purchase = 0; purchase < 2; ++purchase) // the second prolongs the first
        EXPECT_FALSE(Buy("dew_subscription"));
    EXPECT_TRUE(Ask(claim));
    int claims = 0;
    for (int day = 1; day < 65; ++day) {
        clock.Advance(24 * 3600);
        claims += !Ask(claim);
    }
    // Two purchases make 60 payments of 20: one with each purchase, and 58 claimed. The loop tries
    // 64 days, so it runs past the end.
    EXPECT_EQ(claims, 58);
    EXPECT_EQ(Hard(), 100 + 60 * 20);
}

TEST_F(StoreTest, AClockThatWasAheadForAMomentBlocksNothing)
{
    constexpr double HOUR = 3600, YEAR = 365 * 24 * HOUR;
    const auto claim = [&](auto done) { Store().ClaimSubscription(Store().GetProductById("dew_subscription"), done); };
    // All that is bought from here on gets times a year ahead, which lie far in the future once
    // the clock is set back.
    clock.SetUtcTime(clock.UtcTime() + YEAR);
    Restart();
    for (int chest = 0; chest < 2; ++chest)
        EXPECT_FALSE(Buy("free_chest_1"));
    EXPECT_FALSE(Buy("dew_subscription"));
    GiveChest();
    EXPECT_FALSE(StartTimer());

    clock.SetUtcTime(clock.UtcTime() - YEAR);
    Restart();
    // The stock that was due to expire in a year or more must have been given a new time, at most
    // a day away.
    Edit([&](const auto& account) { EXPECT_LE(account.store.cardShop.expiresAt, clock.UtcTime() + 24 * HOUR); });
    // Nothing comes early: the chests used up, the day's payment and the timer still need their
    // time, but no longer than usual. After 25 hours all three are there.
    EXPECT_TRUE(Buy("free_chest_1"));
    EXPECT_TRUE(Ask(claim));
    EXPECT_TRUE(OpenUnlocked());
    clock.Advance(25 * HOUR);
    EXPECT_FALSE(Buy("free_chest_1"));
    EXPECT_FALSE(Ask(claim));
    EXPECT_FALSE(OpenUnlocked());
    for (int day = 0; day < 30; ++day) {
        clock.Advance(24 * HOUR);
        server.CatchUp(); // or the machine would have slept, and the days wouldn't count
    }
    EXPECT_TRUE(Ask(claim)) << "it has ended";
    EXPECT_FALSE(Buy("dew_subscription"));
}

TEST_F(StoreTest, ASaleTakesThePlaceOfItsProduct)
{
    const auto make = [](const char* id, const char* category, Json::Value payload = nullptr) {
        return std::make_shared<Model::Product>(
            Model::Product{.id = id, .category = category, .payload = payload, .productInfo = Model::ProductInfo{}});
    };
    // The sales come in another order than their products.
    Store().UpdateProducts({make("a", "VAULT"), make("full price", "VAULT"), make("b", "SPECIALS"),
                            make("c", "SPECIALS"), make("c_sale", "OFFER", {{"original_prod", "c"}}),
                            make("b_sale", "OFFER", {{"original_prod", "b"}}),
                            make("a_sale", "OFFER", {{"original_prod", "a"}})});
    std::string shelves;
    for (const auto& product : Store().Products())
        if (product->category != "HIDDEN")
            shelves += product->id + ":" + product->category + " ";
    // A sale stands at the place and in the category of its product. Those of the specials also
    // stay among the offers, in the order they came, while that of the vault doesn't.
    EXPECT_EQ(shelves, "a_sale:VAULT full price:VAULT b_sale:SPECIALS c_sale:SPECIALS c_sale:OFFER b_sale:OFFER ");
    EXPECT_EQ(Store().GetProductById("a")->id, "a_sale");
    // The product itself is hidden, and its ID leads to the sale, so this is the way back to it.
    EXPECT_EQ(Store().GetOriginalProduct(*Store().GetProductById("a"))->id, "a");
}

TEST_F(StoreTest, TheFirstSpecialOfferIsAnnouncedOnce)
{
    using Events::NotificationType;
    Events::NotificationsManager& badges = Events::NotificationsManager::Instance();
    const auto isAnnounced = [&](int expiresAt) {
        // Clears the badges first, so that the count tells only what this update added.
        badges.RemoveAllNotifications(NotificationType::STORE);
        Store().UpdateProducts({std::make_shared<Model::Product>(
            Model::Product{.id = "offer", .expiresAt = expiresAt, .category = "SPECIALS"})});
        return badges.GetNotificationsCountForID(NotificationType::STORE, "NewSpecial") > 0;
    };
    EXPECT_TRUE(isAnnounced(2000));
    // The same offer with the same end is known already. An end moved from 2000 to 3000 makes it a
    // new one.
    EXPECT_FALSE(isAnnounced(2000));
    EXPECT_TRUE(isAnnounced(3000)) << "is there again";
}

TEST_F(StoreTest, TheOddsAreServedInEachLanguage)
{
    const std::string data = run->client.Session().gamedata->url;
    // Cuts off the server's address in front and the file's name behind: the address followed by
    // `/a/b` gives `/a`.
    const std::string target = data.substr(server.Address().size(), data.rfind('/') - server.Address().size());
    const auto page = PlainClient(server.Address()).Fetch("GET", target + "/probability_loc_de.html");
    EXPECT_THAT(page.body(), testing::AllOf(testing::HasSubstr("Truhe"), testing::HasSubstr("12.0 %")));
}

} // namespace Krel
