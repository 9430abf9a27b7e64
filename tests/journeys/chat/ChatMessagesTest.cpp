// The cells of the channel chat in its window. A fake service delivers the messages, since the server would alter or
// refuse some.

#include "../../chat/FakeChatProvider.h"
#include "ChatJourney.h"
#include "chat/QuibManager.h"
#include "chat/kit/messages/QuibMessagesView.h"

namespace {

// The fake chat is the first base, so it is constructed before the player and destroyed after
// them. The constructor leaves the player in a guild with the chat open. Tests then hand messages
// to Hear, which completes them, delivers them through the fake and returns the last cell.
struct ChannelReader : Quib::Testing::FakeChat, Journeys::ChatPlayer
{
    explicit ChannelReader(Journeys::PlayerOptions options = {}) : ChatPlayer(std::move(options))
    {
        Enlist();
        OpenChat();
    }

    Quib::UI::QuibMessagesView& List() { return *WaitFor("MessagesView").Get<Quib::UI::QuibMessagesView>(); }
    static std::string Me() { return Quib::ChatService::Instance().CurrentSession().userId; }
    static std::string Moderator() { return Krel::QuibManager::Instance().ChatRoomsDataList().front().moderatorIds; }

    // Remembers the room as well as showing it, because Completed addresses messages to `channel`.
    // Otherwise later messages would still go to the former room.
    void Show(std::string channelId)
    {
        channel = std::move(channelId);
        List().SetChannel(channel);
    }

