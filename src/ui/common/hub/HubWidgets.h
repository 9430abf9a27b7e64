#pragma once
// What other features bring to the hub. Each widget is a template whose root fills the place that it is given and, if
// an interface is named here, implements that. The hub does without those that are missing.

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

// On the battle page, with their sizes in canvas units.
inline constexpr char CHEST_GROUP_WIDGET[] = "Krel/2.0_MainHub/ChestGroup";    // 321 by 108, over the bottom bar
inline constexpr char FREE_CHEST_WIDGET[] = "Krel/2.0_MainHub/FreeChest";      // 64 by 72, left of the battle button
inline constexpr char QUEST_GROUP_WIDGET[] = "Krel/2.0_MainHub/QuestGroup";    // 156 by 42, beside the player's name
inline constexpr char CHAT_PREVIEW_WIDGET[] = "Krel/1.1_QuibChat/ChatPreview"; // 321 by 44, under these two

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
    virtual bool AnimateNewQuestProgress(std::function<void()> onComplete) = 0; // whether it has grown
};

// The pages of the messaging popup, about 300 by 440. Their classes also derive from TabViewCell.
inline constexpr char NEWS_FEED_WIDGET[] = "Krel/5.0_Messaging/NewsFeed";
inline constexpr char MAILBOX_WIDGET[] = "Krel/5.0_Messaging/Mailbox";

using ReadViewHandler = std::function<void(bool open)>; // a single post or letter has been opened, or closed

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

// The guild's chat and the open chat register these with the ServiceLocator; the bodies answer while they haven't.
class IDonationsWhileAway
{
public:
    virtual ~IDonationsWhileAway() = default;
    virtual void CheckForDonationsWhileAway(std::function<void()> onComplete) { onComplete(); } // never empty
};

class IOpenChat
{
public:
    virtual ~IOpenChat() = default;
    virtual bool OpenChatWindow() { return false; }      // false while the chat is switched off or not connected
    virtual bool OpenGuildChatWindow() { return false; } // the same, at the room of the player's guild
};

} // namespace Krel::UI
