#pragma once
// What lies in a player's mailbox. What brings something always arrives; letters and invitations of other players only
// until there are too many, so that nobody can bury a mailbox.

#include "server/records/Account.h"

namespace Tzor::Server {

struct World;

// Puts the mail into the box, under an id of its own. False if the box takes no more of its type.
bool PutMail(Account& to, Model::Gift mail);

// The same for a player who may be online, and hears of it at once.
bool SendMail(World& world, Account& to, Model::Gift mail);

// The player's other devices hear of it, after the caller's own has had its answer.
void RemoveMail(World& world, Account& from, const std::string& uid);

// As much as the client takes at once, the newest first. It asks again when it has answered all of it.
std::vector<Model::Gift> ListMail(const Account& account);

} // namespace Tzor::Server
