#pragma once
// Mana, scores, results and rollbacks of a match, as the match report sends them to the server. Players are listed by
// slot.

#include "simulation/bot/AIBot.h"
#include "simulation/match/AICardLoadout.h"
#include "json/Fields.h"

#include <array>
#include <optional>
#include <string>

namespace Tzor::Simulation {

struct AISystemPlayer
{
    int slot = 0;
    int objective = 0; // sum of the indexes of the side towers that this player has destroyed
    int score = 0;
    int useCount = 0;              // played cards that haven't been replaced in the hand yet
    int cooldown = 0;              // ticks until the next played card would be replaced at once
    int specialCooldown = 0;       // how far the ability is charged, in ticks
    int specialCooldownFrames = 0; // how long the charging takes, in milliseconds
    int spentEnergy = 0; // reserved for plays that haven't run; filled in only when the state is read from outside
    int energy = 0;
    std::optional<AIBot> bot;
    AICardLoadout cardLoadout;

    int AvailableEnergy() const { return energy - spentEnergy; }
};

struct AISystemState
{
    int manaGenerationInterval = 0; // ticks per point
    std::string regularTimerResult;
    std::string overtimeResult;
    int matchEndedTick = 0;
    std::string matchEndedResult;
    int shortMana = 0;              // refused plays of the local player
    int executeUseCardCommands = 0; // plays that have run, paid or not
    // Three texts that are written from outside and stay after a rollback.
    std::string restoreSimTicks;
    std::string lateUseCardCommandIds;
    std::string missedUseCardCommandIds;
    std::array<AISystemPlayer, 2> players;

    // The document of the match report.
    Json::Value ToJson() const;
};

} // namespace Tzor::Simulation
