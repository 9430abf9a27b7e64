/*
 * Answers questions about a battle by looking up rows in the game data by key: the level of cards
 * in a mode, and the bot for a number of wins. A missing row gives 1 for the level and null for
 * the bot.
 */
#include "data/gamedata/BattleSetup.h"

#include "data/gamedata/Tables.h"

namespace Tzor::Client::Gamedata {

int GetCardLevelForBattleMode(const GamedataWrapper& gamedata, int rarity, DataBattleMode mode)
{
    // Rarity r is read from entry r + 1, so rarity 3 needs a list of at least five entries. A
    // shorter list gives 1.
    const BattleModesData* row = FindByPK(gamedata.battleModes, mode);
    return row && rarity >= 0 && rarity + 1 < std::ssize(row->cardLevelOverride) ? row->cardLevelOverride[rarity + 1]
                                                                                 : 1;
}

bool IsTournamentMode(DataBattleMode mode)
{
    return mode != DataBattleMode::REGULAR && mode != DataBattleMode::FRIENDLY && mode != DataBattleMode::FTE;
}

const BotBehaviourData* GetCurrentFteBot(const GamedataWrapper& gamedata, int totalWins)
{
    // The battles are numbered from 1: with 0 wins the next one is battle 1.
    const FTEBattleData* battle = FindByPK(gamedata.fteBattles, totalWins + 1);
    return battle ? FindByPK(gamedata.botBehaviour, battle->botBehaviourId) : nullptr;
}

const BotBehaviourData* GetCurrentBotByWins(const GamedataWrapper& gamedata, int totalWins)
{
    // This table's key is text, so 12 wins look for the row "12".
    return FindByPK(gamedata.botBehaviour, std::to_string(totalWins));
}

} // namespace Tzor::Client::Gamedata
