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

// The new things of one type, by ids that the feature chooses. The value is true for unread mail and news, false for
// read ones, and null for most other types.
using Notifications = std::map<std::string, Json::Value>;

} // namespace Tzor::Events
