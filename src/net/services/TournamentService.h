#pragma once
// Draft tournaments at the server. Its caller, the tournament manager, holds the
// state and hands out the prizes.

#include "model/events/Tournament.h"
#include "net/Service.h"

namespace Tzor::Client {

class TournamentService : public Service
{
public:
    using Service::Service;

    void GetTournament(Answer<Model::Tournament> callback);
    void JoinTournament(const std::string& tournamentId, bool freeToken, Answer<Model::Tournament> callback);
    void DraftCard(const std::string& cardId, Answer<Model::Tournament> callback);
    void QuitTournament(Answer<Model::Tournament> callback);
    void ClaimReward(Answer<Model::TournamentClaimRewardResponse> callback);
    void ClaimOneTimeReward(Answer<Model::TournamentClaimRewardResponse> callback);
};

} // namespace Tzor::Client
