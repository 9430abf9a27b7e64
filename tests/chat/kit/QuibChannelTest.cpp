// The channels of the chat service: their order, their pages, and what a lost connection does to them.

#include "../FakeChatProvider.h"

#include <gmock/gmock.h>

namespace Quib {

namespace {

using testing::ElementsAre;

// Each test starts with ids 1 to 5 in the fake's history for "glade" and user "u42" opened. The
// listeners are bound to this object and write a label into events when a signal fires, so a test
// can compare both the number and the order of the signals.
struct ChatChannels : testing::Test, Engine::Tracked
{
    ChatChannels()
    {
        for (int64_t id = 1; id <= 5; ++id)
            chat->history["glade"].push_back({.id = id, .to = "glade"});
        chat.Open("u42", {});
        const auto note = [this](const char* what) {
            // The signal's argument is dropped: only the label counts here, so these checks can't
            // tell which channel a signal was for.
            return Engine::Listener<const std::string&>(this, [this, what](const auto&) { events.push_back(what); });
        };
        service.onChannelSubscribed.Add(note("subscribed"));
        service.onChannelUnsubscribed.Add(note("unsubscribed"));
        service.onMessagesAvailable.Add(note("available"));
        service.onMessagePublished.Add({this, [this](const auto&, const auto&) { events.push_back("published"); }});
    }

    void Subscribe()
    {
        // With a count of 2, the first query brings the two newest of the five messages, 4 and 5.
        // The later expectations build on that.
        service.SubscribeChannel({.id = "glade", .initialQueryMessageCount = 2});
        // The channel can be had before the answers are settled. Holding the pointer here also
        // keeps the object usable after the service has let go of it.
        channel = service.GetChannel("glade");
        chat.Settle();
    }

    std::vector<int64_t> Ids() const
    {
        std::vector<int64_t> ids;
        for (const Message& message : channel->Messages())
            ids.push_back(message.id);
        return ids;
    }

