/*
 * Drives the message list as a player and the chat service would. Messages come from the fake
 * service through Hear(), or as the player's own posts through AddAction(), and the list turns
 * them into rows with date headers. The tests read the rows back from the model with Rows() and
 * from the screen with Last() and Sees(). Show() has to come first, as it opens the chat and picks
 * the channel. After a change the scene must step before the screen is read.
 */
#include "KitScene.h"
#include "chat/kit/messages/QuibMessageCells.h"
#include "support/Allocations.h"

namespace {

using Quib::Message;
using Quib::UI::Model::QuibMessageCellModel;
using testing::ElementsAre;
using enum Quib::UI::Model::QuibChatCellDeliveryState;

struct MessageList : KitScene
{
    Tzor::Trevane::UI::CustomScrollRect& list = *top.GetBelow<Tzor::Trevane::UI::CustomScrollRect>();

    // Messages get the same time, noon on 20 May, so they stand below a single header unless a
    // test changes `created`.
    static Message Said(int64_t id, std::string body, std::string from = "u1", Quib::MessageData data = {})
    {
        return {.id = id,
                .from = from,
                .nick = "Fern#12",
                .to = "glade",
                .body = body,
                .data = data,
                .created = LocalMs(20, 12)};
    }

    // Adds `count` messages with ids from 101, and shows the channel.
    void Show(int count = 0)
    {
        // The history must be there before the chat opens, because the view loads it from the
        // service.
        for (int i = 1; i <= count; ++i)
            chat->history["glade"].push_back(Said(100 + i, "hello"));
        chat.Open("me", {"glade", "pond"});
        view.SetChannel("glade");
        Step(2);
    }

    void Hear(const Message& message)
    {
        chat->Hear(message);
        Step(2);
    }

    // The rows in their order: the bodies of messages, and "-" for a header.
    std::string Rows() const
    {
        std::string text;
        for (int i = 0; i < view.GetItemCount(); ++i)
            text += (view.GetItemType(i) == view.DATE_HEADER ? "-" : view.Rows().At(i)->body) + " ";
        return text;
    }

    // The list keeps objects only for rows near the visible part, so it must be at its end when
    // this is called.
    Engine::SceneObject& Last(std::string_view part) { return Named(*list.ItemAt(view.GetItemCount() - 1), part); }
    std::string LastText() { return Last("MessageLabel").Get<Engine::Label>()->ShownText(); }
    bool Sees(std::string_view name) const { return Named(top, name).IsActive(); }

    // Drags the list downwards by so many canvas units. With `flick` the list still moves when the finger lifts.
    void Pull(float way, bool flick = false)
    {
        // `way` is in canvas units but touches are in pixels. With a scale of 2, Pull(200) first
        // moves 30 pixels to get the drag going, then 400 more.
        const float scale = Engine::Canvas::RootOf(top)->ScaleFactor();
        const glm::vec2 press = PixelOf(list.Object()) + glm::vec2(130 * scale, 0);
        const glm::vec2 start = press - glm::vec2(0, std::copysign(30, way)), end = start - glm::vec2(0, way * scale);
        Touch(Engine::InputEvent::POINTER_DOWN, press);
        for (const float part : {0.f, 0.f, 0.5f, 1.f})
            Touch(Engine::InputEvent::POINTER_MOVE, glm::mix(start, end, part));
        // Holding the finger still for 30 steps lets the speed die down, so that the list stays
        // where the finger leaves it.
        Step(flick ? 0 : 30);
        Touch(Engine::InputEvent::POINTER_UP, end);
    }

    void PullAtTheTop()
    {
        list.GoToFirstScrollItem();
        Pull(200);
    }
};

} // namespace

TEST_F(MessageList, BeginsEachLaterDayWithAHeaderAndKeepsToItsChannel)
{
    Show();
    EXPECT_TRUE(Sees("Empty"));
    int64_t id = 0;
    // The times fall on 3 May twice, then 4 May, then 2 May. The last is earlier than the row
    // before it, so it gets no header and stays in the order of arrival.
    for (const int64_t time : {LocalMs(3, 0, 10), LocalMs(3, 23, 50), LocalMs(4, 0, 10), LocalMs(2, 12)}) {
        Message message = Said(id + 1, std::to_string(id + 1));
        message.created = time;
        Hear(message);
        ++id;
    }
    Hear({.id = 9, .from = "u1", .to = "pond", .body = "elsewhere"});
    EXPECT_EQ(Rows(), "- 1 2 - 3 4 ");
    EXPECT_FALSE(Sees("Empty"));

    view.SetChannel("pond");
    EXPECT_EQ(Rows(), "- elsewhere ");
    // A channel that doesn't exist empties the list, the header included.
    view.SetChannel("unknown");
    EXPECT_EQ(list.ItemCount(), 0);
}

