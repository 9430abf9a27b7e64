// The window of the channel chat, its stickers, and the hub's preview.

#include "ChatJourney.h"
#include "canvas/Image.h"
#include "chat/kit/QuibChatView.h"
#include "chat/kit/input/BuiltInPhrases.h"
#include "data/notifications/NotificationsManager.h"
#include "engine/device/Preferences.h"
#include "engine/device/Screen.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "ui/common/LocalPlayer.h"

#include <fmt/ranges.h>

using Journeys::ChatPlayer;
using Journeys::Say;
using testing::HasSubstr;

namespace {

using ChatRoom = Tzor::Client::Gamedata::ChatRoomsData;

// Applies `change` to every row of the chat rooms, so a change that is meant for one room must
// check the id itself.
Journeys::PlayerOptions WithRooms(const std::function<void(ChatRoom&)>& change)
{
    return Journeys::WithTables([&](auto& tables) { std::ranges::for_each(tables.chatRooms.items, change); });
}

int ChatBadges()
{
    return Tzor::Events::NotificationsManager::Instance().GetNotificationsCountForType(
        Tzor::Events::NotificationType::QUIB_CHAT);
}

// The lines run from the oldest message to the newest, so back() is the latest one.
std::vector<std::string> PreviewLines(ChatPlayer& player)
{
    return {player.TextOf("ChatPreview/Line1"), player.TextOf("ChatPreview/Line2"), player.TextOf("ChatPreview/Line3")};
}

// Counts among the choices on the page that is open, so an index means another sticker after a
// change of tab.
Engine::SceneObject& StickerChoice(ChatPlayer& player, int index)
{
    return *player.FindAll("ChatStickerChoice").at(index);
}

// Builds on the error for an unavailable server, but marks it as not retriable. The tests count
// out refusals with FailNext, up to six in a row, and a request that repeated itself would upset
// that count.
Tzor::Client::ResponseError ChatRefusal(int status)
{
    auto refusal = Tzor::Client::ResponseError::ServerUnavailable(status);
    refusal.silent = true;
    refusal.retriable = false;
    return refusal;
}

} // namespace

TEST(Guild, TwoPlayersHearEachOtherInTheChannelChat)
{
    ChatPlayer player;
    const auto other = player.MeetIn("glade", "Bramble#17");
    player.OpenChat();

    // Fill also submits the text: no tap on the send button follows, yet the other player hears
    // it. The spaces at both ends must be gone by then.
    player.Fill("MessageInputField", "  Hello 🦉 ");
    const Quib::Message hello = player.HeardBy(*other);
    EXPECT_EQ(hello.body, "Hello 🦉");
    EXPECT_EQ(hello.data.size(), 1) << "only its clientId";
    player.WaitFor("DeliveryStatusImage");
    // The message is shown as sent and later as delivered, but must remain a single cell.
    EXPECT_EQ(player.FindAll("UserCell").size(), 1);
    // The field shows its placeholder again, so the sent text was cleared.
    EXPECT_EQ(player.TextOf("MessageInputField"), "Say something");

    // A blank text must not be sent. HeardBy returns the next message in order, so a blank one
    // would turn up in place of "By the button" below.
    player.Fill("MessageInputField", "   ");
    player.Tap("MessageInputField");
    player.Type("By the button");
    player.Tap("SendButton");
    EXPECT_EQ(player.HeardBy(*other).body, "By the button");

    Say(*other, "glade", "Welcome 🎉");
    // Phrases and stickers travel as ids in the data with an empty body, and the receiving side
    // finds the text or the picture.
    Say(*other, "glade", "", {{"type", Quib::DataType::PHRASE}, {"phrase_id", "good_luck"}});
    Say(*other, "glade", "", {{"type", Quib::DataType::STICKER}, {"sticker_id", "sticker_moth"}});
    player.WaitFor("Welcome 🎉");
    player.WaitFor("Good luck!");
    player.Tap("StickerButton");
    player.Wait(0.5);
    player.Tap(StickerChoice(player, 2));
    const Quib::Message sticker = player.HeardBy(*other);
    EXPECT_EQ(sticker.body, "");
    EXPECT_EQ(sticker.Value("type"), "quib_predefine_sticker");
    EXPECT_EQ(sticker.Value("sticker_id"), "sticker_owl");
    player.Picture("chat-sticker-sent", 1);

    // Writing a message closes the sticker panel, and the sticker button opens it again. A text that isn't sent yet
    // must survive both.
    player.Fill("MessageInputField", "Bye");
    EXPECT_EQ(player.HeardBy(*other).body, "Bye");
    EXPECT_FALSE(player.Sees("StickerPanel"));
    // Type leaves the text in the field, unlike Fill, so it is still unsent when the panel opens.
    player.Tap("MessageInputField");
    player.Type("Until tomorrow");
    player.Tap("StickerButton");
    player.WaitFor("StickerPanel");
    EXPECT_THAT(player.TextOf("MessageInputField"), testing::HasSubstr("Until tomorrow"));
    player.PressBack(); // closes the panel, not the chat
    player.Wait(1);
    EXPECT_FALSE(player.Sees("StickerPanel"));
    player.Tap("SendButton");
    EXPECT_EQ(player.HeardBy(*other).body, "Until tomorrow");
    EXPECT_TRUE(player.Sees("Bye")) << "the list keeps to its end when it grows";

    // Messages that arrive while the chat is open still count as new. Closing the window is what
    // clears the badge.
    EXPECT_GT(ChatBadges(), 0);
    player.Tap("HeaderView/Close");
    player.WaitUntilGone("ChatView");
    EXPECT_EQ(ChatBadges(), 0);
}

