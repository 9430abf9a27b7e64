/*
 * Drives the two list views through a ListAdapter in a view of 200 by 100 and checks which cells
 * are filled, where they stand and how far the content has moved. Layout fields are set before
 * Show, which attaches a template, hands over the numbers from 0 and steps the world so that the
 * layout runs. The attached callback records the items it fills, and TakeFilled empties that
 * record between checks. Expected numbers follow from the view's size, the margins and the
 * padding, which runs left, top, right, bottom.
 */
#include "ListScene.h"
#include "ui/framework/lists/ListAdapter.h"
#include "ui/framework/lists/ScrollView.h"
#include "ui/framework/lists/SimpleScrollView.h"
#include "ui/framework/widgets/InfoWidgets.h"

#include <numeric>

using namespace Tzor::Trevane::UI;
using testing::ElementsAre;

namespace {

template <class View> struct Listing : ListScene
{
    View& list = view.Object().template Add<View>();
    ListAdapter<int> numbers;
    std::vector<int> filled;

    void Show(const std::string& path, int count)
    {
        numbers.template Attach<Krel::UI::NameValueViewController>(&list, path, [this](auto& cell, int item, int) {
            cell.Init("", item);
            filled.push_back(item);
        });
        std::vector<int> items(count);
        std::iota(items.begin(), items.end(), 0);
        numbers.SetItems(items);
        Step();
    }

    std::vector<int> TakeFilled() { return std::exchange(filled, {}); }
    glm::vec2 PlaceOf(int index) { return glm::round(list.CellAt(index)->RectTransform().AnchoredPosition()); }
    glm::vec2 SizeOf(int index) { return glm::round(list.CellAt(index)->RectTransform().Size()); }
    float Offset() const { return std::round(content.AnchoredPosition()[list.direction]); }
};

using RecyclingList = Listing<ScrollView>;

struct SimpleList : Listing<SimpleScrollView>
{
    SimpleList()
    {
        list.direction = Engine::VERTICAL;
        list.padding = {4, 10, 6, 20};
        list.cellMargins = {0, 5};
        // Cells take their width from the view, so the 0 doesn't matter. Items index the array and
        // must lie between 0 and 2.
        numbers.sizeOf = [](int item) { return glm::vec2(0, std::array{100, 200, 50}[item]); };
    }
};

} // namespace

TEST_F(RecyclingList, OnlyTheLinesInViewHaveCellsAndTheyAreUsedAgain)
{
    list.direction = Engine::VERTICAL;
    list.lineCount = 2;
    list.padding = {10, 5, 20, 15};
    list.cellMargins = {10, 10};
    Show(TILE, 99);
    EXPECT_THAT(TakeFilled(), ElementsAre(0, 1, 2, 3));
    // Of the 200 units, padding takes 10 + 20 and the margin 10, which leaves 80 for each of two
    // cells and, by the tile's shape, 40 in height. Cell 3 ends the second line: 10 + 80 + 10
    // across, 5 + 40 + 10 down.
    EXPECT_EQ(SizeOf(3), glm::vec2(80, 40));
    EXPECT_EQ(PlaceOf(3), glm::vec2(100, -55));
    // 99 items need 50 lines of 40 + 10 units; the last has no margin, and 5 + 15 of padding are
    // added.
    EXPECT_EQ(content.Size(), glm::vec2(200, 20 + 50 * 50 - 10));

    // The view now spans 60 to 160: the line from 5 to 45 has left it, and those beginning at 105
    // and 155 have come in.
    content.SetAnchoredPosition({0, 60});
    Step(3);
    EXPECT_THAT(TakeFilled(), ElementsAre(4, 5, 6, 7));
    EXPECT_EQ(list.CellAt(1), nullptr);

    list.ScrollToIndex(98, true);
    Step();
    EXPECT_THAT(TakeFilled(), ElementsAre(96, 97, 98));
    EXPECT_EQ(content.Object().ChildCount(), 6);

    numbers.Replace(97, 7);
    numbers.Replace(3, 7);
    EXPECT_THAT(TakeFilled(), ElementsAre(7));
    Show(TILE, 0);
    EXPECT_EQ(content.Size(), view.Size());
    EXPECT_EQ(list.CellAt(0), nullptr);
}

