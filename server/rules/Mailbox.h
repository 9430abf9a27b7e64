#pragma once
// Players' mailboxes. Mail that brings items always arrives. Letters and invitations from other players are refused
// once there are too many, so that nobody can flood a mailbox.

#include "server/records/Account.h"

namespace Tzor::Server {

struct World;

// Puts the mail into the box, under an id of its own. False if the box takes no more of its type.
bool PutMail(Account& to, Model::Gift mail);

// Calls PutMail, and tells the player at once if they are online.
bool SendMail(World& world, Account& to, Model::Gift mail);

// Removes the mail, and tells the player's devices after the current request has been answered.
void RemoveMail(World& world, Account& from, const std::string& uid);

// As much mail as the client takes at once, the newest first. The client asks again when the player has dealt with all
// of it.
std::vector<Model::Gift> ListMail(const Account& account);

} // namespace Tzor::Server