TEST(ChatWindow, EachRoomHasItsOwnRules)
{
    // Only "seekers" is changed, so the other rooms show the rules of the sample tables for
    // comparison.
    ChatPlayer player(WithRooms([](ChatRoom& room) {
        if (room.id != "seekers")
            return;
        // The prefixes are put before the trimmed text with single spaces: " hi " becomes "A B
        // hi".
        room.prefix = {"A", "B"};
        room.sortOrder = 4;
        // With 2 the note returns at every visit, while the note of "glade" is shown once and then
        // remembered.
        room.welcomeNoteEnable = 2;
        room.welcomeNoteLocId = "ID_CHAT_WELCOME";
    }));
    // OpenChat isn't used here, since it would close the note without checking that it appeared.
    player.StartInMenu();
    player.Tap("Extras/Chat");
    player.WaitFor("ID_CHAT_WELCOME");
    player.Tap("InputLayer");
    EXPECT_FALSE(player.Sees("Welcome"));

    player.Tap("ChannelsButton");
    player.Wait(0.5);
    EXPECT_GT(player.PlaceOf("ID_CHAT_ROOM_NOTICES").y, player.PlaceOf("ID_CHAT_ROOM_SEEKERS").y);
    // Back closes the list of rooms but must leave the chat open for the visits below.
    player.PressBack();
    player.Wait(0.5);
    EXPECT_FALSE(player.CanTap("ID_CHAT_ROOM_NOTICES"));

    // The second round shows that the note of "seekers" comes back, and that "notices" hides the
    // input again after a room that has one.
    for (int visit = 0; visit < 2; ++visit) {
        player.EnterRoom("ID_CHAT_ROOM_NOTICES");
        EXPECT_FALSE(player.Sees("InputView"));
        player.EnterRoom("ID_CHAT_ROOM_SEEKERS");
        player.Tap("InputLayer"); // closes this room's note, which is shown at every visit
    }
    player.WaitFor("ID_CHAT_INPUT_FIELD_SEEKERS");
    // This room offers no stickers, so the button must do nothing.
    player.Tap("StickerButton");
    EXPECT_FALSE(player.Sees("StickerPanel"));
    player.Fill("MessageInputField", " hi ");
    // Nobody else listens in this room, so the post is read from the server's history.
    player.WaitUntil([&] { return player.LastOf("seekers").body == "A B hi"; }, "the post with its prefixes");

    player.EnterRoom("ID_CHAT_ROOM_SUPPORT");
    player.Fill("MessageInputField", "My chest is gone");
    player.WaitFor("ID_CHAT_SUPPORT_REPLY");
    player.Picture("chat-support");

    player.EnterRoom("ID_CHAT_ROOM_GLADE");
    EXPECT_FALSE(player.Sees("Welcome"));
    player.PressBack();
    player.WaitUntilGone("ChatView");

    // The game stores which text of the note the player has seen, and shows the note again if its text has changed.
    const std::string key = "glade_" + *Krel::LocalPlayer::User().id;
    // The key joins the room's id and the player's, so each player has their own record for each
    // room.
    EXPECT_EQ(Engine::Preferences::Instance().GetString(key).size(), 32);
    // Any value that differs from the stored one counts as an older text.
    Engine::Preferences::Instance().SetString(key, "that of an older text");
    player.Tap("Extras/Chat");
    player.WaitFor("ID_CHAT_WELCOME");
}

