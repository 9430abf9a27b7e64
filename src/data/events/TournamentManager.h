#pragma once
// The player's draft tournament: holds its state between screens, asks the server for every change, and knows the cost
// of an entry and the contents of prizes. Made once at start-up, after ClientManager, CardManager and InventoryManager;
// main thread only.

#include "engine/SingleInstance.h"
#include "engine/scene/Handle.h"
#include "model/events/Tournament.h"
#include "model/gamedata/Leagues.h"
#include "model/store/ChestData.h"
#include "net/requests/Answer.h"

#include <memory>
#include <optional>
#include <string>

namespace Tzor::Client::Model {

// Takes over an update. The list of offered tournaments stays if the update has none.
void CopyTournament(Tournament& held, const Tournament& update);

UserCards GetCardsForType(const Tournament& tournament, Tournament::CardTypes type);

} // namespace Tzor::Client::Model

namespace Krel {

class TournamentManager : public Engine::SingleInstance<TournamentManager>, public Engine::Tracked
{
public:
    using State = Tzor::Client::Model::Tournament;
    using Config = Tzor::Client::Model::TournamentConfig;
    using Row = Tzor::Client::Gamedata::TournamentData;
    using Reward = Tzor::Client::Model::TournamentClaimRewardResponse;
    using Done = Tzor::Client::Done;

    TournamentManager();
    TournamentManager(const TournamentManager&) = delete;

    // The same object for the whole run; null until the server has sent the player's state. Each successful request
    // below updates it.
    const std::shared_ptr<State>& Tournament() const { return tournament; }
    void UpdateTournament(const State& update);
    // Whether the server may have a newer state: a call has failed, or the list has changed since.
    bool IsOutdated() const { return hasFailed || HasListChanged(); }
    bool HasListChanged() const; // a listed tournament has ended, and the server lists the next one

    void GetTournament(Done callback);
    void JoinTournament(const std::string& tournamentId, bool useFreeToken, Done callback);
    void DraftCard(const std::string& cardId, Done callback);
    void QuitTournament(Tzor::Client::Answer<State> callback); // answers with the state afterwards
    void ClaimReward(Tzor::Client::Answer<Reward> callback);
    void ClaimOneTimeReward(Tzor::Client::Answer<Reward> callback);

    const Config* GetTournamentConfigForCurrentInstance() const; // null if no tournament is being played
    int GetHighestWinsClaimed(const std::string& instanceId) const;

    static bool HasFreeEntry(const Row& row);
    static void ForceRemoveToken(const Row& row);       // uses up a free entry locally, until the server's update
    static std::string GetEntryFeeText(const Row& row); // with icons; empty if no entry is offered
    static int GetDraftEntryTokensCount();
    static std::optional<Tzor::Client::Model::ChestData> GetPrizeChestData(const Row& row, int wins);

private:
    Tzor::Client::Answer<std::optional<State>> Take(Done callback, bool usedFreeToken = false);
    Tzor::Client::Answer<Reward> TakeReward(Tzor::Client::Answer<Reward> callback);

    std::shared_ptr<State> tournament;
    bool hasFailed = false; // the latest call
    double listEnd = 0;     // when HasListChanged becomes true, in UTC seconds
};

} // namespace Krel
