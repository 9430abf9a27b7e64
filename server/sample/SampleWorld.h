#pragma once
// Some two hundred invented players in a dozen guilds, with decks, trophies and a few days of chat, so that no list is
// empty on the first day. They are the same in every new world. Nobody can log in as one of them, and they do nothing
// but lend the bot their names, score in live events and for their guilds, and keep the players in their guilds company
// (GuildLife.h).

namespace Tzor::Server {

struct Account;
struct World;

inline constexpr char SAMPLE_GUILD[] = "The Night Owls"; // the veteran's guild, with room for more members

// Needs the game data, and a world without players.
void Inhabit(World& world);

// The inhabitant as whom a bot plays against this player: one with about as many trophies, whom they haven't fought
// lately, and of another guild than their last few rivals. Null if the world isn't inhabited.
const Account* FindRival(World& world, const Account& player);

// Invites the player to another guild than SAMPLE_GUILD, if there is one.
void SendSampleInvitation(World& world, Account& player);

} // namespace Tzor::Server
