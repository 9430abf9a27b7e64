#include "net/match/SpectateService.h"

#include "foundation/Neighbour.h"
#include "net/client/ClientManager.h"
#include "net/match/KrelPVPService.h"
#include "net/neighbours/IBattle.h"
#include "net/requests/Endpoints.h"

namespace Tzor::Client {

namespace {

constexpr char MATCH_ACTION_MESSAGE[] = "/spectate/match-action";

KrelPVPService& Matches()
{
    return ClientManager::Instance().Get<KrelPVPService>();
}

} // namespace

void SpectateService::SpectateMatch(const std::string& target, Answer<Model::SpectateMatchResponse> callback)
{
    // Listening begins before the request is sent, so that no play is lost in between.
    missedActions.clear();
    matchId.clear();
    hasReconnected = false;
    Listen<Model::KrelMatchAction>(MATCH_ACTION_MESSAGE, [this](const auto& action) { OnMatchAction(action); });
    Send(Endpoints::SPECTATE, {{"nickname", target}},
         [=, this](const Error& error, const Model::SpectateMatchResponse& watched) {
             if (watched.match) {
                 matchId = watched.match->matchId;
                 std::erase_if(missedActions, [&](const auto& action) { return IsOfAnother(action); });
                 Matches().WatchMatch(watched);
                 if (hasReconnected) // the answer may be older than plays whose pushes were lost with the socket
                     OnConnected();
             }
             callback(error, watched);
         });
}

// Not every server names the match in its pushes.
bool SpectateService::IsOfAnother(const Model::KrelMatchAction& action) const
{
    return !matchId.empty() && !action.matchId.empty() && action.matchId != matchId;
}

void SpectateService::OnMatchAction(const Model::KrelMatchAction& action)
{
    if (IsOfAnother(action))
        return;
    if (Neighbour<IBattle>().IsRunning())
        Neighbour<IBattle>().ProcessPvpAction(action, {});
    else
        missedActions.push_back(action);
}

void SpectateService::OnConnected()
{
    hasReconnected = true;
    if (matchId.empty())
        return;
    Matches().RejoinMatch(matchId, true);
    // A running battle itself asks for the plays that it has missed.
    if (Neighbour<IBattle>().IsRunning())
        return;
    Matches().GetMatchCommands(matchId, [this, of = matchId](const Error&,
                                                             const Model::GetMatchCommandsResponse& commands) {
        for (const auto& play : commands.useCardCommands)
            if (play && of == matchId)
                OnMatchAction(
                    {.matchId = of, .actionId = play->actionID, .lastActionId = play->lastActionID, .command = play});
    });
}

void SpectateService::SendCheer(int slot)
{
    if (!matchId.empty())
        Send(Endpoints::CHEER, {.matchId = matchId, .slot = slot});
}

void SpectateService::LeaveMatch()
{
    Off(MATCH_ACTION_MESSAGE);
    missedActions.clear();
    if (!matchId.empty())
        Send(Endpoints::LEAVE_SPECTATE, {{"match_id", std::exchange(matchId, {})}});
}

} // namespace Tzor::Client
