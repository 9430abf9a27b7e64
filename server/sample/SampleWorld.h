#pragma once
// Some two hundred invented players in a dozen guilds, with decks, trophies and a few days of chat, so that no list is
// empty on the first day. They are the same in every new world. Nobody can log in as one of them, and they do nothing
// but lend the bot their names (matches/BotOpponents.h), score in live events and for their guilds, and keep the
// players in their guilds company (GuildLife.h).

namespace Tzor::Server {

struct Account;
struct World;

inline constexpr char SAMPLE_GUILD[] = "The Night Owls"; // has room for others, such as the veteran (Veteran.h)

// Adds these players and their guilds. The world must have the game data, and no players yet.
void Inhabit(World& world);

// Invites the player to a guild other than SAMPLE_GUILD, if there is one.
void SendSampleInvitation(World& world, Account& player);

} // namespace Tzor::Server
