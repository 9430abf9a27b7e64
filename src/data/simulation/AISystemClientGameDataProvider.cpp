/*
 * Copies the tables into maps keyed by id when it is made, then answers the simulation from those
 * copies alone. The battle mode and the bot are settled first, in the initialiser list; the
 * constructor's body then fills the maps. Cards and units are handed out as shared pointers to
 * constant models, layouts and constants by value.
 */
#include "data/simulation/AISystemClientGameDataProvider.h"

#include "data/gamedata/BattleModes.h"
#include "data/gamedata/Cards.h"
#include "data/gamedata/TableLookup.h"
#include "foundation/ConstantWrapper.h"
#include "json/Find.h"

namespace Tzor::Client::Gamedata {

using Simulation::AIBotBehaviourData;
using Simulation::AICardModel;
using Simulation::AIUnitModel;

namespace {

AICardModel Convert(const CardModel& card)
{
    // Designated initialisers must follow the order in which AICardModel declares its fields. A
    // field added there keeps its default until it is copied here too.
    return {.id = card.id,
            .cost = card.cost,
            .rarity = card.rarity,
            .unit = card.unit,
            .summonCount = card.summonCount,
            .levelOffset = card.levelOffset,
            .aiRoles = card.aiRoles,
            .aiActions = card.aiActions,
            .layout = card.layout,
            .freeSpawn = card.freeSpawn,
            .spawnInterval = card.spawnInterval,
            .actInterval = card.actInterval,
            .cooldown = card.cooldown,
            .arenaUnlock = card.arenaUnlock,
            .growthFormula = card.growthFormula,
            .spawnAt = card.spawnAt,
            .cardType = card.cardType};
}

// Mana intervals that the mode leaves at 0 become the constant "mana_threshold".
BattleModesData ReadBattleMode(const GamedataWrapper& gamedata, DataBattleMode mode)
{
    const BattleModesData* row = FindByPK(gamedata.battleModes, mode);
    // A missing mode returns before the replacement below. Its mana interval therefore stays 0
    // instead of taking the constant, which is how AISystem can tell that the mode is lacking.
    if (!row)
        return {};
    BattleModesData result = *row;
    for (int* interval : {&result.manaInterval, &result.escalationInterval})
        if (*interval == 0)
            *interval = ConstantWrapper(gamedata).GetManaThreshold();
    return result;
}

AIBotBehaviourData ReadBot(const GamedataWrapper& gamedata, int totalWins)
{
    // A tutorial bot goes before the one chosen by wins. If neither table has a row, the bot gets
    // the id "bot" and the defaults for its other values.
    const BotBehaviourData* row = GetCurrentFteBot(gamedata, totalWins);
    if (!row)
        row = GetCurrentBotByWins(gamedata, totalWins);
    return row ? AIBotBehaviourData{row->id, row->actionFrequency, row->initialCardWait} : AIBotBehaviourData{"bot"};
}

} // namespace

AISystemClientGameDataProvider::AISystemClientGameDataProvider(const GamedataWrapper& gamedata, std::string dataVersion,
                                                               DataBattleMode mode, int totalWins)
    : version(std::move(dataVersion)), battleMode(ReadBattleMode(gamedata, mode)),
      useCardCooldown(ConstantWrapper(gamedata).GetCardCooldown()), bot(ReadBot(gamedata, totalWins))
{
    // If several rows have the same id, the first one counts.
    for (const ConstantData& constant : gamedata.constants.items)
        constants.try_emplace(constant.id, constant.value);
    // The model is converted before try_emplace looks at the key, so for a repeated id the new
    // copy is simply dropped.
    for (const CardModel& card : gamedata.cards.items)
        cards.try_emplace(card.id, std::make_shared<const AICardModel>(Convert(card)));
    for (const UnitModel& unit : gamedata.units.items)
        units.try_emplace(unit.id, std::make_shared<const AIUnitModel>(unit));
    for (const LayoutData& layout : gamedata.layouts.items)
        layouts.try_emplace(layout.id, ParseLayout(layout));
    // Programs aren't keyed: all rows stay, in the order of the table, even those with equal ids.
    programs.assign(gamedata.programs.items.begin(), gamedata.programs.items.end());
}

std::string AISystemClientGameDataProvider::GetConstant(const std::string& id) const
{
    return Json::ValueOr(constants, id);
}

std::shared_ptr<const AICardModel> AISystemClientGameDataProvider::GetCardModel(const std::string& id) const
{
    // The caller shares ownership, so a card that it still holds outlives this provider.
    return Json::ValueOr(cards, id);
}

std::shared_ptr<const AIUnitModel> AISystemClientGameDataProvider::GetUnitModel(const std::string& id) const
{
    return Json::ValueOr(units, id);
}

std::vector<Simulation::IntVector2> AISystemClientGameDataProvider::GetAILayout(const std::string& id) const
{
    return Json::ValueOr(layouts, id);
}

} // namespace Tzor::Client::Gamedata
