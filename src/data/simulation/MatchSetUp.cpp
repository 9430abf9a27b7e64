/*
 * Turns a start record into an AISystem and runs it. CreateMatch builds the provider and the match
 * first, because the decks are read through the match's own provider, then adds the bot and both
 * decks. Towers are separate commands that AddTowers puts in afterwards. CreateReplay goes through
 * CreateMatch as well, then loads the recorded commands; RunTick advances a finished set-up.
 */
#include "data/simulation/MatchSetUp.h"

#include "data/gamedata/BattleModes.h"
#include "data/gamedata/TableLookup.h"
#include "data/simulation/AISystemClientGameDataProvider.h"
#include "json/Json.h"

#include <algorithm>

namespace Tzor::Client::Gamedata {

using Model::GameTypes;
using Simulation::AICardLevel;
using Simulation::AISystem;

namespace {

constexpr int MAX_TICKS = 15'000; // a tutorial battle has no clock that would end it

// An unknown card keeps its id, so that the match can refuse it.
std::vector<AICardLevel> ReadDeck(const AISystem& match, const BattleModesData* mode, const Model::UserCards& cards)
{
    std::vector<AICardLevel> deck;
    for (const auto& card : cards) {
        // A null card isn't skipped but becomes an empty id at level 1, so the later cards keep
        // their positions. Unknown cards and abilities also get level 1; only the others follow
        // the mode's level rules.
        const auto model = card ? match.GameDataProvider().GetCardModel(card->id) : nullptr;
        const bool isAbility = model && model->cardType == GameplayCommon::CardTypes::SPECIAL;
        deck.push_back({card ? card->id : std::string(),
                        model && !isAbility ? GetOverrideLevelForRarity(mode, card->level, model->rarity) : 1});
    }
    return deck;
}

std::vector<AICardLevel> ReadAbilities(const Model::UserCards& cards)
{
    // Unlike in the deck, null entries are dropped here, and the levels are taken as they are,
    // without the rules of the mode.
    std::vector<AICardLevel> abilities;
    for (const auto& card : cards)
        if (card)
            abilities.push_back({card->id, card->level});
    return abilities;
}

} // namespace

std::unique_ptr<AISystem> CreateMatch(const GamedataWrapper& gamedata, const std::string& version,
                                      const Model::KrelData& record, int localSlot, int totalWins)
{
    const bool isLesson = record.battleMode == DataBattleMode::FTE;
    // The match id is the seed whenever there is one; the number serves only without it, so 42
    // becomes "42".
    const std::string seed = record.matchId.empty() ? std::to_string(record.seed) : record.matchId;
    auto match = std::make_unique<AISystem>(
        std::make_shared<AISystemClientGameDataProvider>(gamedata, version, record.battleMode, totalWins),
        Simulation::MatchSettings{
            .matchID = seed, .delayCommands = record.gameType == GameTypes::REPLAY, .isFTE = isLesson});
    match->SetLocalPriority(localSlot);
    // The slots are 0 and 1, so 1 - localSlot is the other side. CreateReplay changes the game
    // type beforehand, so a replay gets no bot here.
    if (record.gameType == GameTypes::PVE)
        match->AddBotForSlot(1 - localSlot);

    const BattleModesData* mode = FindByPK(gamedata.battleModes, record.battleMode);
    // The record's player is the local side: with localSlot 1, the player's cards go to slot 1 and
    // the opponent's to slot 0.
    for (const auto& [slot, side] : {std::pair(localSlot, &record.player), {1 - localSlot, &record.opponent}})
        match->AddCardsForSlot(slot, ReadDeck(*match, mode, side->cards), ReadAbilities(side->specials), !isLesson);
    return match;
}

int GetTowerLevel(const BattleModesData* mode, const Model::UserCards& towers)
{
    // A null first tower counts as level 0 too, and the mode's rules are applied to that 0 as
    // well.
    const int level = towers.size() > 1 && towers.front() ? towers.front()->level : 0;
    return GetOverrideLevelForRarity(mode, level, TOWER_RARITY);
}

void AddTowers(AISystem& match, int slot, const Model::UserCards& towers, int level)
{
    std::string ids[] = {"card_tower_king", "card_tower_arena", "card_tower_arena"};
    // The last card fills the places that are left: two cards are used as 0, 1, 1, so the second
    // serves as both side towers, and three as 0, 1, 2. A null card leaves the plain tower in its
    // place.
    if (towers.size() > 1)
        for (size_t i = 0; i < std::size(ids); ++i)
            if (const auto& tower = towers[std::min(i, towers.size() - 1)])
                ids[i] = tower->id;
    // In the same order as ids, so the second id is the right tower and the third the left.
    constexpr int OBJECTIVES[] = {AISystem::KING_TOWER_OBJECTIVE, AISystem::RIGHT_TOWER_OBJECTIVE,
                                  AISystem::LEFT_TOWER_OBJECTIVE};
    for (size_t i = 0; i < std::size(ids); ++i)
        match.AddAISystemCommand(match.NewTowerCommand(slot, ids[i], level, OBJECTIVES[i]));
}

std::unique_ptr<AISystem> CreateReplay(const GamedataWrapper& gamedata, const std::string& version,
                                       Model::KrelData record)
{
    // The record is a copy, so the caller's keeps its game type. CreateMatch delays commands
    // because of this type.
    record.gameType = GameTypes::REPLAY;
    // The comparison becomes the slot: 1 for clientSlot 1, and 0 for other values.
    auto match = CreateMatch(gamedata, version, record, record.clientSlot == 1);
    if (record.serializedCommands)
        match->LoadSerializedCommands(Json::Copy(*record.serializedCommands));
    return match;
}

bool RunTick(AISystem& match)
{
    // Ticks are counted before running, so a match that stays undecided stops after 15,000 of them
    // and a loop on this function ends.
    if (!match.ShouldTick() || match.TotalTicks() >= MAX_TICKS)
        return false;
    match.Tick();
    match.LateTick();
    return true;
}

} // namespace Tzor::Client::Gamedata
