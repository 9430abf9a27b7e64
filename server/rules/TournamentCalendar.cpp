/*
 * Works out from the clock and the game data which tournaments run, so no schedule is stored.
 * FindRunningTournament searches that list, and CurrentRun uses it to close a player's run once
 * its time is up. The other functions turn card ids or a deck into cards at tournament level.
 */
#include "server/rules/TournamentCalendar.h"

#include "data/gamedata/BattleModes.h"
#include "data/gamedata/TableLookup.h"
#include "server/Calendar.h"

#include <fmt/format.h>

namespace Tzor::Server {

using Client::Gamedata::GamedataWrapper;

std::vector<Model::TournamentConfig> ListTournaments(const GamedataWrapper& gamedata)
{
    constexpr int64_t TURN_SECONDS = 2 * SECONDS_IN_DAY;
    const auto& rows = gamedata.tournamentData.items;

    std::vector<Model::TournamentConfig> listed;
    const auto add = [&](const std::string& id, int64_t number, int64_t start, int64_t end) {
        listed.push_back({fmt::format("{}_{}", id, number), id, static_cast<int>(start), static_cast<int>(end)});
    };
    if (!rows.empty())
        add(rows.front().id, CurrentWeek(), StartOfWeek(CurrentWeek()), EndOfThisWeek());
    // Rows after the first rotate by turn number. With 4 rows, turn 10 takes row 1 + 10 % 3 = 2,
    // the next turn row 3 and the one before row 1. The size check also avoids a modulo by zero.
    if (const int64_t turn = UtcSeconds() / TURN_SECONDS; rows.size() > 1)
        for (const int64_t number : {turn, turn + 1, turn - 1})
            add(rows[1 + number % (rows.size() - 1)].id, number, number * TURN_SECONDS, (number + 1) * TURN_SECONDS);
    return listed;
}

std::optional<Model::TournamentConfig> FindRunningTournament(const GamedataWrapper& gamedata,
                                                             std::string_view instanceId)
{
    const int64_t now = UtcSeconds();
    // The end is exclusive, so at the moment of a change only the new turn is running.
    for (const Model::TournamentConfig& instance : ListTournaments(gamedata))
        if (instance.id == instanceId && instance.startTime <= now && now < instance.endTime)
            return instance;
    return std::nullopt;
}

Model::Tournament& CurrentRun(Account& account, const GamedataWrapper& gamedata)
{
    Model::Tournament& run = account.tournament;
    // An empty activeTournamentId means there is no run to close.
    if (!run.activeTournamentId.empty() && !FindRunningTournament(gamedata, run.instanceTournamentId)) {
        run.completed = true;
        run.draftCardOptions.clear();
    }
    return run;
}

Model::UserCards AtTournamentLevel(const GamedataWrapper& gamedata, const std::vector<std::string>& cardIds)
{
    Model::UserCards cards;
    // Ids missing from the card table are dropped, so the result can be shorter than the list.
    for (const std::string& id : cardIds)
        if (const auto* card = Client::Gamedata::FindByPK(gamedata.cards, id))
            cards.push_back(std::make_shared<Model::UserCard>(Model::UserCard{
                id, GetCardLevelForBattleMode(gamedata, card->rarity, Client::Gamedata::DataBattleMode::DRAFT)}));
    return cards;
}

Model::UserCards AsDrafted(const GamedataWrapper& gamedata, const Model::UserDeck& deck)
{
    std::vector<std::string> ids = deck.cards;
    if (!deck.abilities.empty())
        ids.push_back(deck.abilities.front());
    // The king's tower comes first in the list, so the second is taken; a deck with fewer towers
    // adds none.
    if (deck.towers.size() > 1)
        ids.push_back(deck.towers[1]);
    return AtTournamentLevel(gamedata, ids);
}

} // namespace Tzor::Server
