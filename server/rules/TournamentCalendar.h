#pragma once
// When tournaments run. The first one in the game data runs every week. The others take turns of two days, so that
// there is always one that is coming and one that has just ended.

#include "model/gamedata/GamedataWrapper.h"
#include "server/records/Account.h"

namespace Tzor::Server {

// The tournaments that run, then the one that comes next, then the one that has just ended.
std::vector<Model::TournamentConfig> ListTournaments(const Client::Gamedata::GamedataWrapper& gamedata);

// No value unless the tournament is running now.
std::optional<Model::TournamentConfig> FindRunningTournament(const Client::Gamedata::GamedataWrapper& gamedata,
                                                             std::string_view instanceId);

// The player's run, which is completed first if the time of its tournament is up.
Model::Tournament& CurrentRun(Account& account, const Client::Gamedata::GamedataWrapper& gamedata);

// In a tournament, every card has the level that goes with its rarity, whoever plays it.
Model::UserCards AtTournamentLevel(const Client::Gamedata::GamedataWrapper& gamedata,
                                   const std::vector<std::string>& cardIds);

// The player's own deck, reduced to what a drafted deck has: the cards, one ability and one tower, not the king's.
Model::UserCards AsDrafted(const Client::Gamedata::GamedataWrapper& gamedata, const Model::UserDeck& deck);

} // namespace Tzor::Server
