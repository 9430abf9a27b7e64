/*
 * Runs layout groups and fitters on small trees of boxes and compares the rectangles they arrive
 * at. Wrapping plays the part of a text whose height depends on the width it was given, so widths
 * have to be settled before heights are added up from the inside out. A test changes a size, a
 * text or a mode, lets the layout run and reads the result, mostly through Placed.
 */
#include "CanvasScene.h"
#include "canvas/layout/Fitters.h"
#include "canvas/layout/LayoutElement.h"
#include "canvas/layout/LayoutGroup.h"

using namespace Engine;

namespace {

// Like a text: a line that is 10 units high, and breaks when it has too little room.
struct Wrapping : Graphic, ILayoutSource
{
    float length = 0;
    int measured = 0;

    void SetLength(float value)
    {
        length = value;
        // Without this mark the next frame would keep the measure of the old length.
        MarkLayoutDirty();
    }

    LayoutSize MeasureContent(Axis axis) override
    {
        measured++;
        // The height reads the current width, so it is right only once the widths are laid out:
        // 300 long in a width of 150 makes 2 lines, 20 units. The floor of 1 avoids dividing by
        // zero in a box without width.
        return {0, axis == HORIZONTAL ? length : 10 * std::ceil(length / std::max(GetRect().Size().x, 1.f))};
    }

    void BuildMesh(QuadMesh&) override {}
};

struct Layouts : CanvasScene
{
    Wrapping& Words(RectTransform& parent, float length)
    {
        auto& words = Box(parent.Object(), {0, 0}).Object().Add<Wrapping>();
        words.SetLength(length);
        return words;
    }

    // The rectangle as "x,y WIDTHxHEIGHT", from the top left corner of its parent, downwards.
    static std::string Placed(const RectTransform& rect)
    {
        const Rect area = rect.RectIn(*rect.Object().Parent()), around = rect.ParentRect()->LocalRect();
        const auto whole = [](float value) { return std::lround(value); };
        // The canvas counts upwards, so the distance from the top is taken between the two upper
        // edges.
        return fmt::format("{},{} {}x{}", whole(area.x - around.x), whole(around.Max().y - area.Max().y),
                           whole(area.width), whole(area.height));
    }
};

} // namespace

TEST_F(Layouts, ARowSharesItsRoom)
{
    RectTransform& row = Box(root, {200, 40});
    auto& group = row.Object().Add<RowLayout>();
    group.SetSpacing(10);
    group.SetPadding({5, 0, 15, 0});
    RectTransform& icon = Box(row.Object(), {20, 20});
    Wrapping& words = Words(row, 50);
    RectTransform& background = Box(row.Object(), {7, 7});
    background.Object().Add<LayoutElement>().SetIgnored(true);
    Step();
    // Padding leaves 200 - 5 - 15 = 180. Icon, gap and words take 20 + 10 + 50 = 80, and half of
    // the spare 100 goes in front: 5 + 50 = 55. The ignored background takes neither room nor a
    // gap.
    EXPECT_EQ(Placed(icon), "55,10 20x20");
    EXPECT_EQ(Placed(words.GetRect()), "85,15 50x10");
    EXPECT_THAT(background.AnchoredPosition(), IsAt(0, 0));

    words.SetLength(300); // the text shrinks to the room that is left; the icon keeps its size
    Step();
    EXPECT_EQ(Placed(icon), "5,10 20x20");
    EXPECT_EQ(Placed(words.GetRect()), "35,10 150x20");

    words.SetLength(30);
    icon.Object().Add<LayoutElement>().SetFlexible(HORIZONTAL, 1);
    icon.Object().SetSiblingIndex(1);
    Step();
    EXPECT_EQ(Placed(words.GetRect()), "5,15 30x10");
    // The flexible icon takes all that is left: 180 - 30 - 10 = 140.
    EXPECT_EQ(Placed(icon), "45,10 140x20");

    words.Object().SetActive(false);
    Step();
    // A hidden child gives up its gap along with its width.
    EXPECT_EQ(Placed(icon), "5,10 180x20");
}