TEST_F(RecyclingList, CellsThatFitAreCentredAndANewShapeOfTheViewFitsThemAgain)
{
    list.lineCount = 4; // cells of 50 by 25
    Show(TILE, 5);
    EXPECT_EQ(list.PageCount(), 1);
    // Five cells make two columns, 100 units in all, centred from 50 to 150; cell 4 heads the
    // second.
    EXPECT_EQ(PlaceOf(4), glm::vec2(100, 0));

    Show(TILE, 40);
    EXPECT_FALSE(list.paged);
    EXPECT_EQ(PlaceOf(5), glm::vec2(50, -25));
    view.SetSizeDelta({200, 200});
    Step();
    EXPECT_EQ(PlaceOf(5), glm::vec2(100, -50));
}

TEST_F(RecyclingList, PagesSnapToTheNearestOrTurnByAFlick)
{
    list.centerCells = false;
    list.paged = true;
    list.groupsPerPage = 2;
    list.inertiaCutoff = 300;
    Show(TILE, 6); // cells of 100 by 50, edge to edge
    EXPECT_EQ(list.PageCount(), 6) << "a cell that ends on the page's edge begins the next page";

    view.SetSizeDelta({202, 50}); // leaves some room
    TakeFilled();
    Show(TILE, 6);
    EXPECT_EQ(list.PageCount(), 3);
    EXPECT_THAT(TakeFilled(), ElementsAre(0, 1));

    // Pages are 202 wide, so a slow drag has to pass 101 to turn one: 60 falls back and 120 goes
    // on. A flick turns the page after 60 or even 40.
    for (const auto& [way, flick, page] :
         {std::tuple{-60, false, 0}, {-60, true, 1}, {-120, false, 2}, {40, true, 1}}) {
        Swipe({way, 0}, flick);
        Step(60);
        EXPECT_EQ(list.CurrentPage(), page) << way;
        EXPECT_EQ(Offset(), -202 * page);
    }
    list.ScrollToPage(3);
    Step(60);
    EXPECT_EQ(list.CurrentPage(), 1);
}

TEST_F(RecyclingList, ASnapNeitherUnlocksAListNorLeavesItLocked)
{
    list.lineCount = 4;
    Show(TILE, 3); // less than a line, so the list can't scroll
    list.ScrollToIndex(2);
    Step(2);
    EXPECT_TRUE(scroll.IsEnabled());

    list.SetDirty();
    list.ToggleScrolling(false);
    list.ScrollToIndex(20);
    Show(TILE, 40);
    Step(60);
    // Cell 20 begins at 250 of 500 units, so the list goes half of the 300 units it can scroll.
    EXPECT_EQ(Offset(), -150);
    EXPECT_FALSE(scroll.IsEnabled());
}

TEST_F(SimpleList, CellsTakeTheirOwnSizesOrThoseOfTheirTemplates)
{
    Show(ROW, 3);
    EXPECT_EQ(list.GetCellPosition(2), glm::vec2(4, -320));
    EXPECT_EQ(list.GetCellPosition(3), glm::vec2(-100));
    EXPECT_EQ(SizeOf(1), glm::vec2(190, 200));
    EXPECT_EQ(content.Size().y, 390);

    numbers.sizeOf = nullptr;
    numbers.AddKind<ScrollViewCell>(
        TILE, [](int item) { return item == 1; }, [](auto&, int, int) {});
    numbers.SetItems({0, 1});
    EXPECT_FALSE(list.Ready());
    Step();
    EXPECT_EQ(SizeOf(0), glm::vec2(190, 48));
    EXPECT_EQ(SizeOf(1), glm::vec2(190, 95));
    EXPECT_EQ(content.Object().GetAllBelow<ScrollViewCell>().size(), 2u);
}

