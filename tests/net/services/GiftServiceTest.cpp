#include "net/services/GiftService.h"

#include "../match/MatchTest.h"
#include "TestBadges.h"
#include "net/neighbours/ICards.h"
#include "net/neighbours/IGameItems.h"

#include <gmock/gmock.h>

using namespace Tzor::Client;
using testing::ElementsAre;
using testing::Field;
using Tzor::Events::NotificationType;

namespace {

struct TestItems : IGameItems
{
    Consumables::Types TypeOf(const std::string& key) const override
    {
        return key == "card" ? Consumables::Types::CARD : Consumables::Types::NONE;
    }
};

struct GiftCards : ICards
{
    void UpdateCardAmounts(const std::map<std::string, int>& amounts) override { won.push_back(amounts); }
    std::vector<std::map<std::string, int>> won;
};

class GiftServiceTest : public ClientFixture
{
protected:
    void Fetch(const std::string& result)
    {
        Answer("/gifts", R"({"result":)" + result + "}");
        bool answered = false;
        client.Get<GiftService>().GetGiftsAndNews([&](const Error&, const auto&) { answered = true; });
        EXPECT_TRUE(Await([&] { return answered; }));
    }

    Registered<IBadges, TestBadges> badges;
    Registered<IGameItems, TestItems> items;
    Registered<ICards, GiftCards> cards;
};

} // namespace

TEST_F(GiftServiceTest, BadgesFollowMailAndNews)
{
    LogIn();
    Fetch(R"({"gifts":[{"_uid":"a"},{"_uid":"b"}],
              "news":[{"_id":"x","timestamp":5},{"_id":"y","timestamp":9},{"_id":"z","timestamp":7}]})");
    EXPECT_EQ(badges.Of(NotificationType::MAIL), "ab");
    EXPECT_THAT(client.Get<GiftService>().News(),
                ElementsAre(Field(&Model::NewsData::id, "y"), Field(&Model::NewsData::id, "z"),
                            Field(&Model::NewsData::id, "x")));

    badges.all[NotificationType::NEWS]["x"] = false; // the player has read the entry
    Fetch(R"({"gifts":[{"_uid":"b"},{"_uid":"c"}],"news":[{"_id":"x"}]})");
    EXPECT_EQ(badges.Of(NotificationType::MAIL), "bc") << "a is gone, and nobody can claim it any more";
    EXPECT_EQ(badges.all[NotificationType::NEWS], (Tzor::Events::Notifications{{"x", false}}));

    Fetch("{}");
    EXPECT_EQ(badges.Of(NotificationType::MAIL), "bc");
    EXPECT_EQ(client.Get<GiftService>().Gifts().size(), 2u);
    Fetch(R"({"gifts":[],"news":[]})");
    EXPECT_EQ(badges.Of(NotificationType::MAIL) + badges.Of(NotificationType::NEWS), "");
}

TEST_F(GiftServiceTest, ClaimsBringWhatTheGiftAndTheAnswerHold)
{
    LogIn();
    Fetch(R"({"gifts":[{"_uid":"a","orig_items":[{"k":"card","v":3},{"k":"unknown","v":1}]},
                       {"_uid":"s4","type":"pvp_seasons","payload":{"season":4}},
                       {"_uid":"s6","type":"pvp_seasons","payload":{"season":6}}]})");
    auto& gifts = client.Get<GiftService>();
    EXPECT_THAT(gifts.GetSortedPlayerSeasonRewards(),
                ElementsAre(Field(&Model::Gift::uid, "s6"), Field(&Model::Gift::uid, "s4")));

    Answer("/gifts/claim", ErrorReply(400), {R"({"result":{"drops":[{"type":24,"key":"card","value":2}]}})"});
    for (const bool isDone : {false, true}) {
        std::optional<Error> answer;
        gifts.ClaimGift(gifts.Gifts().front(), [&](const Error& error, const auto&) { answer = error; });
        ASSERT_TRUE(Await([&] { return answer.has_value(); }));
        EXPECT_EQ(answer->has_value(), !isDone);
        EXPECT_EQ(cards.won.size(), isDone ? 1u : 0u);
        EXPECT_EQ(badges.Of(NotificationType::MAIL), isDone ? "s4s6" : "as4s6");
    }
    EXPECT_EQ(cards.won.front(), (std::map<std::string, int>{{"card", 5}}));
    EXPECT_EQ(LastRequest("/gifts/claim").body(), R"({"gift_uid":"a"})");
}

TEST_F(MatchTest, MailThatAnotherDeviceHasClaimedIsGone)
{
    Registered<IBadges, TestBadges> badges;
    for (const std::string uid : {"a", "b"})
        Push("giftReceived", "{ _uid: '" + uid + "' }");
    Push("giftClaimed", "{ gift_uid: ['a'] }");
    EXPECT_THAT(client.Get<GiftService>().Gifts(), ElementsAre(Field(&Model::Gift::uid, "b")));
    EXPECT_EQ(badges.Of(NotificationType::MAIL), "b");
}
