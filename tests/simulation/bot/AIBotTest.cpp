/*
 * Checks when the computer player plays a card, which one it takes and where it puts it. A
 * BotField holds a match with units, cards and a bot in one slot; the test sets up the scene and
 * the settings, calls Start and then ticks until the bot gives a command. The match reports each
 * added command, and the field collects those that play a card. Positions need care, because units
 * are placed with the bot's side at large y while plays come back with it at small y. Mirrored
 * turns one view into the other.
 */
#include "../TestField.h"

#include <fmt/format.h>

namespace Tzor::Simulation {

using GameplayCommon::BotAIActions;
using GameplayCommon::BotAIRoles;
using GameplayCommon::CardTypes;

// A bot in either slot. AddUnit takes positions with the bot's side at large y; in `plays` its side is at small y.
struct BotField : TestField
{
    void TestBody() override {}

    explicit BotField(int slot = 1) : slot(slot)
    {
        match.GetAIPlayerForSlot(slot).energy = 10;
        // The handler keeps a pointer to this field, so a field must not be copied or moved.
        // Commands of other kinds are ignored.
        match.onCommandAdded = [this](const AISystemCommand& command) {
            if (const auto* play = std::get_if<std::shared_ptr<UseCardAISystemCommand>>(&command))
                plays.push_back(**play);
        };
    }
    AIRegisters& AddUnit(AgentData data, bool own, IntVector2 position)
    {
        // A unit without health would be no use as a threat or a target, so it gets some unless
        // the test sets it.
        if (data.health == 0)
            data.health = 500;
        return Add(data, own ? slot : 1 - slot, slot == 1 ? position : Mirrored(position));
    }
    // All cards cost nothing unless they say so.
    void Start(const std::vector<AICardModel>& models)
    {
        std::vector<AICardData> cards;
        // Taken by value, since a card without units gets a default one. The model must be in the
        // game data before the card is made from it.
        for (AICardModel model : models) {
            if (model.unit.empty())
                model.unit = {"guard"};
            gameData->AddCard(model);
            cards.emplace_back(match.Cache(), *gameData, gameData->GetCardModel(model.id), 1);
        }
        AISystemPlayer& player = match.GetAIPlayerForSlot(slot);
        player.cardLoadout = AICardLoadout(std::move(cards), {}, false, match.state.random);
        // Created last, when the units, the settings and the cards are all there.
        player.bot.emplace(match, slot);
    }
    // "card x y" of the first play; empty if there is none.
    std::string FirstPlay(int limit = 100)
    {
        // The limit is a tick of the match and not a number of ticks from now, so later calls need
        // a higher one. If a play is already there, nothing is ticked; clear `plays` to wait for
        // the next.
        while (plays.empty() && match.TotalTicks() < limit)
            match.Tick();
        return plays.empty() ? "" : fmt::format("{} {} {}", plays[0].cardId, plays[0].positionX, plays[0].positionY);
    }

