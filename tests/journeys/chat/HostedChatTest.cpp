// The hosted chat between the real client and the server, and its two popups.

#include "ChatJourney.h"
#include "chat/QuibManager.h"
#include "chat/popups/QuibChatReportPopupController.h"
#include "chat/popups/QuibChatStickerCheckoutPopupController.h"
#include "data/gamedata/Gamedata.h"
#include "data/gamedata/TableLookup.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/hub/HubWindows.h"

using Journeys::ChatPlayer;
using Journeys::Say;
using Krel::QuibManager;
using Krel::UI::OpenPopup;

namespace {

// An unknown or empty channel gives an empty message, so a test can keep asking before the client
// has loaded the channel.
Quib::Message NewestIn(const std::string& channelId)
{
    const auto channel = QuibManager::Service().GetChannel(channelId);
    return channel && !channel->Messages().empty() ? channel->Messages().back() : Quib::Message();
}

// Compares only the newest message, so a test has to wait for each message before the next one is
// sent, or it could miss it. The body also names the wait if it fails.
void AwaitInChannel(ChatPlayer& player, const std::string& channelId, const std::string& body)
{
    player.WaitUntil([&] { return NewestIn(channelId).body == body; }, body, 120);
}

// Copies the reports out of the server's records, so they can be examined after the access to
// those has ended.
std::vector<Tzor::Server::MessageReport> ReportsOnServer(ChatPlayer& player)
{
    std::vector<Tzor::Server::MessageReport> reports;
    player.Server().EditChannels([&](const auto& records) {
        for (const auto& [id, report] : records.reports.All())
            reports.push_back(report);
    });
    return reports;
}

} // namespace

TEST(Guild, NewMemberTalksInBothChatsAndIsPromotedReportedAndThrownOut)
{
    ChatPlayer player;
    const auto other = player.Meet("Bramble", ChatPlayer::Rank::NONE);
    player.OpenGuildPage();
    player.Tap("ID_GUILD_TAB_CREATE");
    player.Fill("Name/GuildName", "Glow Worms");
    player.Tap("CreateButton");
    player.WaitFor("ID_GUILD_CHAT_EMPTY");
    // The id of the guild is also the id of its room in the hosted chat.
    const std::string room = Text(other->Post("/guild/search", {{"name", "glow"}}).result.at("guilds").at(0).at("_id"));
    // Asks by really subscribing: when the server agrees, Bramble receives the room's messages
    // from then on. The first call has to fail, because Bramble isn't a member yet.
    const auto mayListen = [&] { return !other->Emit("/channel/subscribe", {{"channelId", room}}).error; };
    EXPECT_FALSE(mayListen());
    other->Post("/guild/join", {{"guild", room}});
    ASSERT_TRUE(mayListen());

    other->Emit("/guild/message/send", {{"msg", "Thanks for having me 🐛"}});
    player.WaitFor("Thanks for having me 🐛");
    player.Fill("Write", "Glad you came 🦉");
    // Each Await takes one message from the queue, and other pushes can come before the expected
    // one. HasReceived is asked first, so that the check doesn't block when the queue is empty.
    const auto isHeard = [&] {
        return other->HasReceived("/chat/message-received") &&
               Json::ToText(other->Await("/chat/message-received").payload).find("Glad you came") != std::string::npos;
    };
    player.WaitUntil(isHeard, "the answer in the guild's own chat");
    // Promotion and expulsion take the same path through the list of members. It begins on the
    // guild page, so the page has to be open.
    const auto manage = [&](const char* action) {
        player.Tap("Tabs/Tab2");
        player.Tap("Bramble");
        player.Tap(action);
        player.Tap("ID_BUTTON_CONFIRM");
        player.WaitUntilGone("*PlayerInfo/Panel");
        player.Wait(1);
    };
    manage("Promote");

    const auto enterRoom = [&] {
        player.Tap("Tab_battle");
        player.OpenChat();
        player.EnterRoom("Glow Worms");
    };
    enterRoom();
    player.Picture("guild-room-note");
    player.WaitFor("ID_CHAT_WELCOME_GUILD");
    player.Tap("InputLayer");
    player.Fill("MessageInputField", "Welcome 🌙");
    EXPECT_EQ(player.HeardBy(*other).body, "Welcome 🌙");
    player.Tap("StickerButton");
    player.Wait(0.5);
    player.Tap(*player.FindAll("ChatStickerChoice").at(0));
    EXPECT_EQ(player.HeardBy(*other).Value("sticker_id"), "sticker_acorn");
    player.Tap("StickerButton");

    Say(*other, room, "", {{"type", Quib::DataType::STICKER}, {"sticker_id", "sticker_owl"}});
    player.WaitFor("OtherCell/Line/Body/CustomNode/ChatSticker");
    // The message claims a leader's rank and an odd type in its own data. The room must show
    // "Elder" all the same, the rank gained by the promotion, and mask the five letters of the
    // insult with five asterisks.
    Say(*other, room, "I lead now, you idiot", {{"guildUserStatus", "LEADER"}, {"type", "professor"}});
    player.WaitFor("I lead now, you *****");
    EXPECT_THAT(player.TextOf("ChatView"), testing::ContainsRegex("Bramble +Elder"));
    player.Picture("guild-room");
    player.Tap("NickLabel");
    player.Tap("ID_BUTTON_REPORT");
    player.Tap("ID_CHAT_REPORT_SEND");
    player.WaitFor("ID_CHAT_REPORT_NOTIFICATION_1");
    const auto reports = ReportsOnServer(player);
    ASSERT_EQ(reports.size(), 1u);
    // No reason was picked, so the report carries the one that is preset. It names the sender by
    // id, not by the displayed name.
    EXPECT_EQ(std::pair(reports[0].message.from, reports[0].offense), std::pair(other->id, std::string("Insults")));
    player.Tap("HeaderView/Close");

    player.OpenGuildPage();
    manage("Kick");
    enterRoom();
    player.Fill("MessageInputField", "Quiet again");
    AwaitInChannel(player, room, "Quiet again");
    EXPECT_FALSE(mayListen());
    // Messages from before the expulsion may still be queued, so all of them are looked through.
    // The wait above makes sure that the new one has already been delivered to those who may hear
    // it.
    while (other->HasReceived("/channel/published"))
        EXPECT_NE(Text(other->Await("/channel/published").payload.at("body")), "Quiet again");
}

