#pragma once
// Turns a card and a level into the lines of stats that screens show. The card's row in the game data lists them as
// entries of the form "hhp:0": a key of the StatTable, and the unit's index in CardUnits::WithChildren. An entry with
// an unknown key or index gives no line.
//
// Texts are in the current language. Main thread only.

#include "data/simulation/CardData.h"
#include "ui/cards/CardRules.h"
#include "ui/cards/stats/StatTable.h"

namespace Krel::UI::StatInfoUtility {

using Tzor::Client::Gamedata::CardData;

enum class StatsDisplayType
{
    ALL,
    PREVIEW, // while the player holds a finger on a card
    FTE,     // when the tutorial offers a choice of cards
};

struct StatSchema
{
    std::string id;
    int index = 0;
};

// One line of stats: a value at this level and at the next. Healing is a negative amount of damage.
struct UnitStatInfo
{
    StatTypes statType = StatTypes::NONE;
    int intValue = -1;
    int intNextValue = -1;
    int intSecondaryValue = 0; // the upper end of a range of damage
    int intNextSecondaryValue = 0;
    int listIndex = 0;       // which unit the line is about, if its stat has a list of units
    bool popUp = false;      // a popup can show the stats of the unit that the line is about
    bool timeStat = false;   // the values are milliseconds
    bool getChildren = true; // with popUp: whether the unit is spawned by another unit, not by the card itself
    std::string parsedValue;
    std::string parsedDeltaValue;
    std::string parsedName;

    int GetIntValue() const { return std::abs(intValue); }
    int GetIntNextValue() const { return std::abs(intNextValue); }
    int GetSecondaryIntValue() const { return std::abs(intSecondaryValue); }
    int GetSecondaryIntNextValue() const { return std::abs(intNextSecondaryValue); }
    bool IsHealing() const;               // whether the value heals, at once or over time
    std::string GetLocalizedName() const; // the name of the stat's type
    std::string GetIconPath() const;      // the path of the icon's template
};

using IStatInfo = UnitStatInfo;
using StatList = std::vector<IStatInfo>;

// The lines for ALL, PREVIEW and FTE, and those for any list of entries. Without a card there are none. `upgradeable`
// only matters for the levels of the card's own units: if it is false, their intNextValue equals intValue.
StatList GetStatsForCard(const CardModelPtr& card, int level, bool upgradeable);
StatList GetStatsForCardPreviewTooltip(const CardModelPtr& card, int level, bool upgradeable);
StatList GetStatsForCardFTE(const CardModelPtr& card, int level, bool upgradeable);
StatList GetStatInfoListForStatIds(const CardData& data, const std::vector<std::string>& statIds, bool upgradeable);

// The stats of the unit that a line is about. GetPopUpStats calls one of the other two if `line.popUp` is set.
StatList GetPopUpStats(const IStatInfo& line, const CardModelPtr& card, int level);
StatList GetStatInfoListForSpawnUnitPopup(StatTypes type, const CardModelPtr& card, int level, int listIndex);
StatList GetStatInfoListForSummonUnits(const CardModelPtr& card, int listIndex, int level);

std::vector<StatSchema> ParseStatsToShow(const std::vector<std::string>& entries);
StatList GetStatInfoListForAgentDataByID(std::string_view statId, const AgentData& unit);
IStatInfo GetStatInfoForAgentData(StatTypes type, const AgentData& unit, int listIndex = 0);

std::string SecondsText(int milliseconds); // "1.5 s"; from eleven seconds on, without tenths
std::string GetLocalizedTargetString(int targetType);
std::string GetLocalizedMovementString(int movementType);
std::string GetLocalizedSpeedString(int moveSpeed); // "medium" if the game data has no word for the speed

} // namespace Krel::UI::StatInfoUtility
