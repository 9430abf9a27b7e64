#include "canvas/text/TextField.h"
#include "TextScene.h"
#include "engine/scene/Template.h"

namespace {

using namespace Engine;
using testing::ElementsAre;

struct TextFields : TextScene
{
    TextFields()
    {
        field.onValueChanged.Add({&field, [this](std::string text) { heard.push_back("changed " + text); }});
        field.onEndEdit.Add(
            {&field, [this](std::string) { heard.push_back(field.WasCancelled() ? "cancelled" : "ended"); }});
        field.onSubmit.Add({&field, [this](std::string) { heard.push_back("submitted"); }});
        Step();
    }

    void Align(TextAlign align) { Json::ReadInto({{"align", Json::Write(align)}}, &shown, Json::TypeOf<Label>()); }

    Rect Caret() const { return RectTransform::Of(*field.Object().Find("Value/Caret")).RectIn(field.Object()); }

    TextField& field = *Template(Json::ParseText(R"({
        "components": [{"type_name": "Engine::RectTransform", "sizeDelta": [100, 20]}, {"type_name": "Engine::HitArea"},
                       {"type_name": "Engine::TextField", "label": "Value", "caret": "Value/Caret"}],
        "children": [{"name": "Value",
            "components": [{"type_name": "Engine::RectTransform", "sizeDelta": [100, 20]},
                           {"type_name": "Engine::Label", "font": "fonts/nunito-bold.ttf", "align": "LEFT", "scrolls": true}],
            "children": [{"name": "Caret", "components": [{"type_name": "Engine::RectTransform"}, {"type_name": "Engine::Image"}]}]}]
    })"))
                            .Instantiate(&root)
                            .Get<TextField>();
    Label& shown = *field.Object().GetBelow<Label>();
    std::vector<std::string> heard;
};

TEST_F(TextFields, EditWholeCharactersAtTheCaret)
{
    Type("lost");
    Tap({0, 0});
    EXPECT_TRUE(Input::wantsText);
    Type("Ünï Ж 🙂🇩🇪");
    Hit(Key::BACKSPACE);
    Hit(Key::LEFT);
    Type("<br>\n\x07");
    Hit(Key::HOME);
    Hit(Key::BACKSPACE);
    Hit(Key::DELETE);
    EXPECT_EQ(field.Text(), "nï Ж <br> 🙂");
    EXPECT_EQ(shown.ShownText(), field.Text());

    Tap({-49, 0});
    Type("U");
    Tap({49, 0});
    Type("!");
    EXPECT_EQ(field.Text(), "Unï Ж <br> 🙂!");
}

TEST_F(TextFields, EndByEnterByAPressElsewhereOrByTheBackKey)
{
    field.SetText("a");
    field.Focus();
    Type("b");
    Hit(Key::ENTER);
    Tap({40, 0});
    Type("c");
    Tap({0, 100});
    field.Focus();
    Type("d");
    Hit(Key::ESCAPE);
    EXPECT_THAT(heard, ElementsAre("changed a", "changed ab", "ended", "submitted", "changed abc", "ended",
                                   "changed abcd", "changed abc", "cancelled"));
    EXPECT_FALSE(Input::wantsText);
    EXPECT_TRUE(Keyboard::HasTakenBackKey());
    Step();
    EXPECT_FALSE(Keyboard::HasTakenBackKey());
}

TEST_F(TextFields, KeepToTheirLimitWithoutCuttingACharacter)
{
    field.SetCharacterLimit(4);
    field.SetText("abc🙂");
    EXPECT_EQ(field.Text(), "abc");
    field.Focus();
    Type("🙂");
    Type("de");
    EXPECT_EQ(field.Text(), "abcd");
}

TEST_F(TextFields, ScrollALongLineToTheCaretAndBack)
{
    for (const TextAlign align : {TextAlign::LEFT, TextAlign::CENTER, TextAlign::RIGHT}) {
        Align(align);
        field.Focus();
        Type(std::string(60, 'm'));
        EXPECT_NEAR(Caret().Max().x, 50, 0.1);
        Hit(Key::HOME);
        EXPECT_NEAR(Caret().x, -50, 0.1);
        Hit(Key::END);
        Hit(Key::BACKSPACE);
        EXPECT_NEAR(Caret().Max().x, 50, 0.1) << "the letters before the caret would be hidden";
        field.SetText("mm");
        Step();
        EXPECT_NEAR(shown.GetRect().AnchoredPosition().x, 0, 2) << "a caret's width is fine";
        field.SetText("");
        field.Unfocus();
    }
}

TEST_F(TextFields, KeepTheCaretBehindAWrappedLineWithinTheBox)
{
    shown.SetWrap(true);
    shown.GetRect().SetSize({100, 100});
    for (const TextAlign align : {TextAlign::LEFT, TextAlign::CENTER, TextAlign::RIGHT}) {
        Align(align);
        field.Focus();
        const auto expectInBox = [&] {
            EXPECT_EQ(shown.GetRect().AnchoredPosition(), glm::vec2(0)) << field.Text();
            EXPECT_GE(Caret().x, -50) << field.Text();
            EXPECT_LE(Caret().Max().x, 50) << field.Text();
        };
        for (const char letter : std::string("I lost in the last     seconds, mmmmmmmmmmmmmmmmmmmm")) {
            Type({letter});
            expectInBox();
        }
        EXPECT_GT(shown.Arranged().LineCount(), 3);
        for (size_t i = field.Text().size(); i > 0; --i) {
            Hit(Key::LEFT);
            expectInBox();
        }
        field.SetText(std::string(200, 'm'));
        Step();
        EXPECT_GT(shown.GetRect().AnchoredPosition().y, 0);
        field.SetText("m");
        Step();
        expectInBox();
        field.SetText("");
        field.Unfocus();
    }
}

TEST_F(TextFields, WriteOnBehindTheTextAfterATapBelowIt)
{
    Json::ReadInto({{"wrap", true}, {"valign", "TOP"}}, &shown, Json::TypeOf<Label>());
    for (RectTransform* box : {&shown.GetRect(), &RectTransform::Of(field.Object())})
        box->SetSize({100, 100});
    field.SetText("Dear all: ");
    Tap({-40, 0});
    Type("cake");
    Tap({-49, 42});
    Type("My ");
    EXPECT_EQ(field.Text(), "My Dear all: cake");
}

TEST_F(TextFields, GiveTheKeyboardBackWhenTheyGo)
{
    field.Focus();
    field.onValueChanged.Add({&field, [this](std::string) { field.Object().Destroy(); }});
    Type("x");
    EXPECT_FALSE(Input::wantsText);
    EXPECT_THAT(heard, ElementsAre("changed x"));
}

} // namespace
