/*
 * Packs small YAML descriptions and checks what they turn into. A test writes its content files
 * through the fixture, packs them, then either loads the resulting template and looks at its
 * objects and components, or compares the list of mistakes. `Probe` gives the descriptions a
 * component with references, a list, an asset and a text to fill, and `Outline` turns a hierarchy
 * into one line that shows names, nesting and order.
 */
#include "PackTest.h"
#include "animation/ClipPlayer.h"
#include "canvas/Image.h"
#include "canvas/layout/LayoutGroup.h"
#include "engine/scene/ComponentClass.h"
#include "graphics/images/Sprite.h"

#include <fmt/ranges.h>

namespace Pack {

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// Its fields cover the kinds of value that a description has to resolve: one object, a component
// on another object, a list of objects, a template and plain text. The names given in `Fields` are
// the keys that descriptions use after `+Probe`.
struct Probe : Component
{
    Handle<SceneObject> target;
    Handle<Image> icon;
    std::vector<Handle<SceneObject>> pips;
    AssetRef<Template> cell;
    std::string caption;

    template <class F> static void Fields(F& f)
    {
        f("target", &Probe::target);
        f("icon", &Probe::icon);
        f("pips", &Probe::pips);
        f("cell", &Probe::cell);
        f("caption", &Probe::caption);
    }
};
// No test refers to this constant; it is here for what its construction does, so it mustn't be
// removed as unused.
const ComponentClasses<Probe> probeClass;

// Calls itself for each child and puts the results in brackets behind the name. An object without
// children is its bare name, so A with the children B and C gives "A(B C)". Children keep their
// order, which lets a comparison catch a wrong order too.
std::string Outline(const SceneObject& object)
{
    std::vector<std::string> children;
    for (const SceneObject* child : object.Children())
        children.push_back(Outline(*child));
    return children.empty() ? object.name : fmt::format("{}({})", object.name, fmt::join(children, " "));
}

using Language = PackTest;

} // namespace

TEST_F(Language, EdgesAndSizesGiveTheRectangle)
{
    // Expected rectangles are x, y, width and height from the lower left corner of a 200 by 100
    // parent. With `fill: 8, top: 20` the height is 100 - 8 - 20 = 72; with `left: 4, top: 6,
    // size: 20` y is 100 - 6 - 20 = 74. Without edges a size is centred: (200 - 20) / 2 = 90. In
    // the last three cases the box's own words push out those of its piece that would contradict
    // them: `right` replaces the corner's `left`, two edges replace its width, and a width
    // replaces both edges of the bar.
    const std::pair<const char*, Rect> cases[] = {
        {"{}", {0, 0, 200, 100}},
        {"{fill: 8}", {8, 8, 184, 84}},
        {"{fill: 8, top: 20}", {8, 8, 184, 72}},
        {"{size: 20}", {90, 40, 20, 20}},
        {"{size: [20, 10], x: 5, y: -5}", {95, 40, 20, 10}},
        {"{left: 4, top: 6, size: 20}", {4, 74, 20, 20}},
        {"{right: 4, bottom: 6, size: 20, pivot: [0, 1]}", {176, 6, 20, 20}},
        {"{left: 50%, right: 10, height: 50%}", {100, 25, 90, 50}},
        {"{use: corner, right: 0}", {180, 80, 20, 20}},
        {"{use: corner, left: 0, right: 0}", {0, 80, 200, 20}},
        {"{use: bar, width: 50}", {75, 0, 50, 100}},
    };
    for (const auto& [words, expected] : cases) {
        // The doubled braces are for fmt, which writes each pair as one. `pivot: 0` puts the
        // root's origin in its lower left corner, on which the expected numbers rest.
        const SceneObject& root =
            Packed(fmt::format("pieces: {{corner: {{left: 0, top: 0, size: 20}}, bar: {{left: 3, right: 3}}}}\n"
                               "size: [200, 100]\npivot: 0\nBox: {}",
                               words));
        const SceneObject& copy = world.Copy(root);
        EXPECT_EQ(copy.Find("Box")->Get<RectTransform>()->RectIn(copy), expected) << words;
    }
}

TEST_F(Language, PiecesTakeParametersChildrenAndChanges)
{
    Write("pieces/frames.yaml", R"(
pieces:
  frame:
    params: {title: required, badge: ~}
    Title: {+Probe: {caption: "<$title>"}}
    Badge: {if: $badge}
    Shine: {}
    Body: {slot: true}
    Footer: {}
  popup:
    use: frame
    title: Untitled
    Inner: {slot: true}
)");
    // Two slots are nested here: what popup adds goes into frame's `Body`, and what this
    // description adds goes into popup's `Inner`. A leading dot reaches an object that the piece
    // already has, to extend or remove it, and a lone dot means the root, so `Sprig` lands beside
    // `Body` and not inside `Inner`.
    const SceneObject& root = Packed(R"(
use: popup
title: Leave
Message: {}
First: {before: Message}
.Footer: {Ok: {use: frame, title: 7, badge: true, Own: {}}}
.Shine: remove
.: {Sprig: {name: sprig}}
)");
    // The outer frame gets no `badge` and so has no `Badge`, while the one in `Ok` does. `Shine`
    // is removed only from the outer frame.
    EXPECT_EQ(Outline(root),
              "Test(Title Body(Inner(First Message)) Footer(Ok(Title Badge Shine Body(Own) Footer)) sprig)");
    EXPECT_EQ(root.Find("Title")->Get<Probe>()->caption, "<Leave>");
    // The number 7 was given for a parameter that is used inside a text, and becomes part of it.
    EXPECT_EQ(root.Find("Footer/Ok/Title")->Get<Probe>()->caption, "<7>");
}

