#pragma once
// What a new player starts with: currencies for a few upgrades, the cards of the first league, decks of them, and a
// gift in the mailbox.

#include "model/gamedata/GamedataWrapper.h"
#include "server/records/Account.h"

namespace Tzor::Server {

void SetUpNewPlayer(Account& account, const Client::Gamedata::GamedataWrapper& gamedata);

} // namespace Tzor::Server
