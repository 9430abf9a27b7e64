/*
 * Exercises the helpers and widgets that the chat's views are built from: dates, texts, the
 * connection banner, the input field, the menu, the column layout and the gradient. The tests
 * share the scene of KitScene, with its fake chat and its clock. Most of them change a widget or
 * touch it, let the scene run with Step() or Settle() where layout or messages need that, and then
 * read what is shown. Two small classes are registered here to look into what a view is told and
 * what a gradient draws.
 */
#include "KitScene.h"
#include "chat/kit/LocalizationService.h"
#include "chat/kit/MessageTimes.h"
#include "chat/kit/text/InputFieldWithEmoji.h"
#include "chat/kit/text/TextWithEmoji.h"
#include "chat/kit/widgets/CustomLayoutGroup.h"
#include "chat/kit/widgets/Gradient.h"
#include "engine/scene/ComponentClass.h"

using namespace Quib::UI;
using testing::ElementsAre;

using ChatKit = KitScene;

TEST_F(ChatKit, TellsAMessagesDayAsBrieflyAsItCan)
{
    // The clock takes seconds and messages carry milliseconds. Both come from the device's local
    // time, so the expected texts hold in any time zone.
    clock.SetUtcTime(LocalMs(20, 18) / 1000);
    const auto text = [](int64_t time, bool todaysTime = false, bool fullDate = false) {
        return Utils::GetFormattedTimeForUnixTimeStamp(time, todaysTime, fullDate);
    };
    EXPECT_EQ(text(LocalMs(20, 15, 5), true), "3:05 PM");
    EXPECT_EQ(text(LocalMs(20, 0)), "Today");
    // Calendar days count, not hours: this was 18 hours and a minute ago, yet it is yesterday.
    EXPECT_EQ(text(LocalMs(19, 23, 59)), "Yesterday");
    EXPECT_EQ(text(LocalMs(16, 12)), "Sunday");
    // 13 May was a Thursday like the 20th, so the bare weekday would be ambiguous.
    EXPECT_EQ(text(LocalMs(13, 19), false, true), "Thu, 13 May"); // an hour less than a week ago
    EXPECT_EQ(text(LocalMs(3, 12)), "Mon, 03 May");
    EXPECT_EQ(text(LocalMs(3, 12), false, true), "3/05/2021");
    // mktime() accepts days outside the month: 365 days before 3 May 2021 is 3 May 2020.
    EXPECT_EQ(text(LocalMs(3 - 365, 12)), "03 May 2020");
    // No calendar reaches these times. The text is free, but there must be one.
    EXPECT_NE(text(INT64_MAX), "");
    EXPECT_NE(text(INT64_MIN), "");

    clock.SetUtcTime(LocalMs(32, 18) / 1000); // 1 June
    EXPECT_EQ(text(LocalMs(31, 12)), "Yesterday");
    EXPECT_EQ(text(LocalMs(25, 19)), "Tue, 25 May");
}

TEST_F(ChatKit, HasItsOwnTextsInEnglishAndWritesDataInOrder)
{
    LocalizationService texts;
    EXPECT_EQ(texts["Channels_Title"], "Channels");
    EXPECT_EQ(texts["Nothing"], "Nothing");
    texts.SetLanguage("xx");
    // A language without texts gives the key itself, like an unknown key in English.
    EXPECT_EQ(texts["Channels_Title"], "Channels_Title");

    const Quib::MessageData data{{"type", "a"}, {"clientId", "17"}, {"id", "b"}};
    // The order is that of writing, not of the alphabet, and the named key is left out.
    EXPECT_EQ(Utils::GetDictionaryToString(data, "clientId"), "type: a, id: b, ");
}

namespace {

struct ConnectionWatcher : QuibBaseComponent
{
    std::vector<bool> states;
    void OnConnectionStateChange(bool isConnected) override { states.push_back(isConnected); }
};
// The template below names the class by its type_name, which needs this registration.
const Engine::ComponentClasses<ConnectionWatcher> watcherClasses;

} // namespace

