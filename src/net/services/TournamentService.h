#pragma once
// The requests for draft tournaments. The tournament manager sends them, keeps the state and hands out the prizes. An
// answer with neither an error nor a tournament leaves the state as it is.

#include "model/events/Tournament.h"
#include "net/requests/Service.h"

#include <optional>

namespace Tzor::Client {

class TournamentService : public Service
{
public:
    using Service::Service;

    void GetTournament(Answer<std::optional<Model::Tournament>> callback);
    void JoinTournament(const std::string& tournamentId, bool freeToken,
                        Answer<std::optional<Model::Tournament>> callback);
    void DraftCard(const std::string& cardId, Answer<std::optional<Model::Tournament>> callback);
    void QuitTournament(Answer<std::optional<Model::Tournament>> callback);
    void ClaimReward(Answer<Model::TournamentClaimRewardResponse> callback);
    void ClaimOneTimeReward(Answer<Model::TournamentClaimRewardResponse> callback);
};

} // namespace Tzor::Client
