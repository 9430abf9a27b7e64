/*
 * Declares a slideshow that is its own source of tabs and its own listener, and the pages that it
 * shows. It handles the pages through their common base class, whose virtual Init lets each kind
 * fill itself. Init has to make the pages before the tab view can get them from GetTabs.
 */
#pragma once
// The slideshow of pinned news, and its three kinds of pages. The layout of a news item is the name of its page's
// template in "Krel/5.0_Messaging/VisualLayouts". Each template sets all fields of its class.

#include "ui/events/news/NewsViews.h"
#include "ui/framework/controls/CheckboxWidgetController.h"
#include "ui/framework/tabs/ScrollTabView.h"
#include "ui/framework/widgets/InfoWidgets.h"
#include "ui/store/cells/StoreTiles.h"

namespace Krel::UI {

// The common page: heading, picture, countdown and link buttons. The other kinds extend it, and it
// is also the type by which the slideshow loads them.
class VisualAdsCellController : public Tzor::Trevane::UI::TabViewCell
{
public:
    // Virtual because the slideshow calls it through the base class; an override should call this
    // version first, as it fills the common parts.
    virtual void Init(const NewsData& news, const ReadNewsAction& onRead);

    template <class F> static void Fields(F& f)
    {
        using This = VisualAdsCellController;
        f("headerGroup", &This::headerGroup);
        f("headerText", &This::headerText);
        f("subHeaderText", &This::subHeaderText);
        f("timer", &This::timer);
        f("picture", &This::backgroundImage);
        f("links", &This::buttonsContainer);
    }

protected:
    void SetTimer(double end); // in UTC seconds; if `end` has passed, the timer is hidden

private:
    // The end may have passed while the page was disabled, so the timer is tested against the
    // server's time again.
    void OnEnable() override { SetTimer(expiresAt); }

    Engine::Handle<Engine::SceneObject> headerGroup;
    Engine::Handle<Engine::Label> headerText;
    Engine::Handle<Engine::Label> subHeaderText;
    Engine::Handle<::UI::TimerWidgetController> timer;
    Engine::Handle<NewsPicture> backgroundImage;
    Engine::Handle<Engine::SceneObject> buttonsContainer;
    // Kept for OnEnable. The initial 0 lies in the past, so the timer stays hidden until a later
    // end is set.
    double expiresAt = 0;
};

// A page that sells a store product. It takes its countdown from the product and not from the news
// item.
class VisualAdsProductCellController : public VisualAdsCellController
{
public:
    void Init(const NewsData& news, const ReadNewsAction& onRead) override;

    template <class F> static void Fields(F& f)
    {
        // Binds the inherited fields; without this call the heading, timer, picture and buttons
        // would stay unset.
        VisualAdsCellController::Fields(f);
        f("offer", &VisualAdsProductCellController::storeCell);
        f("guildGifts", &VisualAdsProductCellController::guildGiftsContainer);
        f("guildInfo", &VisualAdsProductCellController::guildInfo);
    }

private:
    Engine::Handle<StoreLargeCellController> storeCell;
    Engine::Handle<Engine::SceneObject> guildGiftsContainer;
    // Shown only if the offer has put guild gifts into guildGiftsContainer.
    Engine::Handle<GuildInfoWidgetController> guildInfo;
};

// A page that adds the season's number from the payload; without a payload the label keeps its
// template's text.
class VisualAdsSeasonCellController : public VisualAdsCellController
{
public:
    void Init(const NewsData& news, const ReadNewsAction& onRead) override;

    template <class F> static void Fields(F& f)
    {
        VisualAdsCellController::Fields(f);
        f("seasonNumber", &VisualAdsSeasonCellController::seasonNumber);
    }

private:
    Engine::Handle<Engine::Label> seasonNumber;
};

// The slideshow itself. It turns its pages by itself, every "news_slideshow_interval" seconds.
class VisualAdsTabsController : public Tzor::Trevane::UI::ScrollViewCell,
                                public Tzor::Trevane::UI::ITabViewDelegate,
                                public Tzor::Trevane::UI::ITabViewListener
{
public:
    static constexpr char PATH[] = "Krel/5.0_Messaging/MOTD_VisualGroup";

    void Init(const std::vector<NewsData>& pinned, const ReadNewsAction& onRead); // does nothing after the first call

    Tzor::Trevane::UI::TabList GetTabs() override { return cells; }
    void OnTabsSetup() override;
    void OnTabChange(int previousTab, int currentTab) override;

    template <class F> static void Fields(F& f)
    {
        f("slides", &VisualAdsTabsController::tabView);
        f("pips", &VisualAdsTabsController::pipsContainer);
    }

private:
    void OnEnable() override;
    // Runs until the interval is not positive or there are fewer than two pages to turn.
    Engine::Routine Advance();

    Engine::Handle<Tzor::Trevane::UI::ScrollTabView> tabView;
    Engine::Handle<Engine::SceneObject> pipsContainer;
    // In the order of the pinned items, without gaps for those that failed to load; the index is
    // the tab number.
    Tzor::Trevane::UI::TabList cells;
    // Either empty or as long as `cells`, with the same indexes, so OnTabChange can compare a
    // pip's index with the current tab.
    std::vector<Engine::Handle<CheckboxWidgetController>> pips;
};

} // namespace Krel::UI
