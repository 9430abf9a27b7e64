/*
 * Builds the pages of the news slideshow and turns them. VisualAdsTabsController::Init loads one
 * page for each pinned item by its layout name, fills it, and then hands the pages to the tab
 * view. The product and season pages let the base class fill the common parts first and then add
 * their own. A routine started on each enabling moves to the next page and wraps around after the
 * last.
 */
#include "ui/events/news/NewsSlideshow.h"

#include "animation/ClipPlayer.h"
#include "canvas/CanvasGroup.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Clock.h"
#include "foundation/ConstantWrapper.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/hub/DeepLinksManager.h"
#include "ui/events/EventHelpers.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/store/cells/StoreItemCell.h"

namespace Krel::UI {

static const Engine::ComponentClasses<VisualAdsCellController, VisualAdsProductCellController,
                                      VisualAdsSeasonCellController, VisualAdsTabsController>
    visualAdClasses;

void VisualAdsCellController::Init(const NewsData& news, const ReadNewsAction& onRead)
{
    SafeSetActive(headerGroup, !news.title.empty() || !news.description.empty());
    headerText.Get()->SetText(LocalizeNews(news.title));
    subHeaderText.Get()->SetText(LocalizeNews(news.description));
    backgroundImage.Get()->Show(news.image);
    // Without a payload there are no buttons, and expiresAt keeps its value, which is 0 on a new
    // page.
    if (!news.payload)
        return;
    SetTimer(static_cast<double>(news.payload->timer));
    // Each button copies its link and the news, since it is clicked long after this call. A button
    // without a link opens the item itself.
    for (const auto& [text, link] : news.payload->buttons)
        NewsButton::Create(buttonsContainer.Get(), text, [target = link, news, onRead] {
            if (target.empty())
                onRead(news);
            else
                DeepLinksManager::GoTo(target);
        });
}

void VisualAdsCellController::SetTimer(double end)
{
    expiresAt = end;
    // SetTimer runs again on each enabling, so whatever an earlier call left running on the timer
    // is stopped first.
    timer.Get()->StopRoutines();
    SafeSetActive(timer, end > LocalPlayer::ServerTime());
    timer.Get()->Init(end);
}

void VisualAdsProductCellController::Init(const NewsData& news, const ReadNewsAction& onRead)
{
    // Must come first: the base sets the timer from the payload, and the product's own expiry then
    // replaces it. If no product is found, the end becomes 0 and the timer is hidden.
    VisualAdsCellController::Init(news, onRead);
    const auto product = FindProductById(news.payload ? news.payload->productId : "");
    SetTimer(product ? static_cast<double>(product->expiresAt) : 0);
    SafeSetActive(storeCell, product != nullptr);
    if (!product)
        return;
    const auto offer = std::make_shared<StoreProduct>(product);
    storeCell.Get()->Init(offer);
    storeCell.Get()->HidePrice();
    StoreItemCell::ShowGuildGifts(*offer, guildGiftsContainer.Get());
    // Tests what the line above has put into the container, so the guild shows only beside actual
    // gifts.
    SafeSetActive(guildInfo, guildGiftsContainer.Get()->ChildCount() > 0);
    guildInfo.Get()->Set(LocalPlayer::Stat().guildName, LocalPlayer::Stat().guildIcon);
}

void VisualAdsSeasonCellController::Init(const NewsData& news, const ReadNewsAction& onRead)
{
    VisualAdsCellController::Init(news, onRead);
    if (news.payload)
        seasonNumber.Get()->SetText(std::to_string(news.payload->season));
}

void VisualAdsTabsController::Init(const std::vector<NewsData>& pinned, const ReadNewsAction& onRead)
{
    // The row may be filled again whenever the list is refreshed; pages that exist are kept, so
    // they don't pile up.
    if (!cells.empty())
        return;
    for (const NewsData& news : pinned) {
        const std::string layout =
            news.payload && !news.payload->visualAdLayout.empty() ? news.payload->visualAdLayout : "Generic";
        // The layout arrives with the news, so it must pass as an asset name before it becomes
        // part of a path. "Generic" loads "MOTDVisual_Generic".
        auto* page = IsAssetName(layout) ? UIPrefabsManager::Load<VisualAdsCellController>(
                                               "Krel/5.0_Messaging/VisualLayouts/MOTDVisual_" + layout, &Object())
                                         : nullptr;
        // An item without a usable template is left out, so tab numbers count the loaded pages and
        // not the pinned items.
        if (!page)
            continue;
        page->Init(news, onRead);
        cells.push_back(page);
    }
    // One pip for each page, but none for a single page: three pages give three pips, one gives
    // zero.
    for (size_t i = 0; cells.size() > 1 && i < cells.size(); ++i)
        pips.push_back(
            UIPrefabsManager::Load<CheckboxWidgetController>("Krel/5.0_Messaging/VisualAdsPip", pipsContainer.Get()));
    // The pages must be complete by now, because GetTabs hands out a copy of them.
    tabView.Get()->SetDelegate(this);
    tabView.Get()->AddListener(this);
}

void VisualAdsTabsController::OnTabsSetup()
{
    tabView.Get()->SelectTab(0, true);
    tabView.Get()->ToggleScrollView(cells.size() > 1);
    // Called directly to mark the first pip; the previous tab is ignored, so -1 will do.
    OnTabChange(-1, 0);
}

void VisualAdsTabsController::OnTabChange(int, int currentTab)
{
    for (int i = 0; i < std::ssize(pips); ++i)
        pips[i].Get()->SetCheck(i == currentTab);
}

void VisualAdsTabsController::OnEnable()
{
    Engine::CanvasGroup::Of(tabView.Get()->Object()).SetAlpha(1); // the page may have been left during a fade
    StartRoutine(Advance());
}

Engine::Routine VisualAdsTabsController::Advance()
{
    constexpr double FADE = 0.1; // seconds in which the clip "Wrap" hides the pages
    const double interval = Tzor::Client::Gamedata::ConstantWrapper().GetNewsSlideshowInterval();
    // An interval of zero or less turns automatic paging off and ends the routine.
    while (interval > 0) {
        // Dragging sets the count back to 0, so a page stays for a full interval after the player
        // lets go.
        for (double shown = 0; shown <= interval; co_await Engine::NextFrame())
            shown = tabView.Get()->Dragging() ? 0 : shown + Engine::Clock::Instance().FrameTime();
        // Tested after the first wait and not before it, since enabling may come before Init has
        // made the pages.
        if (cells.size() < 2)
            co_return;
        // With three pages, tabs 0 and 1 move on to 1 and 2; from tab 2 the next would be 3, so
        // the slideshow wraps.
        if (const int next = tabView.Get()->CurrentTab() + 1; next < std::ssize(cells)) {
            tabView.Get()->SelectTab(next);
        } else {
            Object().Get<Engine::ClipPlayer>()->Replay("Wrap");
            // The jump to the first page waits until the clip has hidden the pages. If the clip's
            // timing changes, FADE has to change with it.
            co_await Engine::Seconds(FADE);
            tabView.Get()->SelectTab(0, true);
        }
    }
}

} // namespace Krel::UI
