#pragma once
// Fetches the replay of a finished match from the server and shows it as a battle. KrelPVPService::GetUserReplays lists
// the player's matches.

#include "model/match/MatchHistory.h"
#include "net/requests/Answer.h"

#include <string>

namespace Krel {

class KrelReplayManager
{
public:
    using ReplayOptions = Tzor::Client::Model::ReplayOptions;

    // Does nothing without a match id. If there is no replay, the player is told so. With an empty levelId, the match's
    // own level is used.
    static void StartReplay(const ReplayOptions& options, const std::string& levelId, bool opponentTeam);

    // Fetches the replay. Until the answer comes, the loading view blocks all input, since the battle that follows
    // would interrupt whatever the player had begun meanwhile.
    static void LoadReplay(const ReplayOptions& options, bool opponentTeam,
                           Tzor::Client::Answer<Tzor::Client::Model::GetMatchReplayResponse> callback);
};

} // namespace Krel