    // Fills in what a test leaves out: the next id, the current room and the time in milliseconds.
    // A missing sender id falls back to the nickname, so different nicknames count as different
    // users. With daysAgo 1 the time lies 86,400,000 ms back.
    Quib::Message Completed(Quib::Message message, double daysAgo = 0)
    {
        message.id = (*this)->nextId++;
        message.from = message.from.empty() ? message.nick : message.from;
        message.to = channel;
        message.created = static_cast<int64_t>((Clock().UtcTime() - daysAgo * 86'400) * 1000);
        return message;
    }

    // Lets the window receive the message, and returns the cell that shows it.
    Engine::SceneObject& Hear(Quib::Message message, double daysAgo = 0)
    {
        (*this)->Hear(Completed(std::move(message), daysAgo));
        Wait(0.1);
        // Takes the last item, so a message must be the newest in its list for its own cell to
        // come back.
        return *List().Object().GetBelow<Tzor::Trevane::UI::CustomScrollRect>()->ItemAt(List().GetItemCount() - 1);
    }

    std::string SenderShownFor(Quib::Message message)
    {
        return Hear(std::move(message)).Find("Sender/NickLabel")->Get<Engine::Label>()->ShownText();
    }

    std::string channel = "glade";
};

class ChatCells : public testing::TestWithParam<std::string>
{
};

} // namespace

TEST_P(ChatCells, ShowEveryKindOfMessage)
{
    using enum Quib::UI::Model::QuibChatCellDeliveryState;
    const std::string language = GetParam();
    ChannelReader player({.language = language});
    const Quib::MessageData sticker{{"type", "quib_predefine_sticker"}, {"sticker_id", "sticker_owl"}};
    player.Picture("chat-cells-empty-" + language);

    player.Hear({.nick = "Fern#12", .body = "Has anybody seen the moths? \U0001F98B"}, 9);
    player.Hear({.from = player.Moderator(), .nick = "Old Moss", .body = "By the pond, after dusk [1f319]"}, 3);
    player.Hear({.nick = "WWWWWWWWWWWWWWWW", .body = "Ich nehme den Dornenwächter mit, und dazu zwei Hagelschauer."},
                1);
    player.Hear({.nick = "Светлячок", .data = sticker});
    // The thumb is followed by a skin tone: two code points that form one visible sign.
    player.Hear({.from = player.Me(), .body = "Then let us meet there, and bring the lanterns \U0001F44D\U0001F3FD"});
    // These two enter the list as finished models, past the service, which lets the test choose
    // their delivery state. The state's number serves as clientId, so the two differ.
    for (const auto state : {SENT, PENDING})
        player.List().AddAction(Quib::UI::Model::QuibMessageCellModel(
            player.Completed({.from = player.Me(), .body = "ok", .data = {{"clientId", std::to_string(int(state))}}}),
            state));
    player.Picture("chat-cells-" + language);

    player.List().showMessageTranslation = true;
    player.Show(Krel::QuibManager::Instance().GuildChannel()->id);
    // The rank's first letter keeps the four nicknames apart (L, C, E, M) and so, through
    // Completed, the four senders.
    for (const char* rank : {"LEADER", "CO_LEADER", "ELDER", "MEMBER"})
        player.Hear({.nick = std::string("Bramblewhisker_") + rank[0],
                     .body = "Bonsoir tout le monde, qui veut des cartes ce soir ?",
                     .data = {{"guildUserStatus", rank}},
                     .translations = {{"en", "Good evening"}, {"de", "Guten Abend"}, {"ru", "Добрый вечер"}}});
    player.Hear({.from = player.Me(), .data = sticker});
    player.Hear({.nick = "Fern", .data = {{"type", "quib_predefine_phrase"}, {"phrase_id", "hello"}}});
    player.Tap("TranslateToggleNode");
    player.Tap("NickLabel");
    player.WaitFor("user_report");
    player.Picture("chat-cells-menu-" + language);
    // Opening the list of rooms must also close the nickname's menu.
    player.Tap("ChannelsButton");
    EXPECT_FALSE(player.Sees("user_report"));
    player.PressBack();

    // Makes the list long enough to be dragged away from its end.
    for (int i = 0; i < 8; ++i)
        player.Hear({.nick = "Fern", .body = "More"});
    player.Drag("MessagesView/ScrollRect", {0, -100});
    // Goes to the fake directly, as no cell is needed back: the reader is among older messages,
    // and the indicator must announce the new one.
    player->Hear(player.Completed({.nick = "Fern", .body = "Down here"}));
    player.WaitFor("ScrollIndicator");
    player.List().Object().GetBelow<Quib::UI::QuibSpinnerComponent>(Engine::Search::ALL)->ShowSpinner();
    player.Picture("chat-cells-reading-back-" + language);
    player.Tap("ScrollIndicator");
    player.WaitFor("Down here");
}
// The language becomes the suffix of the test's name, as in
// In/ChatCells.ShowEveryKindOfMessage/de.
INSTANTIATE_TEST_SUITE_P(In, ChatCells, testing::Values("en", "de", "ru"), [](const auto& info) { return info.param; });

TEST(ChatMessages, NoTextOfAnotherPlayerHarmsTheScreen)
{
    ChannelReader player;
    const std::string markup = R"(<size=200><color=red>big<br><sprite="currency" index=0></color></size>)";
    std::string tower = "Z", lines, wide;
    for (int i = 0; i < 3000; ++i) {
        tower += "\u0301";
        lines += "a\n";
        wide += "\u2014\u01C4";
    }

    // Each pair is a nickname and a body. The literals with "Fern" are split after the escape
    // because F and e are hex digits, which the escape would otherwise swallow.
    const std::vector<std::pair<std::string, std::string>> namesAndTexts = {
        {std::string(10'000, 'W'), std::string(10'000, 'W')},
        {wide, wide},
        {"two\nlines", lines},
        {"</color><size=99>Big", markup},
        {"bad\xFF\xC3", "broken \xF0\x9F \xED\xA0\x80 \xC0\xAF bytes"},
        {"שלום", "مرحبا بكم في الغابة، who plays? שלום לכולם 123"},
        {"\xE2\x80\xAE"
         "Fern\xE2\x80\xAC",
         "\xE2\x80\xAE"
         "turned around\xE2\x80\xAC"},
        {tower, tower},
        {"{0} {}", "{0} %s %n"},
        {"", ""},
    };
    for (const auto& [nick, body] : namesAndTexts) {
        // Twenty bytes are enough to tell the entries apart in a failure without printing 10,000
        // letters.
        SCOPED_TRACE(nick.substr(0, 20));
        // The fixed sender id keeps Completed from using the nickname as the id, which would be
        // empty for the last entry.
        Engine::SceneObject& cell = player.Hear({.from = "u1", .nick = nick, .body = body});
        EXPECT_LT(Engine::RectTransform::Of(cell).Size().y, player.List().GetRect().Size().y * 0.7f);
        for (Engine::Label* label : cell.GetAllBelow<Engine::Label>()) {
            // The label's box is converted to the cell's coordinates. Only its left and right
            // edges are compared here.
            const Engine::Rect box = label->GetRect().RectIn(cell), room = Engine::RectTransform::Of(cell).LocalRect();
            EXPECT_TRUE(label->Fits() && box.x >= room.x && box.Max().x <= room.Max().x) << label->Object().name;
            // Markup that took effect would show up as a span of another size, such as 200, or as
            // one with a sprite sheet.
            for (const Engine::TextSpan& span : label->Arranged().Text().spans)
                EXPECT_TRUE(span.size == label->FontSize() && span.spriteSheet.empty()) << label->Object().name;
        }
        if (body == wide)
            player.Picture("chat-hostile-long");
    }
    EXPECT_TRUE(player.Sees(markup));
    player.Picture("chat-hostile");
}

// A role may follow from the sender's id or from the room, but not from the message's data alone.
// The same claims are therefore made in an open room, in the guild's room and in the support room.
TEST(ChatMessages, DataGivesNobodyAnUnearnedRole)
{
    ChannelReader player;
    const auto claiming = [](std::string key, std::string value, std::string from = "u1") {
        return Quib::Message{.from = from, .nick = "Fern#1", .body = "hi", .data = {{key, value}}};
    };
    EXPECT_EQ(player.SenderShownFor(claiming("type", "professor")), "Fern");
    EXPECT_EQ(player.SenderShownFor(claiming("guildUserStatus", "LEADER")), "Fern");
    // Three pairs under three types make nine messages, and none may change the name shown.
    for (const auto& [key, value] : {std::pair("sticker_id", "../../theme"), {"phrase_id", "none"}, {"odd", "<br>"}})
        for (const char* type : {"quib_predefine_sticker", "quib_predefine_phrase", "other"})
            EXPECT_EQ(player.SenderShownFor({.nick = "Fern", .data = {{"type", type}, {key, value}}}), "Fern");
    player.Picture("chat-forged");

    // The data is blank here, so the role can only come from the sender's id.
    EXPECT_EQ(player.SenderShownFor(claiming("", "", player.Moderator())), "Fern    Moderator");
    player.Tap("Fern    Moderator");
    player.Wait(0.3);
    EXPECT_FALSE(player.Sees("user_profile"));

    // In the guild's room a known rank is shown, while an invented one is dropped and not printed.
    player.Show(Krel::QuibManager::Instance().GuildChannel()->id);
    EXPECT_EQ(player.SenderShownFor(claiming("guildUserStatus", "ELDER")), "Fern    Elder");
    EXPECT_EQ(player.SenderShownFor(claiming("guildUserStatus", "<size=99>King")), "Fern");

    // The room's id is built from the player's own id. Only here does the type "professor" replace
    // the name.
    player.Show("support_" + player.Me());
    EXPECT_EQ(player.SenderShownFor(claiming("type", "professor", player.Me())), "Grandfather Moss");
    player.Picture("chat-cells-reply");
}
