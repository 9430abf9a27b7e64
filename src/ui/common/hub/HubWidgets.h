#pragma once
// The widgets that other features add to the hub. Each is a template whose root fills the place that the hub gives it.
// Where this file has an interface for a widget, the class on that root implements it.

#include <functional>
#include <memory>

namespace Tzor::Client::Model {
struct NewsData;
}

namespace Krel {
struct MenuConfig;
}

namespace Krel::UI {

class PopupTopBarContainer;

// Widgets of the battle page, whose template puts each in a WidgetPlace.
class IChestGroup
{
public:
    virtual ~IChestGroup() = default;
    virtual void Init(std::shared_ptr<MenuConfig> config) = 0;
    virtual void PlayChestReceivedAnimation() = 0;
};

class IQuestGroup
{
public:
    virtual ~IQuestGroup() = default;
    virtual void SetUpQuest() = 0;
    virtual bool AnimateNewQuestProgress(std::function<void()> onComplete) = 0; // false if there is no new progress
};

// The pages of the messaging popup. They measure about 300 by 440 canvas units, and their classes also derive from
// TabViewCell.
inline constexpr char NEWS_FEED_WIDGET[] = "Krel/5.0_Messaging/NewsFeed";
inline constexpr char MAILBOX_WIDGET[] = "Krel/5.0_Messaging/Mailbox";

using ReadViewHandler = std::function<void(bool open)>; // the player has opened a single post or letter, or closed it

class INewsFeed
{
public:
    virtual ~INewsFeed() = default;
    virtual void Init(ReadViewHandler onOpenReadView) = 0;
    virtual void ShowNewsView(const Tzor::Client::Model::NewsData& news) = 0;
};

class IMailbox
{
public:
    virtual ~IMailbox() = default;
    virtual void Init(PopupTopBarContainer* topBar, ReadViewHandler onOpenReadView) = 0;
};

} // namespace Krel::UI