    int slot;
    std::vector<UseCardAISystemCommand> plays;
};

TEST(AIBotTest, WaitsBeforeItsFirstPlayAndForTheOpponent)
{
    BotField field;
    field.gameData->bot.initialCardWait = 1;
    field.Start({{.id = "guard"}});
    EXPECT_EQ(field.FirstPlay(200), "");
    field.match.GetAIPlayerForSlot(1).bot->OnCardUsed(1); // the bot's own card doesn't count
    EXPECT_EQ(field.FirstPlay(250), "");
    // Tick 250 has been reached, and the play follows 31 ticks later.
    field.match.GetAIPlayerForSlot(1).bot->OnCardUsed(0);
    EXPECT_NE(field.FirstPlay(400), "");
    EXPECT_EQ(field.match.TotalTicks(), 281); // a second after the opponent's play

    BotField another;
    another.Start({{.id = "guard"}});
    another.FirstPlay();
    // Without the longer wait, the bot begins by itself and needs no play of the opponent.
    EXPECT_EQ(another.match.TotalTicks(), 61);
}

TEST(AIBotTest, TakesItsTimeBetweenPlays)
{
    // Returns the ticks between the first and the second play. The cards are free, so mana doesn't
    // hold the bot back.
    const auto second = [](float frequency, const char* constant) {
        BotField field;
        field.gameData->bot.actionFrequency = frequency;
        field.gameData->constants["pvp_bot_action_frequency"] = constant;
        field.Start({{.id = "guard"}, {.id = "archers"}, {.id = "wasps"}, {.id = "a"}, {.id = "b"}, {.id = "c"}});
        // The comma makes sure that the play happens before the tick is read.
        const int first = (field.FirstPlay(), field.match.TotalTicks());
        field.plays.clear();
        field.FirstPlay(400);
        return field.match.TotalTicks() - first;
    };
    // A second between plays is the least, even with a frequency of 0. Two seconds take 62 ticks,
    // and the constant of 3 leads to 92 although the frequency is 0.
    EXPECT_EQ(second(0, ""), 31);
    EXPECT_EQ(second(2, ""), 62);
    EXPECT_EQ(second(0, "3"), 92);
}

TEST(AIBotTest, PlaysTheSameFromBothSides)
{
    // The house keeps moveType 0, by which `add` below recognizes buildings.
    const AgentData soldier = {.moveType = 1}, house = {.stationary = 1};
    const std::vector<std::tuple<AgentData, bool, IntVector2, int>> towers = {
        {house, true, {3500, 25500}, 2}, {house, true, {14500, 25500}, 1}, {house, true, {9000, 29000}, 4},
        {house, false, {3500, 6500}, 1}, {house, false, {14500, 6500}, 2}, {house, false, {9000, 3000}, 4}};
    const std::vector<BotAIActions> actions = {BotAIActions::play_next_f_unit, BotAIActions::play_next_f_tower,
                                               BotAIActions::play_next_e_unit, BotAIActions::play_next_e_tower,
                                               BotAIActions::play_bridge,      BotAIActions::target_e_unit};
    std::set<std::string> seen;
    // The scenes differ in which lane the own unit and the enemies use and in how far the enemies
    // have come, so that the bot both attacks and defends.
    for (const auto& [ownX, enemyX, enemyY] : std::vector<std::tuple<int, int, int>>{
             {3500, 14500, 9000}, {14500, 3500, 13000}, {4200, 5300, 21000}, {12000, 9000, 24000}})
        for (const BotAIActions action : actions)
            for (const CardTypes type : {CardTypes::TROOP, CardTypes::BUILDING, CardTypes::SPELL}) {
                std::string plays[2];
                for (const int slot : {0, 1}) {
                    // The same scene is built for each slot. AddUnit mirrors it for slot 0, and
                    // since plays are given as seen from the bot's own side, both must give the
                    // same text.
                    BotField field(slot);
                    const auto add = [&](const AgentData& data, bool own, IntVector2 position, int objective = 0) {
                        AIRegisters& unit = field.AddUnit(data, own, position);
                        unit.objective = objective;
                        if (data.moveType == 0)
                            field.match.state.world.AddBuildingToOccupied(AIWorld::GridToSnap(unit.GetPosition()));
                    };
                    for (const auto& [data, own, position, objective] : towers)
                        add(data, own, position, objective);
                    add(soldier, true, {ownX, 20000});
                    // A building close to the own unit, so the bot also has to deal with cells
                    // that are taken.
                    add(house, true, AIWorld::SnapToGrid({ownX / 1000 + 1, 23}));
                    for (int i = 0; i < 4; ++i)
                        add(soldier, false, {enemyX, enemyY + 100 * i});
                    AICardModel card = {.id = "card", .aiActions = {action}, .cardType = type};
                    if (type == CardTypes::BUILDING)
                        card.aiRoles = {BotAIRoles::BUILDING};
                    field.Start({card});
                    plays[slot] = field.FirstPlay();
                }
                EXPECT_EQ(plays[0], plays[1])
                    << ownX << " " << static_cast<int>(action) << " " << static_cast<int>(type);
                seen.insert(plays[1]);
            }
    // Two bots that do nothing, or the same thing everywhere, would agree as well. Enough
    // different plays show that the comparison means something.
    EXPECT_GT(seen.size(), 15u);
}

TEST(AIBotTest, PutsCardsWhereTheyAreOfUse)
{
    struct Case
    {
        const char* name;
        IntVector2 enemies; // where four enemies stand
        AICardModel card;
        // Both corners belong to the area, and equal corners demand one exact cell.
        IntVector2 from, to; // the corners of the area in which the bot may put the card, in cells
    };
    const AICardModel troop = {.id = "card", .aiActions = {BotAIActions::play_bridge}};
    AICardModel spell = troop, house = troop;
    spell.cardType = CardTypes::SPELL;
    house.cardType = CardTypes::BUILDING;
    house.aiRoles = {BotAIRoles::BUILDING};
    house.aiActions = {BotAIActions::play_next_f_unit};
    AICardModel hunter = troop;
    hunter.aiActions = {BotAIActions::play_next_e_unit};
    AICardModel aimedSpell = spell;
    aimedSpell.aiActions = hunter.aiActions;

    // The same troop card goes to a bridge while the enemies are far away at y 9000, but to row 21
    // once they have come to 17500. So a threat counts more than the card's own action.
    for (const auto& [name, enemies, card, from, to] : std::vector<Case>{
             {"the bridge of the weaker half", {3000, 9000}, troop, {3, 20}, {3, 20}},
             {"the other bridge", {12000, 9000}, troop, {14, 20}, {14, 20}},
             {"behind the towers, before a threat", {3000, 17500}, troop, {6, 21}, {8, 21}},
             {"on the other side of the middle", {12000, 17500}, troop, {9, 21}, {11, 21}},
             {"a spell on the threat", {12000, 17500}, spell, {12, 17}, {12, 17}},
             {"a spell about an enemy", {12000, 9000}, aimedSpell, {10, 10}, {13, 12}},
             {"a building without anybody to follow", {3000, 17500}, house, {9, 20}, {9, 25}},
             {"a unit in the lane of an enemy", {3000, 9000}, hunter, {1, 20}, {5, 25}},
         }) {
        BotField field;
        // The four stand 100 apart and share one cell, so the expected area doesn't depend on
        // which of them the bot picks.
        for (int i = 0; i < 4; ++i)
            field.AddUnit({.moveType = 1}, false, enemies + IntVector2{0, 100 * i});
        field.Start({card});
        // Stops the test here, since the next line needs a play.
        ASSERT_NE(field.FirstPlay(), "") << name;
        // Turns the play into the view of the enemies' positions and then into cells of 1000.
        const IntVector2 cell = Mirrored({field.plays[0].positionX, field.plays[0].positionY}) / 1000;
        EXPECT_TRUE(from.x <= cell.x && cell.x <= to.x && from.y <= cell.y && cell.y <= to.y)
            << name << ": " << cell.x << " " << cell.y;
    }
}

TEST(AIBotTest, ChoosesACardThatHelps)
{
    const AICardModel weak = {.id = "weak", .cost = 2}, strong = {.id = "strong", .cost = 6},
                      dear = {.id = "dear", .cost = 9}, archer = {.id = "archer", .cost = 1, .unit = {"archer"}};
    // Returns the id of the card that is played first, or nothing if the bot holds back for 100
    // ticks.
    const auto played = [&](std::vector<AgentData> enemies, int y, int mana, const std::vector<AICardModel>& cards) {
        BotField field;
        field.match.GetAIPlayerForSlot(1).energy = mana;
        // So slow that no further mana arrives after the first tick, which keeps the amounts below
        // exact.
        field.gameData->manaInterval = 100000;
        for (const AgentData& enemy : enemies)
            field.AddUnit(enemy, false, {5000, y});
        field.Start(cards);
        field.FirstPlay();
        return field.plays.empty() ? "" : field.plays[0].cardId;
    };
    const AgentData walker = {.moveType = 1}, flier = {.moveType = 2};
    // 8 mana is enough for "strong" at 6 but not for "dear" at 9.
    EXPECT_EQ(played({walker}, 20000, 7, {weak, strong, dear}), "strong");  // the best that there is mana for
    EXPECT_EQ(played({flier}, 20000, 7, {weak, strong, archer}), "archer"); // only archers reach fliers
    EXPECT_EQ(played({}, 0, 7, {weak, strong}), "");                        // 8 mana after the first tick: no play
    EXPECT_EQ(played({}, 0, 8, {weak, strong}), "strong");                  // 9 mana: a play even without an enemy
}

TEST(AIBotTest, UsesItsAbilityOnceInACrowd)
{
    BotField field;
    // The bot has no mana at the start, which must not keep it from using the ability.
    field.match.GetAIPlayerForSlot(1).energy = 0;
    // Three units of each side on one spot make the crowd.
    for (int i = 0; i < 3; ++i)
        for (const bool own : {true, false})
            field.AddUnit({.moveType = 1}, own, {9000, 12000});
    field.gameData->AddCard({.id = "storm", .spawnAt = "maintower", .cardType = CardTypes::SPECIAL});
    std::vector<AICardData> ability;
    ability.emplace_back(field.match.Cache(), *field.gameData, field.gameData->GetCardModel("storm"), 1);
    AISystemPlayer& player = field.match.GetAIPlayerForSlot(1);
    // The ability goes into the second list and there are no ordinary cards, so whatever is played
    // must be the ability. Start fills only the first list and can't be used here.
    player.cardLoadout = AICardLoadout({}, std::move(ability), false, field.match.state.random);
    player.bot.emplace(field.match, 1);
    // The position is that of the bot's own main tower and not that of the crowd.
    EXPECT_EQ(field.FirstPlay(), "storm 9000 3000");
    field.TickTo(500);
    // The plays weren't cleared, so this counts the first one too: in 500 ticks there is no second
    // use, although the crowd is still a reason for one.
    EXPECT_EQ(field.plays.size(), 1u);
}

} // namespace Tzor::Simulation
