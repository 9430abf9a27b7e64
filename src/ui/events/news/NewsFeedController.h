#pragma once
// The news, a page of the messaging popup: a list under the slideshow of pinned items, or one article. The template
// sets all fields.

#include "ui/common/hub/HubWidgets.h"
#include "ui/events/news/NewsViews.h"
#include "ui/framework/lists/ListAdapter.h"
#include "ui/framework/tabs/TabView.h"

namespace Krel::UI {

class NewsFeedController : public Tzor::Trevane::UI::TabViewCell, public INewsFeed
{
public:
    void Init(ReadViewHandler onReadView) override;
    void ShowNewsView(const NewsData& news) override; // if the item is a link, follows the link instead
    void OnClickPreviousNews() { Turn(-1); }
    void OnClickNextNews() { Turn(1); }
    void OnClickBack() { ShowArticle(false); }

    template <class F> static void Fields(F& f)
    {
        using This = NewsFeedController;
        f("list", &This::newsScrollView);
        f("article", &This::newsView);
        f("emptyMessage", &This::emptyMessage);
        f.Method("OnClickPreviousNews", &This::OnClickPreviousNews);
        f.Method("OnClickNextNews", &This::OnClickNextNews);
        f.Method("OnClickBack", &This::OnClickBack);
    }

private:
    using Row = std::optional<NewsData>; // empty for the slideshow

    void OnCreate() override;
    void OnEnable() override;
    void OnDestroy() override;
    void GetNews();
    void Turn(int step);
    void ShowArticle(bool open);

    Engine::Handle<Tzor::Trevane::UI::ListView> newsScrollView;
    Engine::Handle<NewsViewController> newsView;
    Engine::Handle<Engine::SceneObject> emptyMessage;

    Tzor::Trevane::UI::ListAdapter<Row> rows;
    std::vector<NewsData> visualAds; // the pinned items that the slideshow was made from
    std::vector<NewsData> readableNews;
    int currentOpenNews = -1;
    ReadViewHandler onOpenReadView;
};

} // namespace Krel::UI