TEST(ChatWindow, TheListOfChannelsFollowsTheService)
{
    ChatPlayer player;
    player.OpenChat();
    auto& service = Quib::ChatService::Instance();
    auto& list = player.WaitFor("ChatView").Get<Quib::UI::QuibChatView>()->ChannelsView();
    // Rows and groups are counted afresh at each call, since the list adds and removes them while
    // the test runs.
    const auto rows = [&] { return list.Object().GetAllBelow<Quib::UI::QuibChannelView>().size(); };
    const auto groups = [&] { return list.Object().GetAllBelow<Quib::UI::QuibChannelGroupView>().size(); };
    const std::string support = "support_" + service.CurrentSession().userId;
    ASSERT_EQ(rows(), 4);
    ASSERT_EQ(groups(), 2);

    // Removes the room that is selected, so the list has to choose another, here "glade". Support
    // was alone in its group, which goes with it.
    ASSERT_TRUE(list.SetChannel(support));
    list.RemoveChannel(support);
    EXPECT_EQ(list.CurrentSelectedChannel()->Id(), "glade");
    EXPECT_EQ(groups(), 1);
    // A room without a row can't be selected, and the current choice is kept.
    EXPECT_FALSE(list.SetChannel(support));

    service.UnsubscribeChannel("seekers");
    player.WaitUntil([&] { return rows() == 2; }, "the row to go");
    // The service no longer has this room, so no row appears yet. The request is remembered and
    // met once the subscription below arrives.
    list.AddChannel("seekers", false);
    EXPECT_EQ(rows(), 2);
    // Subscribed with an id and a name only, the room no longer joins its former group but forms a
    // second one. That is why two groups are expected for three rows.
    service.SubscribeChannel({.id = "seekers", .name = "Seekers"});
    player.WaitUntil([&] { return rows() == 3; }, "the row that was asked for");
    EXPECT_EQ(groups(), 2);

    // A disabled list keeps its three rows while two rooms go. Enabling it must catch up at once,
    // without a wait, which leaves one row.
    list.SetEnabled(false);
    service.UnsubscribeChannel("seekers");
    service.UnsubscribeChannel("notices");
    player.Wait(1);
    EXPECT_EQ(rows(), 3);
    list.SetEnabled(true);
    EXPECT_EQ(rows(), 1);
    EXPECT_EQ(groups(), 1);
}