    Testing::FakeChat chat;
    ChatService& service = ChatService::Instance();
    ChatService::ChannelPtr channel;
    std::vector<std::string> events;
};

} // namespace

TEST_F(ChatChannels, KeepOneMessageForEachIdInOrder)
{
    // This is 4294967297. Cut to 32 bits it would be 1 and sort before 3, so the expected order
    // also proves that ids are compared in full.
    constexpr int64_t FAR = (int64_t(1) << 32) + 1;
    channel = std::make_shared<QuibChannel>(service, QuibChannelMeta{});
    // Id 5 comes twice and the first text stays. Updating the unknown id 4 must not add it, and
    // removing the unknown id 8 must change nothing.
    channel->AddMessages({{.id = 5, .body = "first"}, {.id = FAR}, {.id = 3}, {.id = 9}, {.id = 5, .body = "again"}});
    channel->UpdateMessage({.id = 4});
    channel->RemoveMessage({.id = 8});
    EXPECT_THAT(Ids(), ElementsAre(3, 5, 9, FAR));
    EXPECT_EQ(channel->Messages()[1].body, "first");
    channel->UpdateMessage({.id = 5, .body = "changed"});
    channel->RemoveMessage({.id = 3});
    EXPECT_EQ(channel->Messages()[0].body, "changed");
}

TEST_F(ChatChannels, AnnounceEachChangeOnce)
{
    Subscribe();
    Subscribe();
    // The repeated id 6 is kept and announced once, and the message to "elsewhere" reaches no
    // subscribed channel, so three calls make one "published".
    for (const char* to : {"glade", "glade", "elsewhere"})
        chat->Hear({.id = 6, .to = to});
    chat.Settle();
    EXPECT_THAT(Ids(), ElementsAre(4, 5, 6));
    service.UnsubscribeChannel("glade");
    EXPECT_FALSE(service.GetChannel("glade"));
    chat.Settle();
    EXPECT_THAT(events, ElementsAre("subscribed", "available", "published", "unsubscribed"));

    // The end of the old subscription must not be taken for that of the new one.
    Subscribe();
    // There is no Settle here, so the answer to this call is still on its way when the channel is
    // subscribed again. If it were matched by name alone, an "unsubscribed" would show up in
    // events.
    service.UnsubscribeChannel("glade");
    events.clear();
    Subscribe();
    EXPECT_THAT(events, ElementsAre("subscribed", "available"));
}

TEST_F(ChatChannels, PageBackAndAlwaysComplete)
{
    Subscribe();
    int completions = 0;
    const auto fetch = [&] {
        EXPECT_TRUE(channel->FetchHistory([&] { ++completions; }));
        chat.Settle();
    };
    fetch();
    // The oldest message held is 4, so the next page is what lies before it: 2 and 3. The refused
    // fetch that follows must leave the list as it is.
    EXPECT_EQ(chat->calls.back(), "query glade <4");
    chat->refusals["query glade"] = "busy";
    fetch();
    EXPECT_THAT(Ids(), ElementsAre(2, 3, 4, 5));
    service.Close();
    // Even with the service closed, the call returns true and its callback runs, which makes
    // three: answered, refused and closed. A caller that waits for the callback is not left
    // hanging.
    fetch();
    EXPECT_EQ(completions, 3);

    channel->Reset();
    chat->calls.clear();
    EXPECT_FALSE(channel->FetchHistory({}));
    EXPECT_THAT(chat->calls, ElementsAre());
}

TEST_F(ChatChannels, AreFilledAnewAfterAReconnect)
{
    Subscribe();
    chat->SetConnected(false);
    chat.Settle();
    EXPECT_FALSE(service.IsConnected());
    for (int64_t id : {6, 7, 8})
        chat->history["glade"].push_back({.id = id, .to = "glade"});

    chat->SetConnected(true);
    // Single pumps are used instead of Settle to stop between the steps: message 9 and the older
    // page must both fall into the time when the query is under way.
    service.Pump(); // subscribes
    chat->Later([](auto& listener) { listener.OnPublished({.id = 9, .to = "glade"}); });
    service.Pump();            // asks for the latest messages, and receives one that the answer lacks
    channel->FetchHistory({}); // an older page of the list that is about to be replaced
    chat.Settle();
    // The query brings the newest two, 7 and 8, and the 9 heard meanwhile is kept. The old 4 and 5
    // are gone, since keeping them would hide the gap left by 6.
    EXPECT_THAT(Ids(), ElementsAre(7, 8, 9));
}

TEST_F(ChatChannels, StayBannedOnceTheyWereForbidden)
{
    // Each round starts by dropping the channel of the round before, so that its ban can't carry
    // over. In the first round there is nothing to drop yet.
    for (const char* call : {"subscribe glade", "query glade"}) {
        service.UnsubscribeChannel("glade");
        chat->refusals = {{call, "busy"}};
        Subscribe();
        EXPECT_FALSE(channel->IsBanned()) << call;
        chat->refusals = {{call, FORBIDDEN}};
        channel->SubscribeAndQuery();
        chat.Settle();
        // From here on the provider would accept the calls again. The messages do arrive, but the
        // ban stays.
        chat->refusals.clear();
        channel->SubscribeAndQuery();
        chat.Settle();
        EXPECT_TRUE(channel->IsBanned()) << call;
        EXPECT_THAT(Ids(), ElementsAre(4, 5));
    }
}

TEST_F(ChatChannels, HoldOnlyValidTextsOfABoundedLength)
{
    // Every byte that is no part of valid UTF-8 becomes one U+FFFD: two for the first pair, three
    // for the encoded surrogate, while the Cyrillic letter between them survives.
    const Message hostile{.id = 6, .nick = "a\xff\xc3 я\xed\xa0\x80", .to = "glade", .body = std::string(10'000, 'W')};
    // The same texts come in by both ways, 6 through the query and 7 as a published message,
    // because either could miss the cleaning.
    chat->history["glade"] = {hostile};
    Subscribe();
    chat->Hear({.id = 7, .nick = hostile.nick, .to = "glade", .body = hostile.body});
    chat.Settle();
    ASSERT_THAT(Ids(), ElementsAre(6, 7));
    for (const Message& message : channel->Messages()) {
        EXPECT_EQ(message.nick, "a\uFFFD\uFFFD я\uFFFD\uFFFD\uFFFD");
        EXPECT_EQ(message.body.size(), 1000u);
    }
}

} // namespace Quib
