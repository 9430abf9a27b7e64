/*
 * Builds a match from a record, runs it to its end with a MatchPrinter attached, and for new
 * matches completes the record so that it can be replayed. PlayScript and PlayBots first put the
 * decks into the record, then let StartMatch create the match, and add the card plays or the
 * second bot before the first tick. PlayRecord takes the shorter way through StartReplay. Both
 * ways check for a set-up error before a tick is run.
 */
#include "devtools/PlayMatch.h"

#include "data/gamedata/Cards.h"
#include "data/simulation/MatchSetUp.h"
#include "devtools/MatchPrinter.h"
#include "simulation/match/AICardLoadout.h"
#include "simulation/match/AIWorld.h"
#include "simulation/maths/AIHashCode.h"
#include "simulation/maths/SeededRandom.h"
#include "json/Json.h"

#include <fmt/format.h>

#include <algorithm>

namespace Krel {

using namespace Tzor::Simulation;
using namespace Tzor::Client;
using GameplayCommon::CardTypes;
using Model::KrelData;

namespace {

constexpr int MANY_WINS = 1'000'000; // makes both bots attack: against a beginner, a bot waits for the first attack

// Adds the card unless the deck already has it, so a script may play the same card many times. The
// level here is the deck's; a scripted play gives its own level with its command.
void AddCard(Model::UserCards& deck, const std::string& id)
{
    const auto isSame = [&](const auto& card) { return card->id == id; };
    if (std::ranges::none_of(deck, isSame))
        deck.push_back(std::make_shared<Model::UserCard>(Model::UserCard{.id = id, .level = 1}));
}

// Fills the deck with random cards that players can have.
void DrawDeck(const ToolData& data, SeededRandom& random, Model::KrelPlayerInfo& side)
{
    // The draw picks by index, so the same seed gives the same deck only while these cards and
    // their order stay the same.
    std::vector<const Gamedata::CardModel*> cards;
    for (const Gamedata::CardModel& card : data.gamedata->cards.items)
        if (card.availableDate == 0 && card.cardType != CardTypes::TOWER && card.cardType != CardTypes::SPANWED)
            cards.push_back(&card);
    // Goes on until the deck is full and has an ability, or no cards are left. With a full deck
    // but no ability, further ordinary cards are drawn and dropped until an ability turns up.
    while (!cards.empty() && (side.cards.size() < AICardLoadout::MAX_CARD_COUNT || side.specials.empty())) {
        const auto drawn = cards.begin() + random.Next(static_cast<int>(cards.size()));
        const bool isAbility = (*drawn)->cardType == CardTypes::SPECIAL;
        Model::UserCards& place = isAbility ? side.specials : side.cards;
        if (place.size() < (isAbility ? 1 : AICardLoadout::MAX_CARD_COUNT))
            AddCard(place, (*drawn)->id);
        // Removed even if it found no place, so that no card is drawn twice and the loop comes to
        // an end.
        cards.erase(drawn);
    }
}

void CheckSetUp(const AISystem& match)
{
    if (!match.SetUpError().empty())
        throw Json::Error(match.SetUpError());
}

std::unique_ptr<AISystem> StartMatch(const ToolData& data, const KrelData& record)
{
    auto match = Gamedata::CreateMatch(*data.gamedata, data.version, record, 0, MANY_WINS);
    for (int slot : {0, 1})
        Gamedata::AddTowers(*match, slot, {}, 1);
    CheckSetUp(*match);
    return match;
}

void PlayToTheEnd(const ToolData& data, AISystem& match)
{
    // Attached before the first tick so that no event is missed, and gone before the caller
    // destroys the match.
    const MatchPrinter printer(match, data);
    while (Gamedata::RunTick(match))
        ;
    printer.PrintResult();
}

// Takes its own copy of the record. The type changes to REPLAY only here, because the match had to
// be set up as the PVP or PVE match that it was, and the commands are fetched after the last tick.
KrelData PlayAndRecord(const ToolData& data, AISystem& match, KrelData record)
{
    PlayToTheEnd(data, match);
    record.gameType = Model::GameTypes::REPLAY;
    record.serializedCommands = match.GetSerializedCommands();
    return record;
}

} // namespace

KrelData PlayScript(const ToolData& data, const std::string& seed, const Script& script)
{
    KrelData record{.gameType = Model::GameTypes::PVP, .matchId = seed, .gamedataVersion = data.version};
    // A pass of its own, since the decks must be complete and the slots checked before the match
    // is created from the record.
    for (const ScriptedPlay& play : script) {
        if (play.slot != 0 && play.slot != 1)
            throw Json::Error(fmt::format("there is no slot {}", play.slot));
        AddCard((play.slot == 0 ? record.player : record.opponent).cards, play.card);
    }
    const auto match = StartMatch(data, record);
    int number = 0;
    for (const ScriptedPlay& play : script) {
        // Not turned for slot 1: the command takes the position as the player in that slot sees
        // it.
        const IntVector2 position = AIWorld::SnapToGrid({play.x, play.y});
        const auto command =
            match->NewUseCardCommand(play.slot, play.level, play.card, play.tick, 0, position.x, position.y);
        // Numbers the plays "1", "2" and so on in the order of the script, which need not be the
        // order of their ticks.
        command->actionID = std::to_string(++number);
        // Refers to the script's own element, which stays valid because the match is played to its
        // end before this function returns.
        command->successCallback = [&play](bool tookPlace) {
            if (!tookPlace)
                fmt::print("slot {} can't play {} in tick {}\n", play.slot, play.card, play.tick);
        };
        match->AddAISystemCommand(command);
    }
    return PlayAndRecord(data, *match, std::move(record));
}

KrelData PlayBots(const ToolData& data, const std::string& seed)
{
    KrelData record{.gameType = Model::GameTypes::PVE, .matchId = seed, .gamedataVersion = data.version};
    // One generator serves both decks, the player's first. Another order of the draws would change
    // the decks that a seed gives.
    SeededRandom random(AIHashCode(seed));
    DrawDeck(data, random, record.player);
    DrawDeck(data, random, record.opponent);
    const auto match = StartMatch(data, record);
    match->AddBotForSlot(0); // the opponent is already a bot
    return PlayAndRecord(data, *match, std::move(record));
}

void PlayRecord(const ToolData& data, const KrelData& record)
{
    // The temporary match lives until the end of this statement, and so for the whole of the play.
    PlayToTheEnd(data, *StartReplay(data, record));
}

std::unique_ptr<AISystem> StartReplay(const ToolData& data, const KrelData& record)
{
    auto match = Gamedata::CreateReplay(*data.gamedata, data.version, record);
    CheckSetUp(*match);
    return match;
}

} // namespace Krel
