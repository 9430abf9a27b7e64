// The guild's own chat, with its card requests and friendly battles.

#include "../player/GuildJourney.h"
#include "data/guild/CurrentGuild.h"
#include "data/notifications/NotificationsManager.h"
#include "data/player/CardManager.h"
#include "engine/device/Preferences.h"
#include "engine/device/Screen.h"
#include "engine/scene/World.h"
#include "net/client/ClientManager.h"
#include "net/requests/LoadingScope.h"
#include "net/services/UserService.h"
#include "ui/cards/stats/StatsTooltipController.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/hub/HubWindows.h"
#include "ui/framework/windows/LoadingLayerController.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/guild/chat/ChatManager.h"
#include "ui/guild/chat/GuildChatCardRequestController.h"
#include "ui/guild/chat/GuildRequestCardController.h"

using Journeys::GuildPlayer;
using Krel::UI::ChatManager;
using Tzor::Client::Model::ChatMessage;
using Tzor::Client::Model::ChatMessagePayload;
using Tzor::Client::Model::GuildMessageTypes;

namespace {

// Reads the last entry of the server's own record of the sample guild, not the client's list, so a
// wait on it shows that a request has reached the server. The result is a copy and has to be
// fetched again to see later changes. The guild needs at least one message, since back() on an
// empty list is undefined.
ChatMessage LastGuildMessage(GuildPlayer& player)
{
    ChatMessage last;
    player.Server().EditGuild(Tzor::Server::SAMPLE_GUILD, [&](auto& record) { last = record.messages.back(); });
    return last;
}

int UnreadGuildMessages()
{
    return Tzor::Events::NotificationsManager::Instance().GetNotificationsCountForType(
        Tzor::Events::NotificationType::CHAT);
}

// The result of the lookup is used without a check, so the card must be one that the player owns.
int SpareCopies(const std::string& card)
{
    return Krel::CardManager::Instance().GetUserCardById(card)->accumulated;
}

// Returns once the server has recorded the challenge, which may be before the client has received
// the answer to its request.
void ChallengeGuild(GuildPlayer& player)
{
    player.Tap("Actions/Challenge");
    player.Tap("ID_FRIENDLY_BATTLE_POPUP_CHALLENGE");
    // A withdrawn challenge stays in the record with the counter -1. Without the check for 0, the
    // one from an earlier round could end this wait before the new one has arrived.
    player.WaitUntil(
        [&] {
            return LastGuildMessage(player).messageType == GuildMessageTypes::FRIENDLY_BATTLE &&
                   LastGuildMessage(player).statusCounter == 0;
        },
        "the challenge");
}

} // namespace

TEST(Guild, MembersTalkAndFindWhatTheyHaveMissed)
{
    GuildPlayer player;
    const auto other = player.Meet("Bramble#17");
    player.Enlist();
    player.OpenGuildPage();
    // The owl takes four bytes in UTF-8, so this also shows that such a character gets from the
    // input field to another member unchanged.
    player.Fill("Write", "Hello 🦉");
    player.WaitFor("ChatBubbleUserDynamic");
    EXPECT_EQ(Text(other->Await("/chat/message-received").payload.at("msg")), "Hello 🦉");
    other->Emit("/guild/message/send", {{"msg", "Welcome!"}});
    player.WaitFor("Welcome!");
    player.Tap("Bramble");
    player.Picture("guild-chat-profile");
    // The sizes have the ratios 3:4 and 6:13. Each change of size has to close the open menu, and
    // each round opens it again, so that it is there for the tap after the loop.
    for (const glm::ivec2 screen : {glm::ivec2(675, 900), glm::ivec2(450, 975)}) { // the rows get other messages
        Engine::Screen::SetNativeSize(screen);
        player.WaitUntilGone("ID_BUTTON_VIEW_PROFILE", 1);
        player.Tap("Bramble");
    }
    player.Tap("ID_BUTTON_VIEW_PROFILE");
    player.WaitFor("*PlayerInfo/Panel");
    player.Wait(1);
    player.PressBack();
    EXPECT_EQ(UnreadGuildMessages(), 0);

    // New messages don't scroll the list of a player who reads further up.
    player.Clock().Advance(60); // from now on, the ages of the older messages only change each minute
    player.Drag("Messages", {0, -250});
    player.WaitFor("ID_BUTTON_SCROLLDOWN");
    // The snapshot contains the ages of the messages too, so the comparison further down only
    // works while those stand still.
    const std::string read = player.TextOf("Messages");
    other->Emit("/guild/message/send", {{"msg", "Still there?"}});
    player.WaitFor("1 new");
    other->Emit("/guild/message/send", {{"msg", "Hello?"}});
    player.WaitFor("2 new");
    player.Fill("Write", "Wait a moment");
    // This only shows that the server has the message. The half second after it gives the client
    // time to receive it as well; otherwise the list could be unchanged just because nothing had
    // arrived yet.
    player.WaitUntil([&] { return LastGuildMessage(player).message == "Wait a moment"; }, "the own message");
    player.Wait(0.5);
    EXPECT_EQ(player.TextOf("Messages"), read);
    player.Picture("guild-chat-scrolled-back");
    // The button leads to the first message that wasn't read, not just to the end of the list.
    player.Tap("NewMessagesDown");
    player.WaitFor("Still there?");

    // The client is closed while the twelve lines are sent, so it has to work out after the next
    // start which of them are unread.
    player.Quit();
    player.Clock().Advance(5);
    for (int line = 0; line < 12; ++line)
        other->Emit("/guild/message/send", {{"msg", fmt::format("Line {}", line)}});
    player.StartInMenu();
    // Other notifications of this type may add to the count here, while the button in the chat
    // must name exactly the twelve lines.
    EXPECT_GE(UnreadGuildMessages(), 12);
    player.OpenGuildPage();
    player.WaitFor("Line 11");
    player.Tap("12 new");
    player.WaitFor("ID_GUILD_NEW_MESSAGES");
    player.Picture("guild-chat-unread", 1);
    EXPECT_FALSE(player.Sees("*BottomBarTooltip")) << "it would cover the input field";
    EXPECT_EQ(UnreadGuildMessages(), 0);
}

