/*
 * Sends the requests for each stage of a draft tournament: fetch, join, draft, quit and claim. The
 * first four go through SendForUpdate and answer with an optional tournament, so one handler can
 * take in the new state after any of them. The two claims go through Send and answer with a reward
 * response instead, so a caller that needs the tournament after a claim has to take it from there
 * or fetch it.
 */
#include "net/services/TournamentService.h"

#include "net/requests/Endpoints.h"

namespace Tzor::Client {

void TournamentService::GetTournament(Answer<std::optional<Model::Tournament>> callback)
{
    SendForUpdate(Endpoints::TOURNAMENT, {}, std::move(callback));
}

void TournamentService::JoinTournament(const std::string& tournamentId, bool freeToken,
                                       Answer<std::optional<Model::Tournament>> callback)
{
    SendForUpdate(Endpoints::JOIN_TOURNAMENT, {{"tournament_id", tournamentId}, {"free_token", freeToken}},
                  std::move(callback));
}

void TournamentService::DraftCard(const std::string& cardId, Answer<std::optional<Model::Tournament>> callback)
{
    SendForUpdate(Endpoints::DRAFT_CARD, {{"card_id", cardId}}, std::move(callback));
}

void TournamentService::QuitTournament(Answer<std::optional<Model::Tournament>> callback)
{
    SendForUpdate(Endpoints::QUIT_TOURNAMENT, {}, std::move(callback));
}

void TournamentService::ClaimReward(Answer<Model::TournamentClaimRewardResponse> callback)
{
    Send(Endpoints::CLAIM_TOURNAMENT, {}, std::move(callback));
}

void TournamentService::ClaimOneTimeReward(Answer<Model::TournamentClaimRewardResponse> callback)
{
    Send(Endpoints::CLAIM_TOURNAMENT_ONCE, {}, std::move(callback));
}

} // namespace Tzor::Client
