/*
 * Lists the news from GiftService, with a slideshow row on top if there are pinned items, and
 * swaps the list for one article when an item is read. GetNews derives the slideshow's items, the
 * articles that can be paged through and the rows. Clicks in the list, the slideshow and the
 * previous and next buttons all end in ShowNewsView.
 */
#include "ui/events/news/NewsFeedController.h"

#include "data/notifications/NotificationsManager.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "net/client/ClientManager.h"
#include "net/services/GiftService.h"
#include "ui/common/hub/DeepLinksManager.h"
#include "ui/events/news/NewsSlideshow.h"
#include "ui/framework/layout/UIUtility.h"

namespace Krel::UI {

using namespace Tzor::Client;
using Tzor::Trevane::GameEventsConstants;
using Tzor::Trevane::GameEventsManager;

static const Engine::ComponentClasses<NewsFeedController> newsFeedClass;

void NewsFeedController::Init(ReadViewHandler onReadView)
{
    onOpenReadView = std::move(onReadView);
    const ReadNewsAction read = [this](const NewsData& news) { ShowNewsView(news); };
    // This kind may dereference its row, because the kind added below takes the empty ones.
    rows.Attach<NewsCellController>(newsScrollView, NewsCellController::PATH,
                                    [read](NewsCellController& cell, const Row& row, int) { cell.Init(*row, read); });
    rows.AddKind<VisualAdsTabsController>(
        VisualAdsTabsController::PATH, [](const Row& row) { return !row; },
        [this, read](VisualAdsTabsController& cell, const Row&, int) { cell.Init(visualAds, read); });
}

void NewsFeedController::OnCreate()
{
    GameEventsManager::Instance().RegisterWhileActive(GameEventsConstants::ON_MESSAGING_UPDATE, this,
                                                      &NewsFeedController::GetNews);
}

void NewsFeedController::OnEnable()
{
    GetNews();
}

void NewsFeedController::OnDestroy()
{
    if (auto* pictures = Tzor::Trevane::UI::AsyncImageLoaderManager::Existing())
        pictures->ClearDLC();
}

void NewsFeedController::GetNews()
{
    if (!ClientManager::Existing())
        return;
    const std::vector<NewsData>& news = ClientManager::Instance().Get<GiftService>().News();
    SafeSetActive(emptyMessage, news.empty());
    // Filled only while empty: later news changes the list but not the pinned items, just as the
    // slideshow keeps the pages it has made.
    if (visualAds.empty()) {
        std::ranges::copy_if(news, std::back_inserter(visualAds), &NewsData::isPinned);
        // Highest priority first; an item without a payload counts as 0, and equal items keep
        // their order. Priorities 0, 5, 2, 5 become 5, 5, 2, 0.
        std::ranges::stable_sort(visualAds, std::greater(),
                                 [](const NewsData& item) { return item.payload ? item.payload->pinPriority : 0; });
    }
    readableNews = news;
    // Items that are links never open as articles, so paging must skip them.
    std::erase_if(readableNews, [](const NewsData& item) { return !GetNewsCellLink(item).empty(); });

    // The single element, if made, is an empty optional and stands for the slideshow. Three news
    // items, one of them pinned, give four rows, since pinned items are listed too.
    std::vector<Row> items(visualAds.empty() ? 0 : 1);
    items.insert(items.end(), news.begin(), news.end());
    rows.SetItems(std::move(items));
}

void NewsFeedController::ShowNewsView(const NewsData& news)
{
    // Comes before the link test, so that following a link also marks the item as read.
    Tzor::Events::NotificationsManager::Instance().MarkAsRead(Tzor::Events::NotificationType::NEWS, news.id);
    if (const std::string link = GetNewsCellLink(news); !link.empty())
        return DeepLinksManager::GoTo(link);
    // If the id is not found, the index equals the size of the list, which turns off the next
    // button.
    currentOpenNews = static_cast<int>(std::ranges::find(readableNews, news.id, &NewsData::id) - readableNews.begin());
    ShowArticle(true);
    newsView.Get()->Init(news, currentOpenNews > 0, currentOpenNews + 1 < std::ssize(readableNews));
}

void NewsFeedController::Turn(int step)
{
    // Adding the count keeps the left side of % from going negative: from article 0 of 4, a step
    // of -1 gives (0 - 1 + 4) % 4 = 3. The modulo also brings an old index back into range if the
    // list has shrunk.
    if (const auto count = std::ssize(readableNews); count > 0)
        ShowNewsView(readableNews[(currentOpenNews + step + count) % count]);
}

void NewsFeedController::ShowArticle(bool open)
{
    SafeSetActive(newsView, open);
    SafeSetActive(newsScrollView, !open);
    if (onOpenReadView)
        onOpenReadView(open);
}

} // namespace Krel::UI