TEST_F(Language, ReferencesFindTheNearestObject)
{
    WriteSquare("ui_bundle/dot.svg");
    // Both lines contain a `Mark`, so the plain name must lead each line's Probe to its own, while
    // the root needs the path `Line2/Mark`. `icon` is never mentioned: it is filled from the child
    // of the same name, provided that this child has an Image.
    const SceneObject& root = Packed(R"(
pieces:
  line: {+Probe: {target: Mark}, Icon: {image: dot}, Mark: {}}
+Probe: {target: Line2/Mark, pips: Pip*}
Line$n: {repeat: 2, use: line}
Pip_$item: {repeat: [a, b], left: $(i * 30 + 4), size: 10}
Plain: {+Probe: {}, Icon: {}}
)");
    const Probe& second = *root.Find("Line2")->Get<Probe>();
    EXPECT_EQ(second.target.Get(), root.Find("Line2/Mark"));
    EXPECT_EQ(second.icon.Get(), root.Find("Line2/Icon")->Get<Image>());
    EXPECT_EQ(root.Get<Probe>()->target.Get(), root.Find("Line2/Mark"));
    EXPECT_THAT(root.Get<Probe>()->pips, ElementsAre(Handle(root.Find("Pip_a")), Handle(root.Find("Pip_b"))));
    // `i` counts from 0, so the left edge of `Pip_b` is at 1 * 30 + 4 = 34, and its middle is half
    // of its size further, at 39. `$n` counts from 1, as the name `Line2` shows.
    EXPECT_EQ(root.Find("Pip_b")->Get<RectTransform>()->AnchoredPosition().x, 39);
    EXPECT_FALSE(root.Find("Plain")->Get<Probe>()->icon) << "that Icon has no image";
}

TEST_F(Language, NamesBecomeColoursStylesEnumerationsAndAssets)
{
    WriteSquare("ui_bundle/skin/amber.svg");
    Write("ui_bundle/common.clip.yaml", "assets:\n  PopIn: {color: {0: amber, 1: amber 0% out}, sprite: {0: amber}}");
    // `popin` has to find the clip `PopIn` although the case differs. `cell` describes a whole
    // template in place, which is named after the field.
    const SceneObject& root = Packed(R"(
row: {spacing: 4, align: top-left}
play: popin
+Probe: {cell: {size: 5, Part$n: {repeat: 2}}}
Half: {color: amber 50%, image: amber}
Dull: {image: ph:gear-fill, style: dull}
Own: {image: {sprite: amber, color: "#f00"}, style: dull}
)");
    const auto image = [&](const char* name) -> const Image& { return *root.Find(name)->Get<Image>(); };
    // Goes through JSON because there an asset is written as its id, which can be compared as
    // text.
    const auto field = [&](const char* name, const char* key) { return Json::Write(image(name)).at(key); };
    // The theme leads from `amber` to `amber_top`, which is #ffd968, and 50% becomes the alpha 80
    // in hexadecimal.
    EXPECT_EQ(field("Half", "color"), Json::Write(Json::Read<Color>("#ffd96880")));
    EXPECT_EQ(field("Dull", "color"), Json::Write(Json::Read<Color>("#000")));
    // A value that the object states itself wins over the one from its style, which would be
    // black.
    EXPECT_EQ(field("Own", "color"), Json::Write(Json::Read<Color>("#f00")));
    EXPECT_EQ(field("Half", "sprite"), "ui_bundle/skin/amber.sprite");
    EXPECT_TRUE(assets->Load<Sprite>(field("Dull", "sprite").as_string()));
    EXPECT_EQ(Outline(root.Get<Probe>()->cell.Get()->Root()), "cell(Part1 Part2)");

    const Clip& clip = *root.Get<ClipPlayer>()->clip.Get();
    EXPECT_EQ(clip.name, "PopIn");
    EXPECT_EQ(clip.tracks.at(0).values.at(1), Json::Read<Color>("#ffd96800").Rgba());
    EXPECT_THAT(clip.tracks.at(1).assetIds, ElementsAre("ui_bundle/skin/amber.sprite"));
}

