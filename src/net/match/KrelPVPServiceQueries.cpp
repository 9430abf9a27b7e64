// The requests of KrelPVPService about finished and running matches, and the offer of a revenge after a match.

#include "net/client/BuildInfo.h"
#include "net/match/KrelPVPService.h"
#include "net/requests/Endpoints.h"

namespace Tzor::Client {

void KrelPVPService::GetMatchCommands(const std::string& matchId, Answer<Model::GetMatchCommandsResponse> callback)
{
    // The refusal reaches the callback before this method returns, without any request, so the
    // caller has to be ready for its answer by then.
    if (matchId.empty()) {
        callback(ResponseError{.message = "ID_MATCH_ID_EMPTY"}, {});
        return;
    }
    Send(Endpoints::MATCH_COMMANDS, {{"match_id", matchId}}, std::move(callback));
}

void KrelPVPService::GetUserReplays(Answer<Model::GetUserReplaysResponse> callback)
{
    // SimVersion is also what MatchSearch sends with a match request, so the server gets the same
    // version for playing and for replaying.
    Send(Endpoints::MATCH_HISTORY, {{"sim_version", BuildInfo::SimVersion}}, std::move(callback));
}

void KrelPVPService::GetLatestMatches(Answer<std::vector<std::string>> callback)
{
    Send(Endpoints::LATEST_MATCHES, {}, std::move(callback));
}

void KrelPVPService::GetMatchReplay(const Model::ReplayOptions& options, bool opponentTeam,
                                    Answer<Model::GetMatchReplayResponse> callback)
{
    Members body{{"match_id", options.matchId}, {"opponent_team", opponentTeam}, {"debug", options.isDebug}};
    // The three fields go together: with an empty guildId, messageId and userId stay out of the
    // body even if they are set.
    if (!options.guildId.empty()) {
        body["guild_id"] = options.guildId;
        body["message_id"] = options.messageId;
        body["user_id"] = options.userId;
    }
    Send(Endpoints::MATCH_REPLAY, body, std::move(callback));
}

void KrelPVPService::RunSim(const std::string& matchId, Answer<Model::MatchSimResult> callback)
{
    Send(Endpoints::SIMULATE_MATCH, {{"match_id", matchId}, {"cl", BuildInfo::CL}}, std::move(callback));
}

void KrelPVPService::GetMatchSimSnapshots(const std::string& matchId, int startAt, int endAt,
                                          Answer<Model::MatchSimResult> callback)
{
    Send(Endpoints::MATCH_SNAPSHOTS, {{"match_id", matchId}, {"start_at_tick", startAt}, {"end_at_tick", endAt}},
         std::move(callback));
}

void KrelPVPService::SendRevengeMessage(const Model::RevengeMessage& message, Done callback)
{
    // With an empty match id nothing is sent; the error goes to the callback, or nowhere if that
    // is null.
    if (!message.matchId.empty())
        Send(Endpoints::REVENGE, message, std::move(callback));
    else if (callback)
        callback(ResponseError{.message = "ID_MATCH_ID_EMPTY"});
}

void KrelPVPService::SubscribeToRevengeMessages(std::function<void(const Model::RevengeMessage&)> onMessage)
{
    Listen<Model::RevengeMessage>("revengeMessage", [onMessage = std::move(onMessage)](const auto& message) {
        // A message without text is dropped here, so onMessage can rely on finding one.
        if (!message.message.empty())
            onMessage(message);
    });
}

void KrelPVPService::UnsubscribeToRevengeMessages()
{
    // The listener is found by its event name, so this has to be the same string as in
    // SubscribeToRevengeMessages.
    Off("revengeMessage");
}

} // namespace Tzor::Client
