/*
 * Checks how tab views switch pages and in what order the pages hear of it, both for the plain
 * TabView and for the ScrollTabView, which slides. WithPages puts a tab view on the shared list
 * view and fills it with NotingPage cells, which write their callbacks into calls; Take reads and
 * empties these notes. The expected strings therefore show order as well as content, as in "0>1 at
 * 0": from, to, and the tab that was current at that moment.
 */
#include "ListScene.h"
#include "engine/scene/Codecs.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/tabs/ScrollTabView.h"

using namespace Tzor::Trevane::UI;
using testing::ElementsAre;

namespace {

struct NotingPage : TabViewCell, ITabViewListener
{
    std::vector<std::string>* notes = nullptr;
    TabView* owner = nullptr;

    void Add(const char* what) { notes->push_back(Object().name + what); }
    void OnTabWillBecomeActive() override { Add(" comes"); }
    void OnTabWillBecomeInactive() override { Add(" goes"); }
    void OnTabDidBecomeActive() override { Add(" focus"); }
    void OnTabDidBecomeInactive() override { Add(" blur"); }
    void OnTabChange(int from, int to) override
    {
        notes->push_back(fmt::format("{}>{} at {}", from, to, owner->CurrentTab()));
    }
};

struct Tabs : ListScene
{
    template <class View> View& WithPages(int count)
    {
        View& tabs = view.Object().Add<View>();
        TabList pages;
        for (int i = 0; i < count; i++) {
            auto& page = world.Create(std::to_string(i)).Add<NotingPage>();
            page.notes = &calls;
            page.owner = &tabs;
            pages.push_back(&page);
            // One listener is enough: with more, each change would be noted several times.
            if (i == 0)
                tabs.AddListener(&page);
        }
        tabs.CreateTabs(pages);
        calls.clear();
        return tabs;
    }

    std::vector<std::string> Take() { return std::exchange(calls, {}); }
};

} // namespace

TEST_F(Tabs, APlainViewSwitchesObjectsAndTellsBeforeItChanges)
{
    TabView& tabs = WithPages<TabView>(2);
    // The repeated 0 and the 2, which is past the last tab, leave no notes.
    for (const int index : {0, 0, 2, 1})
        tabs.SelectTab(index);
    EXPECT_THAT(Take(), ElementsAre("0 comes", "-1>0 at -1", "0 goes", "1 comes", "0>1 at 0"));
    EXPECT_FALSE(tabs.GetTab(0)->IsActive());
}

TEST_F(Tabs, PagesComeAndGoWithTheViewAndGetTheFocusWhenItRests)
{
    auto& tabs = WithPages<ScrollTabView>(3);
    tabs.SelectTab(1, true);
    Step();
    EXPECT_THAT(Take(), ElementsAre("1 comes", "-1>1 at 1"));
    for (const double frame : {0.02, Engine::Clock::MAX_FRAME_TIME}) { // the second is longer than the way to the page
        tabs.SelectTab(1, true);
        Step();
        Take();
        tabs.SelectTab(2);
        for (double time = 0; time < 1; time += frame) {
            clock.Advance(frame);
            world.Step();
        }
        EXPECT_THAT(Take(), ElementsAre("2 comes", "1>2 at 2", "1 goes", "1 blur", "2 focus")) << frame;
    }
    // Unlike the plain view, this one keeps the page it left active.
    EXPECT_TRUE(tabs.GetTab(1)->IsActive());

    view.SetSizeDelta({120, 100});
    Step();
    // A view 120 wide reaches from -60 to 60 around its centre, so page 2 fills it again.
    EXPECT_NEAR(tabs.GetTab(2)->RectTransform().RectIn(view.Object()).x, -60, 0.1);
    EXPECT_NEAR(tabs.GetTab(2)->RectTransform().Size().x, 120, 0.1);
}

TEST_F(Tabs, AFlickTurnsOnePageAndALockHoldsThroughASnap)
{
    auto& tabs = WithPages<ScrollTabView>(4);
    tabs.SelectTab(0, true);
    for (const auto& [way, page] : {std::pair{-30, 1}, {-150, 2}, {30, 1}}) {
        Swipe({way, 0}, true);
        Step(60);
        EXPECT_EQ(tabs.CurrentTab(), page) << way;
        EXPECT_NEAR(tabs.NormalizedPosition(), page / 3.0, 1e-4);
    }

    Json::Read(Json::ParseText(R"({"inertiaCutoff": 150})"), tabs);
    tabs.SelectTab(0, true);
    Step();
    // This is more than two pages of 200 units, yet one drag turns one page at most.
    Swipe({-430, 0}, false); // a mouse can drag this far, to a point outside the window
    Step(60);
    EXPECT_EQ(tabs.CurrentTab(), 1);

    tabs.ToggleScrollView(false);
    // The lock stops the finger, not SelectTab; the flick of 150 below would otherwise turn back
    // to page 2.
    tabs.SelectTab(3);
    Step(60);
    Swipe({150, 0}, true);
    Step(60);
    EXPECT_EQ(tabs.CurrentTab(), 3);
}

TEST_F(Tabs, ComingBackFromThePauseStaysOnThePageThatWasSwipedTo)
{
    auto& tabs = WithPages<ScrollTabView>(2);
    tabs.SelectTab(0, true);
    // Page 1 stands at -200, so this goes 30 units beyond it.
    Swipe({-230, 0}, false); // past the last page; from there the view doesn't snap to a page
    world.SetPaused(true);
    world.SetPaused(false);
    Step(60);
    EXPECT_EQ(tabs.CurrentTab(), 1);
}

TEST_F(Tabs, ASinglePageIsShownAndButtonsChoosePages)
{
    auto& single = WithPages<ScrollTabView>(1);
    // With no way to slide, the page still gets its focus.
    single.SelectTab(0);
    Step(2);
    EXPECT_THAT(Take(), ElementsAre("0 comes", "-1>0 at 0", "0 focus"));

    const Engine::SceneObject& page = *UIPrefabsManager::Load("Skin/SampleWidgets", Windows::GetLayer(UILayer::POPUP));
    Step(2);
    EXPECT_TRUE(Named(page, "Column").IsActive());
    Tap(Named(page, "Tab3"));
    EXPECT_TRUE(Named(page, "Grid").IsActive());
    EXPECT_FALSE(Named(page, "Column").IsActive());
}
