#pragma once
// A message of the outside service that hosts the chat's channels. Everything except the id, the sender and the
// time comes unchecked from another player's client: show it as plain text, and ask QuibManager what its data means.

#include "json/Fields.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace Quib {

using MessageData = Json::OrderedMap<std::string, std::string>;

// The keys of a message's data. Readers ignore other keys.
namespace DataKey {
inline constexpr char CLIENT_ID[] = "clientId"; // the sender's clock in Unix ms; pairs a post with its local copy
inline constexpr char TYPE[] = "type";          // one of DataType
inline constexpr char STICKER_ID[] = "sticker_id";
inline constexpr char PHRASE_ID[] = "phrase_id";
inline constexpr char GUILD_USER_STATUS[] =
    "guildUserStatus"; // the name of the sender's rank; only in their guild's channel
} // namespace DataKey

namespace DataType {
inline constexpr char STICKER[] = "quib_predefine_sticker";
inline constexpr char PHRASE[] = "quib_predefine_phrase";
inline constexpr char PROFESSOR[] = "professor"; // a channel's automatic reply to the player
} // namespace DataType

struct Message
{
    int64_t id = 0;   // later messages of a channel have higher ones
    std::string from; // the sender's user id
    std::string nick;
    std::string to; // the channel's id
    std::string body;
    std::string topic;
    MessageData data;
    MessageData translations; // by locale
    int64_t created = 0;      // Unix ms

    // Empty if the data doesn't have this key.
    std::string_view Value(const std::string& key) const
    {
        const std::string* value = data.Find(key);
        return value ? std::string_view(*value) : std::string_view();
    }

    template <class F> static void Fields(F& f)
    {
        f("id", &Message::id);
        f("from", &Message::from);
        f("nick", &Message::nick);
        f("to", &Message::to);
        f("body", &Message::body);
        f("topic", &Message::topic);
        f("data", &Message::data);
        f("translations", &Message::translations);
        f("created", &Message::created);
    }
};

// A message that a client wants to publish.
struct Post
{
    std::string channelId;
    std::string body;
    MessageData data;
    bool filter = false;
    bool persist = true;

    template <class F> static void Fields(F& f)
    {
        f("channelId", &Post::channelId);
        f("body", &Post::body);
        f("data", &Post::data);
        f("filter", &Post::filter);
        f("persist", &Post::persist);
    }
};

// A complaint about a message, for the moderators.
struct Report
{
    std::string channelId;
    std::string body;
    std::string messageId; // in decimal
    std::string language;  // the reporter's
    std::string userId;    // the message's sender
    std::string offense;
    std::string description;

    template <class F> static void Fields(F& f)
    {
        f("channelId", &Report::channelId);
        f("body", &Report::body);
        f("messageId", &Report::messageId);
        f("language", &Report::language);
        f("userId", &Report::userId);
        f("offense", &Report::offense);
        f("description", &Report::description);
    }
};

} // namespace Quib