TEST(ChatWindow, ANicknameLeadsToTheProfileAndToTheReport)
{
    // Reports are allowed in "glade" alone, so the same nickname offers different menus in the two
    // rooms.
    ChatPlayer player(WithRooms([](ChatRoom& room) { room.reportEnable = room.id == "glade"; }));
    const auto other = player.MeetIn("glade", "Bramble#17");
    Say(*other, "glade", "Rude words");
    // Posting needs no subscription: the other player listens to "glade" only.
    Say(*other, "seekers", "Kind words");
    player.OpenChat();
    player.Tap("Bramble");
    player.Picture("chat-nickname");
    Engine::Screen::SetNativeSize({675, 900}); // moves the rows
    player.WaitUntilGone("ID_BUTTON_REPORT", 1);
    // The menu closed when the rows moved, so it has to be opened again.
    player.Tap("Bramble");
    player.Tap("ID_BUTTON_REPORT");
    player.WaitFor("*QuibChatReportPopup");
    EXPECT_THAT(player.TextOf("Quote"), HasSubstr("Rude words"));
    // Lets the popup finish opening before it is closed.
    player.Wait(0.5);
    player.PressBack();

    player.EnterRoom("ID_CHAT_ROOM_SEEKERS");
    player.Tap("Bramble");
    player.WaitFor("ID_BUTTON_VIEW_PROFILE");
    EXPECT_FALSE(player.Sees("ID_BUTTON_REPORT"));
    player.Tap("ID_BUTTON_VIEW_PROFILE");
    player.WaitUntil([&] { return player.TextOf("*PlayerInfo/Panel").find("Bramble") != std::string::npos; },
                     "their profile");
}

TEST(ChatWindow, StickersWaitAndAreBoughtBeforeTheyAreSent)
{
    ChatPlayer player;
    // The balances are set against the prices below: 19 dewdrops are one short of the frog king's
    // 20 but enough for the frog's 5, and 100 gold don't cover 250.
    player.EditAccount([](Tzor::Server::Account& account) {
        auto& stat = account.stat.Change();
        stat.softCurrency = 100;
        stat.premiumCurrency = 19;
        stat.iapCurrency = 0;
    });
    const auto other = player.MeetIn("glade", "Bramble#17");
    player.OpenChat();
    player.Tap("StickerButton");
    player.Tap("RecentButton");
    player.WaitFor("ID_CHAT_NO_RECENT_STICKERS");
    player.Tap("ID_STICKERS_POND");
    // A sticker counts as locked for as long as its price is shown.
    const auto isLocked = [&](int index) { return StickerChoice(player, index).Find("PriceTag")->IsActive(); };
    // These stickers cost 5 dewdrops, nothing, 250 gold and 20 dewdrops.
    constexpr int FROG = 0, PUDDLEKIN = 3, FROG_IN_RAIN = 5, FROG_KING = 7;

    // The player can't afford this one, so the way leads to the store and the checkout must not
    // open.
    player.Tap(StickerChoice(player, FROG_KING));
    player.WaitFor("GoToStorePopup");
    player.Wait(0.5);
    player.PressBack();
    player.WaitUntilGone("*Upsell");
    EXPECT_FALSE(player.Sees("*ChatStickerCheckout"));

    player.Tap(StickerChoice(player, FROG));
    // The place is noted beforehand, because the second tap has to land there even if the button
    // can no longer be found by name.
    const glm::vec2 buy = player.PlaceOf("BuyButton");
    // The delay keeps the first purchase unanswered while the second tap arrives. Paid once, 19
    // dewdrops become 14; paid twice, they would be 9.
    player.Server().SetHostility({.delayMs = 1000});
    player.TapAt(buy);
    player.TapAt(buy);
    player.WaitUntilGone("*ChatStickerCheckout");
    player.Server().SetHostility({});
    player.Wait(1.5); // the server now sends the messages that it has delayed
    EXPECT_FALSE(isLocked(FROG));
    EXPECT_EQ(Krel::LocalPlayer::Stat().premiumCurrency, 14) << "paid once";
    // Buying a sticker must not send it; that takes another tap.
    EXPECT_FALSE(other->HasReceived("/channel/published"));

    // The gold falls short, so an upsell stands between the choice and the checkout.
    player.Tap(StickerChoice(player, FROG_IN_RAIN));
    player.Tap("UpsellPopup/Use");
    // The refused purchase must close the checkout and leave the sticker locked.
    player.Server().FailNext("/products/buy/stickers", ChatRefusal(400));
    player.Tap("BuyButton");
    player.WaitUntilGone("*ChatStickerCheckout");
    EXPECT_TRUE(isLocked(FROG_IN_RAIN));

    player.Tap(StickerChoice(player, FROG));
    // Were this tap sent too, HeardBy would return a second frog where the puddlekin is expected
    // below.
    player.Tap(StickerChoice(player, FROG)); // too soon after the first
    EXPECT_EQ(player.HeardBy(*other).Value("sticker_id"), "sticker_frog");
    player.WaitUntilGone("TimerSlider", 5.5);
    player.Tap(StickerChoice(player, PUDDLEKIN));
    EXPECT_EQ(player.HeardBy(*other).Value("sticker_id"), "sticker_puddlekin");

    player.WaitUntilGone("TimerSlider", 5.5);
    player.Tap("RecentButton");
    // The frog was tapped twice and the puddlekin once, which makes two entries, the latest first.
    // Index 1 is therefore the frog.
    ASSERT_EQ(player.FindAll("ChatStickerChoice").size(), 2);
    player.Tap(StickerChoice(player, 1));
    EXPECT_EQ(player.HeardBy(*other).Value("sticker_id"), "sticker_frog");
}

