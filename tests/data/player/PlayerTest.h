#pragma once
// A player who has logged in, with the managers of what they own, at a server whose answers the test decides. The game
// data is downloaded as in the game.

#include "../../net/ClientFixture.h"
#include "data/CachedDownload.h"
#include "data/gamedata/GamedataManager.h"
#include "data/notifications/NotificationsManager.h"
#include "data/player/CardManager.h"
#include "data/player/InventoryManager.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/storage/Digest.h"
#include "net/neighbours/IProducts.h"
#include "net/services/PlayerServices.h"
#include "support/TemporaryFolder.h"

#include <gmock/gmock.h>

#include <memory>
#include <string>

// Cards 1 to 9 are common ones; each of the others differs in something that a test needs. Level 3 is the last.
inline constexpr char GAMEDATA[] = R"({
    "cards": {"pk": "id", "items": [
        {"id": "card1"}, {"id": "card2"}, {"id": "card3"}, {"id": "card4"}, {"id": "card5"},
        {"id": "card6"}, {"id": "card7"}, {"id": "card8"}, {"id": "card9"},
        {"id": "hidden", "d": -2}, {"id": "unreleased", "d": -1}, {"id": "out", "d": 2017071402},
        {"id": "soon", "d": 2017071403}, {"id": "card_tower_king", "t": "TOWER", "d": -2},
        {"id": "tower", "t": "TOWER", "u": 2}, {"id": "heal", "t": "SPECIAL"}, {"id": "freeze", "t": "SPECIAL", "u": 2}]},
    "cardupgraderequirements": {"pk": "level", "items": [
        {"level": 0}, {"level": 1}, {"level": 2, "req_com": 2}, {"level": 3, "req_com": 4}, {"level": 4, "req_com": -1}]},
    "items": {"pk": "id", "items": [{"id": "chest", "type": 13}, {"id": "sc", "type": 6, "fid": "ID_GOLD"}]},
    "itemtypes": {"pk": "id", "items": [{"id": 6, "desc": "Gold"}]},
    "gems": {"pk": "id", "items": [{"id": "ruby", "req_level": 1, "req_items": [{"k": "dust", "v": "3"}]}]},
    "achievements": {"pk": "id", "items": [{"id": "daily", "reset_freq": "DAILY", "googleplay_ref": "g1"},
                                           {"id": "story"}]},
    "pvpleagues": {"pk": "id", "items": [{"id": "first", "num": 1, "g_don": [2]}]},
    "tournaments": {"pk": "id", "items": [{"id": "draft", "entry_product": "entry", "product_reward": "prize"}]},
    "constant": {"pk": "id", "items": [{"id": "energy_recover_minutes", "value": "1"},
                                       {"id": "socket_reconnect_wait_count", "value": "1000000"}]}
})";

// Counts the broadcasts of a game event.
struct Announcements : Engine::Tracked
{
    explicit Announcements(const char* event)
    {
        Tzor::Trevane::GameEventsManager::Instance().RegisterListener(event, {this, &Announcements::Count});
    }
    void Count() { ++count; }

    int count = 0;
};

struct TestProducts : Tzor::Client::IProducts
{
    std::shared_ptr<Tzor::Client::Model::Product> GetProductById(const std::string& id) const override
    {
        for (const auto& product : products)
            if (product->id == id)
                return product;
        return nullptr;
    }
    std::shared_ptr<Tzor::Client::Model::Product> GetOriginalProductById(const std::string& id) const override
    {
        return GetProductById(id);
    }
    Tzor::Client::Model::Products GetBattleChests() const override { return products; }

    Tzor::Client::Model::Products products;
};

class PlayerTest : public ClientFixture
{
protected:
    using IGamedataProvider = Tzor::Trevane::Services::IGamedataProvider;

    PlayerTest()
    {
        Tzor::Trevane::Services::ServiceLocator::Unregister<IGamedataProvider>(tables);
        Tzor::Trevane::Services::ServiceLocator::Register<IGamedataProvider>(gamedata);
    }

    // Logs in. The envelope holds further parts of the login's reply, such as "cards".
    void LogInWith(const std::string& envelope = "")
    {
        Answer("/user/login/guest",
               fmt::format(R"({{"result":{{}},"user":{{"_id":"u1","shash":"me"}},"stat":{{"level":4,"league":1}},)"
                           R"("ts":1500000000000,"headers":{{"token":"access"}},)"
                           R"("gamedata":{{"version":"1","hash":"{}","url":"https://x/gd/data.json"}}{}}})",
                           Tzor::Trevane::Md5(GAMEDATA), envelope.empty() ? "" : "," + envelope));
        LogIn();
    }

    // Sets the recipes that the player has at the login.
    void Own(const std::string& recipes) { Answer("/inventory", R"({"result":{"recipes":)" + recipes + "}}"); }

    // Receives a reply with these parts in its envelope.
    void Receive(const std::string& envelope)
    {
        Answer("/stats", "{" + envelope + "}");
        EXPECT_FALSE(Finish([&](const Tzor::Client::Done& done) {
            client.Get<Tzor::Client::UserStatService>().UpdateStats(
                [done](const auto& error, const auto&) { done(error); });
        }));
    }

    // Makes a request, waits for its answer and returns the error. There must be only one answer.
    Tzor::Client::Error Finish(const std::function<void(Tzor::Client::Done)>& request)
    {
        std::vector<Tzor::Client::Error> answers;
        request([&](const Tzor::Client::Error& error) { answers.push_back(error); });
        if (!Await([&] { return !answers.empty(); }))
            return Tzor::Client::ResponseError{.message = "no answer"};
        EXPECT_EQ(answers.size(), 1u);
        return answers.front();
    }

    Json::Value LastBody(const std::string& path) { return Json::ParseText(LastRequest(path).body()); }

    Tzor::Trevane::TemporaryFolder folder;
    Krel::CachedDownload downloads{
        folder.path, [](const std::string&, const auto&, const Krel::CachedDownload::Fetched& fetched) {
            fetched({}, std::make_shared<Tzor::Client::HttpResponse>(Tzor::Client::HttpResponse{200, {}, GAMEDATA}));
        }};
    Krel::GamedataManager gamedata{downloads};
    Registered<Tzor::Client::IBadges, Tzor::Events::NotificationsManager> badges;
    Registered<Tzor::Client::IProducts, TestProducts> store;
    Krel::CardManager cards;
    Krel::InventoryManager inventory;
};
