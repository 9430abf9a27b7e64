/*
 * Turns spawn instructions into requests that the match queues, and gives energy to a player. Most
 * of them map their parameter to a state, build a configuration from it and pass it to Spawn,
 * which queues it and then sends CREATE_UNIT. The opponent card instruction queues its request
 * itself, without that event.
 */
#include "simulation/agents/AIAgent.h"
#include "simulation/data/AIConfig.h"
#include "simulation/match/AIWorld.h"
#include "simulation/match/Match.h"
#include "simulation/programs/Instructions.h"

#include <algorithm>

namespace Tzor::Simulation {

namespace {

// The state whose list of units the instruction spawns.
int SpawnState(int parameter)
{
    // Tested first, so that 0 means SPAWN and can't end up as ACT, like numbers outside the range
    // of states.
    if (parameter == 0)
        return AIAgent::SPAWN;
    return parameter >= AIAgent::SPAWN && parameter <= AIAgent::CUSTOM_STATE ? parameter : AIAgent::ACT;
}

void Spawn(Match& match, AIRegisters& unit, AIConfig_Spawn config, std::optional<AIConfig_Agent> agent = {})
{
    // Without units there is nothing to queue, and no event may announce any.
    if (config.agentDatas.empty())
        return;
    match.QueueSpawn(unit, std::move(config), agent);
    unit.SendEvent(match, AIEventTypes::CREATE_UNIT);
}

int LevelForRarity(const AgentData& data, int rarity)
{
    // The order must match the rarity numbers: 0 reads levelCommon and 3 levelLegendary, while 4
    // or -1 gives level 1.
    const int levels[] = {data.levelCommon, data.levelRare, data.levelEpic, data.levelLegendary};
    return rarity >= 0 && rarity < static_cast<int>(std::size(levels)) ? levels[rarity] : 1;
}

} // namespace

void AICommand_Spawn(Match& match, AIRegisters& unit, int i)
{
    Spawn(match, unit, AIConfig_Spawn(match, unit, SpawnState(i), false));
}

void AICommand_SpawnLinkedAgents(Match& match, AIRegisters& unit, int i)
{
    Spawn(match, unit, AIConfig_Spawn(match, unit, SpawnState(i), true));
}

// All units appear at one point, and are pushed apart afterwards.
void AICommand_SpawnInArea(Match& match, AIRegisters& unit, int i)
{
    AIConfig_Spawn config(match, unit, SpawnState(i), false);
    config.spawnLayout = {AIWorld::GetRandomPointInArea(match.state.agentIndex, unit.slot, unit.data->splashDiameter,
                                                        unit.posX, unit.posY)};
    Spawn(match, unit, std::move(config));
}

// The units start with `unit.result` per cent of their health.
void AICommand_SpawnModified(Match& match, AIRegisters& unit, int i)
{
    // An earlier instruction must have set `result`, as GetLinkedAgents does. At 60 the units
    // start with 60 per cent; at 0 or below none appear.
    if (unit.result > 0)
        Spawn(match, unit, AIConfig_Spawn(match, unit, SpawnState(i), false), AIConfig_Agent{unit.result});
}

void AICommand_SpawnRandomOpponentCard(Match& match, AIRegisters& unit, int)
{
    const std::vector<AICardData>& cards = match.GetAIPlayerForSlot(1 - unit.slot).cardLoadout.Cards();
    const auto isEligible = [](const AICardData& card) {
        return card.model->cardType != GameplayCommon::CardTypes::SPECIAL;
    };
    const int count = static_cast<int>(std::ranges::count_if(cards, isEligible));
    if (count == 0)
        return;
    // Taken from the match state, so equal states choose equal cards: index 17 with 5 eligible
    // cards gives 2, the third of them.
    int chosen = Remainder(match.state.agentIndex, count);
    // `chosen` counts down only at eligible cards, since && skips the decrement for others. As it
    // starts below `count`, a card is found.
    const auto card = std::ranges::find_if(cards, [&](const AICardData& c) { return isEligible(c) && chosen-- == 0; });
    // The level comes from the data of the spawning unit, not from the opponent's card.
    AIConfig_Spawn config(match, unit, LevelForRarity(*unit.data, card->model->rarity), *card);
    if (!config.agentDatas.empty())
        match.QueueSpawn(unit, std::move(config));
}

void AICommand_GainEnergy(Match& match, AIRegisters& unit, int)
{
    match.GainEnergy(unit.slot);
    unit.SendEvent(match, AIEventTypes::MANA_GENERATION, 1);
}

} // namespace Tzor::Simulation