TEST_F(ChatKit, AViewShowsItsBannerWhileTheChatIsDownAlsoIfItOpensThen)
{
    const Engine::Template pattern(Json::ParseText(R"({
        "components": [{"type_name": "ConnectionWatcher", "connectionNode": "Banner"}],
        "children": [{"name": "Banner", "active": false}]})"));
    Engine::SceneObject& object = pattern.Instantiate();
    // The banner is inactive in the template and the chat isn't open yet, so the view itself has
    // switched it on.
    EXPECT_TRUE(object.Find("Banner")->IsActive());

    chat.Open("me", {});
    EXPECT_FALSE(object.Find("Banner")->IsActive());
    chat->SetConnected(false);
    chat.Settle();
    EXPECT_TRUE(object.Find("Banner")->IsActive());

    // An inactive view isn't told of the connection that returns next, so its record ends with the
    // loss. The state at its start isn't reported either, or the record would begin with false.
    object.SetActive(false);
    chat->SetConnected(true);
    chat.Settle();
    EXPECT_THAT(object.Get<ConnectionWatcher>()->states, ElementsAre(true, false));
}

TEST_F(ChatKit, TheFieldShowsNamesAsEmojiOnlyWhileNobodyTypes)
{
    auto& field = *top.GetBelow<InputFieldWithEmoji>();
    const auto& label = *field.Object().GetBelow<TextWithEmoji>();
    field.onDone.Add({&field, Note("done")});

    Tap(field.Object());
    Type("<b>[1f600]");
    EXPECT_EQ(label.ShownText(), "<b>[1f600]");
    Hit(Engine::Key::ENTER);
    // Only the label changes when typing ends; Text() keeps the name. The "<b>" is shown as typed
    // and doesn't act as markup.
    EXPECT_EQ(label.ShownText(), "<b>\U0001F600");
    EXPECT_EQ(field.Text(), "<b>[1f600]");

    Tap(field.Object());
    EXPECT_EQ(label.ShownText(), "<b>[1f600]");
    // Leaving with Escape doesn't count as done, so ENTER's call remains the only one.
    Hit(Engine::Key::ESCAPE);
    field.ResetText();
    EXPECT_EQ(label.ShownText(), "");
    EXPECT_THAT(calls, ElementsAre("done"));
}

TEST_F(ChatKit, AMenuReplacesItsItemsStaysInViewAndGoesAfterAChoice)
{
    // The menu is hidden at first, so the search must include inactive objects.
    auto& menu = *top.GetBelow<QuibTooltipComponent>(Engine::Search::ALL);
    menu.SetupMenu({{"old", "Old"}}, [this](const std::string&) { calls.push_back("old"); });
    // This pushes the menu past the lower right corner. Settling must bring its right and lower
    // edges back to those of the view.
    menu.GetRect().SetAnchoredPosition({500, -500});
    menu.SetupMenu({{"first", "First"}, {"second", "Second"}}, [&](const std::string& id) {
        calls.push_back(id);
        // The menu closes after the callback, not before it.
        EXPECT_TRUE(menu.IsActive());
    });
    Settle();
    EXPECT_EQ(menu.Object().GetAllBelow<QuibTooltipItem>().size(), 2u);
    const Engine::Rect box = menu.GetRect().RectIn(view.Object()), room = view.GetRect().LocalRect();
    EXPECT_NEAR(box.Max().x, room.Max().x, 0.1);
    EXPECT_NEAR(box.Min().y, room.Min().y, 0.1);

    Tap(Named(top, "second"));
    EXPECT_THAT(calls, ElementsAre("second"));
    EXPECT_FALSE(menu.IsActive());
}

