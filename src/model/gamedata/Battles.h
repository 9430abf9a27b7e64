#pragma once
// The tables that set up battles: modes, the scripted battles of the tutorial, bots and ready-made decks.

#include "json/Fields.h"

#include <string>
#include <vector>

namespace Tzor::Client::Gamedata {

enum class DataBattleMode
{
    REGULAR,
    FRIENDLY,
    TOURNAMENT,
    FTE,
    DRAFT,
    TESTING_1 = 11,
    TESTING_2,
    TESTING_3,
    TESTING_4,
    TESTING_5,
    TESTING_6,
    TESTING_7,
    TESTING_8,
    TESTING_9,
};
JSON_ENUM(DataBattleMode, REGULAR, FRIENDLY, TOURNAMENT, FTE, DRAFT, TESTING_1, TESTING_2, TESTING_3, TESTING_4,
          TESTING_5, TESTING_6, TESTING_7, TESTING_8, TESTING_9)

struct BattleModesData
{
    DataBattleMode mode{};
    int initialMana = 0;
    int regularTimer = 0;       // seconds
    int escalationTimer = 0;    // seconds before the end of regular time
    int manaInterval = 0;       // ticks for each point of mana; 0: the constant "mana_threshold"
    int escalationInterval = 0; // ticks for each point of mana from the escalation on
    int overtimeLength = 0;     // seconds

    // The first number is for towers, the others are for cards by rarity.
    std::vector<int> cardLevelOverride; // the level at which all fight; 0: their own level
    std::vector<int> cardLevelMax;      // the highest level at which they fight; 0: no limit

    template <class F> static void Fields(F& f)
    {
        f("id", &BattleModesData::mode);
        f("im", &BattleModesData::initialMana);
        f("rt", &BattleModesData::regularTimer);
        f("et", &BattleModesData::escalationTimer);
        f("mif", &BattleModesData::manaInterval);
        f("eif", &BattleModesData::escalationInterval);
        f("ol", &BattleModesData::overtimeLength);
        f("clo", &BattleModesData::cardLevelOverride);
        f("clm", &BattleModesData::cardLevelMax);
    }
};

struct FTEBattleData
{
    int id = 0; // from 1; after n wins, a player gets battle n + 1
    std::string deckId;
    std::string botBehaviourId;
    DataBattleMode gameMode{};

    template <class F> static void Fields(F& f)
    {
        f("id", &FTEBattleData::id);
        f("deck", &FTEBattleData::deckId);
        f("ai", &FTEBattleData::botBehaviourId);
        f("gamemode", &FTEBattleData::gameMode);
    }
};

struct BotBehaviourData
{
    std::string id;
    float actionFrequency = 0; // 0 for the constant "pvp_bot_action_frequency"
    int initialCardWait = 0;   // cards that the opponent plays before the bot does

    template <class F> static void Fields(F& f)
    {
        f("id", &BotBehaviourData::id);
        f("action_freq", &BotBehaviourData::actionFrequency);
        f("card_wait", &BotBehaviourData::initialCardWait);
    }
};

struct PvpDecksData
{
    std::string id;
    int leagueRequired = 0;
    std::vector<std::string> cards;
    std::vector<std::string> tower;

    template <class F> static void Fields(F& f)
    {
        f("id", &PvpDecksData::id);
        f("req", &PvpDecksData::leagueRequired);
        f("cards", &PvpDecksData::cards);
        f("towers", &PvpDecksData::tower);
    }
};

} // namespace Tzor::Client::Gamedata