TEST_F(SimpleList, ItScrollsToPositionsRangesAndItems)
{
    list.ScrollToPosition(9999, true, Note("waited for the layout"));
    EXPECT_FALSE(list.IsCellInView(0));
    Show(ROW, 3);
    // 9999 is cut to the farthest offset, 390 - 100. Cell 1 ends at 315 and still shows 25 units,
    // which isn't enough to count as in view.
    EXPECT_EQ(Offset(), 290);
    EXPECT_TRUE(list.IsCellInView(2));
    EXPECT_FALSE(list.IsCellInView(1));

    // The list moves just far enough to show the range with 5 units to spare: back to 115 - 5,
    // then not at all, since 110 to 210 holds the second range, then on to 250 + 5 - 100.
    for (const auto& [start, end, offset] : {std::tuple{115, 150, 110}, {120, 200, 110}, {220, 250, 155}}) {
        list.ScrollToRange({0, start}, {0, end}, false);
        Settle();
        EXPECT_EQ(Offset(), offset) << start;
    }

    list.ScrollToIndex(3, false, true, Note("no such item"));
    list.ScrollToIndex(1, false, true, Note("arrived"));
    Step(60);
    // The centre of cell 1 lies at 10 + 100 + 5 + 100 = 215 of 390, and the list goes the same
    // share of its 290 units.
    EXPECT_EQ(Offset(), std::round(290 * 215 / 390.f));
    list.ScrollToIndex(2, true);
    EXPECT_EQ(Offset(), 290);
    EXPECT_THAT(calls, ElementsAre("waited for the layout", "arrived"));
}

TEST_F(SimpleList, TwoScrollsAtOnceBothEndAndLeaveTheListToThePlayer)
{
    list.snapSpeed = 1;
    Show(ROW, 3);
    list.ScrollToPosition(200, false, Note("first"));
    Step(10);
    list.ScrollToPosition(290, false, Note("second"));
    Step(120);
    EXPECT_THAT(calls, ElementsAre("first", "second"));

    content.SetAnchoredPosition({0, 50});
    Step(2);
    EXPECT_EQ(Offset(), 50);
}

TEST_F(SimpleList, SortingAndResizingKeepThePositionWhileNewDataDoesNot)
{
    Show(ROW, 3);
    TakeFilled();
    list.Sort(120);
    EXPECT_THAT(TakeFilled(), ElementsAre(0, 1, 2));
    view.SetSizeDelta({150, 100});
    Step(3);
    EXPECT_EQ(Offset(), 120);
    EXPECT_EQ(SizeOf(0).x, 140);
    Show(ROW, 3);
    EXPECT_EQ(Offset(), 0);
}

TEST_F(SimpleList, AnUpdateKeepsTheRowsAndWaitsForTheFinger)
{
    Show(ROW, 3);
    list.ScrollToPosition(120, true);
    Step(2);
    TakeFilled();
    Touch(Engine::InputEvent::POINTER_DOWN, PixelOf(view.Object()));
    numbers.UpdateItems({2, 2, 2});
    numbers.UpdateItems({0, 2, 1});
    Step(5);
    EXPECT_THAT(TakeFilled(), ElementsAre());
    Touch(Engine::InputEvent::POINTER_UP, PixelOf(view.Object()));
    Step(2);
    EXPECT_THAT(TakeFilled(), ElementsAre(0, 2, 1));
    EXPECT_EQ(Offset(), 120);

    numbers.UpdateItems({0, 1});
    Step(2);
    EXPECT_THAT(TakeFilled(), ElementsAre(0, 1));
    // Two items still make 335 units, enough to stay at 120, but the shorter list starts from its
    // top.
    EXPECT_EQ(Offset(), 0);
}

TEST_F(SimpleList, AMissingTemplateIsReportedOnce)
{
    Show("Nowhere", 1);
    Step(3);
    EXPECT_THAT(std::exchange(errors, {}), ElementsAre(testing::HasSubstr("Nowhere")));
}