TEST_F(ChatKit, AChildOfTheColumnMayChooseItsOwnSide)
{
    auto& column = world.Create("Column", &top).Add<Engine::RectTransform>();
    column.SetSizeDelta({100, 60});
    auto& group = column.Object().Add<CustomLayoutGroup>();
    group.SetAlignment(Engine::Alignment::TOP_LEFT);
    group.SetSpacing(4);
    const auto add = [&]() -> Engine::RectTransform& {
        auto& rect = world.Create("Child", &column.Object()).Add<Engine::RectTransform>();
        rect.SetSizeDelta({20, 10});
        return rect;
    };
    const auto &plain = add(), &own = add();
    // Gives left, top, width and height, measured from the middle of the column: its left edge is
    // -50 and its top 30.
    const auto boxOf = [&](const Engine::RectTransform& rect) {
        const Engine::Rect box = rect.RectIn(column.Object());
        return std::array{std::round(box.x), std::round(box.Max().y), rect.Size().x, rect.Size().y};
    };
    auto& element = own.Object().Add<CustomLayoutGroupElement>();
    Step();
    // Expanded, each child is (60 - 4) / 2 = 28 high. The plain one fills the width of 100. The
    // other keeps its 20 and is centered, from -10, and its top is 30 - 28 - 4 = -2.
    EXPECT_THAT(boxOf(plain), ElementsAre(-50, 30, 100, 28));
    EXPECT_THAT(boxOf(own), ElementsAre(-10, -2, 20, 28));

    group.SetChildForceExpandWidth(false);
    group.SetChildForceExpandHeight(false);
    Step();
    // The change comes after a finished layout, so it must bring about a new one by itself. The
    // child then begins at 50 - 20 = 30, with its top at 30 - 10 - 4 = 16.
    element.SetAnchor(Engine::Alignment::TOP_RIGHT);
    Step();
    EXPECT_THAT(boxOf(plain), ElementsAre(-50, 30, 20, 10));
    EXPECT_THAT(boxOf(own), ElementsAre(30, 16, 20, 10));
}

namespace {

struct OpenGradient : Gradient
{
    // Of all quads' lower and upper edges, takes the one whose middle is nearest to the point, and returns its red.
    float RedAt(glm::vec2 point)
    {
        Engine::QuadMesh mesh;
        BuildMesh(mesh);
        // The map is sorted by distance, so its first entry is the nearest edge.
        std::map<float, float> byDistance;
        for (const Engine::Quad& quad : mesh.quads) {
            byDistance[glm::distance(point, (quad.corners[0] + quad.corners[3]) / 2.f)] = quad.bottom.r;
            byDistance[glm::distance(point, (quad.corners[1] + quad.corners[2]) / 2.f)] = quad.top.r;
        }
        return byDistance.begin()->second;
    }
};
const Engine::ComponentClasses<OpenGradient> openGradientClasses;

} // namespace

TEST_F(ChatKit, AGradientRunsInItsDirectionThroughItsKeys)
{
    using enum GradientType;
    auto& image = world.Create("Shaded", &top).Add<OpenGradient>();
    image.GetRect().SetSizeDelta({100, 100});
    image.gradient = Json::Parse<Engine::Gradient>(R"({"0": "#000000", "0.25": "#ff0000", "1": "#000000"})");
    // Red peaks at 0.25 and fades to 0 at 1. The point (23, 25) is 34 from the middle, which is
    // 0.68 of the radius 50, so RADIAL gives 1 - (0.68 - 0.25) / 0.75 = 0.43. DIAMOND adds the
    // sides: 48 / 50 = 0.96 gives 0.05.
    for (const auto& [type, point, red] :
         std::vector<std::tuple<GradientType, glm::vec2, float>>{{HORIZONTAL, {-25, 0}, 1},
                                                                 {HORIZONTAL, {50, 0}, 0},
                                                                 {VERTICAL, {0, -25}, 1},
                                                                 {RADIAL, {23, 25}, 0.43f},
                                                                 {DIAMOND, {23, 25}, 0.05f}}) {
        image.gradientType = type;
        EXPECT_NEAR(image.RedAt(point), red, 0.02) << static_cast<int>(type);
    }

    image.gradientType = VERTICAL;
    // The offset shifts the keys upwards: the middle, at 0.5, now shows the key at 0.25.
    image.offset = 0.25f;
    EXPECT_NEAR(image.RedAt({0, 0}), 1, 0.01);
    image.blend = GradientBlend::ADD;
    image.SetColor({0.5f, 0, 0, 1});
    // The lower edge lies before the first key and takes its black, so adding leaves the image's
    // own 0.5.
    EXPECT_NEAR(image.RedAt({0, -50}), 0.5, 0.01);
}
