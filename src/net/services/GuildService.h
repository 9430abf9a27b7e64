#pragma once
// Guilds at the server: making, finding, joining and leaving them, their members and chat requests, card donations,
// friendly battles, and all rankings.

#include "model/events/Leaderboard.h"
#include "model/guild/ChatMessage.h"
#include "model/guild/Guild.h"
#include "model/match/MatchFound.h"
#include "net/requests/Service.h"

#include <string>
#include <vector>

namespace Tzor::Client {

class GuildService : public Service
{
public:
    using Service::Service;
    using MessageAnswer = Answer<std::shared_ptr<Model::ChatMessage>>; // null if the reply has none
    using MatchAnswer =
        std::function<void(const std::optional<Model::KrelMatchFoundResponse>& match, const Error& error)>;

    int DailyDonations() const { return dailyDonations; } // cards given today, as the server last said
    // The members of the player's own guild, as fetched last; null without a guild.
    const std::shared_ptr<const Model::GuildLeaderboardResponse>& UserGuildLeaderboard() const
    {
        return userGuildLeaderboard;
    }

    void CreateGuild(const Model::Guild& guild, Answer<Model::GuildInfoResponse> callback);
    void UpdateGuild(const Model::Guild& guild, Answer<Model::Guild> callback);
    void JoinGuild(const std::string& guildId, const std::string& message, Answer<Model::GuildInfoResponse> callback);
    void LeaveGuild(Done callback);
    void GetGuildInfo(const std::string& guildId, Answer<Model::GuildInfoResponse> callback);
    void GetUserGuildInfo(Answer<Model::GuildInfoResponse> callback);
    void GetGuildLeaderboard(const std::string& guildId, Answer<Model::GuildLeaderboardResponse> callback);
    void SearchGuild(const Model::SearchGuildQuery& query, Answer<Model::GuildSearchResponse> callback);

    // Members are named by their nicknames, messages by their timestamps.
    void ApproveUser(int64_t messageId, MessageAnswer callback);
    void DenyUser(int64_t messageId, MessageAnswer callback);
    void KickUser(const std::string& nickname, MessageAnswer callback);
    void PromoteUser(const std::string& nickname, Done callback);
    void DemoteUser(const std::string& nickname, Done callback);
    void InviteUser(const std::string& nickname, Done callback);
    void MessageGuild(const std::string& message, Done callback);
    void ShareReplay(const std::string& message, const Model::MatchInfo& match, Done callback);

    void AskDonation(const std::string& cardId, MessageAnswer callback);
    void SendDonation(int64_t messageId, MessageAnswer callback);

    // Answers with the match once somebody has accepted, or with an error. If nobody accepts in time, the player is
    // told and onTimeout is called in place of the callback.
    void FriendlyRequest(const std::string& message, int selectedDeck, const std::string& levelId,
                         std::function<void()> onTimeout, MatchAnswer callback);
    // An error means that the challenge can't be withdrawn any more: its match may be on the way, and is still awaited.
    void FriendlyCancel(Done callback);
    void FriendlyAccept(int selectedDeck, int64_t messageId, MatchAnswer callback);

    void GetGlobalUserLeaderboard(Answer<Model::UserSeasonLeaderboard> callback);
    void GetGlobalPreviousSeasonUserLeaderboard(Answer<Model::UserLeaderboardResponse> callback);
    void GetLocalUserLeaderboard(Answer<Model::UserLeaderboardResponse> callback);
    void GetGlobalGuildLeaderboard(Answer<Model::GuildsLeaderboardResponse> callback);
    void GetLocalGuildLeaderboard(Answer<Model::GuildsLeaderboardResponse> callback);
    void GetGlobalUserRainbowRoadLeaderboard(Answer<Model::UserLeaderboardResponse> callback);
    void GetGlobalGuildRainbowRoadLeaderboard(Answer<Model::GuildsLeaderboardResponse> callback);
    // Only the ranks of the player and of their guild in the two Rainbow Road rankings.
    void GetRainbowRoadLeaderboardPositions(Answer<Model::RainbowRoadLeaderboardPositions> callback);
    void GetFriendsLeaderboard(Answer<std::vector<Model::UserLeaderboardInfo>> callback);
    void GetGuildQuestLeaderboard(const std::string& guildId, const std::string& questId,
                                  Answer<Model::GuildLeaderboardResponse> callback);

private:
    void TakeDailyDonations(int count);

    int dailyDonations = 0;
    std::shared_ptr<const Model::GuildLeaderboardResponse> userGuildLeaderboard;
    int64_t friendlyMessageId = 0; // of the player's latest challenge; 0 if the server hasn't named one
};

// The number of cards that a member has given this week. `refId` is that of the member's row.
int GetWeeklyDonationsForUserRef(const Model::GuildLeaderboardResponse& members, const std::string& refId);

} // namespace Tzor::Client
