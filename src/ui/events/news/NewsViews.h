#pragma once
// A news item as a row and as an article. Their templates set all fields.

#include "canvas/controls/ScrollRect.h"
#include "model/store/News.h"
#include "ui/framework/controls/ButtonBaseController.h"
#include "ui/framework/images/AsyncImage.h"
#include "ui/framework/lists/ScrollViewCell.h"
#include "ui/framework/widgets/TimerWidgetController.h"

namespace Krel::UI {

using Tzor::Client::Model::NewsData;
using ReadNewsAction = std::function<void(const NewsData&)>;

std::string GetNewsCellLink(const NewsData& news); // empty if the item is read as an article
std::string LocalizeNews(const std::string& text); // the text may be a key or a plain sentence

// The piece `news_picture`: an item's picture, with a spinner while it is loading.
class NewsPicture : public Engine::Component
{
public:
    void Show(const std::string& path); // a web address or a template's path; for any other, the default picture stays

    template <class F> static void Fields(F& f)
    {
        f("art", &NewsPicture::art);
        f("spinner", &NewsPicture::spinner);
    }

private:
    Engine::Handle<Engine::Image> art;
    Engine::Handle<Engine::SceneObject> spinner;
};

class NewsCellController : public Tzor::Trevane::UI::ScrollViewCell
{
public:
    static constexpr char PATH[] = "Krel/5.0_Messaging/MOTDNewsCell";

    void Init(const NewsData& news, ReadNewsAction onRead);
    void OnClickRead();

    template <class F> static void Fields(F& f)
    {
        using This = NewsCellController;
        f("title", &This::title);
        f("ribbon", &This::labelGroup);
        f("ribbonText", &This::label);
        f("category", &This::type);
        f("description", &This::description);
        f("date", &This::date);
        f("icon", &This::image);
        f("linkIcon", &This::linkIcon);
        f("linkIcons", &This::linkIcons);
        f("newBadge", &This::newBadge);
        f.Method("OnClickRead", &This::OnClickRead);
    }

private:
    void OnEnable() override { ShowBadge(); }
    void ShowBadge();

    Engine::Handle<Engine::Label> title;
    Engine::Handle<Engine::SceneObject> labelGroup;
    Engine::Handle<Engine::Label> label;
    Engine::Handle<Engine::Label> type;
    Engine::Handle<Engine::Label> description;
    Engine::Handle<Engine::Label> date;
    Engine::Handle<Engine::Image> image;
    Engine::Handle<Engine::Image> linkIcon;
    std::vector<Engine::AssetRef<Engine::Sprite>> linkIcons; // for an article, a web page and a screen of the game
    Engine::Handle<Engine::SceneObject> newBadge;

    NewsData data;
    ReadNewsAction onClickRead;
};

class NewsViewController : public Engine::Component
{
public:
    void Init(const NewsData& news, bool hasPrevious, bool hasNext); // to be called while the object is active

    template <class F> static void Fields(F& f)
    {
        using This = NewsViewController;
        f("scroll", &This::scroll);
        f("headline", &This::title);
        f("seasonText", &This::seasonText);
        f("picture", &This::headerImage);
        f("category", &This::messageTypeText);
        f("date", &This::dateText);
        f("timer", &This::timer);
        f("message", &This::messageText);
        f("links", &This::buttons);
        f("previous", &This::previousButton);
        f("next", &This::nextButton);
    }

private:
    using Button = Engine::Handle<Tzor::Trevane::UI::ButtonBaseController>;

    Engine::Handle<Engine::ScrollRect> scroll;
    Engine::Handle<Engine::Label> title;
    Engine::Handle<Engine::Label> seasonText;
    Engine::Handle<NewsPicture> headerImage;
    Engine::Handle<Engine::Label> messageTypeText;
    Engine::Handle<Engine::Label> dateText;
    Engine::Handle<::UI::TimerWidgetController> timer;
    Engine::Handle<Engine::Label> messageText;
    Engine::Handle<Engine::SceneObject> buttons;
    Button previousButton;
    Button nextButton;
};

// The button of articles and slides: the template "Krel/5.0_Messaging/VisualAdsButton".
class NewsButton : public Engine::Component
{
public:
    static void Create(Engine::SceneObject* parent, const std::string& text, std::function<void()> onClick);

    template <class F> static void Fields(F& f) { f.Method("OnClick", &NewsButton::OnClick); }

private:
    void OnClick() { std::function<void()>{action}(); } // a copy, since the action may destroy this button

    std::function<void()> action;
};

} // namespace Krel::UI
