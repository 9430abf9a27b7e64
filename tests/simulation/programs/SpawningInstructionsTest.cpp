/*
 * Checks which units the spawning instructions bring into a match, and with what health, level,
 * links and position. An instruction doesn't create the units itself: the match does so in its
 * next ticks, so each test calls the instruction first and then TakeSpawned, which ticks and picks
 * out the newcomers by their agentIndex.
 */
#include "simulation/programs/Instructions.h"

#include "../TestField.h"

namespace Tzor::Simulation {

struct SpawningInstructionsTest : TestField
{
    // Runs two ticks, and returns the units that were spawned since the last call.
    std::vector<const AIRegisters*> TakeSpawned()
    {
        TickTo(match.TotalTicks() + 2);
        std::vector<const AIRegisters*> spawned;
        for (const AIAgent& agent : match.state.agents)
            if (agent.registers.agentIndex > known)
                spawned.push_back(&agent.registers);
        // state.agentIndex is the index that the next unit will get, so the last one given out is
        // one less.
        known = match.state.agentIndex - 1;
        return spawned;
    }
    int known = 1;
};

TEST_F(SpawningInstructionsTest, TheParameterChoosesTheList)
{
    AIRegisters& unit = Add({.spawnUnitID = {"guard"},
                             .spawnCount = {1},
                             .spawnOnDeathUnitID = {"wasp"},
                             .spawnOnDeathCount = {1},
                             .spawnOnSpawnUnitID = {"archer"},
                             .spawnOnSpawnCount = {1}});
    // The parameter is read like a program index: 0 and 1 take the list for spawning, 2 the
    // ordinary one and 3 the one for death. 4 spawns nothing and sends no event, and other values
    // fall back to the ordinary list.
    for (const auto& [parameter, expected] : std::vector<std::pair<int, const char*>>{
             {0, "archer"}, {1, "archer"}, {2, "guard"}, {3, "wasp"}, {4, ""}, {7, "guard"}, {-1, "guard"}}) {
        TakeEvents();
        AICommand_Spawn(match, unit, parameter);
        EXPECT_EQ(TakeEvents().size(), *expected ? 1u : 0u) << parameter;
        const auto spawned = TakeSpawned();
        EXPECT_EQ(spawned.empty() ? "" : spawned.front()->data->dataID, expected) << parameter;
    }
}

TEST_F(SpawningInstructionsTest, SpawnedUnitsMayBeWeakenedLinkedOrScattered)
{
    AIRegisters& unit = Add({.splashDiameter = 6, .spawnUnitID = {"guard"}, .spawnCount = {3}});
    // result is the percentage of health that the spawned units keep. It is still 0 here, so none
    // appear.
    AICommand_SpawnModified(match, unit, 2);
    EXPECT_TRUE(TakeSpawned().empty());
    unit.result = 40;
    AICommand_SpawnModified(match, unit, 2);
    const auto weakened = TakeSpawned();
    EXPECT_EQ(weakened.size(), 3u);
    for (const AIRegisters* guard : weakened) {
        // The multiplication has to come first, because 40 / 100 is 0 in integers.
        EXPECT_EQ(guard->health, guard->data->health * 40 / 100);
        EXPECT_EQ(guard->linkedParentAgentID, 0);
    }
    AICommand_SpawnLinkedAgents(match, unit, 2);
    const auto linked = TakeSpawned();
    EXPECT_EQ(linked.size(), 3u);
    for (const AIRegisters* guard : linked)
        EXPECT_EQ(guard->linkedParentAgentID, unit.agentIndex);
    EXPECT_EQ(unit.linkedAgentIDs.size(), 3);

    AICommand_SpawnInArea(match, unit, 2);
    const auto scattered = TakeSpawned();
    ASSERT_EQ(scattered.size(), 3u);
    // The point is chosen once for the whole list, so the three guards land together, away from
    // the spawning unit.
    EXPECT_NE(scattered[0]->spawnX, unit.posX);
    for (const AIRegisters* guard : scattered)
        EXPECT_EQ((IntVector2{guard->spawnX, guard->spawnY}), (IntVector2{scattered[0]->spawnX, scattered[0]->spawnY}));
}

TEST_F(SpawningInstructionsTest, CopiesACardOfTheOpponentButNoAbility)
{
    gameData->AddCard({.id = "storm", .unit = {"meteor"}, .cardType = GameplayCommon::CardTypes::SPECIAL});
    gameData->AddCard({.id = "wasp", .rarity = 2, .unit = {"wasp"}});
    AIRegisters& unit = Add({.levelCommon = 3, .levelEpic = 7});
    const auto setCards = [&](const std::vector<const char*>& ids) {
        std::vector<AICardData> cards;
        for (const char* id : ids)
            cards.emplace_back(match.Cache(), *gameData, gameData->GetCardModel(id), 1);
        match.GetAIPlayerForSlot(1).cardLoadout = AICardLoadout(std::move(cards), {}, false, match.state.random);
    };
    // Nothing may spawn before the opponent has cards, nor when its only card is of type SPECIAL.
    AICommand_SpawnRandomOpponentCard(match, unit, 0);
    setCards({"storm"});
    AICommand_SpawnRandomOpponentCard(match, unit, 0);
    EXPECT_TRUE(TakeSpawned().empty());

    setCards({"storm", "guard", "wasp"});
    for (const auto& [agentIndex, id, level] :
         std::vector<std::tuple<int, const char*, int>>{{16, "guard", 3}, {17, "wasp", 7}}) {
        // The choice depends on the next agentIndex, so setting it picks the card: 16 gives the
        // guard and 17 the wasp. The copy takes its level from the copying unit's data by the
        // card's rarity, here levelCommon 3 or levelEpic 7.
        match.state.agentIndex = agentIndex;
        known = agentIndex - 1;
        TakeEvents();
        AICommand_SpawnRandomOpponentCard(match, unit, 0);
        EXPECT_TRUE(TakeEvents().empty());
        const auto spawned = TakeSpawned();
        ASSERT_EQ(spawned.size(), 1u);
        EXPECT_EQ(spawned[0]->data->dataID, id);
        EXPECT_EQ(spawned[0]->data->level, level);
        EXPECT_EQ(spawned[0]->slot, 0);
    }
}

} // namespace Tzor::Simulation