TEST(ChatWindow, PhrasesAreReadInOnesOwnLanguageAndUnknownStickersShowTheEmblem)
{
    ChatPlayer player({.language = "de"});
    const auto other = player.MeetIn("glade", "Bramble#17");
    player.OpenChat();
    Say(*other, "glade", "", {{"type", Quib::DataType::PHRASE}, {"phrase_id", "unheard_of"}});
    Say(*other, "glade", "", {{"type", Quib::DataType::STICKER}, {"sticker_id", "../unheard_of"}});
    // Sent last, so that once its text appears, the two unknown ids before it have been dealt with
    // as well.
    Say(*other, "glade", "", {{"type", Quib::DataType::PHRASE}, {"phrase_id", "thanks"}});
    player.WaitFor("Danke!");
    // The unknown phrase gets no cell at all, while the unknown sticker gets one with a substitute
    // picture.
    EXPECT_EQ(player.FindAll("ChatPhrase").size(), 1);
    EXPECT_TRUE(std::ranges::any_of(player.FindAll("ChatSticker"), [](const Engine::SceneObject* sticker) {
        return sticker->Get<Engine::Image>()->GetSprite().Get()->name == "icon_hub";
    }));
    const auto thanks = Engine::Port<Quib::UI::IQuibPredefinedInputDataProvider>::Get().GetPhrase("thanks");
    // There is no Japanese text for this phrase, so the English one is returned.
    EXPECT_EQ(thanks.value().GetLocalizedContent("ja"), "Thank you!");
    player.PressBack();
    EXPECT_EQ(PreviewLines(player).back(), "Bramble: Danke!");
}

TEST(ChatWindow, ThePreviewShowsTheLatestThreeMessages)
{
    ChatPlayer player;
    player.Server().EditChannels([](auto& records) {
        // Takes the first entry anew each time, because erasing while walking over the map could
        // invalidate the iterator.
        while (!records.history.All().empty())
            records.history.Erase(records.history.All().begin()->first);
    });
    // The nickname holds markup, which the preview must print as it stands. Only the part from #
    // on is left out.
    const auto other = player.MeetIn("glade", "<size=60>B#17");
    Say(*other, "glade", "one");
    player.StartInMenu();
    using Lines = std::vector<std::string>;
    const auto shows = [&](const Lines& lines) {
        player.WaitUntil([&] { return PreviewLines(player) == lines; }, fmt::format("{}", fmt::join(lines, " | ")));
    };
    // Messages fill the preview from the bottom, and the lines above keep their placeholders.
    shows({"--: ---", "--: ---", "<size=60>B: one"});

    // A new connection brings the history again, which mustn't be shown twice.
    player.Server().CutSockets();
    // The game connects again by itself, but this plain client has to be told to.
    other->OpenSocket();
    player.Wait(10);
    shows({"--: ---", "--: ---", "<size=60>B: one"});

    // A message from another room must not enter the preview: the three lines expected below are
    // all from "glade".
    Say(*other, "seekers", "elsewhere");
    Say(*other, "glade", "", {{"type", Quib::DataType::STICKER}, {"sticker_id", "sticker_owl"}});
    player.Tap("ChatPreview/Line1");
    player.Tap("InputLayer");
    player.Fill("MessageInputField", "mine");
    player.PressBack();
    shows({"<size=60>B: one", "<size=60>B: Sticker", "You: mine"});

    // The message arrives while another tab is open, and the preview must have it on return. Its
    // line break becomes a space, since each message has a single line.
    player.Tap("Tab_rewards");
    player.Wait(1);
    Say(*other, "glade", "<color=red>two\nlines");
    player.Wait(1);
    player.Tap("Tab_battle");
    shows({"<size=60>B: Sticker", "You: mine", "<size=60>B: <color=red>two lines"});
}