TEST_F(MessageList, AnOwnPostIsOneRowInWhateverOrderItsAnswersCome)
{
    Show();
    const auto marks = [&] {
        return std::array{Last("SentStatusImage").IsActive(), Last("DeliveryStatusImage").IsActive()};
    };
    // Until the service answers, a post has the same number as its id and its clientId. The
    // service's copy has an id of its own, and finds the row by the clientId.
    const auto post = [&](int64_t time, std::string body, auto state) {
        view.AddAction(QuibMessageCellModel(Said(time, body, "me", {{"clientId", std::to_string(time)}}), state));
        Step();
    };
    post(5000, "darn", PENDING);
    EXPECT_THAT(marks(), ElementsAre(false, false));
    post(5000, "darn", SENT);
    EXPECT_THAT(marks(), ElementsAre(true, false));
    Hear(Said(7, "****", "me", {{"clientId", "5000"}}));
    EXPECT_THAT(marks(), ElementsAre(false, true));
    // Row 0 is the header. The row has taken over the service's id.
    EXPECT_EQ(view.Rows().At(1)->id, 7);

    post(6000, "drat", PENDING);
    // Here the service's copy overtakes the answer to the post. The late SENT must not take the
    // delivery mark back.
    Hear(Said(8, "***", "me", {{"clientId", "6000"}}));
    post(6000, "drat", SENT);
    EXPECT_THAT(marks(), ElementsAre(false, true));
    // Even after the list is built anew, a late answer must not bring "drat" back as a second row.
    view.LoadChat(true);
    post(6000, "drat", SENT);
    EXPECT_EQ(Rows(), "- **** *** ");
}

TEST_F(MessageList, NoClientIdReplacesAnotherRow)
{
    Show();
    view.AddAction(QuibMessageCellModel(Said(5000, "mine", "me", {{"clientId", "5000"}})));
    int64_t id = 0;
    // The claims come from another player: the number of the player's own row twice, the id of an
    // earlier message, zero, a number with a tail, one too large for 64 bits, and nothing. Each
    // message must still get its own row.
    for (const char* claimed : {"5000", "5000", "1", "0", "5000x", "99999999999999999999999", ""}) {
        ++id;
        Hear(Said(id, std::to_string(id), "u1", {{"clientId", claimed}}));
    }
    // A real id may equal the temporary number of an unsent post, and that isn't a match either.
    Hear(Said(5000, "8"));
    EXPECT_EQ(Rows(), "- mine 1 2 3 4 5 6 7 8 ");
    // Row 6 is message 5, after the header and "mine". Its claim "5000x" is refused as a whole and
    // not read as 5000.
    EXPECT_EQ(view.Rows().At(6)->alternateId, 0);
}

TEST_F(MessageList, FollowsEditsAndDeletions)
{
    Show();
    const Message first = Said(1, "first", "u1", {{"clientId", "5"}});
    Hear(first);
    Hear(Said(2, "second"));
    chat->Later([&](auto& events) { events.OnUpdated(Said(2, "edited")); });
    chat->Later([&](auto& events) { events.OnDeleted(first); });
    Step(2);
    EXPECT_EQ(Rows(), "- edited ");
    EXPECT_EQ(LastText(), "edited");
    // A deleted message leaves no trace that would block its id or clientId, so it can arrive
    // again, as the newest row.
    Hear(first);
    EXPECT_EQ(Rows(), "- edited first ");
}

