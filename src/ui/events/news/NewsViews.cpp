/*
 * Fills the views of a news item: its row in the list, the opened article, the picture and the
 * link buttons. The row keeps a copy of its item and passes it to the read action on a click,
 * while the article view is filled anew for each item shown. Both go through the same helpers for
 * text and dates, so an item reads alike in either place.
 */
#include "ui/events/news/NewsViews.h"

#include "data/notifications/NotificationsManager.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/Constants.h"
#include "foundation/text/Culture.h"
#include "foundation/text/Text.h"
#include "foundation/text/TimeText.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/hub/DeepLinksManager.h"
#include "ui/events/EventHelpers.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/layout/UIUtility.h"

namespace Krel::UI {

using Tzor::Trevane::Localize;
using Tzor::Trevane::UI::ButtonState;

static const Engine::ComponentClasses<NewsPicture, NewsCellController, NewsViewController, NewsButton> newsViewClasses;

static std::string GetNewsDateText(const NewsData& news)
{
    constexpr double EIGHT_DAYS = 8 * Constants::TimeConstants::SECONDS_IN_DAY;
    // The timestamp is in seconds, like the server's time. An item seven days old gets a relative
    // text; at exactly eight days it changes to month and day.
    if (LocalPlayer::ServerTime() - static_cast<double>(news.timestamp) >= EIGHT_DAYS)
        return Tzor::Trevane::Culture::Current().FormatMonthAndDay(news.timestamp);
    // This function takes milliseconds, hence the factor: 1700 seconds are passed as 1700000.
    return Tzor::Trevane::GetTimeStampInDeltaTextFormat(news.timestamp * 1000);
}

std::string GetNewsCellLink(const NewsData& news)
{
    // An empty string means that the item is no link, whether the payload or just its link is
    // absent.
    return news.payload ? news.payload->cellLink : "";
}

std::string LocalizeNews(const std::string& text)
{
    // News may carry a text key or finished text, and the prefix decides: "ID_SALE" is looked up,
    // "Big sale" is shown as it is.
    return text.starts_with("ID_") ? Localize(text) : text;
}

void NewsPicture::Show(const std::string& path)
{
    // Web addresses are accepted by their prefix; any other path must be an asset name and exist.
    // Everything else falls back to the default picture, without a spinner.
    const bool canLoad = path.starts_with("http") || (IsAssetName(path) && UIPrefabsManager::PrefabExists(path));
    art.Get()->SetSprite(FindNamedIcon("News/pf_sprite_news_default"));
    SafeSetActive(spinner, canLoad);

    // The default picture also goes through the loader: if the previous item's picture is still loading, the loader
    // drops it.
    auto& loader = art.Get()->Object().GetOrAdd<Tzor::Trevane::UI::AsyncImageController>();
    // Set before the load starts, so that a picture which is ready at once still hides the
    // spinner. The closure holds the spinner's handle and not this object.
    loader.SetOnLoad([shown = spinner] { SafeSetActive(shown, false); });
    loader.SetSpriteToLoad(canLoad ? path : "ui_bundle/Krel/CommonIcons/News/pf_sprite_news_default");
}

void NewsCellController::Init(const NewsData& news, ReadNewsAction onRead)
{
    // Copied, because the click comes after the caller's reference may have gone.
    data = news;
    onClickRead = std::move(onRead);
    title.Get()->SetText(LocalizeNews(news.title));
    description.Get()->SetText(LocalizeNews(news.description));
    SafeSetActive(labelGroup, !news.label.empty());
    label.Get()->SetText(LocalizeNews(news.label));
    type.Get()->SetText(Localize("ID_NEWS_TYPE_" + news.category));
    date.Get()->SetText(GetNewsDateText(news));

    const auto icon = FindNamedIcon(news.icon);
    image.Get()->SetSprite(icon ? icon : FindNamedIcon("News/pf_icon_news_default"));
    const std::string link = GetNewsCellLink(news);
    // Picks 0 for no link, 1 for a web link and 2 for any other, so the template must supply three
    // icons in this order.
    linkIcon.Get()->SetSprite(linkIcons.at(link.empty() ? 0 : link.starts_with("http") ? 1 : 2));
    ShowBadge();
}

void NewsCellController::ShowBadge()
{
    SafeSetActive(newBadge, !data.id.empty() && Tzor::Events::NotificationsManager::Instance().IsUnread(
                                                    Tzor::Events::NotificationType::NEWS, data.id));
}

void NewsCellController::OnClickRead()
{
    // Hidden here because the row isn't filled again on a click; marking the item as read is left
    // to the action.
    SafeSetActive(newBadge, false);
    onClickRead(data);
}

void NewsViewController::Init(const NewsData& news, bool hasPrevious, bool hasNext)
{
    // A default payload lets the code below read its fields without testing for a missing one each
    // time.
    const auto payload = news.payload.value_or(Tzor::Client::Model::NewsDataPayload());
    title.Get()->SetText(LocalizeNews(news.title));
    headerImage.Get()->Show(news.image);
    messageTypeText.Get()->SetText(Localize("ID_NEWS_TYPE_" + news.category));
    SafeSetActive(seasonText, payload.season > 0);
    seasonText.Get()->SetText(std::to_string(payload.season));
    dateText.Get()->SetText(GetNewsDateText(news));
    messageText.Get()->SetText(LocalizeNews(news.message));

    const auto end = static_cast<double>(payload.timer);
    // The view is reused from article to article, so the previous countdown is stopped before the
    // new one is set.
    timer.Get()->StopRoutines();
    SafeSetActive(timer, end > LocalPlayer::ServerTime());
    timer.Get()->Init(end, {}, Localize("ID_TOURNAMENT_TIMER_ENDS_IN_FORMAT"));

    // Without this, the buttons of earlier articles would pile up.
    Tzor::Trevane::UI::UIUtility::ClearChildren(buttons.Get());
    for (const auto& [text, link] : payload.buttons)
        if (!link.empty())
            NewsButton::Create(buttons.Get(), text, [target = link] { DeepLinksManager::GoTo(target); });

    previousButton.Get()->SetState(hasPrevious ? ButtonState::ACTIVE : ButtonState::DISABLED);
    nextButton.Get()->SetState(hasNext ? ButtonState::ACTIVE : ButtonState::DISABLED);
    // Undoes the scrolling left over from the previous article.
    scroll.Get()->SetNormalizedPosition(Engine::VERTICAL, 1);
}

void NewsButton::Create(Engine::SceneObject* parent, const std::string& text, std::function<void()> onClick)
{
    // If the template can't be loaded, no button appears and the action is dropped.
    if (auto* button = UIPrefabsManager::Load<NewsButton>("Krel/5.0_Messaging/VisualAdsButton", parent)) {
        button->action = std::move(onClick);
        button->Object().Get<Tzor::Trevane::UI::ButtonBaseController>()->SetText(LocalizeNews(text));
    }
}

} // namespace Krel::UI
