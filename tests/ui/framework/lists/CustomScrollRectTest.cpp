/*
 * Tests a list that asks its source for items as they come into view and learns their heights on
 * the way, so that 100'000 items need few objects. The source counts the objects it makes and the
 * times it fills one, which shows the work that the list saves. Tests move the list by jumps,
 * glides and swipes and then measure with PlaceOf where an item stands.
 */
#include "ui/framework/lists/CustomScrollRect.h"

#include "ListScene.h"

using namespace Tzor::Trevane::UI;

namespace {

// Item i is 20, 30 or 40 high, and of one of two types.
struct MeasuredList : ListScene
{
    struct Source : Engine::Tracked, ICustomScrollRectDataSource
    {
        int count = 0;
        int made = 0;
        int filled = 0;

        int GetItemCount() const override { return count; }
        int GetItemType(int index) const override { return index % 2; }
        Engine::SceneObject* GetListItem(int index, int type, Engine::SceneObject* object) override
        {
            // The list passes null when it has no object to use again.
            if (!object) {
                object = &Engine::World::Instance().Create(std::to_string(type));
                ++made;
            }
            // The name records the type for which the object was made, so reusing it for the other
            // type fails here.
            EXPECT_EQ(object->name, std::to_string(type));
            // Heights repeat as 20, 30, 40. The mean of 30 and the spacing of 5 make 35 an item,
            // on which the tests below rely.
            Engine::RectTransform::Of(*object).SetSizeDelta({100, 20 + index % 3 * 10});
            ++filled;
            return object;
        }
    };

    MeasuredList()
    {
        scroll.Destroy();
        list.content = &content;
        list.spacing = 5;
    }

    void Show(int count)
    {
        source.count = count;
        ASSERT_TRUE(list.Initialize(&source));
        Step();
    }

    // How far the item is below the top of the view.
    float PlaceOf(int index)
    {
        // Positions in the content grow upwards, so the sign is turned before the scrolled part is
        // taken off. Rounding lets the tests compare whole numbers.
        return std::round(-Engine::RectTransform::Of(*list.ItemAt(index)).AnchoredPosition().y - list.ScrollOffset());
    }

    Source source;
    CustomScrollRect& list = view.Object().Add<CustomScrollRect>();
};

} // namespace

TEST_F(MeasuredList, ShowsEitherEndAndLeavesAShortListAtItsStart)
{
    Show(0);
    EXPECT_EQ(list.ContentSize(), 0);
    EXPECT_EQ(source.made, 0);

    source.count = 2;
    // Two items take 20 + 5 + 30 = 55 and fit into the view, so there is nothing to scroll and the
    // second stays at 25.
    list.GoToLastScrollItem();
    EXPECT_EQ(list.ScrollOffset(), 0);
    EXPECT_EQ(PlaceOf(1), 25);
    EXPECT_EQ(list.ContentSize(), 55);

    source.count = 100'000;
    list.GoToLastScrollItem();
    Step(5);
    // The last item is 20 high, since 99'999 divides by 3, and at 80 it ends at the bottom of a
    // view of 100.
    EXPECT_EQ(PlaceOf(99'999), 80);
    EXPECT_TRUE(list.IsAtEnd());
    EXPECT_LT(source.filled, 10);

    list.GoToScrollItem(500);
    // One past the last item, so the call changes nothing and 500 stays at the top.
    list.GoToScrollItem(100'000);
    EXPECT_EQ(PlaceOf(500), 0);
    EXPECT_EQ(list.CompareToView(499), -1);
    // Item 500 takes 0 to 40, 501 takes 45 to 65 and 502 takes 70 to 100, so 503 would begin at
    // 105, below the view.
    EXPECT_EQ(list.CompareToView(501), 0);
    EXPECT_EQ(list.CompareToView(503), 1);
}

TEST_F(MeasuredList, LearnsItsLengthOnTheWayWithAFewObjects)
{
    Show(30);
    list.GoToLastScrollItem();
    bool hasArrived = false;
    list.GlideToScrollItem(0, [&] { hasArrived = true; });
    Step(90);
    EXPECT_TRUE(hasArrived);
    EXPECT_EQ(PlaceOf(0), 0);
    // Exact by now, as the glide has passed every item: 30 * 30 for the items and 29 * 5 for the
    // gaps, 1045 in all.
    EXPECT_NEAR(list.ContentSize(), 30 * 30 + 29 * 5, 0.1);
    EXPECT_LE(source.made, 6);
}

TEST_F(MeasuredList, KeepsItsPlaceThroughRefreshesAndJumpsOverWhatAFlingPasses)
{
    Show(1000);
    list.GoToScrollItem(300);
    Swipe({0, -70}, false);
    EXPECT_EQ(PlaceOf(300), 70);

    const Engine::SceneObject* shown = list.ItemAt(300);
    source.count = 1001;
    list.RefreshContent();
    // A refresh must keep the object of an item that stays in view, not merely its place.
    EXPECT_EQ(list.ItemAt(300), shown);
    source.filled = 0;
    // A new size of the view fills the items again, and 300 must still stand at 70.
    view.SetSizeDelta({150, 100});
    Step(2);
    EXPECT_GT(source.filled, 0);
    EXPECT_EQ(PlaceOf(300), 70);

    source.filled = 0;
    // Moves by about 400 items in one frame. The heights between are unknown, so the list lands
    // near 700 and not exactly there, and it must not fill what it passed.
    content.SetAnchoredPosition(content.AnchoredPosition() + glm::vec2(0, 35 * 400));
    Step(2);
    EXPECT_NEAR(list.FirstVisibleIndex(), 700, 60);
    EXPECT_LT(source.filled, 10);
}

TEST_F(MeasuredList, OnlyALongPullAtTheStartRefreshes)
{
    Show(1000);
    int pulls = 0;
    list.onPullToRefresh.Add({&source, [&] { ++pulls; }});
    // The threshold is in pixels of the screen, while the swipe is given in units of the canvas.
    const float threshold = CustomScrollRect::PULL_THRESHOLD / Engine::Canvas::RootOf(view.Object())->ScaleFactor();
    // Two units short at the start don't count, nor does a long pull in the middle. Two units
    // beyond the threshold at the start do.
    for (const auto& [item, way, expected] : {std::tuple(0, -2, 0), std::tuple(500, 2, 0), std::tuple(0, 2, 1)}) {
        list.GoToScrollItem(item);
        Swipe({0, -threshold - way}, false);
        EXPECT_EQ(pulls, expected) << item << " " << way;
    }
}
