// The store's page: what it shows, and when it asks the server again.

#include "../player/Sight.h"
#include "StoreJourney.h"
#include "canvas/CanvasGroup.h"
#include "canvas/text/Label.h"
#include "data/player/CardManager.h"
#include "engine/Port.h"
#include "engine/ports/Analytics.h"
#include "foundation/CurrentGamedata.h"
#include "foundation/ServiceLocator.h"
#include "foundation/events/GameEventsManager.h"
#include "graphics/Graphics.h"
#include "server/Calendar.h"
#include "server/sample/SampleWorld.h"
#include "server/sample/Veteran.h"
#include "store/ProductsManager.h"
#include "ui/cards/CardRules.h"
#include "ui/common/LocalPlayer.h"
#include "ui/events/EventHelpers.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/store/page/StoreController.h"
#include "ui/store/sections/StoreDisplayController.h"

namespace Journeys {

namespace {

using namespace Krel::UI;
using Tzor::Server::Account;

// Each round starts a new Shopper with its own language and screen, so no state is carried from
// one device to the next. The language is part of every picture's name, which keeps the rounds
// from sharing file names.
TEST(Store, ShowsEverySectionInEachLanguageAndShape)
{
    for (const PlayerOptions& device : AndOtherLanguages({{.language = "en", .screen = {450, 975}},
                                                          {.language = "de", .screen = {600, 800}},
                                                          {.language = "ru", .screen = {420, 980}}})) {
        Shopper player(device);
        // The guild's section exists only for a member of a guild, so the player joins before the
        // store is entered. Without this line the page would have eight sections, not the nine
        // expected below.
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

        // The first id is read from the running shop, because the cards on sale are data of the
        // account. The last one is a test purchase, and backing out of it raises a notice that is
        // awaited only after the loop, so it has to stay at the end of the list.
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

// Draws the page whole, then without the pictures of its offers, then without their names too. What only the last step
// changes is letters, and they must look the same in the first picture.
TEST(Store, NoPictureCoversTheNameOfAnOffer)
{
    Shopper player({.language = "es", .screen = {450, 7200}}); // all of the page, with many names of two lines
    player.EnterStore();
    // Assigning a fresh shop throws away the cards that were on sale, then every card of the game
    // data is added with a single copy. That puts each name the game has for a card on the page.
    player.EditAccount([](Account& account) {
        account.store.cardShop = {.expiresAt = Tzor::Server::EndOfToday()};
        for (const auto& card : Tzor::Client::Gamedata::CurrentGamedata()->cards.items) {
            PrismShopItem& item = account.store.cardShop.products.emplace_back();
            item.type = ConsumableType::CARD;
            item.key = card.id;
            item.maxQuantity = 1;
        }
    });
    // The edit above changed only the server's account. Setting this flag makes the store fetch
    // again, and the wait gives the new cells time to appear before they are measured.
    Tzor::Trevane::Services::ServiceLocator::Get<IStoreRefresher>()->SetRefreshStore(true);
    player.Wait(3);
    player.Picture("store-all-cards");

    const std::vector<Engine::SceneObject*> names = player.FindAll("StoreCellWidget/Name");
    // The page sells more than cards, so there must be more names than cards. If the fetch hadn't
    // arrived, this would fail instead of letting the test pass on a handful of cells.
    EXPECT_GT(names.size(), Tzor::Client::Gamedata::CurrentGamedata()->cards.items.size());
    std::vector<Engine::Rect> places;
    // The places are taken while everything is still visible, and in the same order as the names,
    // so that one index serves both lists below.
    std::ranges::transform(names, std::back_inserter(places), [](const auto* name) { return VisiblePixels(*name); });
    // Nothing that is hidden here is shown again, so the calls add up: each picture lacks its own
    // parts and those of the calls before it.
    const auto drawWithout = [&](std::initializer_list<const char*> parts) {
        for (const char* part : parts)
            for (Engine::SceneObject* object : player.FindAll(part))
                Engine::CanvasGroup::Of(*object).SetAlpha(0);
        return Engine::Graphics::TakePicture();
    };
    // The three pictures depend on this order, and the initializers of one declaration run from
    // left to right. An empty list hides nothing and gives the full page.
    const Engine::Picture whole = drawWithout({}), named = drawWithout({"LayoutContainer", "BonusLabel"}),
                          bare = drawWithout({"StoreCellWidget/Name"});
    for (size_t i = 0; i < names.size(); ++i) {
        int letters = 0, covered = 0;
        for (int y = static_cast<int>(places[i].y); y < places[i].Max().y; ++y)
            for (int x = static_cast<int>(places[i].x); x < places[i].Max().x; ++x) {
                // The rectangles and the rows of a picture count in opposite vertical directions,
                // so y is turned over: in a picture 7200 high, y = 0 reads row 7199.
                const auto at = [&](const Engine::Picture& picture) { return picture.At(x, picture.height - 1 - y); };
                letters += at(named) != at(bare);
                // A pixel that changes when the names vanish belongs to a letter. It counts as
                // covered if it also changed when the pictures of the offers were hidden, since
                // something then lay over it or shone through.
                covered += at(named) != at(bare) && at(whole) != at(named);
            }
        // With 500 pixels of letters the limit is 10, so 9 covered ones pass and 10 fail. A name
        // that drew no letters at all fails too, because 0 is not less than 0.
        EXPECT_LT(covered, 0.02 * letters) << names[i]->Get<Engine::Label>()->ShownText();
    }
}

// Drives a StoreController by hand, with a catalogue that only counts how often it is asked. The
// counter shows which calls reach the server and which merely sort what is already there.
TEST(Store, SortsTheCatalogueIntoSectionsAndFetchesOnlyWhenItMust)
{
    struct Catalogue : IStoreProvider, IStoreView
    {
        Tzor::Client::Model::Products products;
        int fetches = 0;

        Tzor::Client::Model::Products Products() const override { return products; }
        const Tzor::Client::Model::PrismShop* PrismShop() const override { return nullptr; }
        int Revision() const override { return 0; }
        // Counts the request and answers before returning, so the test can check the counter
        // straight after each call without waiting.
        void GetStore(Tzor::Client::Done done) override { ++fetches, done({}); }
        void RegisterOnGetStoreComplete(const Engine::Listener<>&) override {}
        void UnregisterOnGetStoreComplete(const Engine::Listener<>&) override {}
        void RefreshStore() override {}
    } catalogue;
    Shopper player;
    player.StartInMenu();
    const int now = static_cast<int>(Krel::LocalPlayer::ServerTime());
    // Floats between 2^30 and 2^31 are 128 apart, and the time is now in that range. If now is
    // 1700000000, end is 1700000996, while the nearest float is 1700001024. The result is always
    // from 973 to 1100 seconds ahead, hence after the expiry of "later".
    const int end = (now + 1000) / 128 * 128 + 100; // the float that is nearest to it is 28 seconds later
    const auto add = [&](const char* id, const char* category, const std::string& payload = "", int expiresAt = 0) {
        catalogue.products.push_back(std::make_shared<Product>(
            Product{.id = id, .expiresAt = expiresAt, .category = category, .payload = Json::Value(payload)}));
    };
    const int league = Krel::LocalPlayer::Stat().league;
    // The first two chests differ in league and in the case of their category. The one in small
    // letters must still be found, and the one in capitals must be missing only because its league
    // is above the player's.
    add("mine", "store_chest", fmt::format(R"({{"league": {}}})", league));
    add("higher", "STORE_CHEST", fmt::format(R"({{"league": {}}})", league + 1));
    add("unknown", "STORECHEST");
    add("plain", "EVENT");
    add("titled", "EVENT", R"({"display": {"title": "first"}})", end);
    add("later", "EVENT", R"({"display": {"title": "second"}})", now + 500);
    // This offer has already expired, so its section must show no countdown instead of a time that
    // has passed.
    add("over", "TARGETED_OFFER", R"({"display": {}})", now - 100);

    StoreController store(catalogue, catalogue);
    // Until the first GetStore there is no list at all. Afterwards a section without offers has an
    // empty list, which is why ids can dereference the result even for TOURNAMENT.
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
    // "plain" comes first but brings no display data, so the title is that of the first offer
    // which has some. The later title doesn't replace it.
    EXPECT_EQ(store.GetDisplayInfoSection(Section::EVENT)->title, "first");
    EXPECT_EQ(store.GetDisplayInfoSection(Section::OFFER)->expireTimestamp, 0) << "nothing counts down to the past";
    EXPECT_EQ(catalogue.fetches, 0);

    // This stops 200 seconds before end. "later" has expired by then, but the section goes by its
    // first display data, so nothing is fetched yet.
    player.Clock().Advance(end - now - 200);
    store.GetStore(false);
    EXPECT_EQ(catalogue.fetches, 0);
    // Now it is 10 seconds after end, yet still 18 seconds before the time a float would have made
    // of it. An expiry kept as a float would miss this fetch.
    player.Clock().Advance(210);
    store.GetStore(false);
    store.GetStore(false);
    EXPECT_EQ(catalogue.fetches, 1) << "an expiry is acted on once";
    store.SetRefreshStore(true);
    store.SetRefreshStore(true);
    // Two requests for a refresh are one flag, and the first check uses it up. The count therefore
    // goes from 1 to 2, not to 3 or more.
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
    // The last card leaves the shop on the server, while the client still has the old list. Its
    // key was saved beforehand so that its cell can be looked for after the next fetch.
    player.EditAccount([](Account& account) { account.store.cardShop.products.pop_back(); });
    player.Server().AddToGuild(Tzor::Server::VETERAN_NAME, Tzor::Server::SAMPLE_GUILD);
    EXPECT_EQ(sections(), 8U);
    player.Tap("Tab_battle");
    // Joining the guild on the server changes nothing on the page by itself, as the count of 8
    // shows. The message tells the client, and it is sent while the store is out of sight, so the
    // page has to catch up on return.
    Tzor::Trevane::GameEventsManager::Instance().BroadcastMessage("ON_GUILD_PLAYER_GUILD_CHANGE");
    player.Tap("Tab_rewards");
    player.WaitUntil([&] { return sections() == 9; }, "the guild's section");
    player.Wait(1);
    EXPECT_FALSE(player.CellOf(dropped));
    EXPECT_TRUE(player.CellOf(catalogue.PrismShop()->products.back().key));
    player.GoTo(Section::CARDS);
    EXPECT_TRUE(player.Sees("Discount"));

    // With nothing on offer, the page says so and has a button for asking again.
    catalogue.UpdateProducts({});
    catalogue.UpdatePrismShop(Tzor::Client::Model::PrismShop());
    // Emptying the catalogue leaves the server's offers alone. The page is rebuilt from the empty
    // lists here, and Retry can then bring all nine sections back by fetching.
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
    // The level has to be set first, because the next line works out the surplus from the card as
    // it is by then. Only the client's copy is changed, so the message below is what makes the
    // page look at it again.
    card->level = CardProgress::Of(*card).maxLevel;
    card->accumulated = CardProgress::Of(*card).overdraft;
    Tzor::Trevane::GameEventsManager::Instance().BroadcastMessage("ON_CARD_COLLECTION_UPDATED");

    EXPECT_EQ(player.CellOf(id)->Offer()->active, StoreProductAvailability::MAX_STACK);
    player.GoTo(Section::CARDS);
    EXPECT_TRUE(player.Sees(fmt::format("{0}/{0}", card->accumulated)));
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
            // Other events are dropped, so that the exact list expected below doesn't depend on
            // what else the game reports.
            if (name.starts_with("iap_store"))
                events.push_back(name + Json::WriteText(Json::Value(parameters)));
        }
    };
    Shopper player;
    player.EnterStore();
    auto owned = std::make_unique<Recorder>();
    const Recorder& recorder = *owned;
    // The recorder goes in after the store was entered, which is why the list starts with a close
    // and not with an open. The port owns it from here on.
    Engine::Port<Engine::Analytics>::Provide(std::move(owned));
    player.Choose("hc_handful");
    player.Tap("Confirm");
    player.WaitFor("+80");
    for (const char* tab : {"Tab_battle", "Tab_rewards", "Tab_battle"}) {
        player.Tap(tab);
        player.Wait(2);
    }
    // The payment belongs to the first visit alone: the second one, opened and left without
    // buying, must report "No" again.
    EXPECT_THAT(recorder.events, testing::ElementsAre(R"(iap_store_close{"purchase_made":"Yes"})", "iap_store_open{}",
                                                      R"(iap_store_close{"purchase_made":"No"})"));
    // Giving up the recorder ends the life of what the reference points to, so this has to follow
    // the last look at its events.
    Engine::Port<Engine::Analytics>::Provide(nullptr);
}

TEST(Store, OpensWithTheFirstLeague)
{
    Shopper player;
    // The league is lowered before the game starts, so the client sees league 0 from its first
    // answer on.
    player.EditAccount([](Account& account) { account.stat.Change().league = 0; });
    player.StartInMenu();
    EXPECT_FALSE(player.CellOf("sc_pouch"));
    EXPECT_TRUE(StoreProductView::GetStoreProductViewForKey("sc_pouch")) << "other screens show products too";
    for (const ProductDrop& drop : std::initializer_list<ProductDrop>{{ConsumableType::SOFT_CURRENCY},
                                                                      {ConsumableType::RECIPE, "tournament_token"},
                                                                      {ConsumableType::CARD, "card_frostcap"}}) {
        const std::string image = StoreProductView("", drop).image;
        EXPECT_TRUE(FindNamedIcon(image)) << "no icon " << image;
    }

    player.EditAccount([](Account& account) { account.stat.Change().league = 1; });
    // The new league is known only to the server until the client asks. The test waits for it to
    // arrive before it opens the tab, which at league 0 had no offers.
    Krel::ProductsManager::Instance().GetStore({});
    player.WaitUntil([] { return Krel::LocalPlayer::Stat().league == 1; }, "the league");
    player.Tap("Tab_rewards");
    player.WaitUntil([&] { return player.CellOf("sc_pouch") != nullptr; }, "the offers");
    EXPECT_TRUE(player.Sees("SoftCurrency/Plus"));
}

} // namespace

} // namespace Journeys