TEST_F(MessageList, FollowsNewMessagesUnlessThePlayerReadsOlderOnes)
{
    Show(40);
    // So small a distance still counts as the end, and the list follows the next message. The 100
    // units further down don't.
    Pull(15);
    Hear(Said(200, "near"));
    EXPECT_TRUE(list.IsAtEnd());
    EXPECT_FALSE(Sees("ScrollIndicator"));

    Pull(100);
    // Index and offset together fix the place: the index alone would miss a shift within a row.
    const std::pair place(list.FirstVisibleIndex(), std::round(list.FirstVisibleOffset()));
    Hear(Said(201, "far"));
    EXPECT_EQ(std::pair(list.FirstVisibleIndex(), std::round(list.FirstVisibleOffset())), place);
    Tap(Named(top, "ScrollIndicator"));
    Step();
    EXPECT_EQ(LastText(), "far");
    EXPECT_FALSE(Sees("ScrollIndicator"));

    // The mouse wheel scrolls away from the end, and a flick returns to it.
    Engine::Input::Feed({.kind = Engine::InputEvent::WHEEL, .position = PixelOf(list.Object()), .wheel = {0, 3}});
    Step(2);
    Hear(Said(202, "wheel"));
    EXPECT_TRUE(Sees("ScrollIndicator"));
    Pull(-100, true);
    // The finger has lifted while the list still moves, so it needs these steps to roll to its
    // end.
    Step(100);
    EXPECT_FALSE(Sees("ScrollIndicator"));
}

TEST_F(MessageList, APullLoadsOlderMessagesAndLeavesNoSpinner)
{
    Show(60);
    PullAtTheTop();
    Settle();
    // The first load brings 50 of the 60 messages, 111 to 160, and the header makes 51 rows.
    EXPECT_EQ(view.GetItemCount(), 51) << "it isn't enabled";

    view.enableHistoryFetch = true;
    const float placeOfOldest = PixelOf(*list.ItemAt(1)).y;
    for (const bool fails : {true, false}) {
        chat->refusals.clear();
        if (fails)
            chat->refusals["query glade"] = "busy";
        list.onPullToRefresh.Call();
        // A second pull during a load must not ask again, so two rounds make two queries.
        list.onPullToRefresh.Call();
        EXPECT_TRUE(Sees("Spinner"));
        Step(2);
        EXPECT_FALSE(Sees("Spinner"));
        // A failure leaves the rows alone and allows another try, which brings the missing 10.
        EXPECT_EQ(view.GetItemCount(), fails ? 51 : 61);
    }
    EXPECT_EQ(std::ranges::count(chat->calls, "query glade <111"), 2);

    // The message that was being read stays where it was, even when a new one arrives.
    Settle();
    Hear(Said(200, "new"));
    // Ten older messages now stand before the row that was at index 1, so it is at 11.
    ASSERT_TRUE(list.ItemAt(11));
    EXPECT_NEAR(PixelOf(*list.ItemAt(11)).y, placeOfOldest, 1);
    EXPECT_TRUE(Sees("ScrollIndicator"));

    PullAtTheTop();
    Settle();
    // The next query starts from the oldest message that is loaded now, 101 instead of 111.
    EXPECT_EQ(chat->calls.back(), "query glade <101");

    // A channel that only has the player's unsent message doesn't ask for older ones.
    view.SetChannel("pond");
    // The post's 5000 is a temporary number and no place in the service's history, so there is
    // nothing to ask from.
    view.AddAction(QuibMessageCellModel({.id = 5000, .from = "me", .to = "pond", .body = "hi"}));
    list.onPullToRefresh.Call();
    EXPECT_FALSE(Sees("Spinner"));
}

TEST_F(MessageList, AChannelThatFailedCanBeTriedAgain)
{
    // Subscribing and loading the history can each fail, and both must end in the same view with a
    // way to retry.
    for (const char* failing : {"subscribe glade", "query glade"}) {
        chat->history.clear();
        chat->refusals[failing] = "busy";
        Show(1);
        Step(2);
        EXPECT_TRUE(Sees("Failed")) << failing;
        EXPECT_FALSE(Sees("Empty"));
        chat->refusals.clear();
        // The refusals are lifted first. The retry shows that it waits at once, and its answer
        // takes some steps.
        view.OnRetry();
        EXPECT_TRUE(Sees("Waiting"));
        Step(3);
        EXPECT_EQ(Rows(), "- hello ");
        EXPECT_FALSE(Sees("Waiting") || Sees("Failed"));
    }
}

TEST_F(MessageList, TranslatesOthersMessagesOnRequest)
{
    Message message = Said(1, "hallo");
    message.translations = {{"fr", "salut"}, {"en", "hello"}};
    Show();
    Hear(message);
    EXPECT_FALSE(Last("TranslateToggleNode").IsActive());

    view.Setup(false, true);
    // Rows that are already shown don't change by the setup alone; this has them drawn again.
    view.isDirty = true;
    Step();
    // Rows start out translated, into "en" here although "fr" comes first. Each tap switches, so
    // the round in the middle sees the original.
    for (const bool isTranslated : {true, false, true}) {
        EXPECT_EQ(LastText(), isTranslated ? "hello" : "hallo");
        EXPECT_EQ(Last("TranslateImage").IsActive(), isTranslated);
        EXPECT_EQ(Last("OrignalImage").IsActive(), !isTranslated);
        Tap(Last("TranslateToggleNode"));
    }
}