TEST(Guild, ChatCatchesUpByItselfAndCountsOnlyWhatIsUnread)
{
    GuildPlayer player;
    player.Enlist();
    player.OpenGuildPage();
    // Writes into the server's record without pushing anything, so the client learns of the
    // message only when it fetches the messages itself or the test pushes it. Timestamps are in
    // milliseconds, the clock counts in seconds.
    const auto sayUnheard = [&](const std::string& text) {
        player.Server().EditGuild(Tzor::Server::SAMPLE_GUILD, [&](auto& record) {
            record.messages.push_back({.from = "Bramble",
                                       .message = text,
                                       .timestamp = static_cast<int64_t>(player.Clock().UtcTime() * 1000),
                                       .messageType = GuildMessageTypes::TEXT});
        });
    };
    player.Wait(2);
    sayUnheard("In the tunnel");
    // The message was never pushed, so it can only appear if the client fetches what it lacks when
    // it connects again.
    player.Server().CutSockets();
    player.WaitFor("In the tunnel");

    player.Wait(2);
    sayUnheard("Read at once");
    // Pushed by hand while the chat is open, so it counts as read and must not be part of the
    // badge below.
    player.Server().Push("/chat/message-received", Json::Write(LastGuildMessage(player)));
    player.WaitFor("Read at once");
    player.Tap("Tabs/Tab2");
    player.Tap("Tab_battle");
    player.Wait(2);
    // The message is written during the pause, and coming back from the pause has to make the
    // client look for it.
    Engine::World::Instance().SetPaused(true);
    sayUnheard("In the pocket");
    Engine::World::Instance().SetPaused(false);
    player.WaitUntil([] { return UnreadGuildMessages() > 0; }, "the badge");
    // Three messages have been added by now, but the first two were shown in the open chat. Only
    // the third is unread.
    EXPECT_EQ(UnreadGuildMessages(), 1);

    // When the player comes back to the game, the first attempt to connect may still fail.
    player.AllowError("/chat/connect");
    player.Server().FailNext("/chat/connect", {.message = "ID_ERROR_PROCESSING_REQUEST", .statusCode = 400});
    // This return to the game uses up the staged failure of the connection.
    Engine::World::Instance().SetPaused(true);
    Engine::World::Instance().SetPaused(false);
    player.Wait(2);
    sayUnheard("On the mountain");
    // The failed attempt must not end the catching up: after this next loss, the new message has
    // to raise the count from 1 to 2.
    player.Server().CutSockets();
    player.WaitUntil([] { return UnreadGuildMessages() > 1; }, "the second badge");
}

TEST(Guild, HowFarThePlayerHasReadIsntWrittenToTheDeviceWithEachMessage)
{
    // Starts empty, throws away what is written and counts the writes. The counter is a reference
    // to a variable of the test, because the storage itself belongs to the Preferences. Write
    // returns the raised count, which is above zero and so converts to true, a success.
    struct CountingStorage : Engine::PreferencesStorage
    {
        int& writes;
        explicit CountingStorage(int& writes) : writes(writes) {}
        std::optional<std::string> Read() override { return {}; }
        bool Write(std::string_view) override { return ++writes; }
    };
    GuildPlayer player;
    const auto other = player.Meet("Bramble");
    player.Enlist();
    player.OpenGuildPage();
    player.Wait(2);

    int writes = 0;
    // Set up only after the page has been open for two seconds, so that writes caused by the start
    // and by opening the chat aren't counted.
    const Engine::Preferences counted(std::make_unique<CountingStorage>(writes));
    // Each text must be on the screen before the next is sent, so the player's read position moves
    // six times, not once for a whole batch.
    for (const char* text : {"One", "Two", "Three", "Twice two", "Five", "Half a dozen"}) {
        other->Emit("/guild/message/send", {{"msg", text}});
        player.WaitFor(text);
    }
    // Long enough for a postponed write to happen before the writes are counted. At least one is
    // needed, or the position would be lost with the end of the game.
    player.Wait(6);
    EXPECT_GE(writes, 1);
    EXPECT_LE(writes, 2) << "all that has changed within some seconds is written together";
    player.Tap("Tabs/Tab2");
    other->Emit("/guild/message/send", {{"msg", "Four"}});
    // Exactly one: though little was written to the storage, the six messages before still count
    // as read.
    player.WaitUntil([] { return UnreadGuildMessages() == 1; }, "the badge");
}

