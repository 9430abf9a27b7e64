#pragma once
// The server's record of a guild: its members and its chat, which also tells who joined, left or changed rank. All of
// it is stored.

#include "model/guild/ChatMessage.h"
#include "model/guild/Guild.h"
#include "server/records/Counts.h"

#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace Tzor::Server {

struct GuildMember
{
    Client::Model::GuildUserStatus status = Client::Model::GuildUserStatus::MEMBER;
    int donations = 0;
    WeeklyCount weeklyDonations;
    WeeklyCount questScore;

    template <class F> static void Fields(F& f)
    {
        f("status", &GuildMember::status);
        f("donations", &GuildMember::donations);
        f("weekly_donations", &GuildMember::weeklyDonations);
        f("quest_score", &GuildMember::questScore);
    }
};

struct GuildRecord
{
    Client::Model::Guild guild;                 // Describe (Guilds.h) adds the number of members, trophies and the like
    std::map<std::string, GuildMember> members; // by account
    std::vector<Client::Model::ChatMessage> messages;
    std::map<int64_t, std::string> senders; // accounts that sent the messages, by timestamp
    int64_t questWeek = 0;                  // the week of the latest quest; older records lack this and get 0
    WeeklyCount questScoreOfLeavers;
    WeeklyCount questClaims;
    int64_t sampleRequestAt = 0; // when a sample member last asked for cards, in UTC seconds

    template <class F> static void Fields(F& f)
    {
        f("guild", &GuildRecord::guild);
        f("members", &GuildRecord::members);
        f("messages", &GuildRecord::messages);
        f("senders", &GuildRecord::senders);
        f("quest_week", &GuildRecord::questWeek);
        f("quest_score_of_leavers", &GuildRecord::questScoreOfLeavers);
        f("quest_claims", &GuildRecord::questClaims);
        f("sample_request_at", &GuildRecord::sampleRequestAt);
    }
};

} // namespace Tzor::Server
