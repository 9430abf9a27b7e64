#pragma once
// For tests of the channel chat: the player is the sample world's veteran.

#include "../player/GuildJourney.h"
#include "model/guild/ChannelMessage.h"

namespace Journeys {

struct ChatPlayer : GuildPlayer
{
    using GuildPlayer::GuildPlayer;

    // Another player, who listens to the channel.
    std::unique_ptr<PlainClient> MeetIn(const std::string& channel, const std::string& nickname, Rank rank = Rank::NONE)
    {
        auto other = Meet(nickname, rank);
        EXPECT_FALSE(other->Emit("/channel/subscribe", {{"channelId", channel}}).error);
        return other;
    }

    // Opens the chat, which begins in its first room, and closes the welcome note.
    void OpenChat()
    {
        if (!IsInMenu())
            StartInMenu();
        Tap("Extras/Chat");
        WaitFor("ChatView");
        Wait(0.5);
        if (Sees("Welcome"))
            Tap("InputLayer");
    }

    void EnterRoom(std::string_view name)
    {
        Tap("ChannelsButton");
        Tap(name);
        Wait(0.5);
    }

    Quib::Message LastOf(const std::string& channel)
    {
        Quib::Message last;
        Server().EditChannels([&](auto& records) {
            if (!records.history[channel].empty())
                last = records.history[channel].back();
        });
        return last;
    }

    // The player's next message, as it reaches `other`. A PlainClient acknowledges no push, so a message may come
    // again.
    Quib::Message HeardBy(PlainClient& other)
    {
        Quib::Message message;
        while (message.from == other.id || message.id <= lastHeard) {
            WaitUntil([&] { return other.HasReceived("/channel/published"); }, "a published message");
            message = Json::Read<Quib::Message>(other.Await("/channel/published").payload);
        }
        lastHeard = message.id;
        return message;
    }

    int64_t lastHeard = 0;
};

inline void Say(PlainClient& client, const std::string& channel, const std::string& body,
                const Json::Value& data = Json::ParseText("{}"))
{
    EXPECT_FALSE(client.Post("/channel/publish", {{"channelId", channel}, {"body", body}, {"data", data}}).error);
}

} // namespace Journeys
