#pragma once
// What the inhabitants of the sample world are called, and what they say.

#include "model/guild/Guild.h"
#include "server/sample/SampleWorld.h"

namespace Tzor::Server::Sample {

// A name is one of each. The lengths of the lists have no common divisor, so going round both gives every pair.
inline constexpr const char* NAME_STARTS[] = {"Moss",  "Briar", "Dew",    "Ember", "Thorn", "Wren", "Sloe",
                                              "Reed",  "Ash",   "Burr",   "Dusk",  "Hazel", "Mist", "Rook",
                                              "Sedge", "Tansy", "Yarrow", "Pine",  "Cinder"};
inline constexpr const char* NAME_ENDS[] = {"foot", "wick", "song",  "cap",  "tail", "brook", "wing",
                                            "paw",  "dale", "spark", "nose", "root", "bell"};

inline constexpr const char* COUNTRIES[] = {"US", "GB", "DE", "RU", "CA", ""};

struct GuildPlan
{
    const char* name;
    const char* region;
    int badge;
    Client::Model::GuildTypes type;
    int minPoints;
    int level;
    int members;
    int bestTrophies; // of its leader; the others lie between these and the minimum
    const char* description;
};

using enum Client::Model::GuildTypes;

inline constexpr char INVITING_GUILD[] = "Acorn Academy";

inline constexpr GuildPlan GUILDS[] = {
    {"Crown of Thorns", "INTL", 8, ASK_TO_JOIN, 2400, 6, 14, 3900, "Top of the canopy, three seasons running."},
    {"Lantern Keepers", "EU", 1, OPEN, 400, 5, 50, 2600, "We keep the lights on. Give what you can spare."},
    {SAMPLE_GUILD, "INTL", 11, OPEN, 300, 3, 23, 1750, "Up late, always ready for a friendly. Be kind, donate daily."},
    {"Root and Branch", "NA", 12, ASK_TO_JOIN, 600, 4, 18, 2200, "Tell us your favourite card when you knock."},
    {"Moonlit Mire", "AS", 3, OPEN, 1400, 4, 12, 2900, "Slow decks, deep waters."},
    {"Die Wurzelbande", "EU", 9, OPEN, 200, 2, 15, 1400, "Gemütlich, aber nicht zu unterschätzen."},
    {"Лесная братва", "EU", 21, OPEN, 100, 3, 13, 1900, "Делимся картами и не ссоримся."},
    {INVITING_GUILD, "INTL", 2, OPEN, 0, 2, 17, 700, "New to the glade? No question is too small."},
    {"Puddle Jumpers", "OC", 13, OPEN, 0, 1, 9, 520, "Here for the splash."},
    {"Maple Moths", "CA", 23, ASK_TO_JOIN, 0, 2, 7, 1100, "Drawn to every light."},
    {"Luciérnagas", "SA", 18, OPEN, 500, 2, 8, 1600, "Pequeñas, pero brillamos juntas."},
    {"Lone Baobab", "AF", 25, OPEN, 0, 1, 1, 640, "One tree is the start of a forest."},
};

inline constexpr int PLAYERS_WITHOUT_GUILD = 20;
inline constexpr char MODERATOR[] = "Lamplighter"; // chatrooms.json lists the id that follows from this name

// Each is said in turns by two members.
inline constexpr const char* CONVERSATIONS[][3] = {
    {"Good evening, all!", "Evening! Any luck today?", "Three wins in a row, and then the moths came."},
    {"How do you stop a Bristleboar at the bridge?",
     "Drop something cheap in front of it, so that the charge is wasted. The tower does the rest.",
     "That worked, thank you 🙂"},
    {"Thanks for the cards, whoever that was.", "Any time.", "One more upgrade and my deck is done."},
    {"We are not far from this week's quest.", "I'll fell a few towers after supper.", "Same here 🌲"},
    {"Is the Wasp Nest worth its energy?", "Only if you can defend it. I keep Frostcap in hand for that.",
     "I'll try it in a friendly first."},
    {"New league!", "Well done! 🎉", "It only took me eleven tries."},
    {"Lost by one hit point.", "Ouch. Overtime?", "The very last second of it."},
};

} // namespace Tzor::Server::Sample
