// What the store, the news and the tables of game data announce can be had from the server.

#include "data/gamedata/Gamedata.h"
#include "data/gamedata/LoadContent.h"
#include "data/gamedata/Tables.h"
#include "data/store/Products.h"
#include "data/store/Receipts.h"
#include "foundation/text/Base64.h"
#include "model/store/Gift.h"
#include "model/store/News.h"
#include "peers/PlainClient.h"
#include "server/rules/Rewards.h"
#include "server/sample/SampleWorld.h"
#include "support/Folders.h"

#include <gmock/gmock.h>

using namespace Tzor;
using namespace Client::Model;
using Client::Gamedata::FindByPK;
using Client::Gamedata::ProductContents;

namespace {

struct Promises : testing::Test
{
    Promises() { EXPECT_EQ(server.Start(), ""); }

    // Nothing is closed to them.
    void MakeRich(const PlainClient& client, int league)
    {
        server.Edit(client.id, [&](Server::Account& account) {
            UserStat& stat = account.stat.Change();
            stat.softCurrency = stat.premiumCurrency = stat.prismCurrency = 1'000'000;
            stat.league = league;
            billingKey = account.store.billingKey;
        });
    }

    PlainClient::Reply Buy(PlainClient& client, const Product& product)
    {
        BuyProductRequest request{.productId = product.id};
        if (IsIAP(product))
            request.receipt = Trevane::ToBase64(
                SignTestPurchase({.orderId = product.id, .productId = product.productBundleId}, billingKey));
        return client.Post("/products/buy", Json::Write(request));
    }

    std::string billingKey;
    Server::GameServer server{{.contentFolder = SourcePath("content"), .inhabited = true}};
};

} // namespace

TEST_F(Promises, EveryProductCanBeHadAndHoldsWhatItSays)
{
    const auto gamedata = Client::Gamedata::LoadGamedata(Client::Gamedata::LoadContent(SourcePath("content")).gamedata);
    PlainClient client(server);
    MakeRich(client, 5);
    ASSERT_TRUE(server.AddToGuild(client.id, Server::SAMPLE_GUILD));
    int bought = 0;
    for (const auto& product : Json::Read<ProductWrapper>(client.Get("/products").result).products) {
        const bool isWon = product->category.starts_with("HIDDEN");
        if (product->category == "PVP_CHEST" || (isWon && (product->recipeName.empty() || product->tokenRefresh > 0)))
            continue; // waits in a slot first, is paid out at once, or is the free chest of another league
        server.Edit(client.id, [&](Server::Account& account) {
            account.store.subscription = {}; // one at a time
            if (isWon)
                Server::Give(account, *gamedata, product->recipeName, 1, Server::Told::BY_SERVER);
        });
        const PlainClient::Reply reply = Buy(client, *product);
        ASSERT_FALSE(reply.error) << product->id;
        const auto drops = Json::Read<ProductDropWrapper>(reply.result).drops.value_or(std::vector<ProductDrop>());
        EXPECT_FALSE(drops.empty()) << product->id;
        const auto expect = [&](const std::string& key, int quantity) {
            int given = 0;
            for (const ProductDrop& drop : drops)
                given += drop.key == key ? drop.quantity + drop.overflowQty : 0;
            EXPECT_GE(given, quantity) << product->id << " promises " << key;
        };
        for (const ProductDrop& item : product->featuredItems)
            if (item.type != Client::Consumables::Types::CHEST)
                expect(item.key, item.quantity);
        if (const auto* row = FindByPK(gamedata->catalog, product->id); row && row->productContents.is_array())
            for (const auto& content : Json::Read<std::vector<ProductContents>>(row->productContents))
                expect(content.id, std::stoi(content.value));
        ++bought;
    }
    EXPECT_GT(bought, 20);
}

TEST_F(Promises, NewsAdvertiseOnlyWhatIsSold)
{
    PlainClient client(server);
    MakeRich(client, 5);
    const auto advertised = [&] {
        std::vector<std::string> products;
        const auto mail = Json::Read<GetGiftsResponse>(client.Get("/gifts").result);
        for (const NewsData& news : mail.newsData.value())
            if (news.payload && !news.payload->productId.empty())
                products.push_back(news.payload->productId);
        return products;
    };
    ASSERT_FALSE(advertised().empty());
    for (const std::string& id : advertised()) {
        const auto products = Json::Read<ProductWrapper>(client.Get("/products").result).products;
        const auto product = std::ranges::find_if(products, [&](const auto& offer) { return offer->id == id; });
        ASSERT_NE(product, products.end()) << id;
        EXPECT_FALSE(Buy(client, **product).error) << id;
    }
    EXPECT_THAT(advertised(), testing::IsEmpty()) << "what was bought is advertised no longer";
}
