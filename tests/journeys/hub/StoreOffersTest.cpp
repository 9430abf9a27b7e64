// The store's page: every kind of offer, bought and refused.

#include "../player/Provided.h"
#include "../player/TestPlayer.h"
#include "data/player/CardManager.h"
#include "data/player/PlayerRecords.h"
#include "engine/Port.h"
#include "engine/ports/Analytics.h"
#include "foundation/ServiceLocator.h"
#include "foundation/events/GameEventsManager.h"
#include "net/client/ClientManager.h"
#include "net/services/GiftService.h"
#include "server/Calendar.h"
#include "server/sample/SampleWorld.h"
#include "server/sample/Veteran.h"
#include "store/ProductsManager.h"
#include "ui/cards/CardRules.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/hub/MainHub.h"
#include "ui/common/hud/GlobalHudController.h"
#include "ui/events/EventViews.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/store/authoring/StoreCellWidgetPreview.h"
#include "ui/store/cells/StoreCells.h"
#include "ui/store/legacy/PurchasePrompts.h"
#include "ui/store/page/StoreController.h"
#include "ui/store/sections/StoreDisplayController.h"

#include <gmock/gmock.h>

namespace Journeys {

namespace {

using namespace Krel::UI;
using testing::HasSubstr;
using Tzor::Server::Account;

class Shopper : public TestPlayer
{
public:
    using TestPlayer::TestPlayer;

    static int Gold() { return Krel::LocalPlayer::Stat().softCurrency; }
    static int Dew() { return GetTotalPremiumCurrency(Krel::LocalPlayer::Stat()); }
    static int Copies(const std::string& id) { return Krel::CardManager::Instance().GetUserCardById(id)->accumulated; }
    static std::string Chest(const char* kind)
    {
        return fmt::format("store_chest_{}_{}", kind, Krel::LocalPlayer::Stat().league);
    }

    void SetPurse(int gold, int dew)
    {
        EditAccount([=](Account& account) {
            account.stat.Change().softCurrency = gold;
            account.stat.Change().premiumCurrency = dew;
        });
    }

    void EnterStore()
    {
        StartInMenu();
        Tap("Tab_rewards");
        WaitUntil([&] { return CellOf("gold_subscription") != nullptr; }, "the last section");
        Wait(2);
    }

    // In the page, also while it is out of view.
    StoreBaseCellController* CellOf(const std::string& id) const
    {
        for (auto* cell : WindowsManager::GetLayer(UILayer::SCREEN)->GetAllBelow<StoreBaseCellController>())
            if (cell->Offer()->id == id)
                return cell;
        return nullptr;
    }

    void GoTo(Section section)
    {
        IMainHub::Find()->GoToStoreSection(section);
        Wait(1.2);
    }

    void Choose(const std::string& id)
    {
        ASSERT_TRUE(CellOf(id)) << id;
        GoTo(CellOf(id)->Offer()->sectionType);
        Tap(CellOf(id)->Object());
    }

    // Until all windows and flights are over, and the top bar agrees with the server.
    void Settle()
    {
        WaitUntil([] { return WindowsManager::GetWindowCountForLayer(UILayer::POPUP) == 0; }, "all popups to close");
        WaitUntil(
            [] {
                const GlobalTopBarController& bar = *GlobalHudController::TopBar();
                return !bar.ForceVisible() && bar.ShownStats().softCurrency == Gold() &&
                       bar.ShownStats().hardCurrency == Dew();
            },
            "the top bar to show what the player has");
    }

