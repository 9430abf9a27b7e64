/*
 * Runs a replay in three steps: requests it from the match service, turns the answer into a battle
 * record and hands that to the game mode. StartReplay passes the last two steps to LoadReplay as
 * the callback, so the battle starts only when the answer comes. LoadReplay holds the loading view
 * open in the meantime.
 */
#include "battle/records/KrelReplayManager.h"

#include "battle/records/BattleRecord.h"
#include "foundation/IClientDisplay.h"
#include "foundation/Neighbour.h"
#include "net/client/ClientManager.h"
#include "net/match/KrelPVPService.h"
#include "net/neighbours/IGameMode.h"
#include "net/requests/LoadingScope.h"

namespace Krel {

using namespace Tzor::Client;

void KrelReplayManager::StartReplay(const ReplayOptions& options, const std::string& levelId, bool opponentTeam)
{
    if (options.matchId.empty())
        return;
    // Captures copies, since options and levelId are references that may be gone when the answer
    // comes.
    LoadReplay(options, opponentTeam, [=](const Error& error, const Model::GetMatchReplayResponse& replay) {
        if (error) // the error has already been shown
            return;
        std::optional<KrelData> record = FormatReplayData(replay);
        if (!record)
            return Neighbour<IClientDisplay>().ShowAlert({.title = "ID_GLOBAL_WARNING_TITLE",
                                                          .message = "ID_ERROR_REPLAY_NOT_AVAILABLE",
                                                          .isCritical = false,
                                                          .isFailure = true});
        if (!levelId.empty())
            record->levelId = levelId;
        if (!options.tournamentId.empty())
            record->tournamentGameDataId = options.tournamentId;
        Neighbour<IGameMode>().StartBattle(*record);
    });
}

void KrelReplayManager::LoadReplay(const ReplayOptions& options, bool opponentTeam,
                                   Answer<Model::GetMatchReplayResponse> callback)
{
    // The scope is created along with the callback, so the loading view is requested before the
    // call goes out.
    ClientManager::Instance().Get<KrelPVPService>().GetMatchReplay(
        options, opponentTeam,
        [loading = std::make_shared<LoadingScope>(LoadingScope::BLOCKING),
         callback = std::move(callback)](const Error& error, const Model::GetMatchReplayResponse& replay) mutable {
            // Lets go of the loading view first, because the callback may show an alert or start a
            // battle.
            loading.reset();
            callback(error, replay);
        });
}

} // namespace Krel