TEST_F(Layouts, HeightsGrowFromTheInnermostTextOutwardsAndOnlyWhatChangedIsMeasured)
{
    RectTransform& list = Box(root, {100, 1});
    list.Object().Add<ColumnLayout>().SetSpacing(4);
    list.Object().Add<ContentFitter>().SetFits(VERTICAL, true);
    std::vector<Wrapping*> texts;
    for (int i = 0; i < 2; i++) {
        RectTransform& row = Box(list.Object(), {0, 0});
        row.SetAnchors({0, 1}, {1, 1});
        row.Object().Add<RowLayout>().SetAlignment(Alignment::TOP_LEFT);
        Box(row.Object(), {20, 15});
        texts.push_back(&Words(row, 40));
    }
    Layout::Force(list);
    // A text of 40 fits on one line of 10, so the box of 15 sets each row's height: 15 + 4 + 15 =
    // 34.
    EXPECT_THAT(list.Size(), IsAt(100, 34));

    // Clears the counts of the first layout, so that a new measuring of the untouched text would
    // show.
    texts[1]->measured = 0;
    texts[0]->SetLength(200);
    Step(2);
    // The long text gets 100 - 20 = 80 units and breaks into 3 lines: 30 + 4 + 15 = 49.
    EXPECT_THAT(list.Size(), IsAt(100, 49));
    EXPECT_EQ(Placed(*texts[1]->GetRect().ParentRect()), "0,34 100x15");
    EXPECT_EQ(texts[1]->measured, 0);

    // A width of 60 leaves the text 40, hence 5 lines and 50 + 4 + 15 = 69. The fitter replaces
    // the height of 0 given here.
    list.SetSizeDelta({60, 0});
    Step();
    EXPECT_EQ(Placed(texts[0]->GetRect()), "20,0 40x50");
    EXPECT_THAT(list.Size(), IsAt(60, 69));
}

TEST_F(Layouts, AGridFillsRowsFromItsStartCorner)
{
    RectTransform& area = Box(root, {100, 0});
    auto& grid = area.Object().Add<GridLayout>();
    area.Object().Add<ContentFitter>().SetFits(VERTICAL, true);
    grid.SetCellSize({30, 20});
    grid.SetSpacing({5, 2});
    RectTransform* last = nullptr;
    for (int i = 0; i < 4; i++)
        last = &Box(area.Object(), {1, 1});
    Step();
    // Three cells fill the width exactly, 3 * 30 + 2 * 5 = 100, so the fourth opens a second row:
    // 2 * 20 + 2 = 42.
    EXPECT_THAT(area.Size(), IsAt(100, 42));
    EXPECT_EQ(Placed(*last), "0,22 30x20");

    grid.SetStartCorner(Corner::BOTTOM_RIGHT);
    Step();
    // Rows now stack upwards and fill from the right, so the fourth cell stands alone at the top
    // right, at 100 - 30 = 70.
    EXPECT_EQ(Placed(*last), "70,0 30x20");
}

TEST_F(Layouts, ShapesAreKeptAloneAndInGroups)
{
    RectTransform& frame = Box(root, {100, 40});
    RectTransform& picture = Box(frame.Object(), {30, 30});
    auto& fitter = picture.Object().Add<AspectFitter>();
    fitter.SetRatio(2);
    // The first mode has to come first, as it works from the picture's own width of 30, which the
    // other two overwrite. In a frame of 100 by 40, 80 by 40 fits inside and 100 by 50 covers.
    for (const auto& [mode, size] :
         std::vector<std::pair<AspectMode, glm::vec2>>{{AspectMode::WIDTH_CONTROLS_HEIGHT, {30, 15}},
                                                       {AspectMode::FIT_IN_PARENT, {80, 40}},
                                                       {AspectMode::ENVELOPE_PARENT, {100, 50}}}) {
        fitter.SetMode(mode);
        Step();
        EXPECT_THAT(picture.Size(), IsAt(size.x, size.y));
    }
    frame.SetSizeDelta({100, 60});
    Step();
    // 100 by 50 would leave a gap in a height of 60, so now the height decides: 60 * 2 = 120.
    EXPECT_THAT(picture.Size(), IsAt(120, 60));

    // The width depends on a height that only the row sets.
    fitter.SetMode(AspectMode::HEIGHT_CONTROLS_WIDTH);
    picture.FillParent();
    frame.Object().Add<RowLayout>();
    frame.SetSizeDelta({100, 20});
    Step();
    // A height of 20 gives a width of 40, which the row centres: (100 - 40) / 2 = 30.
    EXPECT_EQ(Placed(picture), "30,0 40x20");
}
