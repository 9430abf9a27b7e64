#pragma once
// Some two hundred invented players in a dozen guilds, with decks, trophies and a few days of chat, so that no list is
// empty on the first day. They are the same in every new world. Nobody can log in as one of them, and they do nothing
// but lend the bot their names, score in live events and for their guilds, and keep players company there
// (GuildLife.h).

namespace Tzor::Server {

struct Account;
struct World;

inline constexpr char SAMPLE_GUILD[] = "The Night Owls"; // open to the veteran, with room for more

// Needs the game data, and a world without players.
void Inhabit(World& world);

// One of those whose trophies are nearest to the player's and whom they haven't just fought, as whom a bot plays; null
// if the world isn't inhabited.
const Account* FindRival(World& world, const Account& player);

void SendSampleInvitation(World& world, Account& player); // to another guild than SAMPLE_GUILD, if the world has it

} // namespace Tzor::Server
