/*
 * Turns the stat entries of a card model into lines with a name, a value and the change that the
 * next level brings. GetStatsForCard and its two siblings differ only in the model's list they
 * read. Each entry becomes either a line about the card's own units, by SummonLine, or lines read
 * from one unit's data, by GetStatInfoForAgentData; both leave the texts to ParseByStatType, which
 * needs the numbers to be set first. A line marked popUp can be passed to GetPopUpStats for the
 * stats of the unit behind it.
 */
#include "ui/cards/stats/CardStats.h"

#include "foundation/ConstantWrapper.h"
#include "foundation/Constants.h"
#include "foundation/text/Culture.h"
#include "foundation/text/Text.h"
#include "simulation/agents/MoveSpeed.h"
#include "simulation/data/ParseNumber.h"
#include "simulation/data/SplitText.h"
#include "simulation/maths/AIMath.h"
#include "ui/cards/CardRules.h"
#include "ui/cards/stats/CardUnits.h"

#include <boost/algorithm/string/case_conv.hpp>
#include <fmt/format.h>

#include <set>

namespace Krel::UI::StatInfoUtility {
namespace {

namespace AgentUtility = Tzor::Simulation::AgentUtility;
using Tzor::Trevane::Culture;
using Tzor::Trevane::Localize;

constexpr char COUNT_WORD[] = "ID_CARD_SLOT_COUNT";
constexpr char LEVEL_WORD[] = "ID_CARD_SLOT_LEVEL";

// An index outside the list, also a negative one, gives the fallback, so callers needn't check
// lists that are shorter than the list of units.
template <class T> T ElementOr(const std::vector<T>& list, int index, T fallback)
{
    return index >= 0 && index < std::ssize(list) ? list[index] : fallback;
}

void Append(StatList& lines, const StatList& more)
{
    lines.insert(lines.end(), more.begin(), more.end());
}

// Names a stat after a unit: "Wasp Level". Empty without a unit. The order of the two words, and what stands between
// them, depends on the language.
std::string NameAfterUnit(const std::string& unitId, const char* wordKey)
{
    if (unitId.empty())
        return {};
    return Localize("ID_STAT_CARD_UNIT_FORMAT", {Localize("ID_" + boost::to_upper_copy(unitId)), Localize(wordKey)});
}

// A diameter of 5 gives 2.5 and one of 4 gives 2. The remainder is compared with 0 and not 1
// because a change can be negative, and -3 % 2 is -1.
std::string RadiusText(int diameter)
{
    return Culture::Current().FormatNumber(diameter / 2.0, diameter % 2 != 0 ? 1 : 0);
}

// Whether the stat has a value for each unit of a list. TRANSFORM_LEVEL has one value for all units of its list.
bool IsStatList(StatTypes type)
{
    const StatFormat format = StatTable::Of(type).format;
    return type != StatTypes::TRANSFORM_LEVEL &&
           (format == StatFormat::UNIT_LIST || format == StatFormat::UNIT_COUNT || format == StatFormat::UNIT_LEVEL);
}

int ReadValue(StatTypes type, const AgentData& unit, int listIndex)
{
    // -1 stands for a value that the list lacks.
    return IsStatList(type) ? ElementOr(AgentUtility::GetAgentDataAttributeIntList(type, unit), listIndex, -1)
                            : StatTable::ValueOf(type, unit);
}

// Fills in the texts of a line from its numbers.
void ParseByStatType(UnitStatInfo& line, bool isMelee, std::string name)
{
    const int value = line.intValue, delta = line.intNextValue - value;
    const auto write = [&line](std::string valueText, std::string deltaText) {
        line.parsedValue = std::move(valueText);
        line.parsedDeltaValue = std::move(deltaText);
    };
    const auto writeWord = [&write](const std::string& word) { write(word, word); };

    line.parsedName = name.empty() ? line.GetLocalizedName() : std::move(name);
    switch (StatTable::Of(line.statType).format) {
    case StatFormat::SPEED_WORD:
        return writeWord(GetLocalizedSpeedString(value));
    case StatFormat::TARGET_WORD:
        return writeWord(GetLocalizedTargetString(value));
    case StatFormat::MOVEMENT_WORD:
        return writeWord(GetLocalizedMovementString(value));
    case StatFormat::SECONDS:
        line.timeStat = true;
        return write(SecondsText(value), SecondsText(delta));
    case StatFormat::RANGE_OR_MELEE:
        // Only a melee unit gets a word here. For others the range is a diameter like that of
        // RADIUS and is halved in the same way.
        if (isMelee)
            return writeWord(Localize("ID_STAT_CARD_MELEE"));
        [[fallthrough]];
    case StatFormat::RADIUS:
        return write(RadiusText(value), RadiusText(delta));
    default:
        // Both pairs are needed for a span: 50 to 100 that becomes 55 to 110 gives "50-100" and
        // "5-10".
        if (line.intSecondaryValue != 0 && line.intNextSecondaryValue != 0)
            return write(fmt::format("{}-{}", value, line.intSecondaryValue),
                         fmt::format("{}-{}", delta, line.intNextSecondaryValue - line.intSecondaryValue));
        // Healing is stored as negative damage and shown without the sign: -100 that becomes -120
        // gives "100" and "20".
        write(std::to_string(line.IsHealing() ? -value : value),
              std::to_string(line.IsHealing() && line.intNextValue < 0 ? std::abs(delta) : delta));
    }
}

// A line about one of the card's own units: how many there are, or their level.
UnitStatInfo SummonLine(StatTypes type, const CardData& data, int index, bool upgradeable)
{
    const bool isLevel = type == StatTypes::SUMMON_LEVEL_OFFSET;
    UnitStatInfo line;
    line.statType = type;
    // At card level 5 an offset of -1 gives a unit level of 4. A missing offset counts as 0, a
    // missing count as 1.
    line.intValue = isLevel ? data.level + ElementOr(data.model->levelOffset, index, 0)
                            : ElementOr(data.model->summonCount, index, 1);
    // Only a level rises with an upgrade, and by one; the number of units stays.
    line.intNextValue = line.intValue + (isLevel && upgradeable);
    line.listIndex = index;
    line.popUp = isLevel;
    // Sends GetPopUpStats to the card's own units and not to spawned ones.
    line.getChildren = false;
    ParseByStatType(line, false, NameAfterUnit(data.model->unit[index], isLevel ? LEVEL_WORD : COUNT_WORD));
    return line;
}

StatList LinesOf(const CardModelPtr& card, int level, bool upgradeable, std::vector<std::string> CardModel::*entries)
{
    return card ? GetStatInfoListForStatIds(CardUnits().Of(card, level), (*card).*entries, upgradeable) : StatList();
}

} // namespace

bool UnitStatInfo::IsHealing() const
{
    using enum StatTypes;
    return intValue < 0 && (statType == DAMAGE || statType == AREA_DAMAGE || statType == DAMAGE_PER_SECOND);
}

std::string UnitStatInfo::GetLocalizedName() const
{
    const std::string_view name = !IsHealing()                               ? StatTable::Of(statType).name
                                  : statType == StatTypes::DAMAGE_PER_SECOND ? "HEAL"
                                                                             : "HEALING";
    return Localize(fmt::format("ID_STAT_CARD_{}", name));
}

std::string UnitStatInfo::GetIconPath() const
{
    return fmt::format("{}{}{}", Constants::STATS_ICONS_DIR, Constants::STAT_ICON_PREFIX,
                       StatTable::Of(IsHealing() ? StatTypes::DRAIN : statType).icon);
}

StatList GetStatsForCard(const CardModelPtr& card, int level, bool upgradeable)
{
    return LinesOf(card, level, upgradeable, &CardModel::statsToShow);
}

StatList GetStatsForCardPreviewTooltip(const CardModelPtr& card, int level, bool upgradeable)
{
    return LinesOf(card, level, upgradeable, &CardModel::statsToShowPreview);
}

StatList GetStatsForCardFTE(const CardModelPtr& card, int level, bool upgradeable)
{
    return LinesOf(card, level, upgradeable, &CardModel::statsToShowFTE);
}

StatList GetStatInfoListForStatIds(const CardData& data, const std::vector<std::string>& statIds, bool upgradeable)
{
    // The index of an ordinary stat counts through the card's units and their children, that of a
    // summon stat through the model's own unit list. Entries with an unknown id or an index past
    // the end are left out.
    const CardUnits::Units units = CardUnits().WithChildren(data);
    StatList lines;
    for (const auto& [id, index] : ParseStatsToShow(statIds)) {
        const StatRow* row = StatTable::Find(id);
        if (!row || index < 0 || !data.model)
            continue;
        if (row->type != StatTypes::SUMMON_COUNT && row->type != StatTypes::SUMMON_LEVEL_OFFSET) {
            if (index < std::ssize(units))
                Append(lines, GetStatInfoListForAgentDataByID(id, *units[index]));
        } else if (index < std::ssize(data.model->unit)) {
            lines.push_back(SummonLine(row->type, data, index, upgradeable));
        }
    }
    return lines;
}

StatList GetPopUpStats(const IStatInfo& line, const CardModelPtr& card, int level)
{
    if (!line.popUp)
        return {};
    return line.getChildren ? GetStatInfoListForSpawnUnitPopup(line.statType, card, level, line.listIndex)
                            : GetStatInfoListForSummonUnits(card, line.listIndex, level);
}

// The popup shows the child that the line was about, at listIndex in each parent's list; a parent
// with a shorter list adds nothing. The index in the popup's entries isn't used here.
StatList GetStatInfoListForSpawnUnitPopup(StatTypes type, const CardModelPtr& card, int level, int listIndex)
{
    const CardUnits units;
    StatList lines;
    for (const AgentDataPtr& parent : units.Of(card, level).GetAgentDatas())
        if (const AgentDataPtr child = ElementOr(units.GetChildrenAgentDatas(type, *parent), listIndex, {}))
            for (const StatSchema& entry : ParseStatsToShow(card->statsToShowPopup))
                Append(lines, GetStatInfoListForAgentDataByID(entry.id, *child));
    return lines;
}

StatList GetStatInfoListForSummonUnits(const CardModelPtr& card, int listIndex, int level)
{
    // Several units of one kind count once, in the order of their first appearance: units A, A, B
    // give the kinds A and B, and a listIndex of 1 picks B.
    CardUnits::Units kinds;
    std::set<std::string> seen;
    for (const auto& unit : CardUnits().Of(card, level).units)
        if (seen.insert(unit.model->id).second)
            kinds.push_back(unit.data);

    StatList lines;
    if (const AgentDataPtr unit = ElementOr(kinds, listIndex, {}))
        for (const StatSchema& entry : ParseStatsToShow(card->statsToShowPopup))
            if (entry.index < std::ssize(kinds))
                Append(lines, GetStatInfoListForAgentDataByID(entry.id, *unit));
    return lines;
}

// "X:1" gives the id X with index 1. Entries like "X", "X:1:2" or "X:one" are dropped silently,
// and the rest keep their order.
std::vector<StatSchema> ParseStatsToShow(const std::vector<std::string>& entries)
{
    std::vector<StatSchema> parsed;
    for (const std::string& entry : entries)
        if (const auto parts = Tzor::Simulation::SplitText(entry, ":"); parts.size() == 2)
            if (const auto index = Tzor::Simulation::ParseNumber<int>(parts[1]))
                parsed.push_back({std::string(parts[0]), *index});
    return parsed;
}

StatList GetStatInfoListForAgentDataByID(std::string_view statId, const AgentData& unit)
{
    const StatRow* row = StatTable::Find(statId);
    if (!row)
        return {};
    // A stat with one value gives one line, a list stat a line for each element, and so none for
    // an empty list. UNIT_LIST is measured by its strings, the other list formats by their
    // numbers.
    const size_t count = !IsStatList(row->type) ? 1
                         : row->format == StatFormat::UNIT_LIST
                             ? AgentUtility::GetAgentDataAttributeStringList(row->type, unit).size()
                             : AgentUtility::GetAgentDataAttributeIntList(row->type, unit).size();
    StatList lines;
    while (lines.size() < count)
        lines.push_back(GetStatInfoForAgentData(row->type, unit, static_cast<int>(lines.size())));
    return lines;
}

IStatInfo GetStatInfoForAgentData(StatTypes type, const AgentData& unit, int listIndex)
{
    const StatFormat format = StatTable::Of(type).format;
    const bool isLevel = format == StatFormat::UNIT_LEVEL;
    UnitStatInfo line;
    // Only the label changes to AREA_DAMAGE; the values below are still read with the type that
    // was asked for.
    line.statType = type == StatTypes::DAMAGE && unit.splashDiameter >= 1 ? StatTypes::AREA_DAMAGE : type;
    line.listIndex = listIndex;
    line.popUp = isLevel || format == StatFormat::UNIT_COUNT;
    line.intValue = ReadValue(type, unit, listIndex);
    // Levels in a list rise by one with the card; other stats are read again from the unit's data
    // at the next level.
    line.intNextValue =
        isLevel && IsStatList(type) ? line.intValue + 1 : ReadValue(type, CardUnits().AtNextLevel(unit), listIndex);

    if (format == StatFormat::DAMAGE_RANGE && !unit.damageCurveValues.empty()) {
        using Tzor::Simulation::AIMath::IntPercent;
        const int weakest = unit.damageCurveValues.front().second;
        const int strongest = std::max(unit.damageCurveValues.back().second, 100); // percent; at least full damage
        // The strong end has to be computed first, since intValue is then overwritten with the
        // weak end. Damage 200 with a curve from 50 to 100 percent becomes 100-200.
        line.intSecondaryValue = IntPercent(line.intValue, strongest);
        line.intNextSecondaryValue = IntPercent(line.intNextValue, strongest);
        line.intValue = IntPercent(line.intValue, weakest);
        line.intNextValue = IntPercent(line.intNextValue, weakest);
    }
    const std::string about = line.popUp ? ElementOr(CardUnits::IdsFor(type, unit), listIndex, {}) : "";
    // A unit of size 3 counts as melee up to a range of 4; at 5 the range is shown as a number.
    ParseByStatType(line, unit.range < unit.size + 2, NameAfterUnit(about, isLevel ? LEVEL_WORD : COUNT_WORD));
    return line;
}

std::string SecondsText(int milliseconds)
{
    // Tenths are cut off, not rounded, and shown below 11 seconds only: 1500 gives 1.5, 10999
    // gives 10.9, 11500 gives 11 and 2000 gives 2.
    const bool hasTenths = milliseconds <= 10999 && milliseconds % 1000 != 0;
    const int tenths = milliseconds / 100;
    return fmt::format("{} {}",
                       hasTenths ? Culture::Current().FormatNumber(tenths / 10.0, 1) : std::to_string(tenths / 10),
                       Localize("ID_STAT_CARD_SECONDS"));
}

std::string GetLocalizedTargetString(int targetType)
{
    // Values other than 0 and 1 count as ground and air.
    return Localize(targetType == 0   ? "ID_STAT_CARD_TARGET_BUILDING"
                    : targetType == 1 ? "ID_STAT_CARD_TARGET_GROUND"
                                      : "ID_STAT_CARD_TARGET_GROUND_AIR");
}

std::string GetLocalizedMovementString(int movementType)
{
    return Localize(movementType == 0   ? "ID_STAT_CARD_MOVEMENT_BUILDING"
                    : movementType == 2 ? "ID_STAT_CARD_MOVEMENT_AIR"
                                        : "ID_STAT_CARD_MOVEMENT_GROUND");
}

std::string GetLocalizedSpeedString(int moveSpeed)
{
    using Tzor::Simulation::MoveSpeed;
    const MoveSpeed speeds(Tzor::Client::Gamedata::ConstantWrapper().GetMoveSpeeds());
    const std::string key = speeds.GetLocID(moveSpeed);
    // The default key isn't passed to Localize; the speed is then called medium.
    return Localize(key == MoveSpeed::DEFAULT_LOC ? "ID_SPEED_MEDIUM" : key);
}

} // namespace Krel::UI::StatInfoUtility
