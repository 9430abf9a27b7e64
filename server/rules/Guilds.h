#pragma once
// Guilds, their members and their chat. Members who are online are sent every chat message, and also the guild's record
// whenever its experience or description changes.

#include "model/Response.h"
#include "server/records/Accounts.h"
#include "server/records/GuildRecord.h"

#include <optional>
#include <string>

namespace Tzor::Server {

struct World;
struct Match;

// The player's guild, or the one of this id; null if there is none.
GuildRecord* FindGuild(World& world, const Account& player);
GuildRecord* FindGuild(World& world, const std::string& id);

// The guild as clients get it, including numbers that are computed, such as members and trophies.
Model::Guild Describe(const World& world, const GuildRecord& record);
// All guilds, the one with the most trophies first.
std::vector<Model::Guild> RankGuilds(const World& world);
bool IsOnline(const World& world, const Account& account); // a sample player counts as online in some hours
std::vector<Model::GuildLeaderboard> ListMembers(const World& world, const GuildRecord& record);

// What a member has done for the guild in one week.
struct WeeklyDeeds
{
    int towers = 0; // towers destroyed; the guild's quest counts them
    int donations = 0;
};
WeeklyDeeds DeedsInWeek(const World& world, const std::string& id, const GuildMember& member, int64_t week);
WeeklyDeeds DeedsThisWeek(const World& world, const std::string& id, const GuildMember& member);

// Sorts the rows of a leaderboard by this data member, the highest first, and numbers their positions from 1.
template <class Row, class Member> void RankRows(std::vector<Row>& rows, Member member)
{
    std::ranges::stable_sort(rows, std::ranges::greater(), member);
    for (size_t i = 0; i < rows.size(); ++i)
        rows[i].position = static_cast<int>(i + 1);
}

// Pushes the event to all members who are online, except to the account `except`.
void TellMembers(World& world, const GuildRecord& record, std::string_view event, const Json::Value& payload,
                 std::string_view except = {});

// For each level that the guild reaches, mails its rewards to the members.
void GainGuildExperience(World& world, GuildRecord& record, int xp);
// The amount of a quest's reward with the perks of the player's guild, rounded up.
int RaiseQuestReward(const World& world, const Account& player, const std::string& item, int amount);

// Posts a message from this player. Messages are identified by their time, so no two get the same.
Model::ChatMessage& Post(World& world, GuildRecord& record, const Account& from, Model::GuildMessageTypes type,
                         const std::string& text, const std::optional<Model::ChatMessagePayload>& payload = {});
// Sends a changed message to the members again.
void Announce(World& world, const GuildRecord& record, const Model::ChatMessage& message);
// Null if there is no message of this type and time.
Model::ChatMessage* FindMessage(GuildRecord& record, int64_t timestamp, Model::GuildMessageTypes type);

// Counts one more card from this donor towards the request.
void CountDonation(Model::ChatMessage& request, const Account& donor);

// Closes the offer of a friendly battle after the battle has been fought or given up.
void CloseOffer(World& world, const Match& match);
void WithdrawOffer(World& world, GuildRecord& record, Model::ChatMessage& offer);

// Makes the player a member, or returns the error that keeps them out. The payload says who let them in.
std::optional<Client::ResponseError> JoinGuild(World& world, const std::string& guildId, Account& player,
                                               const Model::ChatMessagePayload& payload = {});
// Records in the player's account that they belong to this guild, or to none if it is null.
void SetMembership(Account& player, const Model::Guild* guild, Model::GuildUserStatus status);
void SetRank(GuildRecord& record, Account& member, Model::GuildUserStatus status);
// Also removes the member's requests and offers; what they have done for the week's quest stays. If they were the
// leader, the next in rank becomes leader. A guild without members is deleted.
void RemoveMember(World& world, GuildRecord& record, Account& player);
void ChooseLeader(World& world, GuildRecord& record); // the member with the highest rank, if the guild has no leader

} // namespace Tzor::Server