TEST_F(Language, OneFileHoldsSeveralTemplates)
{
    Write("gamedata/cards.json", R"({"pk": "id", "items": [{"id": "Oak"}, {"id": "Elm"}]})");
    // One template is made per row of the table, and `Big` then uses one of them as a piece, so it
    // inherits `OfOak` as a child. The ids contain neither `resources` nor the file's name, and
    // upper or lower case in them makes no difference.
    Write("resources/Icons/all.yaml",
          "assets:\n  pf_$id: {repeat: {rows: cards}, Of$id: {}}\n  Big: {use: pf_oak, More: {}}");
    EXPECT_THAT(Pack().mistakes, testing::IsEmpty());
    EXPECT_EQ(Outline(Root("Icons/pf_elm")), "pf_Elm(OfElm)");
    EXPECT_EQ(Outline(Root("icons/big")), "Big(OfOak More)");
}

TEST_F(Language, EachMistakeIsOneLineWithItsPlace)
{
    WriteSquare("ui_bundle/a/dot.svg");
    WriteSquare("ui_bundle/b/dot.svg");
    const std::pair<const char*, const char*> cases[] = {
        {"Box: {image: dott}", "unknown sprite \"dott\"; did you mean \"dot\"?"},
        {"Box: {image: dot}", "could be ui_bundle/a/dot.sprite or ui_bundle/b/dot.sprite"},
        {"Box: {image: ph:geer}", "unknown symbol \"geer\""},
        {"Box: {image: a/dot, color: ambre}", "unknown colour"},
        {"Box: {wdth: 3}", "did you mean \"width\"?"},
        {"Box: {left: 1, right: 1, width: 3}", "one too many"},
        {"Box: {left: wide}", "no number"},
        {"+Prob: {}", "unknown component"},
        {"+Probe:", "to add one"},
        {"+Probe: {captain: x}", "captain"},
        {"+Probe: {target: Nobody}", "unknown object"},
        {"+Probe: {icon: Fine}", "Image"},
        {"Box: {row: {align: middle}}", "unknown value"},
        {"Box: {row: wide}", "wide"},
        {"Box: {use: nothing}", "unknown piece"},
        {"Box: {use: test}", "contains itself"},
        {"Box: {left: $gap}", "$gap is no parameter"},
        {".Fien: {}", "did you mean \"Fine\"?"},
    };
    for (const auto& [line, problem] : cases) {
        Write("ui_bundle/Test.yaml", fmt::format("Fine: {{}}\n{}\n", line));
        EXPECT_THAT(Pack().mistakes,
                    testing::Contains(AllOf(testing::StartsWith("ui_bundle/Test.yaml:2: "), HasSubstr(problem))))
            << line;
        // Also shows that a mistake doesn't keep the template from being written.
        EXPECT_TRUE(Root("ui_bundle/test.prefab").Find("Fine")) << "the rest is still packed: " << line;
    }
}

TEST_F(Language, AMistakeInASharedPieceIsOneLineToo)
{
    Write("pieces/probes.yaml", "pieces:\n  probe:\n    params: {id: required}\n    +Probe: {icno: $id, capitan: y}\n"
                                "    Picture: {image: icn_$id, wdht: $id}\n");
    Write("ui_bundle/all.yaml",
          "assets:\n  A: {use: probe, id: a}\n  B: {use: probe, id: b}\n  C: {use: probe, id: c}\n");
    // The piece is used three times, yet each mistake is reported once, at its place in the piece,
    // with the other two uses counted. This holds even for the picture, whose name differs in each
    // use: the first, `icn_a`, stands for all. `capitan` comes before `icno` although it is
    // written after it, so the order within a line isn't that of the source.
    EXPECT_THAT(Pack().mistakes,
                testing::ElementsAre(AllOf(testing::StartsWith("pieces/probes.yaml:4: "), HasSubstr("\"capitan\""),
                                           testing::EndsWith(" (and in 2 more)")),
                                     AllOf(testing::StartsWith("pieces/probes.yaml:4: "), HasSubstr("\"icno\""),
                                           testing::EndsWith(" (and in 2 more)")),
                                     AllOf(testing::StartsWith("pieces/probes.yaml:5: "), HasSubstr("\"icn_a\""),
                                           testing::EndsWith(" (and in 2 more)")),
                                     AllOf(testing::StartsWith("pieces/probes.yaml:5: "), HasSubstr("\"wdht\""))));
}

TEST_F(Language, AFileThatCantBeReadDoesntStopTheOthers)
{
    Write("ui_bundle/Twice.yaml", "A: {}\nB: {}\nA: {}\n");
    Write("ui_bundle/Open.yaml", "A: {}\nB: [1, 2}\n");
    Write("ui_bundle/Fine.yaml", "A: {}\n");
    Write("ui_bundle/torn.svg", "<svg xmlns=\"http://www.w3.org/2000/svg\">\n<g>\n</svg>");
    // The comparison is exact and ordered, so the broken files must cause one mistake each and
    // `Fine.yaml` none.
    EXPECT_THAT(Pack().mistakes, ElementsAre(HasSubstr("Open.yaml:2: "), HasSubstr("Twice.yaml:3: duplicate"),
                                             HasSubstr("torn.svg:3: ")));
    EXPECT_EQ(Outline(Root("ui_bundle/fine.prefab")), "Fine(A)");
}

} // namespace Pack