TEST_F(MessageList, DataWithoutATextShowsItsOwnViewWhichNoLaterRowInherits)
{
    struct Source : Engine::Tracked, Quib::UI::IQuibCustomMessageCellViewDataSource
    {
        Engine::RectTransform* GetCustomMessageCellViewNode(const Message& message) override
        {
            if (message.Value("type") != "sticker")
                return nullptr;
            // Each call makes a new object, which the row takes in below its CustomNode.
            return &Engine::World::Instance().Create("Sticker").Add<Engine::RectTransform>();
        }
    } source;
    view.SetCustomDataSource(&source);
    Show();

    // The rounds alternate between rows with and without a view of their own, so a view left over
    // from the round before would be counted. Words win over the sticker: the last row shows its
    // text alone.
    for (const auto& [body, type, views] : std::vector<std::tuple<std::string, std::string, int>>{
             {"", "sticker", 1}, {"", "odd", 0}, {"", "sticker", 1}, {"words", "sticker", 0}}) {
        view.Reset();
        view.SetChannel("glade");
        view.AddAction(QuibMessageCellModel(Said(1, body, "u1", {{"type", type}})));
        Step();
        EXPECT_EQ(Last("CustomNode").ChildCount(), views) << type;
        EXPECT_EQ(Last("MessageLabel").IsActive(), !body.empty());
        EXPECT_EQ(Last("Bubble").IsActive(), !body.empty());
    }
}

TEST_F(MessageList, ANameOpensTheMenuBelowItAndATouchElsewhereClosesIt)
{
    view.onUserNameClick.Add({&view, [this](const QuibMessageCellModel& row, Quib::UI::QuibTooltipComponent& menu) {
                                  // The label shows "Fern" but the listener gets the whole nick,
                                  // "Fern#12".
                                  calls.push_back(row.nick);
                                  menu.SetupMenu({{"user_profile", "Profile"}}, {});
                              }});
    Show(1);
    EXPECT_EQ(Last("NickLabel").Get<Engine::Label>()->ShownText(), "Fern");
    Tap(Last("NickLabel"));
    Settle();
    EXPECT_THAT(calls, ElementsAre("Fern#12"));
    EXPECT_TRUE(Sees("OptionsMenu"));
    EXPECT_NEAR(list.ItemAt(1)->ToLocal(Named(top, "OptionsMenu").WorldPosition()).y, -22, 0.1);
    Tap(list.Object());
    EXPECT_FALSE(Sees("OptionsMenu"));

    // For a name at the foot of the list, the menu opens above it.
    for (int id = 200; id < 220; ++id)
        Hear(Said(id, "hello"));
    // Twenty more messages have moved the list on, so this name is at its foot, with no room
    // below. The lower edge of the menu then meets the upper edge of the name.
    Tap(Last("NickLabel"));
    Settle();
    const auto boxOf = [&](Engine::SceneObject& object) { return Engine::RectTransform::Of(object).RectIn(top); };
    EXPECT_NEAR(boxOf(Named(top, "OptionsMenu")).y, boxOf(Last("NickLabel")).Max().y, 3);
}

TEST_F(MessageList, ANewMessageTakesNoMoreWorkInALongChat)
{
    Show(20);
    int64_t id = 200;
    const auto allocationsOfOne = [&] {
        // The first message isn't counted, so that what is set up just once doesn't blur the
        // comparison.
        Hear(Said(++id, "hello"));
        const int64_t before = AllocationCount();
        Hear(Said(++id, "hello"));
        return AllocationCount() - before;
    };
    const int64_t inShort = allocationsOfOne();
    while (view.GetItemCount() < 500)
        chat->Hear(Said(++id, "hello")), chat.Settle();
    // A cost that grows with the chat would show here, as there are now some 500 rows instead of
    // about 20. The 10 leave room for chance differences.
    EXPECT_LE(allocationsOfOne(), inShort + 10);
    // Objects are reused for the rows that come into view, so their number doesn't follow the
    // length of the chat.
    EXPECT_LE(list.ItemParent()->ChildCount(), 12);
}
