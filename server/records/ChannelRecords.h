#pragma once
// What the server keeps in its part as the hosted chat service. It is stored as it stands here.

#include "model/guild/HostedMessage.h"

#include <map>
#include <vector>

namespace Tzor::Server {

struct MessageReport
{
    std::string reporter;  // their account
    Quib::Message message; // as the server has it, whatever the reporter said that it was
    std::string offense;

    template <class F> static void Fields(F& f)
    {
        f("reporter", &MessageReport::reporter);
        f("message", &MessageReport::message);
        f("offense", &MessageReport::offense);
    }
};

struct ChannelRecords
{
    static constexpr size_t MAX_HISTORY = 500; // messages of a channel
    static constexpr size_t MAX_REPORTS = 1000;

    std::map<std::string, std::vector<Quib::Message>> history; // by channel, the oldest first
    std::vector<MessageReport> reports;                        // the oldest first
    int64_t lastMessageId = 0;

    // Gives the message its id, and keeps it unless it is a passing one.
    Quib::Message Add(Quib::Message message, bool persist = true)
    {
        message.id = ++lastMessageId;
        if (persist) {
            std::vector<Quib::Message>& kept = history[message.to];
            kept.push_back(message);
            if (kept.size() > MAX_HISTORY)
                kept.erase(kept.begin());
        }
        return message;
    }

    template <class F> static void Fields(F& f)
    {
        f("history", &ChannelRecords::history);
        f("reports", &ChannelRecords::reports);
        f("last_message_id", &ChannelRecords::lastMessageId);
    }
};

} // namespace Tzor::Server
