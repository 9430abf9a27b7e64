#pragma once
// Watches a running match of another player. Screens call SpectateMatch and build a battle from the answer. Until the
// battle has started, this class keeps the plays that arrive. Everything else about the match comes from
// KrelPVPService: its start, the number of spectators, emotes and cheers.

#include "model/match/MatchAction.h"
#include "net/requests/Service.h"

#include <string>
#include <vector>

namespace Tzor::Client {

class SpectateService : public Service
{
public:
    using Service::Service;

    // The target is the nickname or id of the player to watch.
    void SpectateMatch(const std::string& target, Answer<Model::SpectateMatchResponse> callback);

    // Plays that arrived before the battle ran. The battle adds them at its start, unless it already has them.
    const std::vector<Model::KrelMatchAction>& MissedActions() const { return missedActions; }

    void SendCheer(int slot);
    void LeaveMatch();

private:
    void OnConnected() override;
    bool IsOfAnother(const Model::KrelMatchAction& action) const;
    void OnMatchAction(const Model::KrelMatchAction& action);

    std::string matchId; // empty while no match is watched
    std::vector<Model::KrelMatchAction> missedActions;
    bool hasReconnected = false; // since SpectateMatch was called; counts only until the server has answered
};

} // namespace Tzor::Client
