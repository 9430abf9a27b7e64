/*
 * Sends the guild requests and carries their results into the rest of the client. Many calls only
 * pass the answer on, but others first update the chat, the card counts or the guild icon in the
 * player's statistics, so that the caller's callback finds these current. The service itself
 * remembers today's donation count and the member list of the player's own guild. Broadcasts tell
 * screens when the icon should be checked or the guild fetched again. The rankings near the end
 * are handed over without being stored.
 */
#include "net/services/GuildService.h"

#include "engine/Port.h"
#include "foundation/Neighbour.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "net/client/ClientErrorManager.h"
#include "net/client/ClientManager.h"
#include "net/neighbours/ICards.h"
#include "net/neighbours/IChat.h"
#include "net/ports/Attribution.h"
#include "net/requests/Endpoints.h"
#include "net/services/UserService.h"
#include "json/Json.h"

namespace Tzor::Client {

namespace {

void SetPlayersGuildIcon(const std::string& icon)
{
    // Before the statistics are loaded there is nothing to write to, and the icon is dropped.
    if (std::optional<Model::UserStat>& stat = ClientManager::Instance().Session().stat)
        stat->guildIcon = icon;
}

void Broadcast(const char* event)
{
    Trevane::GameEventsManager::Instance().BroadcastMessage(event);
}

// A guild without a badge is sent without an icon.
Members ToRequest(const Model::Guild& guild)
{
    // The guild must serialize to a JSON object, since as_object fails on any other kind of value.
    Members request = Json::Write(guild).as_object();
    if (guild.icon.empty())
        request.erase("icon");
    return request;
}

} // namespace

void GuildService::TakeDailyDonations(int count)
{
    // Replies that carry no count hold this marker. Storing it would overwrite the last real
    // count.
    if (count != Model::NO_DAILY_DONATIONS)
        dailyDonations = count;
}

void GuildService::CreateGuild(const Model::Guild& guild, Answer<Model::GuildInfoResponse> callback)
{
    Send(Endpoints::CREATE_GUILD, ToRequest(guild), std::move(callback));
}

void GuildService::UpdateGuild(const Model::Guild& guild, Answer<Model::Guild> callback)
{
    SendForUpdate(Endpoints::UPDATE_GUILD, ToRequest(guild),
                  [callback = std::move(callback)](const Error& error, const std::optional<Model::Guild>& updated) {
                      // The player's statistics hold their own copy of the icon, which would
                      // otherwise keep showing the old one.
                      if (updated)
                          SetPlayersGuildIcon(updated->icon);
                      // Without an updated guild the caller gets a default one, so the error has
                      // to be checked before the guild is used.
                      callback(error, updated.value_or(Model::Guild()));
                  });
}

void GuildService::JoinGuild(const std::string& guildId, const std::string& message,
                             Answer<Model::GuildInfoResponse> callback)
{
    Send(Endpoints::JOIN_GUILD, {{"guild", guildId}, {"msg", message}},
         [callback = std::move(callback)](const Error& error, const Model::GuildInfoResponse& info) {
             // Only a join that the server accepted is tracked, and before the caller hears of it.
             if (!error)
                 Engine::Port<Attribution>::Get().TrackGuildJoined();
             callback(error, info);
         });
}

void GuildService::LeaveGuild(Done callback)
{
    // The chat is cut before the request, so no more guild messages come in while the player is
    // leaving. If the server refuses, the player is still a member and the chat is connected
    // again.
    Neighbour<IChat>().Disconnect();
    Send(Endpoints::LEAVE_GUILD, {}, [callback = std::move(callback)](const Error& error) {
        if (error)
            Neighbour<IChat>().Connect();
        else
            Neighbour<IChat>().ClearMessages();
        callback(error);
    });
}

void GuildService::GetGuildInfo(const std::string& guildId, Answer<Model::GuildInfoResponse> callback)
{
    Send(Endpoints::GUILD_INFO, {{"guild", guildId}}, std::move(callback));
}

void GuildService::GetUserGuildInfo(Answer<Model::GuildInfoResponse> callback)
{
    // SendForReply hands over the whole reply, so a missing result can be told from an empty one.
    SendForReply(
        Endpoints::USER_GUILD_INFO, {}, [this, callback = std::move(callback)](const Error& error, const auto& reply) {
            if (error) {
                callback(error, {});
                return;
            }
            // A reply without a result is no error here; a default response takes its place and is
            // handled in the same way.
            const auto info = reply.result ? *reply.result : Model::GuildInfoResponse();
            // This last step runs either at once or after the statistics have arrived, so it
            // captures the info and the callback by value. It ignores its error: if the statistics
            // can't be fetched, the caller still gets the guild info.
            const auto take = [=, this](const Error&) {
                TakeDailyDonations(info.dailyDonations);
                // The icon is written into the statistics, so this comes after they are fetched,
                // and the broadcast follows so that listeners see the new icon.
                if (info.guild)
                    SetPlayersGuildIcon(info.guild->icon);
                Broadcast(Trevane::GameEventsConstants::ON_GUILD_CHECK_ICON);
                callback({}, info);
            };
            // The statistics name the player's guild, too. The answer to joining or leaving needn't have brought them.
            const std::string id = info.guild ? info.guild->id.value_or("") : "";
            // If the info names guild g2 while the statistics still say g1, they are out of date
            // and are fetched first. If both agree, or no statistics are loaded, the last step
            // runs at once.
            if (const Model::UserStat* stat = ClientManager::Instance().UserStat(); stat && stat->guildId != id)
                ClientManager::Instance().Get<UserService>().GetUserStat(take);
            else
                take({});
        });
}

void GuildService::GetGuildLeaderboard(const std::string& guildId, Answer<Model::GuildLeaderboardResponse> callback)
{
    Send(Endpoints::GUILD_MEMBERS, {{"guild", guildId}},
         [this, guildId, callback = std::move(callback)](const Error& error,
                                                         const Model::GuildLeaderboardResponse& members) {
             // The statistics are read when the answer arrives, not when the request is sent, so a
             // guild that was joined or left in the meantime counts.
             const Model::UserStat* stat = ClientManager::Instance().UserStat();
             // An error keeps the stored list. A player known to have no guild, or without
             // statistics, loses it. The members of a foreign guild go to the caller only and
             // leave the stored list as it was.
             if (!error && (!stat || stat->guildId.empty()))
                 userGuildLeaderboard = nullptr;
             else if (!error && stat->guildId == guildId)
                 userGuildLeaderboard = std::make_shared<const Model::GuildLeaderboardResponse>(members);
             callback(error, members);
         });
}

void GuildService::SearchGuild(const Model::SearchGuildQuery& query, Answer<Model::GuildSearchResponse> callback)
{
    Send(Endpoints::SEARCH_GUILD, query, std::move(callback));
}

void GuildService::ApproveUser(int64_t messageId, MessageAnswer callback)
{
    Send(Endpoints::APPROVE_USER, {{"messageId", messageId}},
         [callback = std::move(callback)](const Error& error, const Model::ChatMessageResponseWrapper& response) {
             // The chat is updated whenever the reply brings a message, whatever the error says.
             if (response.message) {
                 Neighbour<IChat>().UpdateMessage(*response.message, false);
                 // The application was settled elsewhere: the applicant is in a guild already. The
                 // player is told here, so callers needn't check the status.
                 if (response.message->statusCounter == Model::APPLICATION_MOOT)
                     ClientErrorManager::Instance().ShowErrorMessage("ID_ERROR_USER_ALREADY_IN_GUILD");
             }
             callback(error, response.message);
         });
}

void GuildService::DenyUser(int64_t messageId, MessageAnswer callback)
{
    Send(Endpoints::DENY_USER, {{"messageId", messageId}},
         [messageId, callback = std::move(callback)](const Error& error, const Model::ChatMessageResponseWrapper&) {
             // Messages are named by their timestamps, so the id that was sent also finds the
             // message in the chat. The callback's message is null even on success.
             if (!error)
                 Neighbour<IChat>().RemoveMessageAtTimestamp(messageId);
             callback(error, nullptr);
         });
}

void GuildService::KickUser(const std::string& nickname, MessageAnswer callback)
{
    SendForReply(Endpoints::KICK_USER, {{"targetId", nickname}},
                 [callback = std::move(callback)](const Error& error, const auto& reply) {
                     // A reply without a result doesn't count as done, even without an error: the
                     // callback gets null and nothing is broadcast.
                     const bool isDone = !error && reply.result;
                     callback(error, isDone ? reply.result->message : nullptr);
                     // The caller is answered first; only then are the listeners told to fetch the
                     // guild again.
                     if (isDone)
                         Broadcast(Trevane::GameEventsConstants::ON_GUILD_SHOULD_CALL_SERVER);
                 });
}

void GuildService::PromoteUser(const std::string& nickname, Done callback)
{
    // The value is a nickname, although the key says userId. The key depends on the endpoint:
    // KickUser uses targetId and InviteUser uses nickname.
    Send(Endpoints::PROMOTE_USER, {{"userId", nickname}}, std::move(callback));
}

void GuildService::DemoteUser(const std::string& nickname, Done callback)
{
    Send(Endpoints::DEMOTE_USER, {{"userId", nickname}}, std::move(callback));
}

void GuildService::InviteUser(const std::string& nickname, Done callback)
{
    Send(Endpoints::INVITE_USER, {{"nickname", nickname}}, std::move(callback));
}

void GuildService::MessageGuild(const std::string& message, Done callback)
{
    Send(Endpoints::MESSAGE_GUILD, {{"message", message}}, std::move(callback));
}

void GuildService::ShareReplay(const std::string& message, const Model::MatchInfo& match, Done callback)
{
    // The match is embedded as a JSON value of its own, not as a string.
    Send(Endpoints::SHARE_REPLAY, {{"message", message}, {"match_data", Json::Write(match)}}, std::move(callback));
}

void GuildService::AskDonation(const std::string& cardId, MessageAnswer callback)
{
    Send(Endpoints::ASK_DONATION, {{"itemId", cardId}},
         [callback = std::move(callback)](const Error& error, const Model::ChatMessageResponseWrapper& response) {
             // The reply's message goes straight into the chat, so the request's current state
             // shows before the caller is called.
             if (response.message)
                 Neighbour<IChat>().UpdateMessage(*response.message, false);
             callback(error, response.message);
         });
}

void GuildService::SendDonation(int64_t messageId, MessageAnswer callback)
{
    Send(Endpoints::SEND_DONATION, {{"messageId", messageId}},
         [this, callback = std::move(callback)](const Error& error, const Model::ChatMessageResponseWrapper& response) {
             // The card leaves the player's collection only once the server has accepted the
             // donation, so a refusal needs no undoing.
             if (!error) {
                 // The reply's message tells which card was given. If the message, its payload or
                 // the item is missing, no card count changes, but the daily count is still taken.
                 if (response.message && response.message->payload && response.message->payload->itemId)
                     Neighbour<ICards>().DecrementAccumulated(*response.message->payload->itemId);
                 TakeDailyDonations(response.dailyDonations);
             }
             callback(error, response.message);
         });
}

void GuildService::GetGlobalUserLeaderboard(Answer<Model::UserSeasonLeaderboard> callback)
{
    Send(Endpoints::GLOBAL_USERS, {}, std::move(callback));
}

void GuildService::GetGlobalPreviousSeasonUserLeaderboard(Answer<Model::UserLeaderboardResponse> callback)
{
    Send(Endpoints::PREVIOUS_SEASON_USERS, {}, std::move(callback));
}

void GuildService::GetLocalUserLeaderboard(Answer<Model::UserLeaderboardResponse> callback)
{
    Send(Endpoints::LOCAL_USERS, {}, std::move(callback));
}

void GuildService::GetGlobalGuildLeaderboard(Answer<Model::GuildsLeaderboardResponse> callback)
{
    Send(Endpoints::GLOBAL_GUILDS, {}, std::move(callback));
}

void GuildService::GetLocalGuildLeaderboard(Answer<Model::GuildsLeaderboardResponse> callback)
{
    Send(Endpoints::LOCAL_GUILDS, {}, std::move(callback));
}

void GuildService::GetGlobalUserRainbowRoadLeaderboard(Answer<Model::UserLeaderboardResponse> callback)
{
    Send(Endpoints::RAINBOW_USERS, {}, std::move(callback));
}

void GuildService::GetGlobalGuildRainbowRoadLeaderboard(Answer<Model::GuildsLeaderboardResponse> callback)
{
    Send(Endpoints::RAINBOW_GUILDS, {}, std::move(callback));
}

void GuildService::GetRainbowRoadLeaderboardPositions(Answer<Model::RainbowRoadLeaderboardPositions> callback)
{
    Send(Endpoints::RAINBOW_POSITIONS, {}, std::move(callback));
}

void GuildService::GetFriendsLeaderboard(Answer<std::vector<Model::UserLeaderboardInfo>> callback)
{
    Send(Endpoints::FRIENDS, {}, std::move(callback));
}

void GuildService::GetGuildQuestLeaderboard(const std::string& guildId, const std::string& questId,
                                            Answer<Model::GuildLeaderboardResponse> callback)
{
    // This result isn't stored, even for the player's own guild, so UserGuildLeaderboard never
    // holds quest scores.
    Send(Endpoints::QUEST_MEMBERS, {{"guildId", guildId}, {"questId", questId}}, std::move(callback));
}

int GetWeeklyDonationsForUserRef(const Model::GuildLeaderboardResponse& members, const std::string& refId)
{
    // Only rankings of type w_don count. If one lists ref r7 with a score of 12, the result is 12;
    // the first matching row wins.
    for (const Model::WeeklyLeaderboard& ranking : members.weeklyLeaderboard)
        if (ranking.type == "w_don")
            for (const Model::WeeklyLeaderboardItem& item : ranking.items)
                if (item.refId == refId)
                    return item.score;
    // Zero stands for a missing ranking and a missing row as well as for a member who gave
    // nothing.
    return 0;
}

} // namespace Tzor::Client
