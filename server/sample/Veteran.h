#pragma once
// A player who is past the tutorial and has everything unlocked, for trying the game out and for tests.

#include "server/records/Account.h"

namespace Tzor::Client::Gamedata {
struct GamedataWrapper;
}

namespace Tzor::Server {

inline constexpr char VETERAN_NAME[] = "Fernwhistle"; // of the first veteran; GameServer::AddVeteran names the others

// These change the account of a new player.
void CompleteTutorial(Account& account, const Client::Gamedata::GamedataWrapper& gamedata);
void MakeVeteran(Account& account, const Client::Gamedata::GamedataWrapper& gamedata);
void GiveSomeChests(Account& account, const Client::Gamedata::GamedataWrapper& gamedata); // one of each kind

} // namespace Tzor::Server
