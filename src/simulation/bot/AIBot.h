#pragma once
// The computer's player, in matches without a human opponent. Once per tick it rates both halves of the arena, takes a
// stance and perhaps plays a card. A plain value within the match's state: all its memory is here, and it draws from
// the match's random numbers in a fixed order.
//
// It thinks as team 1, at large y. For a bot in slot 0, all positions that it reads or chooses are mirrored.

#include "simulation/agents/AgentIndexList.h"
#include "simulation/data/AICardModel.h"

namespace Tzor::Simulation {

class Match;

struct AIBot
{
    enum BotStates
    {
        NEUTRAL,
        ATTACKING,
        DEFENDING,
        REPEL_THREAT
    };

    struct BotStateInfo
    {
        int botState = NEUTRAL;
        int leftOffensiveRating = 0; // own strength; left is x below 9000
        int rightOffensiveRating = 0;
        int leftDefensiveRating = 0; // the enemy's strength
        int rightDefensiveRating = 0;
        int imminentThreat = 0; // AgentIndex, 0: none
        int zoneMinY = 0;       // where units are dropped
        int zoneMaxY = 0;
        AgentIndexList friendlyUnits;
        AgentIndexList enemyUnits;
        AgentIndexList friendlyBuildings;
        AgentIndexList enemyBuildings;
        int opponentCardsPlayed = 0;
        int ticksSinceLastAction = 0;
        int nextCardTickWait = 0;
        bool specialAvailable = true;
        int cardToPlayIndex = -1; // in the tray; -1: none chosen
    };

    int slot = 0;
    AIBotBehaviourData botData;
    BotStateInfo currentBotInfo;

    AIBot() = default;
    AIBot(const Match& match, int slot);

    void TickBot(Match& match);
    void OnCardUsed(int slot);
};

} // namespace Tzor::Simulation
