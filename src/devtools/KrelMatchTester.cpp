/*
 * Plays many small battles between troop cards and writes their outcomes as comma-separated text.
 * The constructor chooses the troops and builds the rules, which all battles share read-only. A
 * report runs one battle per card, or per pair of cards, in parallel; each has its own TestBattle
 * and puts its text into its own element of a vector sized beforehand. The texts are joined
 * afterwards in the order of the cards, so it doesn't matter which battle ends first.
 */
#include "devtools/KrelMatchTester.h"

#include "data/gamedata/Gamedata.h"
#include "data/gamedata/TableLookup.h"
#include "data/simulation/AISystemClientGameDataProvider.h"
#include "data/simulation/MatchSetUp.h"
#include "devtools/MirrorCheck.h"
#include "devtools/TestBattle.h"
#include "engine/Parallel.h"
#include "json/Json.h"

#include <fmt/ranges.h>

#include <algorithm>
#include <tuple>
#include <unistd.h>

namespace Krel {

using namespace Tzor::Client::Gamedata;
using Tzor::Simulation::AISystem;
using Tzor::Simulation::IntVector2;

namespace {

constexpr int TOWERS = 3;
constexpr int HIGH_TOWER_LEVEL = 9;
constexpr int MIRRORED_STEP = 100; // ticks before the cards are played, and between checks for the battle's end

// The rules of the game data, but with full mana at the start, so that every card can be played at once.
std::shared_ptr<const AISystemClientGameDataProvider> MakeRules(const ToolData& data)
{
    GamedataWrapper tables = *data.gamedata;
    for (BattleModesData& mode : tables.battleModes.items)
        mode.initialMana = 10;
    return std::make_shared<AISystemClientGameDataProvider>(*MakeGamedata(std::move(tables)), data.version);
}

// Before three seconds have passed, a count no higher than the towers can mean that the units
// haven't appeared yet, not that they are dead. The tests therefore look for the end of a battle
// only after this.
bool HasBegun(const TestBattle& battle)
{
    return battle.aiSys.TotalTicks() > AISystem::SecondsToTicks(3);
}

// A text such as A "B", C becomes "A ""B"", C" with the outer quotes; one without commas, quotes
// or line breaks stays as it is.
std::string Quoted(const std::string& text)
{
    if (text.find_first_of(",\"\n") == std::string::npos)
        return text;
    std::string quoted = "\"";
    for (char c : text)
        quoted += c == '"' ? "\"\"" : std::string(1, c);
    return quoted + '"';
}

// Shows the progress if the standard error is a terminal.
template <class Work> void ForEachInParallel(const char* title, size_t count, const Work& work)
{
    const bool isWatched = isatty(STDERR_FILENO);
    std::atomic<size_t> done = 0;
    Engine::InParallel(count, [&](size_t i) {
        work(i);
        if (isWatched)
            fmt::print(stderr, "\r{}: {} of {}", title, ++done, count);
    });
    if (isWatched)
        fmt::print(stderr, "\r\033[K");
}

template <class Test> std::string ReportEach(const char* title, const std::vector<const CardModel*>& cards, Test test)
{
    std::vector<std::string> parts(cards.size());
    ForEachInParallel(title, cards.size(), [&](size_t i) { parts[i] = test(*cards[i]); });
    return fmt::format("{}", fmt::join(parts, ""));
}

} // namespace

// The rules are built from data, not from toolData, which has been moved from by then; this relies
// on data being declared before rules in the class.
KrelMatchTester::KrelMatchTester(ToolData toolData, const std::vector<std::string>& cards)
    : data(std::move(toolData)), rules(MakeRules(data))
{
    for (const CardModel& card : data.gamedata->cards.items)
        if (card.cardType == GameplayCommon::CardTypes::TROOP &&
            (cards.empty() || std::ranges::find(cards, card.id) != cards.end()))
            troops.push_back(&card);
    for (const std::string& id : cards)
        if (std::ranges::find(troops, id, &CardModel::id) == troops.end())
            throw Json::Error("there is no troop " + id);
}

int KrelMatchTester::HighestLevel(const Card& card) const
{
    const BattleModesData* mode = FindByPK(data.gamedata->battleModes, DataBattleMode::TOURNAMENT);
    // The entry for rarity 0 is in column 1, so rarity 2 reads column 3. Without the mode or the
    // column, the level is 1.
    const size_t column = static_cast<size_t>(card.rarity + 1);
    return mode && column < mode->cardLevelMax.size() ? mode->cardLevelMax[column] : 1;
}

std::string KrelMatchTester::TestMirroredSpawns() const
{
    std::vector<const Card*> available;
    std::ranges::copy_if(troops, std::back_inserter(available),
                         [](const Card* card) { return card->availableDate == 0; });
    return "card,tick,pair,value,slot 0,slot 1\n" +
           ReportEach("mirror", available, [this](const Card& card) { return TestMirrored(card); });
}

std::string KrelMatchTester::TestMirrored(const Card& card) const
{
    TestBattle battle(rules);
    MirrorCheck check(battle.aiSys, card.id);
    battle.CreateTowers(1);
    bool isPlayed = false;
    do {
        check.Compare();
        // In a do-while loop, continue jumps to the condition, so the tick still runs. With a step
        // of 100, the cards are played at tick 100 and the end is looked for at 200, 300 and so
        // on, while the sides are compared at every tick.
        if (const int tick = battle.aiSys.TotalTicks(); tick == 0 || tick % MIRRORED_STEP != 0)
            continue;
        if (!isPlayed) {
            // The two places mirror each other: 3 + 14 = 17 and 12 + 19 = 31. If one is moved, the
            // other must follow, or the sides differ for that reason alone.
            battle.CreateAgent(0, {3, 12}, card.id, 1);
            battle.CreateAgent(1, {14, 19}, card.id, 1);
            isPlayed = true;
        } else if (HasBegun(battle) && std::min(battle.CountAgents(0), battle.CountAgents(1)) <= TOWERS)
            break;
    } while (RunTick(battle.aiSys));
    return check.Report();
}

std::string KrelMatchTester::TestUndefendedTowers() const
{
    return ReportEach("undefended", troops, [this](const Card& card) { return TestUndefended(card); });
}

std::string KrelMatchTester::TestUndefended(const Card& card) const
{
    TestBattle battle(rules);
    battle.CreateTowers(HIGH_TOWER_LEVEL);
    battle.CreateAgent(0, {3, 12}, card.id, HighestLevel(card));
    // RunTick in the condition does the work of the loop. It stops when neither side has more
    // agents than its towers, or when the match itself is over.
    while (!(HasBegun(battle) && battle.CountAgents(0) <= TOWERS && battle.CountAgents(1) <= TOWERS) &&
           RunTick(battle.aiSys))
        ;
    return fmt::format("{},{},{},{}\n", card.id, card.cost, battle.TowerHealth(1, AISystem::LEFT_TOWER_OBJECTIVE),
                       battle.TowerHealth(1, AISystem::KING_TOWER_OBJECTIVE));
}

std::string KrelMatchTester::TestUnitMatrix() const
{
    std::vector<const Card*> cards = troops;
    std::ranges::stable_sort(cards, {}, [](const Card* card) { return std::tuple(card->rarity, card->cost); });

    const size_t size = cards.size();
    std::vector<std::string> cells(size * size);
    // One index gives row and column: with 4 cards, cell 6 is row 6 / 4 = 1 and column 6 % 4 = 2.
    // Two different cards meet twice, with the sides swapped, and each card also meets itself.
    ForEachInParallel("matrix", cells.size(),
                      [&](size_t i) { cells[i] = TestPair(*cards[i / size], *cards[i % size]); });

    std::string report = "SKARN,";
    for (const Card* card : cards)
        report += Quoted(GetLocalizedName(data, *card)) + ',';
    for (size_t i = 0; i < cells.size(); ++i) {
        if (i % size == 0)
            report += '\n' + Quoted(GetLocalizedName(data, *cards[i / size])) + ',';
        report += cells[i] + ',';
    }
    return report + '\n';
}

std::string KrelMatchTester::TestPair(const Card& card, const Card& opponent) const
{
    TestBattle battle(rules);
    battle.CreateTowers(HIGH_TOWER_LEVEL);
    battle.CreateAgent(0, {3, 8}, card.id, HighestLevel(card));
    battle.CreateAgent(1, {3, 24}, opponent.id, HighestLevel(opponent));

    // ticksAlone counts the ticks in which at least one side has only towers left; more than a
    // second of them ends the battle.
    int fullHealth = 0, ticksAlone = 0;
    do {
        if (!HasBegun(battle))
            continue;
        if (fullHealth < 1)
            fullHealth = battle.FullUnitHealth(0);
        if (battle.CountAgents(0) <= TOWERS || battle.CountAgents(1) <= TOWERS)
            ++ticksAlone; // the last blows may still be on their way
    } while (ticksAlone <= AISystem::SecondsToTicks(1) && RunTick(battle.aiSys));

    const int left = battle.UnitHealth(0);
    const bool hasLost = left < 1, hasWon = battle.UnitHealth(1) < 1;
    // If both sides are down to nothing it's a draw, and N/A means that neither is. Only a win
    // goes on to the percentage.
    if (hasLost || !hasWon)
        return hasLost && hasWon ? "DRAW" : hasLost ? "X" : "N/A";
    if (fullHealth < 1)
        fullHealth = battle.FullUnitHealth(0); // the units appeared only in the last tick
    // Cut off, not rounded: 250 left of 300 gives 83%, and a very narrow win can show as 0%.
    return fmt::format("{}%", static_cast<int>(static_cast<float>(left) / static_cast<float>(fullHealth) * 100));
}

} // namespace Krel