TEST(Guild, WhoIsThrownOutLosesItsRoom)
{
    ChatPlayer player;
    const auto leader = player.Meet("Bramble", ChatPlayer::Rank::LEADER);
    player.Enlist();
    player.OpenChat();
    player.EnterRoom(Tzor::Server::SAMPLE_GUILD);
    player.WaitFor("Friendlies tonight, anybody?");
    // The player is expelled while the room is open, so the client has to close it and forget the
    // channel without being asked.
    leader->Post("/guild/kick", {{"targetId", Tzor::Server::VETERAN_NAME}});
    player.Tap("ID_BUTTON_CONFIRM");
    player.WaitUntilGone("Friendlies tonight, anybody?");
    EXPECT_EQ(QuibManager::Instance().GuildChannel(), nullptr);
}

TEST(HostedChat, LosesAndRepeatsNothingOnABadConnection)
{
    ChatPlayer player;
    const auto other = player.Meet("Bramble");
    player.StartInMenu();
    Quib::ChatService& service = QuibManager::Service();
    Say(*other, "glade", "Before");
    AwaitInChannel(player, "glade", "Before");

    player.Server().CutSockets();
    // Only once the client has noticed the loss is the next message sent, so it really falls into
    // the gap and has to be fetched later.
    player.WaitUntil([&] { return !service.IsConnected(); }, "the loss");
    Say(*other, "glade", "Meanwhile");
    player.Server().SetHostility({.delayMs = 11'000}); // since all players come back at once
    AwaitInChannel(player, "glade", "Meanwhile");
    player.Server().SetHostility({});
    Say(*other, "glade", "After");
    AwaitInChannel(player, "glade", "After");

    // Each post gets one automatic reply, however often it is sent or pushed.
    const std::string own = "support_" + *Krel::LocalPlayer::User().id;
    player.Server().SetHostility({.lost = 0.25, .repeated = 0.25, .delayMs = 50, .jitterMs = 200});
    // The four posts have the same text, so neither side can tell a repeated post from a new one
    // by its words.
    for (int post = 0; post < 4; ++post)
        service.Publish({own, "Help!"}, {});
    // Four posts and four replies make eight. The ten seconds after that give late repetitions
    // time to arrive, which would push the number above eight.
    player.WaitUntil([&] { return service.GetChannel(own)->Messages().size() >= 8; }, "the replies", 300);
    player.Wait(10);
    EXPECT_EQ(service.GetChannel(own)->Messages().size(), 8u);
}

TEST(HostedChat, ReportPopupSendsThePickedOrTypedReason)
{
    for (const std::string language : {"de", "ru", "en"}) {
        ChatPlayer player({.language = language});
        // The name contains a tag, which the popup has to show as plain text instead of applying
        // it.
        const auto other = player.Meet("<size=60>WWWWWW#7");
        player.StartInMenu();
        const auto open = [&](const std::string& body) {
            Say(*other, "glade", body);
            AwaitInChannel(player, "glade", body);
            OpenPopup<Krel::UI::QuibChatReportPopupController>()->Init(NewestIn("glade"));
            player.WaitFor("<size=60>WWWWWW");
        };
        std::string flood;
        // Each piece has 30 characters, so 30 of them make the 900 at which the loop ends.
        while (flood.size() < 900)
            flood += "<color=red>Free gems, ask me! ";
        open(flood);
        player.Tap("Reason5");
        player.Type("never mind");
        // Picking another reason hides the typed one, and a second tap on the same reason must not
        // clear it: the report arrives as "Spam" below.
        player.Tap("Reason2");
        player.Tap("Reason2");
        EXPECT_FALSE(player.Sees("never mind"));
        player.Picture("chat-report-" + language);
        player.Tap("ID_CHAT_REPORT_SEND");
        player.WaitFor("ID_CHAT_REPORT_NOTIFICATION_1");
        // The other languages are only run for their pictures. The reasons compared below are in
        // English.
        if (language != "en")
            continue;
        player.Picture("chat-reported");

        open("Tell me your link code 🙂");
        player.Tap("Reason5");
        player.Type("Wants my code");
        player.Picture("chat-report-typed");
        player.Tap("ID_CHAT_REPORT_SEND");
        player.WaitUntil([&] { return ReportsOnServer(player).size() == 2; }, "the second report");
        EXPECT_EQ(ReportsOnServer(player)[0].offense, "Spam");
        EXPECT_EQ(ReportsOnServer(player)[1].offense, "Wants my code");
    }
}

TEST(HostedChat, CheckoutUnlocksAStickerOnlyIfItWasPaidFor)
{
    for (const std::string language : {"de", "ru", "en"}) {
        ChatPlayer player({.language = language});
        player.StartInMenu();
        const auto gamedata = Tzor::Client::Gamedata::CurrentGamedata();
        auto* popup = OpenPopup<Krel::UI::QuibChatStickerCheckoutPopupController>();
        int completions = 0;
        // Fills the same popup again for another sticker. The id must exist in the game data,
        // since the result of the lookup is used without a check.
        const auto offer = [&](const char* id) {
            popup->Init(*FindByPK(gamedata->chatStickers, id), [&] { ++completions; });
        };
        offer("sticker_frog_rain");
        player.Picture("chat-checkout-" + language, 1);
        if (language != "en")
            continue;

        const int gold = Krel::LocalPlayer::Stat().softCurrency;
        player.Server().FailNext("/products/buy/stickers", {.statusCode = 400, .silent = true});
        for (const int attempt : {1, 2}) {
            player.Tap("BuyButton");
            // The completion is called after the failed purchase too, so by itself it doesn't say
            // that the sticker was bought.
            player.WaitUntil([&] { return completions == attempt; }, "the completion");
            EXPECT_EQ(QuibManager::Instance().IsStickedUnlocked("sticker_frog_rain"), attempt == 2);
        }
        // Two attempts, but only the one that succeeded costs the 250.
        EXPECT_EQ(Krel::LocalPlayer::Stat().softCurrency, gold - 250);
        offer("sticker_acorn");
        EXPECT_FALSE(player.Sees("BuyButton"));
    }
}
