/*
 * Checks how store products, guild gifts and gift messages are turned into what the player is
 * shown. Layouts and messages are tested on plain values, while offers need the fixture, which
 * logs in, gives the client's time and holds the store. There a single offer is filled step by
 * step, so each check also sees the fields set before it.
 */
#include "data/store/Products.h"

#include "../player/PlayerTest.h"
#include "data/store/MailTexts.h"

using namespace Tzor::Client;
using Consumables::Types;
using testing::ElementsAre;
using testing::Field;

TEST(ProductsTest, DropsHaveLayouts)
{
    // The type alone doesn't settle the layout: a GEM gets "currency_bundle" under the key "ruby",
    // but "chest_bundle" under "chest_gem".
    for (const auto& [type, key, layout] : {std::tuple(Types::CHEST, "", "chest_bundle"),
                                            {Types::HARD_CURRENCY, "hc", "currency_bundle"},
                                            {Types::CARD, "chest_keeper", "card_bundle"},
                                            {Types::RECIPE, "pvp_chest_gold", "chest_bundle"},
                                            {Types::GEM, "chest_gem", "chest_bundle"},
                                            {Types::GEM, "ruby", "currency_bundle"}})
        EXPECT_EQ(Model::GetLayout({.type = type, .key = key}), layout) << key;
}

TEST_F(PlayerTest, OffersSayWhatTheyHold)
{
    LogInWith();
    Model::Product offer;
    EXPECT_FALSE(Model::GetGuildGifts(offer));
    // Entries are pairs of key and count. "broken" has no count and "many" is no number, so both
    // entries are dropped, while a key that isn't known stays as NONE. The separate gift id is
    // added at the end as one chest.
    offer.guildGifts = "chest:2,broken,sc:many,card1:3,unknown:1";
    offer.guildProductGiftId = "surprise";
    const auto gifts = Model::GetGuildGifts(offer);
    EXPECT_EQ(Json::ToText(Json::Write(*gifts)),
              Json::ToText(Json::Write(std::vector<Model::ProductDrop>{{Types::RECIPE, "chest", 2},
                                                                       {Types::CARD, "card1", 3},
                                                                       {Types::NONE, "unknown", 1},
                                                                       {Types::CHEST, "surprise", 1}})));
    EXPECT_EQ(Model::GetGuildGifts(offer), gifts);

    const auto original = std::make_shared<Model::Product>();
    original->id = "gems";
    store.products = {original};
    offer.payload = R"({"original_prod":"gems"})";
    EXPECT_FALSE(Model::GetOriginalProduct(offer)) << "its price isn't known yet";
    original->productInfo.emplace();
    EXPECT_EQ(Model::GetOriginalProduct(offer), original);

    const double now = client.GetUTCTime();
    // Only whole days count: 36 hours are 1.5 days and give 1. Three hours past the end give 0,
    // not a negative number.
    for (const auto& [hours, days, isActive] : {std::tuple(36, 1, true), {-3, 0, false}}) {
        offer.subscriptionExpiresAt = static_cast<int>(now) + hours * 3600;
        EXPECT_EQ(Model::SubscriptionDaysRemaining(offer), days);
        EXPECT_EQ(Model::IsSubscriptionActive(offer), isActive);
    }

    EXPECT_EQ(Model::MakeConsumable({.type = Types::SOFT_CURRENCY, .quantity = 7})->name, "ID_GOLD");
    EXPECT_EQ(Model::MakeConsumable({.type = Types::CARD, .key = "card1", .quantity = 2})->quantity, 2);
    EXPECT_FALSE(Model::MakeConsumable({.type = Types::CARD, .key = "unknown"}));
}

TEST(GiftsTest, MessagesOfTheServerAreNoFormats)
{
    const auto message = [](const char* text, std::optional<std::vector<std::string>> arguments) {
        Model::Gift gift{.message = text};
        // Without arguments the gift gets no payload at all, which is another case than a payload
        // with too few arguments.
        if (arguments)
            gift.payload = Model::GiftMessagePayload{.msgArgs = *arguments};
        return Model::GetMessage(gift);
    };
    // Without a language, Localize returns the id itself.
    EXPECT_EQ(message("Well done, {0}!", {{"Ann"}}), "Well done, {0}!");
    EXPECT_EQ(message("ID_{0}_{1}", {{"a", "b"}}), "ID_a_b");
    // One argument for two places fills neither: the id comes back whole instead of half filled.
    EXPECT_EQ(message("ID_{0}_{1}", {{"a"}}), "ID_{0}_{1}");
    EXPECT_EQ(message("ID_{0}", {}), "ID_{0}");
    EXPECT_EQ(message("ID_HELLO", {}), "ID_HELLO");
}
