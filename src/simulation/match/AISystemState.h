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
    int objective = 0; // which side towers this player has destroyed: 0 for none, 1 or 2 for one, 3 for both
    int score = 0;
    int useCount = 0;              // played cards that haven't been replaced in the hand yet
    int cooldown = 0;              // ticks until a card that is played now is replaced in the hand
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
    int shortMana = 0;              // the local player's plays that were refused for lack of mana
    int executeUseCardCommands = 0; // plays that have run, paid or not
    // The next three are written through AISystem. A rollback doesn't undo them.
    std::string restoreSimTicks;
    std::string lateUseCardCommandIds;
    std::string missedUseCardCommandIds;
    std::array<AISystemPlayer, 2> players;

    Json::Value ToJson() const;
};

} // namespace Tzor::Simulation