TEST(Guild, TheGuildsChatLeadsToItsRoom)
{
    // Switches on every room in the tables, the guild's among them.
    ChatPlayer player(WithRooms([](ChatRoom& room) { room.isEnable = 1; }));
    player.Enlist(ChatPlayer::Rank::ELDER);
    player.OpenGuildPage();
    const std::string guildId = Krel::LocalPlayer::Stat().guildId;
    // The guild's id is also the id of its channel.
    const auto other = player.MeetIn(guildId, "Bramble#17", ChatPlayer::Rank::MEMBER);
    player.Tap("Write");
    EXPECT_EQ(player.TextOf("HeaderView/Title"), Tzor::Server::SAMPLE_GUILD);
    player.Tap("InputLayer"); // closes the room's note
    player.Fill("MessageInputField", "Only for us");
    // A written message carries the sender's rank in its data. The sticker further down carries
    // none, so its value is empty.
    EXPECT_EQ(player.HeardBy(*other).Value("guildUserStatus"), "ELDER");
    Say(*other, guildId, "Heard you", {{"guildUserStatus", "MEMBER"}});
    player.WaitFor("Heard you");
    player.Picture("chat-guild-room");
    player.Tap("StickerButton");
    player.Wait(0.5);
    player.Tap(StickerChoice(player, 0));
    EXPECT_EQ(player.HeardBy(*other).Value("guildUserStatus"), "");

    // Only the event is sent; the player's guild stays as it is. The event alone must close the
    // chat.
    Tzor::Trevane::GameEventsManager::Instance().BroadcastMessage(
        Tzor::Trevane::GameEventsConstants::ON_GUILD_PLAYER_GUILD_CHANGE);
    player.WaitUntilGone("ChatView");
}

TEST(ChatWindow, TellsOfALostConnectionAndCatchesUp)
{
    ChatPlayer player;
    const auto other = player.MeetIn("glade", "Bramble#17");
    player.OpenChat();
    player.Server().FailNext("/channel/publish", ChatRefusal(400));
    player.Fill("MessageInputField", "Refused");
    // Gives the refusal time to arrive, so that the missing status images mean a failed post and
    // not one under way.
    player.Wait(2);
    EXPECT_TRUE(player.Sees("Refused"));
    EXPECT_FALSE(player.Sees("SentStatusImage") || player.Sees("DeliveryStatusImage"));

    player.Server().CutSockets();
    player.WaitFor("ConnectionNode");
    // Said while the player's socket is cut, so the message can only reach them when they catch up
    // after connecting again.
    Say(*other, "glade", "While you were away");
    player.Picture("chat-offline", 0.3);
    player.WaitUntilGone("ConnectionNode");
    player.WaitFor("While you were away");

    // The answer arrives after the window was closed.
    player.Server().SetHostility({.delayMs = 1500});
    player.Fill("MessageInputField", "Late");
    // The window closes within the delay of 1.5 seconds, so the preview has to take the answer
    // without it.
    player.PressBack();
    player.WaitUntil([&] { return PreviewLines(player).back() == "You: Late"; }, "the late post");
}