TEST(Guild, HostileMessagesHarmNoScreen)
{
    GuildPlayer player;
    player.Enlist();
    player.OpenGuildPage();
    // A message is recognised by its timestamp, so each one below gets its own by counting up from
    // the present time in milliseconds.
    auto time = static_cast<int64_t>(Krel::LocalPlayer::ServerTime() * 1000);
    const std::string markup = "<size=200><sprite=\"currency\" index=99>{0}ID_X";
    // Very wide text, very tall text, bytes that aren't valid UTF-8 (0xff never occurs in it, and
    // 0xc3 needs a following byte that a space can't be), text written from right to left, and
    // text full of tags, a placeholder and something like a text ID.
    for (const std::string& text : {std::string(10'000, 'W'), std::string(10'000, '\n'), std::string("a\xff\xc3 b"),
                                    std::string("مرحبا بالجميع"), markup}) {
        // Five texts with thirteen type values each make 65 messages.
        for (int type = -1; type <= 11; ++type) {
            ChatMessage message{.from = text == markup ? "<b>Eve" : std::string(300, 'M'),
                                .message = text,
                                .timestamp = ++time,
                                .messageType = GuildMessageTypes(type),
                                .guildStatus = GuildPlayer::Rank(77)};
            // Only the two long texts get this payload, with an odd item, a tag and a placeholder
            // in its names. With the other three texts, each type has to cope with a payload that
            // was never filled.
            if (text.size() == 10'000)
                message.payload =
                    ChatMessagePayload{.donationMax = 5, .itemId = "../x", .targetId = "<i>", .inviter = "{1}"};
            // Given straight to the client's manager, so nothing on the way through the server can
            // change or refuse the message.
            ChatManager::Instance().UpdateMessage(message, true);
            player.Step();
            const auto rows = player.FindAll("Messages/Content/*");
            // Without this check, the loop over the rows would pass just as well if there were
            // none.
            EXPECT_FALSE(rows.empty()) << type;
            // The limit holds even for ten thousand line breaks, so a row can't push the rest of
            // the chat out of reach.
            for (Engine::SceneObject* row : rows)
                EXPECT_LT(Engine::RectTransform::Of(*row).Size().y, 450) << type;
        }
    }
    // The text must appear letter by letter: no tag applied, {0} not filled in and ID_X not looked
    // up.
    EXPECT_TRUE(player.Sees(markup));
    EXPECT_TRUE(player.Sees("<b>Eve"));
}

TEST(Guild, ChatKeepsOnlyWhatStillCounts)
{
    using enum GuildMessageTypes;
    // Without the constant, its default holds: new members don't see the others' card requests for three hours.
    GuildPlayer player(Journeys::WithTables([](auto& tables) {
        std::erase_if(tables.constants.items,
                      [](const auto& row) { return row.id == "GUILD_SEND_DONATION_MIN_COOLDOWN_HOURS"; });
    }));
    player.Enlist();
    player.StartInMenu();
    ChatManager& chat = ChatManager::Instance();
    // Cut to whole seconds before the multiplication, so the division by 1000 further down loses
    // nothing.
    const auto now = static_cast<int64_t>(Krel::LocalPlayer::ServerTime()) * 1000;
    const auto request = [](std::string from, int64_t time, int given) {
        return ChatMessage{.from = from,
                           .timestamp = time,
                           .messageType = ASK_DONATION,
                           .statusCounter = given,
                           .payload = ChatMessagePayload{.donationMax = 5, .itemId = "card_thornguard"}};
    };
    // Empties the chat, feeds it the messages in the given order and returns the timestamps of
    // those that remain, in the order of the chat. The cases are thus independent of each other,
    // and each message can be told by its timestamp.
    const auto kept = [&](const std::vector<ChatMessage>& arriving) {
        chat.ClearMessages();
        std::vector<int64_t> times;
        for (const ChatMessage& message : arriving)
            chat.UpdateMessage(message, true);
        for (const auto& message : chat.Messages())
            times.push_back(message->timestamp);
        return times;
    };
    using testing::ElementsAre;
    // The request that "a" makes at 3 replaces the one made at 1. The second message of "b" has
    // the same time, 2, so it updates the request to 4 of 5 instead of adding a row.
    EXPECT_THAT(kept({request("a", 1, 0), request("b", 2, 0), request("a", 3, 0), request("b", 2, 4)}),
                ElementsAre(2, 3));
    // With 5 of 5 given, the request is fulfilled and its row goes, instead of staying with the
    // new count.
    EXPECT_THAT(kept({request("a", 1, 0), request("a", 1, 5)}), ElementsAre());
    // When "a" leaves, the open request at 1 goes, but the note about leaving stays, and so does
    // the request of "b".
    EXPECT_THAT(
        kept({request("a", 1, 0), request("b", 2, 0), {.from = "a", .timestamp = 3, .messageType = LEFT_GUILD}}),
        ElementsAre(2, 3));
    // Here the sender "b" isn't the one who goes. The request to remove is that of the member
    // named as the target in the payload.
    EXPECT_THAT(kept({request("a", 1, 0),
                      {.from = "b",
                       .timestamp = 2,
                       .messageType = USER_KICKED,
                       .payload = ChatMessagePayload{.targetId = "a"}}}),
                ElementsAre(2));
    // An open challenge is kept at an age of 60 seconds and dropped at 61. With the counter 2 it
    // stays however old it is, and with -1 it is dropped at once. The result is sorted by time, so
    // the challenge at 1 comes first although it arrived third.
    EXPECT_THAT(kept({{.timestamp = now - 61'000, .messageType = FRIENDLY_BATTLE},
                      {.timestamp = now - 60'000, .messageType = FRIENDLY_BATTLE},
                      {.timestamp = 1, .messageType = FRIENDLY_BATTLE, .statusCounter = 2},
                      {.timestamp = now, .messageType = FRIENDLY_BATTLE, .statusCounter = -1}}),
                ElementsAre(1, now - 60'000));
    // The update for the request at 1 comes when "a" already has a newer one at 3, so it must not
    // bring the old one back. The request of "c" is new to the chat and is sorted in at 2, though
    // it arrives last.
    EXPECT_THAT(kept({request("a", 3, 0), request("b", 4, 0), request("a", 1, 1), request("c", 2, 1)}),
                ElementsAre(2, 3, 4))
        << "a request that wasn't kept comes again with each donation";

    using Cell = Krel::UI::GuildChatCardRequestController;
    // Both copies are fulfilled with 5 of 5, as is the player's own request below. That they
    // report other reasons than COMPLETE shows that those reasons are checked first.
    ChatMessage given = request("a", 1, 5), unknown = request("a", 1, 5);
    // Ten entries of the player's own hash stand for ten copies given to this one request.
    given.donatedBy.assign(10, *Krel::LocalPlayer::User().shortHash);
    unknown.payload->itemId = "card_of_nobody";
    EXPECT_EQ(Cell::GetDonationLimitStatus(request("a", 1, 0)), Cell::DonationLimitError::NONE);
    EXPECT_EQ(Cell::GetDonationLimitStatus(request("a", 1, 5)), Cell::DonationLimitError::COMPLETE);
    EXPECT_EQ(Cell::GetDonationLimitStatus(given), Cell::DonationLimitError::REQUEST_MAX);
    EXPECT_EQ(Cell::GetDonationLimitStatus(unknown), Cell::DonationLimitError::NO_CARDS);
    EXPECT_EQ(Cell::GetDonationLimitStatus(request("Fernwhistle", 1, 5)), Cell::DonationLimitError::SELF);

    // Joining two hours ago lies within the three hours of the default. This changes the session
    // for each later call of kept, so it has to come last.
    Tzor::Client::ClientManager::Instance().Session().stat->guildJoinAtSeconds =
        static_cast<int>(now / 1000) - 2 * 3600;
    // The player's own request isn't subject to the waiting time; only that of "a" is hidden.
    EXPECT_THAT(kept({request("a", 1, 0), request("Fernwhistle", 2, 0)}), ElementsAre(2));
}

TEST(Guild, OneAsksAndTheOtherDonates)
{
    GuildPlayer player;
    const auto other = player.Meet("Bramble");
    player.Enlist();
    // Done before the page is opened, so that the DonateButton tapped below can only belong to the
    // request Bramble makes next.
    player.Server().EditGuild(Tzor::Server::SAMPLE_GUILD, [](auto& record) {
        for (ChatMessage& message : record.messages)
            if (message.messageType == GuildMessageTypes::ASK_DONATION)
                message.statusCounter = message.payload->donationMax; // all older requests are fulfilled
    });
    player.OpenGuildPage();

    const int givenBefore = Krel::CurrentGuild::Get()->weeklyDonations;
    const int spare = SpareCopies("card_mossback");
    // Two copies are given away. The third must still be there, so that the last tap is refused
    // because of the request's limit and not for lack of cards.
    ASSERT_GE(spare, 3);
    other->Post("/guild/donation/ask", {{"itemId", "card_mossback"}});
    player.Tap("DonateButton");
    player.WaitFor("+53"); // with the perk of the guild's third level
    player.Picture("guild-donating", 0.3);

    // The server is slow, and answers something else first.
    player.Server().SetHostility({.delayMs = 12000});
    // With each answer 12 seconds late, this one comes at 12 and that of the donation, tapped at
    // 2.5, at 14.5. The check at 13 falls between them: the foreign answer has arrived and must
    // not have released the button.
    Tzor::Client::ClientManager::Instance().Get<Tzor::Client::UserService>().GetUserStat({});
    player.Wait(2.5);
    player.Tap("DonateButton");
    player.Wait(10.5);
    EXPECT_FALSE(player.CanTap("DonateButton")) << "a second copy would be given with the next tap";
    player.Server().SetHostility({});
    player.WaitFor("2/4");
    player.Wait(1);
    player.Tap("DonateButton");
    player.WaitFor("ID_DONATION_CALLOUT_LIMIT_REQUESTMAX");
    // The third tap was refused, so only two copies are gone and only two rewards paid: 24800 +
    // 106 = 24906.
    EXPECT_EQ(SpareCopies("card_mossback"), spare - 2);
    EXPECT_EQ(Krel::LocalPlayer::Stat().softCurrency, 24800 + 2 * 53);
    player.Wait(3);
    player.Tap("Actions/Donations");
    player.WaitFor("Donated today: 2/100");
    player.Picture("guild-donated-today");
    player.Tap("Tabs/Tab2");
    player.WaitFor(std::to_string(givenBefore + 2)); // above the members
    player.Picture("guild-donated-this-week");
    player.Tap("Tabs/Tab1");

    player.Tap("RequestCardButton");
    player.Wait(1);
    player.Drag("Cards/List", {0, 400});
    player.Wait(0.5);
    const auto rows = player.FindAll("*CardRow/Place1");
    // World coordinates grow upwards, so the smallest y belongs to the lowest row on the screen.
    player.Tap(*std::ranges::min(rows, {}, [](const auto* place) { return place->WorldPosition().y; }));
    player.Picture("guild-request-menu");
    EXPECT_TRUE(player.CanTap("ID_BUTTON_REQUEST_CARD")) << "there is no room for it below the last row";
    player.Drag("Cards/List", {0, -400});
    player.Tap("*CardRow/Place1");
    player.Tap("ID_BUTTON_REQUEST_CARD");
    player.WaitFor("RequestCardTimer");
    const ChatMessage own = LastGuildMessage(player);
    // Which card comes first depends on the player's collection, so the test reads from the server
    // what was really asked for.
    const std::string card = *own.payload->itemId;
    const int before = SpareCopies(card);
    // The timestamp of a request serves as its id. If the donation fails, the waits below would
    // have nothing to wait for.
    ASSERT_FALSE(other->Post("/guild/donation/send", {{"messageId", own.timestamp}}).error) << card;
    player.WaitFor("1/4");
    player.Picture("guild-received");
    EXPECT_EQ(SpareCopies(card), before + 1);

    player.Quit();
    other->Post("/guild/donation/send", {{"messageId", own.timestamp}});
    player.Start();
    player.WaitUntil([&] { return player.IsInMenu(); }, "the menu");
    // The summary names both of Bramble's copies, including the one that came while the client was
    // still running.
    ChatManager::Instance().CheckForDonationsWhileAway({});
    player.WaitFor("x2 Bramble");
    player.Picture("guild-received-while-away", 0.8);
    EXPECT_EQ(SpareCopies(card), before + 2);
    bool isDone = false;
    // Everything has been shown by now, so the callback must run within the call itself: no frame
    // passes before the check.
    ChatManager::Instance().CheckForDonationsWhileAway([&] { isDone = true; });
    EXPECT_TRUE(isDone);
}

TEST(Guild, TheDaysDonationsCountAnewOnceTheGuildIsFetched)
{
    GuildPlayer player(Journeys::WithTables([](auto& tables) {
        // With a limit of one in each league, a single donation uses up the day, whichever league
        // the player is in.
        for (auto& league : tables.pvpLeaguesData.items)
            league.guildMaxDailyDonationsAmount = 1;
    }));
    player.Enlist();
    player.OpenGuildPage();
    player.Tap("DonationsUp");
    player.Tap("DonateButton");
    player.Wait(5);
    player.Tap("DonateButton");
    player.WaitFor("ID_DONATION_CALLOUT_LIMIT_DAILYMAX");
    player.Tap("ID_BUTTON_SCROLLDOWN");
    player.Wait(1);
    // The button was there at the start, but it must not lead to requests that the player can't
    // serve any more today.
    EXPECT_FALSE(player.Sees("DonationsUp"));

    player.Tap("Tab_battle");
    player.Clock().Advance(24 * 3600);
    player.Wait(61);                                 // the guild is fetched at most once a minute
    player.Server().SetHostility({.delayMs = 1000}); // the answer comes after the page
    player.OpenGuildPage();
    player.Wait(2);
    // The page was opened with yesterday's numbers. When the answer comes a second later, the open
    // page has to bring the button back by itself.
    EXPECT_TRUE(player.Sees("DonationsUp"));
}

TEST(Guild, EpicCardsCanBeAskedForUntilTheirTimeIsOver)
{
    using Popup = Krel::UI::GuildRequestCardController;
    constexpr int END = 2'000'000'000;
    GuildPlayer player(Journeys::WithTables([](auto& tables) {
        // The end is given as text in Unix seconds. The amount at index 2 belongs to cards of
        // rarity 2, and setting it to one leads to the "0/1" expected below.
        for (auto& constant : tables.constants.items)
            if (constant.id == "epic_donation_end_time")
                constant.value = std::to_string(END);
        for (auto& league : tables.pvpLeaguesData.items)
            league.guildRequestAmounts.at(2) = 1;
    }));
    // Advance takes a difference, so this sets the clock to 30 seconds before the end. The steps
    // up to the check of EpicTimer have to fit into that time.
    player.Clock().Advance(END - 30 - player.Clock().UtcTime());
    player.Enlist();
    player.OpenGuildPage();
    const auto rarity = [](const auto& card) { return Krel::UI::CardRules::Find(card->id)->rarity; };
    EXPECT_EQ(rarity(Popup::GetRequestableCards(false).at(0)), 1);
    EXPECT_EQ(rarity(Popup::GetRequestableCards(true).at(0)), 2);

    player.Tap("RequestCardButton");
    player.Wait(1); // a slot that is still moving shows no stats
    // Pressed without a release, since holding a card shows its stats while a short tap opens its
    // menu.
    player.Press(player.PlaceOf("*CardRow/Place1"));
    player.Wait(1.2);
    player.Picture("guild-request-held");
    using namespace Krel::UI;
    EXPECT_TRUE(WindowsManager::GetLayer(UILayer::DIALOGUE)->GetBelow<StatsTooltipController>())
        << "the popup hides it";
    player.Release(); // opens the menu
    player.Tap("ID_BUTTON_REQUEST_CARD");
    player.WaitFor("0/1");
    // Once an epic card has been asked for, the list still offers such cards but marks them, and
    // the timer shows that the player has to wait.
    EXPECT_TRUE(Popup::GetRequestableCards(true).at(0)->shouldShowInActive);
    EXPECT_TRUE(player.Sees("RequestCardTimer"));
    Krel::UI::OpenPopup<Popup>()->Init({});
    player.Picture("guild-request-epic");
    EXPECT_TRUE(player.Sees("EpicTimer"));
    // The popup stays open while the 30 seconds run out, so it has to notice the end by itself.
    player.WaitUntilGone("EpicTimer");
}

TEST(Guild, MessagesAreWrittenInTheHostedChatWhereThatHasARoomForGuilds)
{
    GuildPlayer player(Journeys::WithTables([](auto& tables) {
        // The enabled rooms make the tap on "Write" lead to the hosted chat. As chat_enable
        // switches that chat off, its notice appears and shows where the tap has led.
        for (auto& room : tables.chatRooms.items)
            room.isEnable = 1;
        for (auto& constant : tables.constants.items)
            if (constant.id == "chat_enable")
                constant.value = "0";
    }));
    player.Enlist();
    player.OpenGuildPage();
    player.Tap("Write");
    player.WaitFor("ID_CHAT_DISABLE_TITLE");
}

TEST(Guild, ChallengeIsWithdrawnHoweverItsWaitEnds)
{
    GuildPlayer player;
    player.Enlist();
    player.OpenGuildPage();
    // Three ways to end the wait: the button, the back key, and leaving the game for a moment.
    // Each has to withdraw the challenge on the server, not just close the window.
    const std::function<void()> endings[] = {[&] {
                                                 player.Picture("guild-friendly-wait");
                                                 player.Tap("ID_BUTTON_CANCEL");
                                             },
                                             [&] { player.PressBack(); },
                                             [&] {
                                                 Engine::World::Instance().SetPaused(true);
                                                 Engine::World::Instance().SetPaused(false);
                                             }};
    for (const auto& end : endings) {
        ChallengeGuild(player);
        // Gives the client time to receive the answer with the id. The case after the loop leaves
        // this out on purpose.
        player.Wait(0.5);
        end();
        player.WaitUntil([&] { return LastGuildMessage(player).statusCounter == -1; }, "the withdrawal", 5);
        player.WaitUntilGone("ChatFriendlyBattle");
    }

    // A challenge can be withdrawn even before the server has answered with its id.
    player.Server().SetHostility({.delayMs = 1000});
    // Returns as soon as the server has the challenge, while its answer is still on the way. The
    // client has to remember the wish to withdraw until it knows the id.
    ChallengeGuild(player);
    player.PressBack();
    player.WaitUntil([&] { return LastGuildMessage(player).statusCounter == -1; }, "the withdrawal", 10);
    player.Server().SetHostility({});
    player.WaitUntilGone("FriendlyBattleWait");

    ChallengeGuild(player);
    // Waits for up to 90, since an open challenge is only dropped after more than 60 seconds.
    player.WaitFor("ID_20_GUILDS_FRIENDLYBATTLE_EXPIRED", 90);
    player.Wait(1);
    // The extra second would let a second alert for the same expiry show up.
    EXPECT_EQ(player.OpenAlerts(), 1);
    player.Tap("ID_BUTTON_CONTINUE");

    // If another member has accepted just before the withdrawal, the battle begins, so that they aren't alone in it.
    const auto other = player.Meet("Bramble");
    ChallengeGuild(player);
    player.WaitUntil([&] { return LastGuildMessage(player).statusCounter == 0; }, "the challenge");
    // Posted before the back key is pressed, so the server has the acceptance first and the
    // withdrawal comes too late.
    other->Post("/guild/friendly/accept", {{"message_id", LastGuildMessage(player).timestamp}, {"selected_deck", 0}});
    player.PressBack();
    player.WaitUntil([&] { return !player.IsInMenu(); }, "the battle");
}

TEST(Guild, AChallengeThatIsAcceptedWhileItIsWithdrawnIsFought)
{
    GuildPlayer player;
    const auto other = player.Meet("Bramble");
    player.Enlist();
    player.OpenGuildPage();
    ChallengeGuild(player);
    player.Wait(0.5);
    // The refusal is staged, because the real acceptance follows only half a second later. In
    // between, the client knows that its withdrawal failed but has no match yet, and it must go on
    // waiting for one.
    player.Server().FailNext("/guild/friendly/cancel", {.message = "accepted", .statusCode = 404, .silent = true});
    player.Tap("ID_BUTTON_CANCEL");
    player.Wait(0.5);
    const Json::Value accept{{"message_id", LastGuildMessage(player).timestamp}, {"selected_deck", 0}};
    ASSERT_FALSE(other->Post("/guild/friendly/accept", accept).error);
    player.WaitUntil([&] { return !player.IsInMenu(); }, "the battle");
}

TEST(Guild, FriendlyBattleIsFoughtSharedAndWatchedAgain)
{
    GuildPlayer player;
    const auto other = player.Meet("Bramble");
    player.Enlist();
    player.OpenGuildPage();
    other->Post("/guild/friendly/request", {{"message", "Come on then"}, {"selected_deck", 0}});
    player.WaitFor("Come on then");
    player.Picture("guild-friendly-open");
    player.Tap("AcceptButton");
    // The delay keeps the wait for the match on the screen long enough to be checked.
    player.Server().SetHostility({.delayMs = 1000});
    player.Tap("ConfirmButton");
    const auto isBlocked = [] {
        return Krel::UI::WindowsManager::Instance()->LoadingLayer()->View(LoadingViewType::SERVER) != nullptr;
    };
    player.WaitUntil(isBlocked, "the wait for the match");
    // A foreign wait is begun and ended while the first one still runs.
    Tzor::Client::LoadingScope::Show(false);
    Tzor::Client::LoadingScope::Hide();
    EXPECT_TRUE(isBlocked()) << "another wait has ended, not this one";
    player.Server().SetHostility({});
    player.WaitUntil([&] { return !player.IsInMenu(); }, "the battle");
    player.Wait(1); // the other player's delayed messages are sent only while the clock runs
    const Json::Value match = other->Await("matchFound").payload.at("match_id");
    // Names the player as the one who was promoted, and comes in the middle of the battle.
    player.Server().Push("/chat/message-received",
                         Json::Write(ChatMessage{.from = "Bramble",
                                                 .timestamp = 1,
                                                 .messageType = GuildMessageTypes::PROMOTED,
                                                 .payload = ChatMessagePayload{.targetId = "Fernwhistle"}}));
    player.WaitFor("ContinueButton", 400);
    EXPECT_EQ(player.OpenAlerts(), 0) << "of a new rank, a player hears only in the menu";
    player.Tap("ContinueButton");
    player.WaitFor("ChatFriendlyBattle");
    EXPECT_EQ(player.OpenAlerts(), 0);

    // The other player never reports a result, so the server hasn't ended the match yet. The test itself pushes the
    // message that shows the result.
    Tzor::Client::Model::MatchInfo fought;
    player.EditAccount([&](auto& account) { fought = account.matches.at(0); });
    EXPECT_EQ(fought.matchId, Text(match));
    ChatMessage challenge = LastGuildMessage(player);
    challenge.statusCounter = 2;
    // Takes its variables by reference, so the changes made to the match between the calls are
    // seen. The challenge keeps its timestamp, so each push replaces the result in the same row.
    // The popup is closed at the end, or the next call couldn't tap the row.
    const auto expectResult = [&](const char* outcome, const char* picture) {
        challenge.payload->matchData = fought;
        player.Server().Push("/chat/message-received", Json::Write(challenge));
        player.Wait(0.5);
        player.Tap("ResultsGroup/InfoButton");
        player.WaitFor(outcome);
        player.Picture(picture);
        player.PressBack();
    };
    expectResult("ID_GLOBAL_BATTLERESULTS_DRAW", "guild-friendly-draw");

    // Both fighters see the result from their own side, whoever has posted it. All others read who has won.
    std::swap(fought.playerName, fought.opponentName);
    fought.playerId = "another";
    fought.playerScore = fought.opponentScore + 1;
    expectResult("ID_GLOBAL_BATTLERESULTS_DEFEAT", "guild-friendly-lost");
    // With Nettle in the player's place, neither fighter is the player, so the result names the
    // winner instead.
    fought.opponentName = "Nettle";
    expectResult("Bramble wins", "guild-friendly-others");

    player.Tap("Tab_battle");
    player.Tap("LeftButtons/History");
    player.Tap("Share");
    player.Tap("ID_INPUT_MESSAGE_HINT");
    player.Type("What a draw");
    player.Tap("Confirm");
    player.WaitFor("ID_GUILD_REPLAY_SHARED");
    player.Wait(0.5);
    EXPECT_EQ(UnreadGuildMessages(), 0) << "it is their own message";
    player.PressBack();
    player.OpenGuildPage();
    player.WaitFor("What a draw");
    player.Picture("guild-friendly-shared");
    player.Server().SetHostility({.delayMs = 1000});
    player.Tap("Foot/Buttons/WatchButton");
    player.Wait(0.5);
    EXPECT_FALSE(player.CanTap("Tab_battle")) << "the replay would take away what is begun now";
    player.Server().SetHostility({});
    player.WaitUntil([&] { return !player.IsInMenu(); }, "the replay");
    // The message with the replay is the last in the guild, and watching it once must be counted
    // once on the server.
    EXPECT_EQ(LastGuildMessage(player).payload->replayViews, 1);
}

TEST(Guild, BattleOfOtherMembersCanBeWatched)
{
    GuildPlayer player;
    const auto host = player.Meet("Bramble"), guest = player.Meet("Nettle");
    player.Enlist();
    player.OpenGuildPage();
    const auto offer = host->Post("/guild/friendly/request", {{"message", "Anybody?"}, {"selected_deck", 0}});
    // The id of the challenge is taken from the answer to the host's request, where "_t" holds it.
    guest->Post("/guild/friendly/accept", {{"message_id", offer.result.at("message").at("_t")}, {"selected_deck", 0}});
    player.WaitFor("Anybody?");
    player.Wait(0.5);
    // The match has been found, but neither fighter is ready, so there is nothing to watch yet.
    EXPECT_FALSE(player.Sees("SpectateButton"));
    // Both have to report ready, each with the match id from its own message, before the battle
    // can be watched.
    for (PlainClient* fighter : {host.get(), guest.get()})
        fighter->Emit("/match/ready", {{"match_id", fighter->Await("matchFound").payload.at("match_id")}});
    player.WaitFor("SpectateButton");
    player.Picture("guild-friendly-running");
    player.Tap("Tabs/Tab2");
    player.ScrollTo("InMatchIcon", "Well/List");
    player.Picture("guild-members-fighting");
    // The icon in the list of members is a second way into the same battle, besides the button in
    // the chat.
    player.Tap("InMatchIcon");
    player.WaitUntil([&] { return !player.IsInMenu(); }, "the battle");
}

TEST(Guild, TheListOfMembersKnowsBetterThanAnOldPushWhoIsInAMatch)
{
    GuildPlayer player;
    player.Meet("Nettle");
    player.Enlist();
    player.OpenGuildPage();
    // Claims a match that Nettle isn't in, as a push would that has been overtaken by events.
    player.Server().Push("/guild/member-match-status", Json::Write(Tzor::Client::Model::GuildMemberMatchStatus{
                                                           .memberNickname = "Nettle", .matchStatus = 1}));
    // The push must have taken effect before the list is fetched. If it came later, it would set
    // the status again after the list had corrected it.
    player.WaitUntil([] { return ChatManager::Instance().membersMatchStatus["Nettle"]; }, "the push");
    player.Tap("Tabs/Tab2");
    player.WaitUntil([] { return !ChatManager::Instance().membersMatchStatus["Nettle"]; }, "the list");
    EXPECT_FALSE(player.Sees("InMatchIcon"));
}
