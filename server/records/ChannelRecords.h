#pragma once
// The chat messages of all channels, and the players' reports about them.

#include "model/guild/ChannelMessage.h"
#include "server/records/FindSurplus.h"
#include "server/records/Records.h"

#include <fmt/format.h>

namespace Tzor::Server {

struct MessageReport
{
    std::string reporter;  // the reporter's account
    Quib::Message message; // the server's own copy, not the reporter's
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
    static constexpr int MAX_HISTORY = 500; // messages kept of each channel
    static constexpr int MAX_REPORTS = 1000;

    explicit ChannelRecords(WorldFile& file)
        : history(file, "channels"), reports(file, "message_reports"), counters(file, "counters")
    {
    }

    Records<std::vector<Quib::Message>> history; // by channel, the oldest first
    Records<MessageReport> reports;              // by message and reporter, the oldest message first

    // Gives the message its id, and keeps it in the history if it is to persist.
    Quib::Message Add(Quib::Message message, bool persist = true)
    {
        message.id = ++LastMessageId();
        if (persist) {
            std::vector<Quib::Message>& kept = history[message.to];
            const auto isAny = [](const Quib::Message&) { return true; };
            const auto isTheirs = [&](const Quib::Message& earlier) { return earlier.from == message.from; };
            if (const auto surplus = FindSurplus(kept, MAX_HISTORY, isAny, isTheirs); surplus != kept.end())
                kept.erase(surplus);
            kept.push_back(message);
        }
        return message;
    }

    int64_t& LastMessageId() { return counters["last_message_id"]; }

    // If a player reports the same message again, the new report replaces the first.
    void Add(const MessageReport& report)
    {
        const auto isAny = [](const auto&) { return true; };
        const auto isTheirs = [&](const auto& earlier) { return earlier.second.reporter == report.reporter; };
        if (const auto surplus = FindSurplus(reports.All(), MAX_REPORTS, isAny, isTheirs);
            surplus != reports.All().end())
            reports.Erase(surplus->first);
        reports[fmt::format("{:016} {}", report.message.id, report.reporter)] = report;
    }

private:
    Records<int64_t> counters;
};

} // namespace Tzor::Server