TEST(ChatWindow, ABannedPlayerIsToldAndCannotWrite)
{
    ChatPlayer player;
    // Four refusals, one for each room that is subscribed to at login.
    player.Server().FailNext("/channel/subscribe", ChatRefusal(403), 4);
    player.StartInMenu();
    player.Tap("Extras/Chat");
    player.WaitFor("ID_CHAT_FORBIDDEN_MESSAGE");
    player.Picture("chat-banned");
    player.Tap("InputLayer");
    EXPECT_FALSE(player.Sees("Welcome"));
    EXPECT_FALSE(player.Sees("InputView"));
}

TEST(ChatWindow, ARoomThatFailedIsTriedAgainAndALateBanIsTold)
{
    ChatPlayer player;
    // Refuses the four subscriptions of the login, the one on entering the room, and its first retry.
    player.Server().FailNext("/channel/subscribe", ChatRefusal(400), 6);
    player.OpenChat();
    player.WaitFor("ID_LIST_FAILED");
    player.Picture("chat-failed");
    player.Tap("ID_LIST_RETRY");
    // The first retry uses up the sixth refusal. Its answer must be back before the second retry,
    // which succeeds and brings the history.
    player.Wait(1);
    player.Tap("ID_LIST_RETRY");
    player.WaitFor("That's what you said an hour ago.");

    // The login's subscription to this room failed too, so entering it sends a new one, and that
    // is the request refused here.
    player.Server().FailNext("/channel/subscribe", ChatRefusal(403));
    player.EnterRoom("ID_CHAT_ROOM_SEEKERS");
    player.WaitFor("ID_CHAT_FORBIDDEN_MESSAGE");
    EXPECT_FALSE(player.Sees("InputView"));
}

TEST(ChatWindow, AChatThatIsSwitchedOffHasNeitherPreviewNorWindow)
{
    ChatPlayer player(Journeys::WithTables([](auto& tables) {
        // The row is removed and not set to a value: a chat without this constant counts as
        // switched off.
        std::erase_if(tables.constants.items, [](const auto& row) { return row.id == "chat_enable"; });
    }));
    player.StartInMenu();
    EXPECT_FALSE(player.Sees("ChatPreview/Line1"));
    // The button stays in the menu, but leads to a message in place of the window.
    player.Tap("Extras/Chat");
    player.WaitFor("ID_CHAT_DISABLE_MESSAGE");
}

TEST(ChatWindow, FitsEveryLanguageAndShape)
{
    // Each language comes in both shapes: look / 2 picks the language and look % 2 the shape, so
    // look 3 is German and wide. Language and screen are options of the player, hence a new one
    // for each look.
    for (int look = 0; look < 6; ++look) {
        const std::string language = std::array{"en", "de", "ru"}[look / 2];
        const bool isWide = look % 2;
        ChatPlayer player({.language = language, .screen = isWide ? glm::ivec2(540, 720) : glm::ivec2(420, 980)});
        const auto picture = [&](const char* what) {
            player.Picture(fmt::format("chat-{}-{}-{}", what, language, isWide ? "wide" : "tall"));
        };
        player.Enlist();
        const auto other = player.MeetIn("glade", "WWWWWWWWWWWWWWW#17");
        // Both messages are sent before the menu opens, so the first picture shows a phrase and a
        // text that is too long for its line.
        Say(*other, "glade", "", {{"type", Quib::DataType::PHRASE}, {"phrase_id", "well_played"}});
        Say(*other, "glade", "A message that is far too long for the one line that the hub has for it 🌙");
        player.StartInMenu();
        picture("preview");
        // The steps of OpenChat are written out, because it would close the welcome note before
        // its picture is taken.
        player.Tap("Extras/Chat");
        picture("welcome");
        player.Tap("InputLayer");
        player.Tap("StickerButton");
        player.Tap("ID_STICKERS_HEROES");
        picture("stickers");
        player.Tap("RecentButton");
        picture("recent");
        player.Tap("ChannelsButton");
        picture("rooms");
        player.Tap("ID_CHAT_ROOM_NOTICES");
        picture("notices");
    }
}