    void WatchChest()
    {
        WaitFor("*ChestOpening");
        for (int taps = 0; Sees("*ChestOpening") && taps < 200; ++taps) {
            TapAt({225, 300});
            Wait(0.3);
        }
    }
};

TEST(Store, ShowsEverySectionInEachLanguageAndShape)
{
    for (const PlayerOptions& device : AndOtherLanguages({{.language = "en", .screen = {450, 975}},
                                                          {.language = "de", .screen = {600, 800}},
                                                          {.language = "ru", .screen = {420, 980}}})) {
        Shopper player(device);
        player.Server().AddToGuild(Tzor::Server::VETERAN_NAME, Tzor::Server::SAMPLE_GUILD);
        player.EnterStore();
        const auto picture = [&](const char* name) {
            player.Picture(fmt::format("store-{}-{}", device.language, name));
        };
        EXPECT_EQ(WindowsManager::GetLayer(UILayer::SCREEN)->GetAllBelow<StoreDisplayController>().size(), 9U);
        const std::pair<Section, const char*> stops[] = {{Section::CARDS, "1-cards"},
                                                         {Section::OFFER, "2-offers"},
                                                         {Section::GUILD, "3-guild"},
                                                         {Section::HARD_CURRENCY, "4-currencies"},
                                                         {Section::TOURNAMENT, "5-subscriptions"}};
        for (const auto& [section, name] : stops) {
            player.GoTo(section);
            picture(name);
        }

        const std::pair<std::string, const char*> checkouts[] = {
            {Krel::ProductsManager::Instance().PrismShop()->products.back().key, "checkout-card"},
            {"sc_cart", "checkout-gold"},
            {"event_frost", "checkout-cards"},
            {"event_moonrise", "checkout-bundle"},
            {"guild_picnic", "checkout-guild"},
            {Shopper::Chest("moon"), "checkout-chest"},
            {"hc_spring_sale", "checkout-test"}};
        for (const auto& [id, name] : checkouts) {
            player.Choose(id);
            picture(name);
            player.PressBack();
            player.Wait(0.5);
        }
        player.WaitFor("ID_4_PURCHASE_CANCEL_TITLE");
    }
}

TEST(Store, TakesNoSecondOrderWhileTheServerIsSlow)
{
    Shopper player;
    player.EnterStore();
    const int dew = Shopper::Dew();
    player.Choose("sc_sack");
    player.WaitFor("*CurrencyCheckout");
    player.Server().SetHostility({.delayMs = 12000});
    player.Tap("Buy");
    player.Wait(10);
    EXPECT_FALSE(player.CanTap("Buy")) << "the sign that the server is slow must leave the purchase's block alone";
    player.Server().SetHostility({});
    player.WaitUntilGone("*CurrencyCheckout");
    player.Settle();
    EXPECT_EQ(dew - Shopper::Dew(), 90);
}

TEST(Store, SellsEachKindOfOfferForGoldAndDewdrops)
{
    Shopper player;
    player.Server().AddToGuild(Tzor::Server::VETERAN_NAME, Tzor::Server::SAMPLE_GUILD);
    player.EnterStore();
    const struct
    {
        const char* id;
        const char* checkout;
        int gold, dew;
        const char* card;
        int copies;
    } purchases[] = {{"sc_sack", "*CurrencyCheckout", 10000, -90, "card_frostcap", 0},
                     {"tickets_pair", "*CurrencyCheckout", -5000, 0, "card_frostcap", 0},
                     {"event_frost", "*BundleCheckout", -1500, 0, "card_frostcap", 20},
                     {"event_harvest", "*BundleCheckout", 5000, -60, "card_acorn_slingers", 30},
                     {"guild_picnic", "*GuildGiftCheckout", 6000, -80, "card_hearth_badger", 10}};
    for (const auto& purchase : purchases) {
        SCOPED_TRACE(purchase.id);
        const int gold = Shopper::Gold(), dew = Shopper::Dew(), copies = Shopper::Copies(purchase.card);
        player.Choose(purchase.id);
        player.WaitFor(purchase.checkout);
        player.Tap("Buy");
        player.WaitUntilGone(purchase.checkout);
        player.Settle();
        EXPECT_EQ(Shopper::Gold() - gold, purchase.gold);
        EXPECT_EQ(Shopper::Dew() - dew, purchase.dew);
        EXPECT_EQ(Shopper::Copies(purchase.card) - copies, purchase.copies);
    }

    player.Choose("event_harvest");
    player.WaitFor("ID_PURCHASE_NOT_AVAILABLE");
    player.Picture("store-sold-out", 0.2);
    EXPECT_FALSE(player.Sees("*Checkout"));
    EXPECT_EQ(player.CellOf("event_harvest")->GetBackgroundId(), "inactive");
}

TEST(Store, SendsAGuildsGiftToItsOtherMembersAlone)
{
    Shopper player;
    player.Server().AddToGuild(Tzor::Server::VETERAN_NAME, Tzor::Server::SAMPLE_GUILD);
    player.EnterStore();
    player.Choose("guild_picnic");
    player.Tap("Buy");
    player.WaitUntilGone("*Checkout");

    std::vector<std::string> members;
    player.Server().EditGuild(Tzor::Server::SAMPLE_GUILD, [&](const Tzor::Server::GuildRecord& guild) {
        for (const auto& [id, member] : guild.members)
            members.push_back(id);
    });
    ASSERT_GT(members.size(), 1U);
    for (const std::string& id : members)
        player.Server().Edit(id, [](const Account& member) {
            int gold = 0;
            for (const auto& gift : member.gifts)
                gold += gift.type == "guild_offer" ? gift.items.at(0).quantity : 0;
            EXPECT_EQ(gold, member.user->nickname == Tzor::Server::VETERAN_NAME ? 0 : 250) << member.id;
        });
}

TEST(Store, AnnouncesTicketsWithTheirSymbol)
{
    Shopper player;
    player.StartInMenu();
    const auto tickets = Krel::ProductsManager::Instance().GetProductById("tickets_pair")->featuredItems;
    EXPECT_EQ(DropFx::CreateFxConfigsForDrops(tickets).at(0).calloutText,
              R"(<sprite="currency" index=4> + 2 Tournament ticket)");
}

TEST(Store, RevealsTheChestOfABundleAndLetsTheRestFly)
{
    Shopper player;
    player.EnterStore();
    const int gold = Shopper::Gold();
    player.Tap("Tab_battle");
    player.Wait(1);
    player.Choose("event_moonrise"); // from another page
    player.Tap("Buy");
    player.WatchChest();
    player.WaitFor("+4000");
    EXPECT_EQ(GlobalHudController::TopBar()->ShownStats().softCurrency, Shopper::Gold() - 4000)
        << "what came out of the chest has been counted already";
    player.Settle();
    EXPECT_GE(Shopper::Gold(), gold + 4000 + 700);
    EXPECT_EQ(Shopper::Dew(), 1350 - 150);
}

TEST(Store, SellsCardsOneByOneAndAllAtOnce)
{
    Shopper player;
    player.EnterStore();
    const auto offer = [] { return Krel::ProductsManager::Instance().PrismShop()->products.at(3); };
    const PrismShopItem first = offer();
    const int gold = Shopper::Gold(), copies = Shopper::Copies(first.key);
    const Engine::Handle cell = player.CellOf(first.key);

    player.Choose(first.key);
    player.Tap("Buy");
    player.WaitUntil([&] { return player.TextOf("CardsLeftAmount") == "4"; }, "one copy less");
    player.Picture("store-card-bought", 0.2);
    EXPECT_EQ(Shopper::Copies(first.key), copies + 1);

    const int rest = offer().priceMulti;
    player.Tap("Pile");
    player.WaitFor("*CardInfo");
    player.Wait(0.5);
    player.PressBack();
    player.Tap("BuyAll");
    player.WaitFor("SoldOut");
    player.Picture("store-card-sold-out");
    EXPECT_FALSE(player.Sees("Buy"));
    player.Tap("Close");
    player.Settle();
    EXPECT_EQ(Shopper::Copies(first.key), copies + 5);
    EXPECT_EQ(Shopper::Gold(), gold - first.price - rest);
    ASSERT_TRUE(cell) << "the cell is filled anew, not replaced";
    EXPECT_EQ(cell.Get()->Offer()->active, StoreProductAvailability::SOLD_OUT);

    player.Clock().Advance(24 * 3600);
    player.WaitUntil([&] { return cell.Get()->Offer()->active != StoreProductAvailability::SOLD_OUT; }, "new stock");
    EXPECT_GT(cell.Get()->Offer()->shopItem->id, first.id);
}

TEST(Store, LooksAgainAtWhatIsOnOfferAfterARefusal)
{
    Shopper player;
    player.EnterStore();
    const auto refuse = [&](const char* path, const std::string& id, const char* button) {
        player.Server().FailNext(path, {.message = "no", .statusCode = 409, .silent = true});
        player.Choose(id);
        player.Tap(button);
        player.WaitFor("ID_4_PURCHASE_ERROR_TITLE");
        player.Tap("ID_BUTTON_CONTINUE");
    };
    const auto cards = [] { return Krel::ProductsManager::Instance().PrismShop()->products.front(); };
    player.EditAccount([](Account& account) { account.store.cardShop.products.front().maxQuantity = 2; });
    refuse("/products/prism/item/buy", cards().key, "BuyAll");
    player.WaitUntil([&] { return cards().maxQuantity == 2; }, "the rest of the stock");

    player.EditAccount([](Account& account) { account.store.boughtIn["event_frost"] = Tzor::Server::CurrentWeek(); });
    refuse("/products/buy", "event_frost", "Buy");
    player.WaitUntil(
        [&] { return player.CellOf("event_frost")->Offer()->active == StoreProductAvailability::SOLD_OUT; },
        "the offer to be sold out");
}

TEST(Store, OffersTheMissingGoldAndThenTriesAgain)
{
    Shopper player;
    player.SetPurse(1250, 4);
    player.EnterStore();

    player.Choose("event_frost");
    player.Tap("Buy");
    player.WaitFor("ID_4_3_UPSELL_BUY_SOFT_TITLE");
    EXPECT_THAT(player.TextOf("DialogueText"), HasSubstr("250"));
    EXPECT_THAT(player.TextOf("Use"), testing::EndsWith(" 3"));
    player.Picture("store-upsell-gold");
    player.Tap("Use");
    player.WaitUntilGone("*Upsell");
    player.Tap("Buy");
    player.WaitUntilGone("*Checkout");
    player.Settle();
    EXPECT_EQ(Shopper::Gold(), 0);
    EXPECT_EQ(Shopper::Dew(), 1);

    // Leaving the upsell buys nothing; taking it buys the card without a further question.
    const PrismShopItem card = Krel::ProductsManager::Instance().PrismShop()->products.front();
    const int copies = Shopper::Copies(card.key);
    player.Choose(card.key);
    player.Tap("Buy");
    player.WaitFor("Use");
    player.PressBack();
    player.Settle();
    player.Choose(card.key);
    player.Tap("Buy");
    player.Tap("Use");
    player.WaitUntil([&] { return Shopper::Copies(card.key) == copies + 1; }, "the card");
    EXPECT_EQ(Shopper::Dew(), 0);
}

TEST(Store, SendsAPlayerWithoutDewdropsToWhereTheyAreSold)
{
    Shopper player;
    player.SetPurse(0, 2);
    player.EnterStore();
    for (const std::string& id : {Shopper::Chest("star"), std::string("sc_pouch"), std::string("tickets_pair")}) {
        SCOPED_TRACE(id);
        player.Choose(id);
        player.Tap("Buy");
        if (id == "tickets_pair") {
            player.Picture("store-upsell-short");
            player.Tap("Use");
        }
        player.WaitFor("ID_4_3_UPSELL_GO_TO_STORE_TITLE");
        player.Picture("store-upsell-dewdrops");
        player.Tap("Go");
        player.Settle();
        player.Wait(1.2);
        EXPECT_TRUE(player.CanTap("ID_PRODUCT_HC_HANDFUL"));
        EXPECT_EQ(Shopper::Dew(), 2);
    }
}

TEST(Store, MakesATestPurchaseOnlyIfItIsConfirmed)
{
    Shopper player;
    player.EnterStore();
    EXPECT_FALSE(player.CellOf("hc_spring")) << "its sale has taken its place";
    EXPECT_EQ(player.CellOf("hc_spring_sale")->Offer()->originalPrice, "$9.99");

    player.Choose("hc_spring_sale");
    player.WaitFor("ID_TEST_PURCHASE_TEXT");
    EXPECT_EQ(player.TextOf("PriceText"), "$5.99");
    player.Tap("Cancel");
    player.WaitFor("ID_4_PURCHASE_CANCEL_TITLE");
    player.Tap("ID_BUTTON_CONTINUE");
    player.Settle();
    EXPECT_EQ(Shopper::Dew(), 1350);

    player.Choose("hc_spring_sale");
    player.Tap("Confirm");
    player.WaitFor("+1200");
    player.Settle();
    EXPECT_EQ(Shopper::Dew(), 1350 + 1200);

    for (const auto& news : Tzor::Client::ClientManager::Instance().Get<Tzor::Client::GiftService>().News())
        EXPECT_TRUE(!news.payload || news.payload->productId.empty() || player.CellOf(news.payload->productId))
            << "advertised, but not sold: " << news.id;
    const int copies = Shopper::Copies("card_thornguard");
    player.Choose("offer_first_steps");
    player.Tap("Confirm");
    player.WatchChest();
    player.Settle();
    EXPECT_GE(Shopper::Copies("card_thornguard"), copies + 40);
    EXPECT_EQ(player.CellOf("offer_first_steps")->Offer()->active, StoreProductAvailability::SOLD_OUT);

    player.Quit();
    player.Clock().Advance(7 * 24 * 3600);
    player.EnterStore();
    EXPECT_FALSE(player.CellOf("offer_first_steps")) << "it was made once";
}

TEST(Store, AsksByAnAlertWhereThereIsNoPage)
{
    Shopper player;
    player.StartInMenu();
    const auto offer = [](float price) {
        return StoreProduct(std::make_shared<Product>(
            Product{.id = "pouch", .name = "Pouch", .currencyType = ConsumableType::SOFT_CURRENCY, .price = price}));
    };
    EXPECT_NE(StoreUtilities::GetPriceColor(offer(1)), StoreUtilities::GetPriceColor(offer(1e9f)));

    auto& preview = Engine::World::Instance().Create("Cell").Add<StoreCellWidgetPreview>();
    preview.product = *offer(1).product;
    preview.Refresh(); // no catalogue has it, so its own is shown, and known by its name
    bool confirmed = false;
    StoreUtilities::PurchaseConfirmationPopup(offer(1), [&] { confirmed = true; });
    player.WaitFor("Are you sure you want to buy Pouch?");
    player.Tap("PURCHASE");
    EXPECT_TRUE(confirmed);
}

TEST(Store, CountsEachGainOnceInTheTopBar)
{
    Shopper player;
    player.Server().AddToGuild(Tzor::Server::VETERAN_NAME, Tzor::Server::SAMPLE_GUILD);
    player.EnterStore();
    player.Choose("guild_feast");
    player.Tap("Confirm");
    player.WaitUntil([] { return Shopper::Gold() == 24800 + 3000; }, "the purchase");

    std::vector<std::pair<int, int>> shown;
    for (int frame = 0; frame < 300; ++frame, player.Step()) {
        const auto& stats = GlobalHudController::TopBar()->ShownStats();
        if (const std::pair now(stats.hardCurrency, stats.softCurrency); shown.empty() || shown.back() != now)
            shown.push_back(now);
    }
    EXPECT_EQ(shown, (std::vector<std::pair<int, int>>{{1350, 24800}, {1750, 24800}, {1750, 27800}}));
}

TEST(Store, SortsTheCatalogueIntoSectionsAndFetchesOnlyWhenItMust)
{
    struct Catalogue : IStoreProvider, IStoreView
    {
        Tzor::Client::Model::Products products;
        int fetches = 0;

        Tzor::Client::Model::Products Products() const override { return products; }
        const Tzor::Client::Model::PrismShop* PrismShop() const override { return nullptr; }
        int Revision() const override { return 0; }
        void GetStore(Tzor::Client::Done done) override { ++fetches, done({}); }
        void RegisterOnGetStoreComplete(const Engine::Listener<>&) override {}
        void UnregisterOnGetStoreComplete(const Engine::Listener<>&) override {}
        void RefreshStore() override {}
    } catalogue;
    Shopper player;
    player.StartInMenu();
    const int now = static_cast<int>(Krel::LocalPlayer::ServerTime());
    const auto add = [&](const char* id, const char* category, const std::string& payload = "", int expiresAt = 0) {
        catalogue.products.push_back(std::make_shared<Product>(
            Product{.id = id, .expiresAt = expiresAt, .category = category, .payload = Json::Value(payload)}));
    };
    const int league = Krel::LocalPlayer::Stat().league;
    add("mine", "store_chest", fmt::format(R"({{"league": {}}})", league));
    add("higher", "STORE_CHEST", fmt::format(R"({{"league": {}}})", league + 1));
    add("unknown", "STORECHEST");
    add("plain", "EVENT");
    add("titled", "EVENT", R"({"display": {"title": "first"}})", now + 1000);
    add("later", "EVENT", R"({"display": {"title": "second"}})", now + 500);
    add("over", "TARGETED_OFFER", R"({"display": {}})", now - 100);

    StoreController store(catalogue, catalogue);
    EXPECT_FALSE(store.GetProductsForSection(Section::CHESTS));
    store.GetStore(false);
    const auto ids = [&](Section section) {
        std::string all;
        for (const StoreProductPtr& offer : *store.GetProductsForSection(section))
            all += offer->id + " ";
        return all;
    };
    EXPECT_EQ(ids(Section::CHESTS), "mine ");
    EXPECT_EQ(ids(Section::NONE), "unknown ");
    EXPECT_EQ(ids(Section::EVENT), "plain titled later ");
    EXPECT_EQ(ids(Section::TOURNAMENT), "");
    EXPECT_EQ(store.GetDisplayInfoSection(Section::EVENT)->title, "first");
    EXPECT_EQ(store.GetDisplayInfoSection(Section::OFFER)->expireTimestamp, 0) << "nothing counts down to the past";
    EXPECT_NEAR(StoreController::GetClosestExpireTime(), now + 1000, 64);
    EXPECT_EQ(catalogue.fetches, 0);

    player.Clock().Advance(1200);
    store.GetStore(false);
    store.GetStore(false);
    EXPECT_EQ(catalogue.fetches, 1) << "an expiry is acted on once";
    store.SetRefreshStore(true);
    store.SetRefreshStore(true);
    store.CheckStoreUpdate();
    store.CheckStoreUpdate();
    EXPECT_EQ(catalogue.fetches, 2);
}

TEST(Store, FollowsOffersThatComeAndGo)
{
    Shopper player;
    player.EnterStore();
    Krel::ProductsManager& catalogue = Krel::ProductsManager::Instance();
    auto& store = *Tzor::Trevane::Services::ServiceLocator::Get<IStoreRefresher>();
    const auto sections = [] {
        return WindowsManager::GetLayer(UILayer::SCREEN)->GetAllBelow<StoreDisplayController>().size();
    };
    const std::string dropped = catalogue.PrismShop()->products.back().key;
    player.EditAccount([](Account& account) { account.store.cardShop.products.pop_back(); });
    player.Server().AddToGuild(Tzor::Server::VETERAN_NAME, Tzor::Server::SAMPLE_GUILD);
    EXPECT_EQ(sections(), 8U);
    player.Tap("Tab_battle");
    Tzor::Trevane::GameEventsManager::Instance().BroadcastMessage("ON_GUILD_PLAYER_GUILD_CHANGE");
    player.Tap("Tab_rewards");
    player.WaitUntil([&] { return sections() == 9; }, "the guild's section");
    player.Wait(1);
    EXPECT_FALSE(player.CellOf(dropped));
    EXPECT_TRUE(player.CellOf(catalogue.PrismShop()->products.back().key));
    player.GoTo(Section::CARDS);
    EXPECT_TRUE(player.Sees("Discount"));

    // With nothing on offer, it says so and can be asked again.
    catalogue.UpdateProducts({});
    catalogue.UpdatePrismShop(Tzor::Client::Model::PrismShop());
    dynamic_cast<StoreController&>(store).InternalUpdateStore();
    EXPECT_EQ(sections(), 0U);
    player.Picture("store-empty");
    player.Tap("Retry");
    player.WaitUntil([&] { return sections() == 9; }, "the offers");
    EXPECT_FALSE(player.Sees("Retry"));
}

TEST(Store, ClosesTheOfferOfACardOfWhichThePlayerHasEnough)
{
    Shopper player;
    player.EnterStore();
    const std::string id = Krel::ProductsManager::Instance().PrismShop()->products.front().key;
    const auto card = Krel::CardManager::Instance().GetUserCardById(id);
    card->level = CardProgress::Of(*card).maxLevel;
    card->accumulated = CardProgress::Of(*card).overdraft;
    Tzor::Trevane::GameEventsManager::Instance().BroadcastMessage("ON_CARD_COLLECTION_UPDATED");

    EXPECT_EQ(player.CellOf(id)->Offer()->active, StoreProductAvailability::MAX_STACK);
    player.Choose(id);
    EXPECT_EQ(player.FindAll("ID_STORE_MAXSTACK").size(), 1U);
    player.WaitFor("ID_PURCHASE_NOT_AVAILABLE");
}

TEST(Store, TellsAnalyticsWhetherAVisitEndedWithAPayment)
{
    struct Recorder : Engine::Analytics
    {
        std::vector<std::string> events;
        void SetUserId(const std::string&) override {}
        void LogEvent(const std::string& name, const boost::json::object& parameters) override
        {
            if (name.starts_with("iap_store"))
                events.push_back(name + Json::WriteText(Json::Value(parameters)));
        }
    };
    Shopper player;
    player.EnterStore();
    auto owned = std::make_unique<Recorder>();
    const Recorder& recorder = *owned;
    Engine::Port<Engine::Analytics>::Provide(std::move(owned));
    player.Choose("hc_handful");
    player.Tap("Confirm");
    player.WaitFor("+80");
    for (const char* tab : {"Tab_battle", "Tab_rewards", "Tab_battle"}) {
        player.Tap(tab);
        player.Wait(2);
    }
    EXPECT_THAT(recorder.events, testing::ElementsAre(R"(iap_store_close{"purchase_made":"Yes"})", "iap_store_open{}",
                                                      R"(iap_store_close{"purchase_made":"No"})"));
    Engine::Port<Engine::Analytics>::Provide(nullptr);
}

TEST(Store, StaysUsableWhenAPurchaseOrTheFetchAfterItFails)
{
    Shopper player;
    player.EnterStore();
    const Tzor::Client::ResponseError refusal{.message = "no", .statusCode = 409, .silent = true};

    player.AllowError("/products/buy");
    for (const bool isSilent : {false, true}) {
        player.Server().FailNext("/products/buy",
                                 {.message = "ID_ERROR_NOT_AFFORDABLE", .statusCode = 409, .silent = isSilent});
        player.Choose("sc_pouch");
        player.Tap("Buy");
        player.WaitFor(isSilent ? "ID_4_PURCHASE_ERROR_TITLE" : "ID_ERROR_NOT_AFFORDABLE");
        player.Wait(1);
        EXPECT_EQ(player.OpenAlerts(), 1);
        player.Tap("ID_BUTTON_CONTINUE");
    }
    player.SetPurse(77, 50); // only an unlocked bar follows this
    Tzor::Trevane::Services::ServiceLocator::Get<IStoreRefresher>()->SetRefreshStore(true);
    player.WaitUntil([] { return Shopper::Gold() == 77; }, "the next fetch");
    player.Settle();

    player.Server().FailNext("/store", refusal);
    player.Choose("sc_pouch");
    player.Tap("Buy");
    player.WaitUntilGone("*Checkout");
    player.Settle();
    EXPECT_EQ(Shopper::Gold(), 1077);
    player.Tap("Tab_battle");
}

TEST(Store, StampsEachPurchaseAndRewardsAFullRow)
{
    Shopper player;
    player.EditAccount([](Account& account) { account.store.stamps.chestCount = 3; });
    player.EnterStore();
    EXPECT_FALSE(player.Sees("Shopkeeper")) << "the page opens at the new offer";
    player.GoTo(Section::SOFT_CURRENCY);
    player.Tap("ProgressionGroup/Info");
    player.WaitFor("ID_STORE_PURCHASE_PROGRESS_INFO");
    player.Picture("store-stamps-info");
    for (int bought = 0; bought < 3; ++bought) {
        player.GoTo(Section::SOFT_CURRENCY);
        EXPECT_TRUE(player.Sees(fmt::format("Gold purchases: {} of 3", bought)));
        player.Picture("store-stamps");
        player.Choose("sc_pouch");
        player.Tap("Buy");
        player.WaitUntilGone("*Checkout");
        player.Settle();
    }
    player.Picture("store-stamps-full");

    const int gold = Shopper::Gold();
    player.Server().FailNext("/stamp-event/claim", {.message = "no", .statusCode = 409, .silent = true});
    player.Tap("Claim");
    player.Wait(1);
    EXPECT_EQ(Shopper::Gold(), gold);
    player.Tap("Claim");
    player.WaitFor("Gold purchases: 0 of 3");
    player.Settle();
    EXPECT_EQ(Shopper::Gold(), gold + 1000);

    player.GoTo(Section::CHESTS);
    player.Tap("Claim");
    player.WatchChest();
    player.Settle();
    EXPECT_GT(Shopper::Gold(), gold + 1000);
}

TEST(Store, SellsAChestAndTellsItsOdds)
{
    const Provided<Engine::Shell, NotingShell> browser;
    Shopper player({.language = "de"});
    player.EnterStore();

    const int price = static_cast<int>(player.CellOf(Shopper::Chest("amber"))->Offer()->price);
    player.Choose(Shopper::Chest("amber"));
    player.Tap("Goods/Odds");
    ASSERT_EQ(browser->shown.size(), 1u);
    EXPECT_THAT(browser->shown[0], testing::StartsWith(player.Server().Address()));
    EXPECT_THAT(browser->shown[0], testing::EndsWith("/probability_loc_de.html"));

    player.Tap("Buy");
    player.WatchChest();
    player.Settle();
    EXPECT_EQ(Shopper::Dew(), 1350 - price);
}

TEST(Store, PaysASubscriptionOutOnceADay)
{
    Shopper player;
    player.EnterStore();
    player.Choose("dew_subscription");
    player.Tap("Confirm");
    player.WaitFor("Running");
    player.Settle();
    EXPECT_EQ(Shopper::Dew(), 1350 + 20);
    EXPECT_EQ(player.CellOf("gold_subscription")->Offer()->active, StoreProductAvailability::SUBSCRIPTION_ACTIVE);

    player.GoTo(Section::SUBSCRIPTIONS);
    player.Picture("store-subscription");
    EXPECT_EQ(player.TextOf("RunningCell/Days"), "29 days");
    player.TapAt(player.PlaceOf("Claiming/Claim"));
    player.Wait(1);
    EXPECT_EQ(Shopper::Dew(), 1350 + 20);

    player.Clock().Advance(24 * 3600);
    player.WaitUntilGone("NextClaim");
    player.Tap("Claiming/Claim");
    player.WaitFor("NextClaim");
    player.Settle();
    EXPECT_EQ(Shopper::Dew(), 1350 + 40);

    player.Clock().Advance(30 * 24 * 3600); // it ends while the store is open
    player.WaitUntilGone("Claiming/Claim");
    EXPECT_EQ(player.CellOf("gold_subscription")->Offer()->active, StoreProductAvailability::AVAILABLE);
}

TEST(Store, OpensWhenALevelUnlocksIt)
{
    Shopper player;
    player.EditAccount([](Account& account) { account.stat.Change().level = 1; });
    player.StartInMenu();
    EXPECT_FALSE(player.CellOf("sc_pouch"));
    EXPECT_TRUE(StoreProductView::GetStoreProductViewForKey("sc_pouch")) << "other screens show products too";
    for (const ProductDrop& drop : std::initializer_list<ProductDrop>{{ConsumableType::SOFT_CURRENCY},
                                                                      {ConsumableType::RECIPE, "tournament_token"},
                                                                      {ConsumableType::CARD, "card_frostcap"}}) {
        const std::string image = StoreProductView("", drop).image;
        EXPECT_TRUE(FindNamedIcon(image)) << "no icon " << image;
    }

    player.EditAccount([](Account& account) { account.stat.Change().level = 2; });
    Krel::ProductsManager::Instance().GetStore({});
    player.WaitUntil([] { return Krel::LocalPlayer::Stat().level == 2; }, "the new level");
    player.Tap("Tab_rewards");
    player.WaitUntil([&] { return player.CellOf("sc_pouch") != nullptr; }, "the offers");
    EXPECT_TRUE(player.Sees("SoftCurrency/Plus"));
}

} // namespace

} // namespace Journeys
