#pragma once
// The rows of game data that the simulation reads: cards, units, bots and program modules. A row that names an unknown
// card type, role or action can't be read, so it never reaches a match.

#include "simulation/data/GameplayCommon.h"
#include "json/Fields.h"

#include <string>
#include <vector>

namespace Tzor::Simulation {

struct AICardModel
{
    std::string id;
    int cost = 0; // mana
    int rarity = 0;
    std::vector<std::string> unit; // ids of the units that the card puts on the field
    std::vector<int> summonCount;  // how many of each unit; 1 if missing
    std::vector<int> levelOffset;  // how far each unit's level is above the card's
    std::vector<GameplayCommon::BotAIRoles> aiRoles;
    std::vector<GameplayCommon::BotAIActions> aiActions;
    std::string layout;
    bool freeSpawn = false;
    int spawnInterval = 0; // ticks
    int actInterval = 0;   // ticks
    int cooldown = 0;      // milliseconds
    int arenaUnlock = 0;
    std::string growthFormula;
    std::string spawnAt; // a name for AIWorld::OverrideSnap
    GameplayCommon::CardTypes cardType{};

    template <class F> static void Fields(F& f)
    {
        f("id", &AICardModel::id);
        f("c", &AICardModel::cost);
        f("r", &AICardModel::rarity);
        f("un", &AICardModel::unit);
        f("ct", &AICardModel::summonCount);
        f("of", &AICardModel::levelOffset);
        f("airoles", &AICardModel::aiRoles);
        f("aiact", &AICardModel::aiActions);
        f("lo", &AICardModel::layout);
        f("fs", &AICardModel::freeSpawn);
        f("st", &AICardModel::spawnInterval);
        f("at", &AICardModel::actInterval);
        f("cd", &AICardModel::cooldown);
        f("u", &AICardModel::arenaUnlock);
        f("grow", &AICardModel::growthFormula);
        f("sa", &AICardModel::spawnAt);
        f("t", &AICardModel::cardType);
    }
};

struct AIUnitModel
{
    std::string id;
    std::string character;
    std::string program;
    std::string statsJSON; // an AgentData as JSON text
    std::string growthFormula;
    std::string rangeIndicatorPrefab;
    int healthBarSize = 0;

    template <class F> static void Fields(F& f)
    {
        f("id", &AIUnitModel::id);
        f("ch", &AIUnitModel::character);
        f("pr", &AIUnitModel::program);
        f("stats", &AIUnitModel::statsJSON);
        f("gr", &AIUnitModel::growthFormula);
        f("sip", &AIUnitModel::rangeIndicatorPrefab);
        f("hbs", &AIUnitModel::healthBarSize);
    }
};

struct AIBotBehaviourData
{
    std::string id;
    float actionFrequency = 0; // seconds between two plays; 0: a constant of game data decides
    int initialCardWait = 0;   // the bot waits until the opponent has played this many cards

    template <class F> static void Fields(F& f)
    {
        f("id", &AIBotBehaviourData::id);
        f("action_freq", &AIBotBehaviourData::actionFrequency);
        f("card_wait", &AIBotBehaviourData::initialCardWait);
    }
};

// A module of the program library: instructions for one program state, and the conditions for a unit to use them.
struct AIProgramData
{
    std::string id;
    std::vector<std::string> andConditions; // "bmv==1": all must be true
    std::vector<std::string> orConditions;  // at least one must be true, if there are any
    int special = 0;                        // runs only for units whose special behaviour for that state is this number
    int state = 0;
    std::vector<std::string> commands; // "GOTO:3"
    bool bypass = false;               // if this module comes first in a program, its first instruction is skipped

    template <class F> static void Fields(F& f)
    {
        f("id", &AIProgramData::id);
        f("andcond", &AIProgramData::andConditions);
        f("orcond", &AIProgramData::orConditions);
        f("spc", &AIProgramData::special);
        f("state", &AIProgramData::state);
        f("commands", &AIProgramData::commands);
        f("bypass", &AIProgramData::bypass);
    }
};

} // namespace Tzor::Simulation
