// Purchases in the store: every kind of offer, bought and refused.

#include "../player/Provided.h"
#include "StoreJourney.h"
#include "extras/ui/store/PurchasePrompts.h"
#include "extras/ui/store/StoreCellWidgetPreview.h"
#include "foundation/ServiceLocator.h"
#include "net/client/ClientManager.h"
#include "net/services/GiftService.h"
#include "net/services/UserService.h"
#include "server/Calendar.h"
#include "server/sample/SampleWorld.h"
#include "server/sample/Veteran.h"
#include "store/ProductsManager.h"
#include "store/UnconfirmedPurchases.h"
#include "ui/common/hud/GlobalHudController.h"
#include "ui/store/page/StoreController.h"

namespace Journeys {

namespace {

using namespace Krel::UI;
using testing::HasSubstr;
using Tzor::Server::Account;

TEST(Store, TakesNoSecondOrderWhileTheServerIsSlow)
{
    Shopper player;
    player.EnterStore();
    const int dew = Shopper::Dew();
    player.Choose("sc_sack");
    player.WaitFor("*CurrencyCheckout");
    // The delay begins once the checkout is open, so it hits the purchase alone. After 10 of its
    // 12 seconds the order is still unanswered, and the button must still be blocked.
    player.Server().SetHostility({.delayMs = 12000});
    player.Tap("Buy");
    player.Wait(10);
    EXPECT_FALSE(player.CanTap("Buy")) << "the sign that the server is slow must leave the purchase's block alone";
    player.Server().SetHostility({});
    player.WaitUntilGone("*CurrencyCheckout");
    player.Settle();
    // One sack costs 90 dewdrops. A second order slipping through would make the difference 180.
    EXPECT_EQ(dew - Shopper::Dew(), 90);
}

TEST(Store, SellsEachKindOfOfferForGoldAndDewdrops)
{
    Shopper player;
    player.Server().AddToGuild(Tzor::Server::VETERAN_NAME, Tzor::Server::SAMPLE_GUILD);
    player.EnterStore();
    // Gold and dew are the changes expected in the purse, with the price as a negative number.
    // Offers without cards still name one, with 0 copies, to show that no cards come with them.
    // "event_harvest", for instance, takes 60 dewdrops and gives 1000 gold and 30 copies.
    const struct
    {
        const char* id;
        const char* checkout;
        int gold, dew;
        const char* card;
        int copies;
    } purchases[] = {{"sc_sack", "*CurrencyCheckout", 2000, -90, "card_frostcap", 0},
                     {"tickets_pair", "*CurrencyCheckout", 0, -38, "card_frostcap", 0},
                     {"event_frost", "*BundleCheckout", -1500, 0, "card_frostcap", 20},
                     {"event_harvest", "*BundleCheckout", 1000, -60, "card_acorn_slingers", 30},
                     {"guild_picnic", "*GuildGiftCheckout", 1200, -80, "card_hearth_badger", 10}};
    for (const auto& purchase : purchases) {
        SCOPED_TRACE(purchase.id);
        // The purse is read anew in each round, because the purchases before it have already
        // changed it.
        const int gold = Shopper::Gold(), dew = Shopper::Dew(), copies = Shopper::Copies(purchase.card);
        player.Choose(purchase.id);
        player.WaitFor(purchase.checkout);
        player.Tap("Buy");
        player.WaitUntilGone(purchase.checkout);
        // The amounts are compared only after the rewards have settled, so that nothing of this
        // purchase is still under way when the next round reads its starting values.
        player.Settle();
        EXPECT_EQ(Shopper::Gold() - gold, purchase.gold);
        EXPECT_EQ(Shopper::Dew() - dew, purchase.dew);
        EXPECT_EQ(Shopper::Copies(purchase.card) - copies, purchase.copies);
    }

    // The loop has bought this offer already, so choosing it again must give a refusal and open no
    // checkout.
    player.Choose("event_harvest");
    player.WaitFor("ID_PURCHASE_NOT_AVAILABLE");
    player.Picture("store-sold-out", 0.2);
    EXPECT_FALSE(player.Sees("*Checkout"));
    EXPECT_EQ(player.CellOf("event_harvest")->GetBackgroundId(), "inactive");

    // A sold-out offer says so only if the player could pay for it. Once the dew is gone, offers that cost dew show
    // their price again, while the others still say that they are sold out.
    const auto soldOut = [&] { return player.FindAll("ID_STORE_SOLDOUT").size(); };
    const size_t all = soldOut();
    player.EditAccount([](Account& account) { account.stat.Change().premiumCurrency = 0; });
    // The edit emptied the purse on the server only. Asking for the player's stat brings the new
    // amount to the client, and the page must react to that without fetching its offers again.
    Tzor::Client::ClientManager::Instance().Get<Tzor::Client::UserService>().GetUserStat({});
    player.WaitUntil([] { return Shopper::Dew() < 60; }, "an empty purse");
    player.Wait(0.2);
    EXPECT_LT(soldOut(), all);
    // "event_frost" was bought for gold, so it is still within the player's means and goes on
    // saying that it is sold out.
    EXPECT_GT(soldOut(), 0u);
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
    // The guild's record is only read here, to learn the ids of its members. Their accounts are
    // looked at afterwards, one by one.
    player.Server().EditGuild(Tzor::Server::SAMPLE_GUILD, [&](const Tzor::Server::GuildRecord& guild) {
        for (const auto& [id, member] : guild.members)
            members.push_back(id);
    });
    // With the buyer as the only member, the loop below would check no gift at all and still pass.
    ASSERT_GT(members.size(), 1U);
    for (const std::string& id : members)
        player.Server().Edit(id, [](const Account& member) {
            int gold = 0;
            for (const auto& gift : member.gifts)
                gold += gift.type == "guild_offer" ? gift.items.at(0).quantity : 0;
            // Each other member must have exactly 250 gold waiting in gifts of this type. A gift
            // sent twice would add up to 500, and one sent to the buyer would break the 0.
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
    player.Choose("event_moonrise"); // opens the store from the battle page
    player.Tap("Buy");
    TapThroughChest(player);
    player.WaitFor("+1000");
    // The purse holds the whole purchase from the start, while the bar adds each part as it
    // arrives. At this moment only the bundle's own 1000 gold is still flying.
    EXPECT_EQ(GlobalHudController::TopBar()->ShownStats().softCurrency, Shopper::Gold() - 1000)
        << "what came out of the chest has been counted already";
    player.Settle();
    // The chest's content varies, so the test asks for at least 700 gold from it on top of the
    // fixed 1000. The price in dewdrops is exact.
    EXPECT_GE(Shopper::Gold(), gold + 1000 + 700);
    EXPECT_EQ(Shopper::Dew(), 1350 - 150);
}

TEST(Store, SellsCardsOneByOneAndAllAtOnce)
{
    Shopper player;
    player.EnterStore();
    // The last card has a single copy, so buying all of it must work and sell it out just as a
    // larger stock would.
    const PrismShopItem single = Krel::ProductsManager::Instance().PrismShop()->products.back();
    ASSERT_EQ(single.maxQuantity, 1);
    player.Choose(single.key);
    player.WaitFor("Buy");
    player.Picture("store-card-last", 0.5);
    player.Tap("BuyAll");
    player.WaitFor("SoldOut");
    player.Tap("Close");
    player.Settle();

    // Each call copies the item as it is at that moment. That is why first keeps the old price and
    // id while later calls see the reduced stock.
    const auto offer = [] { return Krel::ProductsManager::Instance().PrismShop()->products.at(3); };
    const PrismShopItem first = offer();
    const int gold = Shopper::Gold(), copies = Shopper::Copies(first.key);
    // The handle is held through all the purchases and a change of stock, to find out whether the
    // same cell is still there at the end.
    const Engine::Handle cell = player.CellOf(first.key);

    player.Choose(first.key);
    player.Tap("Buy");
    // Five copies were on sale, so one purchase leaves 4. The rest is then bought in one go, which
    // gives the total of 5 below.
    player.WaitUntil([&] { return player.TextOf("CardsLeftAmount") == "4"; }, "one copy less");
    player.Picture("store-card-bought", 0.2);
    EXPECT_EQ(Shopper::Copies(first.key), copies + 1);

    // The price for the rest is read after the first copy was bought, because it then covers the
    // four that are left. The total paid must be the first price plus this one.
    const int rest = offer().priceMulti;
    player.Tap("Pile");
    player.WaitFor("*CardInfo");
    player.Wait(0.5);
    // Going back closes only the card's information. The checkout beneath it must still be open,
    // since the next tap is on one of its buttons.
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

    // A day later the shop has new stock. The old cell must show it, with a higher id than the
    // item that was sold out.
    player.Clock().Advance(24 * 3600);
    player.WaitUntil([&] { return cell.Get()->Offer()->active != StoreProductAvailability::SOLD_OUT; }, "new stock");
    EXPECT_GT(cell.Get()->Offer()->shopItem->id, first.id);
}

TEST(Store, LooksAgainAtWhatIsOnOfferAfterARefusal)
{
    Shopper player;
    player.EnterStore();
    // Makes the server refuse the next call to the path, then tries to buy. New offers must arrive
    // while the alert is still open, so the fetch comes from the refusal and not from the tap that
    // closes it.
    const auto refuse = [&](const char* path, const std::string& id, const char* button) {
        player.Server().FailNext(path, {.message = "no", .statusCode = 409, .silent = true});
        player.Choose(id);
        player.Tap(button);
        player.WaitFor("ID_4_PURCHASE_ERROR_TITLE");
        WaitForNewOffers(player);
        player.Tap("ID_BUTTON_CONTINUE");
    };
    const auto cards = [] { return Krel::ProductsManager::Instance().PrismShop()->products.front(); };
    // The stock shrinks behind the client's back. Only a fetch after the refusal can bring the 2
    // to the client.
    player.EditAccount([](Account& account) { account.store.cardShop.products.front().maxQuantity = 2; });
    refuse("/products/prism/item/buy", cards().key, "BuyAll");
    player.WaitUntil([&] { return cards().maxQuantity == 2; }, "the rest of the stock");

    // The server now takes the offer as bought this week, while the page still sells it. The
    // refusal must lead the page to show it as sold out.
    player.EditAccount([](Account& account) { account.store.boughtIn["event_frost"] = Tzor::Server::CurrentWeek(); });
    refuse("/products/buy", "event_frost", "Buy");
    player.WaitUntil(
        [&] { return player.CellOf("event_frost")->Offer()->active == StoreProductAvailability::SOLD_OUT; },
        "the offer to be sold out");
}

TEST(Store, ACheckoutClosesWithItsOffer)
{
    using namespace Tzor::Server;
    Shopper player;
    player.EnterStore();
    // The clock only moves forward, so the card, which ends today, comes before the offer that
    // ends with the week. Both ends are worked out before the clock is moved.
    const std::pair<std::string, int64_t> offers[] = {
        {Krel::ProductsManager::Instance().PrismShop()->products.front().key, EndOfToday()},
        {"event_frost", EndOfThisWeek()}};
    for (const auto& [id, end] : offers) {
        SCOPED_TRACE(id);
        // Goes to 20 seconds before the end: with 5000 seconds left, the clock advances by 4980.
        // That leaves time to open the checkout while the offer still stands.
        player.Clock().Advance(static_cast<double>(end - UtcSeconds() - 20));
        player.Wait(3);
        player.Choose(id);
        player.WaitFor("Buy");
        // The offer must be for sale up to its last second, and the checkout must then close by
        // itself within two more, without an alert.
        player.WaitUntil([last = end - 1] { return UtcSeconds() >= last; }, "the last second");
        EXPECT_TRUE(player.Sees("Buy"));
        player.WaitUntilGone("*Checkout", 2);
        EXPECT_EQ(player.OpenAlerts(), 0);
    }
}

TEST(Store, OffersTheMissingGoldAndThenTriesAgain)
{
    Shopper player;
    // The offer costs 1500 gold, so 250 are missing, and they cost 13 dewdrops. That leaves 33 -
    // 13 = 20 dewdrops and, once the offer is paid for, no gold.
    player.SetPurse(1250, 33);
    player.EnterStore();

    player.Choose("event_frost");
    player.Tap("Buy");
    player.WaitFor("ID_4_3_UPSELL_BUY_SOFT_TITLE");
    EXPECT_THAT(player.TextOf("DialogueText"), HasSubstr("250"));
    EXPECT_THAT(player.TextOf("Use"), testing::EndsWith(" 13"));
    player.Picture("store-upsell-gold");
    player.Tap("Use");
    player.WaitUntilGone("*Upsell");
    // For a bundle the upsell only fills the purse, and the player has to press Buy again. A
    // single card, further down, is bought as soon as the upsell is accepted.
    player.Tap("Buy");
    player.WaitUntilGone("*Checkout");
    player.Settle();
    EXPECT_EQ(Shopper::Gold(), 0);
    EXPECT_EQ(Shopper::Dew(), 20);

    // Closing the upsell buys nothing. Accepting it buys the card without another question.
    const PrismShopItem card = Krel::ProductsManager::Instance().PrismShop()->products.front();
    const int copies = Shopper::Copies(card.key);
    player.Choose(card.key);
    player.Tap("Buy");
    player.WaitFor("Use");
    player.PressBack();
    player.Settle();
    player.Choose(card.key);
    // The button's place is remembered so that the second tap lands on the same spot once the
    // upsell is open. Nothing there may accept the upsell.
    const glm::vec2 buyOne = player.PlaceOf("Buy");
    player.TapAt(buyOne);
    player.WaitFor("Use");
    player.Wait(1);
    player.TapAt(buyOne);
    player.Wait(1);
    EXPECT_EQ(Shopper::Dew(), 20) << "whoever goes on tapping \"Buy one\" spends no dewdrops";
    player.Tap("Use");
    player.WaitUntil([&] { return Shopper::Copies(card.key) == copies + 1; }, "the card");
    EXPECT_LT(Shopper::Dew(), 20);
}

TEST(Store, SendsAPlayerWithoutDewdropsToWhereTheyAreSold)
{
    Shopper player;
    player.SetPurse(0, 2);
    player.EnterStore();
    // The chest and the pouch cost dewdrops and lead straight to the notice. The last offer costs
    // gold, so the upsell for gold comes first, and accepting it shows that the dewdrops for it
    // are missing too.
    for (const std::string& id : {Shopper::Chest("star"), std::string("sc_pouch"), std::string("event_frost")}) {
        SCOPED_TRACE(id);
        player.Choose(id);
        player.Tap("Buy");
        if (id == "event_frost") {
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
    // The purse still holds what it had at the start, so a cancelled purchase has given nothing.
    EXPECT_EQ(Shopper::Dew(), 1350);

    player.Choose("hc_spring_sale");
    player.Tap("Confirm");
    player.WaitFor("+1200");
    player.Settle();
    EXPECT_EQ(Shopper::Dew(), 1350 + 1200);

    // Counts the news that point to a product, so that the test can't pass because there were none
    // to check.
    int advertised = 0;
    for (const auto& news : Tzor::Client::ClientManager::Instance().Get<Tzor::Client::GiftService>().News())
        if (news.payload && !news.payload->productId.empty()) {
            EXPECT_TRUE(player.CellOf(news.payload->productId)) << "advertised, but not sold: " << news.id;
            ++advertised;
        }
    EXPECT_GT(advertised, 0);
    const int copies = Shopper::Copies("card_thornguard");
    player.Choose("offer_first_steps");
    player.Tap("Confirm");
    TapThroughChest(player);
    player.Settle();
    // The chest may hold more copies of the same card, so 40 is the least that must have been
    // added.
    EXPECT_GE(Shopper::Copies("card_thornguard"), copies + 40);
    EXPECT_EQ(player.CellOf("offer_first_steps")->Offer()->active, StoreProductAvailability::SOLD_OUT);

    player.Quit();
    // A week is long enough for a weekly offer to return. This one must stay away even after a new
    // start.
    player.Clock().Advance(7 * 24 * 3600);
    player.EnterStore();
    EXPECT_FALSE(player.CellOf("offer_first_steps")) << "it was made once";
}

TEST(Store, WhatWasBeingBoughtWhenTheProgramEndedIsThereAfterTheStart)
{
    Shopper player;
    player.EnterStore();
    const int gold = Shopper::Gold(), copies = Shopper::Copies("card_thornguard");
    player.AllowError("/products/buy");
    // The server fails the request after the player has confirmed, so the purchase is left open
    // when the program ends. The next start has to complete it without the player doing anything.
    player.Server().FailNext("/products/buy", {.message = "ID_ERROR_PROCESSING_REQUEST", .statusCode = 500}, 1);
    player.Choose("offer_first_steps");
    player.Tap("Confirm");
    player.Wait(1);
    player.Quit();
    player.Start();
    player.WaitFor("*13.0_DailyLogin"); // the first greeting: no chest opens before it
    player.WaitForOpenHub();
    // These are lower bounds, since a chest belongs to the offer and its content comes on top of
    // the fixed amounts.
    EXPECT_GE(Shopper::Gold(), gold + 1000);
    EXPECT_GE(Shopper::Copies("card_thornguard"), copies + 40);
    player.Settle();
    player.Tap("Tab_loadout");
    EXPECT_THAT(player.TextOf("Cards/Place1"), HasSubstr(fmt::format("{}/", Shopper::Copies("card_thornguard"))));
}

TEST(Store, WhatWasBoughtWithoutAnAnswerIsGivenOnce)
{
    Shopper player;
    player.EnterStore();
    player.Choose("offer_first_steps");
    // The connection turns bad only after the offer was chosen, so it is the purchase that goes
    // without an answer. It is restored before the next start, which can then settle what was left
    // open.
    player.Server().SetHostility({.lost = 1, .perRequest = 100});
    player.Tap("Confirm");
    player.Wait(1);
    player.Quit();
    player.Server().SetHostility({});
    player.StartInMenu();
    // A purchase stays in the local list until its receipt has been answered, so an empty list
    // means that nothing is left to be handed in.
    player.WaitUntil([] { return Krel::GetLocalPurchases().purchases.empty(); }, "the answer to the receipt");
    player.EditAccount([](Account& account) {
        for (const auto& card : account.cards->userCards)
            EXPECT_EQ(Shopper::Copies(card->id), card->accumulated) << card->id;
    });
}

TEST(Store, AsksByAnAlertWhereThereIsNoPage)
{
    Shopper player;
    player.StartInMenu();
    const auto offer = [](float price) {
        return StoreProduct(std::make_shared<Product>(
            Product{.id = "pouch", .name = "Pouch", .currencyType = ConsumableType::SOFT_CURRENCY, .price = price}));
    };
    // Gold can pay the price of 1 but not that of a thousand million, so the two must differ in
    // colour.
    EXPECT_NE(StoreUtilities::GetPriceColor(offer(1)), StoreUtilities::GetPriceColor(offer(1e9f)));

    auto& preview = Engine::World::Instance().Create("Cell").Add<StoreCellWidgetPreview>();
    preview.product = *offer(1).product;
    preview.Refresh(); // shows the name of its own product, which is in no catalogue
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
    // The purse has the full amount before the bar has shown any of it, so the sampling starts in
    // time to see each step.
    player.WaitUntil([] { return Shopper::Gold() == 24800 + 1500; }, "the purchase");

    std::vector<std::pair<int, int>> shown;
    // Looks at the bar after every step for ten seconds and notes only changes. A value that
    // appeared for a moment, such as a gain counted twice and then taken back, would stay in the
    // list.
    for (const double end = player.Clock().RealTime() + 10; player.Clock().RealTime() < end; player.Step()) {
        const auto& stats = GlobalHudController::TopBar()->ShownStats();
        if (const std::pair now(stats.hardCurrency, stats.softCurrency); shown.empty() || shown.back() != now)
            shown.push_back(now);
    }
    // Dewdrops rise once by 400, then gold once by 1500. Any other entry would mean that a gain
    // was split, repeated or shown in another order.
    EXPECT_EQ(shown, (std::vector<std::pair<int, int>>{{1350, 24800}, {1750, 24800}, {1750, 26300}}));
}

TEST(Store, StaysUsableWhenAPurchaseOrTheFetchAfterItFails)
{
    Shopper player;
    player.EnterStore();
    const Tzor::Client::ResponseError refusal{.message = "no", .statusCode = 409, .silent = true};

    player.AllowError("/products/buy");
    // The same refusal is sent in both ways: one that isn't silent shows the server's own message,
    // and a silent one shows the store's general alert. Either way there must be exactly one
    // alert.
    for (const bool isSilent : {false, true}) {
        player.Server().FailNext("/products/buy",
                                 {.message = "ID_ERROR_NOT_AFFORDABLE", .statusCode = 409, .silent = isSilent});
        player.Choose("sc_pouch");
        player.Tap("Buy");
        player.WaitFor(isSilent ? "ID_4_PURCHASE_ERROR_TITLE" : "ID_ERROR_NOT_AFFORDABLE");
        WaitForNewOffers(player);
        EXPECT_EQ(player.OpenAlerts(), 1);
        player.Tap("ID_BUTTON_CONTINUE");
    }
    player.SetPurse(77, 50); // Settle waits until the top bar shows this, so the bar mustn't be locked any more
    Tzor::Trevane::Services::ServiceLocator::Get<IStoreRefresher>()->SetRefreshStore(true);
    player.WaitUntil([] { return Shopper::Gold() == 77; }, "the next fetch");
    player.Settle();

    // Here the purchase succeeds and only the fetch after it fails. The checkout must still close
    // and the 200 gold must be counted.
    player.Server().FailNext("/store", refusal);
    player.Choose("sc_pouch");
    player.Tap("Buy");
    player.WaitUntilGone("*Checkout");
    player.Settle();
    EXPECT_EQ(Shopper::Gold(), 77 + 200);
    player.Tap("Tab_battle");
}

TEST(Store, StampsEachPurchaseAndRewardsAFullRow)
{
    Shopper player;
    // The chests' row is full from the start, so its reward can be claimed at the end without
    // buying any chest. The gold row is filled by the purchases below.
    player.EditAccount([](Account& account) { account.store.stamps.chestCount = 3; });
    player.EnterStore();
    EXPECT_FALSE(player.Sees("Shopkeeper")) << "the page opens at the new offer";
    player.GoTo(Section::SOFT_CURRENCY);
    player.Tap("ProgressionGroup/Info");
    player.WaitFor("ID_STORE_PURCHASE_PROGRESS_INFO");
    player.Picture("store-stamps-info");
    for (int bought = 0; bought < 3; ++bought) {
        player.GoTo(Section::SOFT_CURRENCY);
        // The label is checked before each purchase and so reads 0, 1 and 2 of 3. The third
        // purchase fills the row.
        EXPECT_TRUE(player.Sees(fmt::format("Gold purchases: {} of 3", bought)));
        player.Picture("store-stamps");
        player.Choose("sc_pouch");
        player.Tap("Buy");
        player.WaitUntilGone("*Checkout");
        player.Settle();
    }
    player.Picture("store-stamps-full");

    constexpr int gold = 77;
    // The first claim is refused, and the row must survive that: the second claim pays 300 gold
    // and sets the count back to 0.
    player.Server().FailNext("/stamp-event/claim", {.message = "no", .statusCode = 409, .silent = true});
    player.Tap("Claim");
    player.Wait(1);
    player.SetPurse(gold, 50); // Settle waits until the top bar shows this, so the failed claim has unlocked it
    Tzor::Client::ClientManager::Instance().Get<Tzor::Client::UserService>().GetUserStat({});
    player.WaitUntil([&] { return Shopper::Gold() == gold; }, "the next fetch");
    player.Settle();
    player.Tap("Claim");
    player.WaitFor("Gold purchases: 0 of 3");
    player.Settle();
    EXPECT_EQ(Shopper::Gold(), gold + 300);

    player.GoTo(Section::CHESTS);
    player.Tap("Claim");
    TapThroughChest(player);
    player.Settle();
    EXPECT_GT(Shopper::Gold(), gold + 300);
}

TEST(Store, SellsAChestAndTellsItsOdds)
{
    // Stands in for the system's shell, so that the address is noted instead of opened. It is
    // declared before the player and is therefore destroyed after it.
    const Provided<Engine::Shell, NotingShell> browser;
    Shopper player({.language = "de"});
    player.EnterStore();

    const int price = static_cast<int>(player.CellOf(Shopper::Chest("amber"))->Offer()->price);
    player.Choose(Shopper::Chest("amber"));
    player.Tap("Goods/Odds");
    ASSERT_EQ(browser->shown.size(), 1u);
    EXPECT_THAT(browser->shown[0], testing::StartsWith(player.Server().Address()));
    // The page of odds is chosen by language, so the player's "de" must appear in its name.
    EXPECT_THAT(browser->shown[0], testing::EndsWith("/probability_loc_de.html"));

    player.Tap("Buy");
    TapThroughChest(player);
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
    // One subscription was bought and the other one is looked at: both must count as active while
    // either runs.
    EXPECT_EQ(player.CellOf("gold_subscription")->Offer()->active, StoreProductAvailability::SUBSCRIPTION_ACTIVE);

    player.GoTo(Section::SUBSCRIPTIONS);
    player.Picture("store-subscription");
    EXPECT_EQ(player.TextOf("RunningCell/Days"), "29 days");
    // Today's share came with the purchase, so tapping where the claim button is must pay nothing
    // more.
    player.TapAt(player.PlaceOf("Claiming/Claim"));
    player.Wait(1);
    EXPECT_EQ(Shopper::Dew(), 1350 + 20);

    // Going from 10:00 to 8:00 of the next day, for example, is less than 24 hours, but it is a
    // new day and the next share is due.
    player.Clock().Advance(22 * 3600); // to the next day, but to an earlier hour
    player.WaitUntilGone("NextClaim");
    WaitForNewOffers(player);
    player.Tap("Claiming/Claim");
    player.WaitFor("NextClaim");
    player.Settle();
    EXPECT_EQ(Shopper::Dew(), 1350 + 40);

    player.Clock().Advance(5 * 24 * 3600); // while the machine sleeps, so that only the last of these days counts
    WaitForNewOffers(player);
    // The day of the second share left 28 days, and the whole pause of five days takes off only
    // one more.
    EXPECT_EQ(player.TextOf("RunningCell/Days"), "27 days");

    for (int day = 0; day < 27; ++day) {
        player.Clock().Advance(24 * 3600);
        // The server handles each day before the next one begins, unlike in the pause above. All
        // 27 days count this way, and the last one is reached.
        player.Server().CatchUp();
    }
    player.WaitFor("ID_STORE_SUBSCRIPTION_LAST_DAY");
    player.Picture("store-subscription-last-day");
    WaitForNewOffers(player);
    player.Tap("Claiming/Claim");
    // Only the third share is paid here. The days on which nothing was claimed don't add up.
    player.WaitUntil([] { return Shopper::Dew() == 1350 + 60; }, "the last share");
    player.Settle();
    EXPECT_FALSE(player.Sees("NextClaim")) << "there is no next share";
    player.Picture("store-subscription-last-share");

    player.Clock().Advance(24 * 3600); // the subscription ends while the store is open
    player.WaitUntilGone("Claiming/Claim");
    EXPECT_EQ(player.CellOf("gold_subscription")->Offer()->active, StoreProductAvailability::AVAILABLE);
}

} // namespace

} // namespace Journeys
