#include "TextScene.h"
#include "canvas/text/GlyphAtlas.h"
#include "canvas/text/Unicode.h"
#include "graphics/Graphics.h"
#include "graphics/driver/HeadlessContext.h"

namespace {

using namespace Engine;
using Labels = TextScene;

const Font* FontOfCharacter(Label& label, int index)
{
    const TextLayout& layout = label.Arranged();
    return layout.GlyphsOf(layout.Characters()[index])[0].font;
}

int CountPixels(const Picture& picture, Pixel wanted)
{
    return static_cast<int>(std::ranges::count(picture.pixels, wanted));
}

TEST(Markup, ShowsWhatIsNoTagAsItStands)
{
    for (const auto& [text, shown] : std::vector<std::pair<const char*, const char*>>{
             {"<color=#ff0000>a</color><size=8>b</size><br>c", "ab\nc"},
             {"<sprite=\"currency\" index=2>5", "5"},
             {"</color></size>a", "a"},
             {"1 < 2 <3 <color=red>x", "1 < 2 <3 x"},
             {"<color=mauve><size=-1><size=nan><sprite=x index=-1><b>",
              "<color=mauve><size=-1><size=nan><sprite=x index=-1><b>"},
             {"a\xFF<", "a\uFFFD<"},
         })
        EXPECT_EQ(StripMarkup(text), shown);
}

TEST(Markup, NestsTagsAndBoundsSizes)
{
    const StyledText text =
        StyledText::Rich("<color=#00ff00>a<color=#0000ff><size=150%>b</color>c</size></color><size=1e9>d", 10);
    ASSERT_EQ(text.spans.size(), 4u);
    EXPECT_EQ(text.spans[1].color, Color::Hex(0x0000FF));
    EXPECT_EQ(text.spans[2].color, Color::Hex(0x00FF00));
    EXPECT_EQ(text.spans[2].size, 15);
    EXPECT_EQ(text.spans[3].color, std::nullopt);
    EXPECT_LE(text.spans[3].size, 200);
}

TEST(Markup, EscapedTextStaysAsThePlayerWroteIt)
{
    for (const std::string text :
         {"<size=99>big", "</color><link=\"x\">", "<<br>>", "<sprite=\"currency\" index=0>", "<"}) {
        EXPECT_EQ(StripMarkup("<color=red>" + EscapeMarkup(text) + "</color>"), text);
        EXPECT_EQ(StripMarkup(EscapeMarkup(EscapeMarkup(text))), text);
    }
    EXPECT_EQ(StripMarkup(EscapeMarkup("<") + "br>"), "<br>");
}

TEST_F(Labels, BreakAtWordsAndShrinkBeforeTheyBreakOne)
{
    Label& label = Write("moss and fern", {45, 100}, {{"wrap", true}});
    EXPECT_EQ(label.Arranged().LineCount(), 2);
    EXPECT_EQ(label.Arranged().Scale(), 1);
    EXPECT_FLOAT_EQ(label.PreferredHeight(45), 25);
    EXPECT_FLOAT_EQ(label.PreferredHeight(label.PreferredWidth()), 12.5f);

    label.SetText("Waldlichtung");
    EXPECT_EQ(label.Arranged().LineCount(), 1);
    EXPECT_LT(label.Arranged().Scale(), 0.9f);

    label.SetText("Waldlichtungsbewohnerin");
    EXPECT_GT(label.Arranged().LineCount(), 1);
    EXPECT_TRUE(label.Fits());
}

TEST_F(Labels, BreakEvenlySoThatNoWordStandsAloneOnTheLastLine)
{
    Label& label = Write("moss moss moss moss\nfern", {0, 100}, {{"wrap", true}});
    const auto lineOf = [&](int character) { return label.Arranged().Characters()[character].pen.y; };
    label.GetRect().SetSize({Write("moss moss moss ").PreferredWidth(), 100});
    EXPECT_EQ(label.Arranged().LineCount(), 3);
    EXPECT_GT(lineOf(10), lineOf(5)) << "two words in each line, where three would fit";
    EXPECT_EQ(lineOf(15), lineOf(10));
    EXPECT_EQ(label.Arranged().Scale(), 1);

    label.SetEvenLines(false);
    EXPECT_EQ(lineOf(10), lineOf(5));
    EXPECT_GT(lineOf(15), lineOf(10));

    label.SetEvenLines(true);
    label.SetText("ferns undergrowth fern");
    label.GetRect().SetSize({Write("ferns undergrowth fe").PreferredWidth(), 100});
    EXPECT_EQ(label.Arranged().LineCount(), 2);
    EXPECT_EQ(lineOf(6), lineOf(0)) << "the first line isn't the shortest";
}

TEST_F(Labels, TellWhenTheyDoNotFitUnlessTheyEndInAnEllipsis)
{
    Label& label = Write("a name that is far too long", {40, 12});
    EXPECT_FALSE(label.Fits());
    EXPECT_FLOAT_EQ(label.Arranged().Scale(), 0.7f);

    label.SetEllipsis(true);
    EXPECT_TRUE(label.Fits());
    const TextLayout& cut = label.Arranged();
    EXPECT_FALSE(cut.Characters().back().isPlaced);
    EXPECT_LE(cut.Ellipsis().pen.x + cut.Ellipsis().advance * cut.Scale(), 40.01f);

    label.GetRect().SetSize({180, 12});
    EXPECT_FALSE(label.Arranged().Ellipsis().isPlaced);
    EXPECT_EQ(label.Arranged().Scale(), 1);

    label.GetRect().SetSize({90, 12});
    label.SetText("<color=#ff0000>Moss:</color> a message that is far too long");
    const TextLayout& message = label.Arranged();
    ASSERT_TRUE(message.Ellipsis().isPlaced);
    EXPECT_FALSE(message.Text().spans[message.Ellipsis().span].color) << "the name's colour";
}

TEST_F(Labels, SurviveBoxesWithoutRoom)
{
    for (const char* text : {"", "\n", " ", "ab\r\n\tcd", "\u0301🇩🇪"})
        for (const float side : {0.f, -5.f}) {
            Label& label = Write(text, {side, side}, {{"wrap", true}, {"ellipsis", true}});
            EXPECT_GE(label.Arranged().LineCount(), 1);
            EXPECT_EQ(label.Fits(), !*text);
        }
}

TEST_F(Labels, FindAFontForEveryCharacter)
{
    Label& label =
        Write("Oak 7", {180, 20}, {{"font", "fonts/calistoga.ttf"}, {"fallbackFont", "fonts/nunito-black.ttf"}});
    EXPECT_EQ(FontOfCharacter(label, 4)->name, "calistoga");
    label.SetText("Дуб 7");
    EXPECT_EQ(FontOfCharacter(label, 4)->name, "nunito-black");
    label.SetText("Oak <size=8>Дуб</size> 7");
    EXPECT_EQ(FontOfCharacter(label, 0)->name, "calistoga");
    EXPECT_EQ(FontOfCharacter(label, 4)->name, "nunito-black");

    label.SetText("a🙂🇩🇪👩‍👩‍👧1️⃣u\u0308");
    EXPECT_EQ(label.CharacterCount(), 6);
    for (const int emoji : {1, 2, 3, 4}) {
        EXPECT_TRUE(FontOfCharacter(label, emoji)->IsColored()) << emoji;
        EXPECT_NEAR(label.Arranged().Characters()[emoji].advance, 12.5f, 1) << emoji;
    }
    EXPECT_EQ(label.MissingGlyphs(), "");

    label.SetText("\U0010FFFD<sprite=\"currency\" index=0><sprite=\"currency\" index=99>");
    EXPECT_EQ(label.MissingGlyphs(), "U+10FFFD <sprite=\"currency\" index=99> ");
}

TEST_F(Labels, SetHebrewFromRightToLeft)
{
    const auto characters = Write("a אב b").Arranged().Characters();
    EXPECT_LT(characters[0].pen.x, characters[3].pen.x);
    EXPECT_LT(characters[3].pen.x, characters[2].pen.x);
    EXPECT_LT(characters[2].pen.x, characters[5].pen.x);
}

TEST_F(Labels, KeepEqualStepsAndFindLinks)
{
    EXPECT_FLOAT_EQ(Write("<mspace=1.5em>iW</mspace>").PreferredWidth(), 30);

    Label& label = Write("<mspace=2em>a<link=\"first\">b</link>\n<link=second>c</link>");
    const auto linkAt = [&](float x, float y) { return label.LinkAt(PixelOf({x - 90, 50 - y})).value_or(""); };
    EXPECT_EQ(linkAt(10, 6), "");
    EXPECT_EQ(linkAt(30, 6), "first");
    EXPECT_EQ(linkAt(10, 19), "second");
    EXPECT_EQ(linkAt(30, 19), "");
}

TEST_F(Labels, TranslateOnlyWhatATemplateWrote)
{
    const auto before = std::exchange(Label::translate, [](std::string_view) { return std::string("Weiter"); });
    auto& label = Box(root, {50, 20}).Object().Add<Label>();
    Json::ReadInto({{"text", "ID_NEXT"}}, &label, Json::TypeOf<Label>());
    EXPECT_EQ(label.Text(), "Weiter");

    label.SetText("ID_NEXT"); // not translated: this could be a player's name
    EXPECT_EQ(label.Text(), "ID_NEXT");
    EXPECT_EQ(world.Copy(label.Object(), &root).Get<Label>()->Text(), "ID_NEXT");
    Label::translate = before;
}

TEST_F(Labels, DrawLettersOutlinesAndTagColours)
{
    HeadlessContext context;
    const Pixel red(255, 0, 0, 255), green(0, 255, 0, 255), blue(0, 0, 255, 255);
    Label& label =
        Write("H<color=#00ff00>H", {180, 100},
              {{"fontSize", 40}, {"color", "#ff0000"}, {"effect", {{"outline", 2}, {"outlineColor", "#0000ff"}}}});
    Step();
    const Picture both = Graphics::TakePicture();
    EXPECT_GT(CountPixels(both, red), 500);
    EXPECT_NEAR(CountPixels(both, green), CountPixels(both, red), 200);
    EXPECT_GT(CountPixels(both, blue), 1000);

    label.SetVisibleCharacters(1);
    Step();
    const Picture first = Graphics::TakePicture();
    EXPECT_EQ(CountPixels(first, green), 0);
    EXPECT_EQ(CountPixels(first, red), CountPixels(both, red));
}

TEST_F(Labels, GlyphsFollowTheScreensDensityAndOutliveAFullAtlas)
{
    const auto font = assets.Load<Font>("fonts/nunito-bold.ttf");
    GlyphAtlas atlas;
    const GlyphAtlas::Entry coarse = atlas.Get(*font, 20, 60, 0);
    EXPECT_NEAR(atlas.Get(*font, 20, 120, 0).uv.height / coarse.uv.height, 2, 0.2);

    const Picture pageBefore = coarse.page->Pixels().Cut({0, 0, 30, 30});
    for (uint32_t glyph = 1; glyph < 400; ++glyph)
        atlas.Get(*font, glyph, 240, 0);
    EXPECT_NE(atlas.Get(*font, 20, 60, 0).page, coarse.page);
    EXPECT_EQ(coarse.page->Pixels().Cut({0, 0, 30, 30}), pageBefore);
}

} // namespace
