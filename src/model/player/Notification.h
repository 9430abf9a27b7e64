#pragma once
// The badges that tell of something new.

#include "json/Fields.h"

#include <map>
#include <string>

namespace Tzor::Events {

// The names are parts of the keys under which badges are stored.
enum class NotificationType
{
    NONE,
    QUESTS,
    DAILY_QUESTS,
    STORY_QUESTS,
    GEM_CRAFTING,
    GACHA,
    PRISM_SHOP,
    MAIL,
    STORE,
    GUILDS,
    GUILD_QUEST,
    CHAT,
    NEWS,
    UPGRADABLE_CARDS,
    NEW_TOWERS,
    NEW_ABILITIES,
    NEW_CARDS,
    DAILY_LOGIN,
    QUIB_CHAT,
};
JSON_ENUM(NotificationType, NONE, QUESTS, DAILY_QUESTS, STORY_QUESTS, GEM_CRAFTING, GACHA, PRISM_SHOP, MAIL, STORE,
          GUILDS, GUILD_QUEST, CHAT, NEWS, UPGRADABLE_CARDS, NEW_TOWERS, NEW_ABILITIES, NEW_CARDS, DAILY_LOGIN,
          QUIB_CHAT)

// What is new of one type, by an id that the feature chose. The data is true for unread mail and news, false for read;
// null for most others.
using Notifications = std::map<std::string, Json::Value>;

} // namespace Tzor::Events
