// The hosted chat between the real client and the server, and its two popups.

#include "GuildJourney.h"
#include "chat/QuibManager.h"
#include "chat/popups/QuibChatReportPopupController.h"
#include "chat/popups/QuibChatStickerCheckoutPopupController.h"
#include "data/gamedata/Gamedata.h"
#include "data/gamedata/Tables.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/hub/HubWindows.h"

using Journeys::GuildPlayer;
using Krel::QuibManager;
using Krel::UI::OpenPopup;

namespace {

// Gives an empty message while the channel is unknown or has no messages, so it can be polled
// before the first one arrives.
Quib::Message NewestIn(const std::string& channelId)
{
    const auto channel = QuibManager::Service().GetChannel(channelId);
    return channel && !channel->Messages().empty() ? channel->Messages().back() : Quib::Message();
}

// Compares just the newest message, so nothing else may be posted to the channel in the meantime.
void AwaitInChannel(GuildPlayer& player, const std::string& channelId, const std::string& body)
{
    player.WaitUntil([&] { return NewestIn(channelId).body == body; }, body, 120);
}

void SayInChannel(PlainClient& client, const std::string& channelId, const std::string& body)
{
    EXPECT_FALSE(client.Post("/channel/publish", Json::Write(Quib::Post{channelId, body})).error);
}

// The callback takes the records as const and copies the reports out, so nothing on the server is
// changed.
std::vector<Tzor::Server::MessageReport> ReportsOnServer(GuildPlayer& player)
{
    std::vector<Tzor::Server::MessageReport> reports;
    player.Server().EditChannels([&](const auto& records) { reports = records.reports; });
    return reports;
}

} // namespace

TEST(HostedChat, LosesAndRepeatsNothingOnABadConnection)
{
    GuildPlayer player;
    const auto other = player.Meet("Bramble");
    player.StartInMenu();
    Quib::ChatService& service = QuibManager::Service();
    SayInChannel(*other, "glade", "Before");
    AwaitInChannel(player, "glade", "Before");

    // The next message is sent once the client has noticed the loss, so it has to catch up on what
    // it missed. "After" then shows that messages go on arriving.
    player.Server().CutSockets();
    player.WaitUntil([&] { return !service.IsConnected(); }, "the loss");
    SayInChannel(*other, "glade", "Meanwhile");
    AwaitInChannel(player, "glade", "Meanwhile");
    SayInChannel(*other, "glade", "After");
    AwaitInChannel(player, "glade", "After");

    // Each post gets one automatic reply, however often it is sent or pushed.
    const std::string own = "support_" + *Krel::LocalPlayer::User().id;
    // Losses make the client send again, and repeats deliver things twice, so both sides have to
    // recognise what they already have.
    player.Server().SetHostility({.lost = 0.25, .repeated = 0.25, .delayMs = 50, .jitterMs = 200});
    for (int post = 0; post < 4; ++post)
        service.Publish({own, "Help!"}, {});
    // Four posts and four replies make 8. The wait accepts more, and the pause after it gives late
    // duplicates time to turn up before the exact count.
    player.WaitUntil([&] { return service.GetChannel(own)->Messages().size() >= 8; }, "the replies", 300);
    player.Wait(10);
    EXPECT_EQ(service.GetChannel(own)->Messages().size(), 8u);
}

TEST(HostedChat, ReportPopupSendsThePickedOrTypedReason)
{
    // Each language gets its own player for the pictures. The second report is made in English
    // alone, where the server then holds exactly two.
    for (const std::string language : {"de", "ru", "en"}) {
        GuildPlayer player({.language = language});
        // The tag in the name must appear as text instead of changing the size, which is what
        // open() waits for.
        const auto other = player.Meet("<size=60>WWWWWW#7");
        player.StartInMenu();
        const auto open = [&](const std::string& body) {
            SayInChannel(*other, "glade", body);
            AwaitInChannel(player, "glade", body);
            OpenPopup<Krel::UI::QuibChatReportPopupController>()->Init(NewestIn("glade"));
            player.WaitFor("<size=60>WWWWWW");
        };
        std::string flood;
        // Each repeat has 30 characters, so 30 of them make a message of 900, with a tag in each.
        while (flood.size() < 900)
            flood += "<color=red>Free gems, ask me! ";
        open(flood);
        player.Tap("Reason5");
        // The typed reason must vanish when another one is picked. The second tap on Reason2 must
        // not undo the choice, since the first report has to arrive as "Spam".
        player.Type("never mind");
        player.Tap("Reason2");
        player.Tap("Reason2");
        EXPECT_FALSE(player.Sees("never mind"));
        player.Picture("chat-report-" + language);
        player.Tap("ID_CHAT_REPORT_SEND");
        player.WaitFor("ID_CHAT_REPORT_NOTIFICATION_1");
        if (language != "en")
            continue;
        player.Picture("chat-reported");

        open("Tell me your link code 🙂");
        player.Tap("Reason5");
        player.Type("Wants my code");
        player.Picture("chat-report-typed");
        player.Tap("ID_CHAT_REPORT_SEND");
        // Waits for the server's own list, as the notification has been seen once already.
        player.WaitUntil([&] { return ReportsOnServer(player).size() == 2; }, "the second report");
        EXPECT_EQ(ReportsOnServer(player)[0].offense, "Spam");
        EXPECT_EQ(ReportsOnServer(player)[1].offense, "Wants my code");
    }
}

TEST(HostedChat, CheckoutUnlocksAStickerOnlyIfItWasPaidFor)
{
    for (const std::string language : {"de", "ru", "en"}) {
        GuildPlayer player({.language = language});
        player.StartInMenu();
        const auto gamedata = Tzor::Client::Gamedata::CurrentGamedata();
        auto* popup = OpenPopup<Krel::UI::QuibChatStickerCheckoutPopupController>();
        int completions = 0;
        // Fills the popup that is already open with another sticker. The id must be in the table,
        // because the result of the search is dereferenced unchecked.
        const auto offer = [&](const char* id) {
            popup->Init(*FindByPK(gamedata->chatStickers, id), [&] { ++completions; });
        };
        offer("sticker_frog_rain");
        player.Picture("chat-checkout-" + language, 1);
        if (language != "en")
            continue;

        const int gold = Krel::LocalPlayer::Stat().softCurrency;
        // One purchase is refused, so the first attempt fails and the second goes through.
        player.Server().FailNext("/products/buy/stickers", {.statusCode = 400, .silent = true});
        for (const int attempt : {1, 2}) {
            player.Tap("BuyButton");
            // The callback runs after a failure too, so a completion alone doesn't mean that the
            // sticker was unlocked.
            player.WaitUntil([&] { return completions == attempt; }, "the completion");
            EXPECT_EQ(QuibManager::Instance().IsStickedUnlocked("sticker_frog_rain"), attempt == 2);
        }
        // The price of 250 is taken once for two attempts, so the refused one cost nothing.
        EXPECT_EQ(Krel::LocalPlayer::Stat().softCurrency, gold - 250);
        // This sticker can't be bought here, so the button of the one before must not linger.
        offer("sticker_acorn");
        EXPECT_FALSE(player.Sees("BuyButton"));
    }
}
