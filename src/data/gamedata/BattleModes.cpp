/*
 * Reads battle mode rules from the game data: card levels by rarity, which modes are tournaments,
 * and which bot fits a number of wins.
 */
#include "data/gamedata/BattleModes.h"

#include "data/gamedata/TableLookup.h"

#include <algorithm>

namespace Tzor::Client::Gamedata {

int GetCardLevelForBattleMode(const GamedataWrapper& gamedata, int rarity, DataBattleMode mode)
{
    const BattleModesData* row = FindByPK(gamedata.battleModes, mode);
    // Entries are shifted by one, so rarity 2 reads index 3 and needs at least four entries.
    const bool hasEntry = row && rarity >= 0 && rarity + 1 < std::ssize(row->cardLevelOverride);
    return hasEntry ? std::max(row->cardLevelOverride[rarity + 1], 1) : 1; // an entry of 0 names no level
}

int GetOverrideLevelForRarity(const BattleModesData* mode, int originalLevel, int rarity)
{
    const size_t column = static_cast<size_t>(rarity + 1);
    const auto limit = [&](const std::vector<int>& levels) {
        // A list counts only with exactly five entries, and 0 means no limit.
        return levels.size() == 5 && column < levels.size() ? levels[column] : 0;
    };
    if (!mode)
        return originalLevel;
    // A fixed level wins over the highest one, which can only lower a level: with 7, level 9
    // becomes 7 and 5 stays.
    if (const int fixed = limit(mode->cardLevelOverride); fixed >= 1)
        return fixed;
    const int highest = limit(mode->cardLevelMax);
    return highest >= 1 ? std::min(originalLevel, highest) : originalLevel;
}

bool IsTournamentMode(DataBattleMode mode)
{
    // A mode added later counts as a tournament unless excluded here.
    return mode != DataBattleMode::REGULAR && mode != DataBattleMode::FRIENDLY && mode != DataBattleMode::FTE;
}

const BotBehaviourData* GetCurrentFteBot(const GamedataWrapper& gamedata, int totalWins)
{
    // Looks up the battle ahead: after 3 wins, number 4.
    const FTEBattleData* battle = FindByPK(gamedata.fteBattles, totalWins + 1);
    return battle ? FindByPK(gamedata.botBehaviour, battle->botBehaviourId) : nullptr;
}

const BotBehaviourData* GetCurrentBotByWins(const GamedataWrapper& gamedata, int totalWins)
{
    return FindByPK(gamedata.botBehaviour, std::to_string(totalWins));
}

} // namespace Tzor::Client::Gamedata
