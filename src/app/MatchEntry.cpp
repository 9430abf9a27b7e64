/*
 * Asks MatchSearch for a match and, for one that is already running, turns the answer into the
 * record that a battle starts from.
 */
#include "app/MatchEntry.h"

#include "battle/records/BattleRecord.h"
#include "data/player/SelectedDeck.h"
#include "foundation/ConstantWrapper.h"
#include "net/client/ClientManager.h"

namespace Krel {

using namespace Tzor::Client;

void FindRunningMatch(std::function<void(const std::optional<Model::KrelData>&)> callback)
{
    // This answers before the function returns, so a caller must be ready for its callback at
    // once.
    if (!Gamedata::ConstantWrapper().IsBattleReconnectEnabled())
        return callback(std::nullopt);

    ClientManager::Instance().Get<MatchSearch>().SendMatchReconnect(
        [callback = std::move(callback)](const Error&, const std::optional<Model::KrelMatchFoundResponse>& match) {
            // The error is dropped: a failed request looks like no match, and ConsoleGame then
            // seeks a new one.
            if (!match)
                return callback(std::nullopt);
            const bool hasBegun = match->startTimestamp > 0; // otherwise the server still waits for the players
            Model::KrelData record = BuildDataFromResponse(*match, hasBegun);
            record.hubScreen = Model::HubScreens::BATTLE;
            record.forceReconnect = hasBegun;
            callback(record);
        });
}

void RequestMatch(MatchSearch::MatchAnswer callback)
{
    ClientManager::Instance().Get<MatchSearch>().SendMatchRequest(MatchRequestForSelectedDeck(), std::move(callback));
}

} // namespace Krel
