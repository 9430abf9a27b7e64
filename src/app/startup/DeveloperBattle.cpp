/*
 * Turns a developer's stored loadouts and chosen level into a battle record. Prepare fills the
 * list of card ids first, then reads both sides' loadouts and repairs them against that list, so
 * this order must stay. BuildRecord copies the loadouts into a new record and can swap the
 * opponent's cards for a random deck. One table of keys serves both reading and writing, and lists
 * are stored as text with commas between the items.
 */
#include "app/startup/DeveloperBattle.h"

#include "battle/records/BattleRecord.h"
#include "data/gamedata/Gamedata.h"
#include "engine/Random.h"
#include "engine/device/Preferences.h"
#include "foundation/ConstantWrapper.h"
#include "model/gamedata/GamedataWrapper.h"
#include "simulation/data/ParseNumber.h"
#include "simulation/data/SplitText.h"

#include <fmt/ranges.h>

namespace Krel {

using namespace Tzor::Client;
using Engine::Preferences;

namespace {

// Ties one side of the battle to its preference keys. The pointer to member lets one loop handle
// player and opponent, through this->*keys.side.
struct LoadoutKeys
{
    DeveloperBattle::Loadout DeveloperBattle::*side;
    const char* cards;
    const char* levels;
    const char* towers;
    const char* special;
};

// The misspelt keys must stay, since stored preferences have them.
constexpr LoadoutKeys LOADOUT_KEYS[] = {
    {&DeveloperBattle::player, "krelscreen_player_loadout_pref", "krelscreen_player_loadout_level_pref",
     "krelscreen_player_tower_loadout_pref", "krelscreen_player_special_loadout_pref"},
    {&DeveloperBattle::opponent, "krelscreen_opponenet_loadout_pref", "krelscreen_opponenet_loadout_level_pref",
     "krelscreen_opponent_tower_loadout_pref", "krelscreen_opponent_special_loadout_pref"},
};

// One level for each of the eight card places. The default towers below likewise match TOWERS,
// since ValidateSaveData falls back on them without checking again.
constexpr char DEFAULT_LEVELS[] = "1,1,1,1,1,1,1,1";
constexpr char DEFAULT_TOWERS[] = "card_tower_king,card_tower_arena,card_tower_arena";
constexpr char DEFAULT_SPECIAL[] = "card_tidalwave";

std::vector<std::string> SplitAtCommas(std::string_view text)
{
    const auto parts = Tzor::Simulation::SplitText(text, ",");
    return {parts.begin(), parts.end()};
}

std::string DefaultCards()
{
    return Gamedata::ConstantWrapper().GetDefaultLoadout();
}

// Takes at most eight ids and gives level 1 to each card when no levels are passed. Otherwise
// there must be a level for each id used, as both are read by the same index.
Model::UserCards CardsOf(std::span<const std::string> ids, std::span<const int> levels = {})
{
    Model::UserCards cards;
    for (size_t i = 0; i < std::min(ids.size(), DeveloperBattle::CARDS); ++i)
        cards.push_back(
            std::make_shared<Model::UserCard>(Model::UserCard{.id = ids[i], .level = levels.empty() ? 1 : levels[i]}));
    return cards;
}

void Equip(Model::KrelPlayerInfo& side, const DeveloperBattle::Loadout& loadout)
{
    side.cards = CardsOf(loadout.cards, loadout.levels);
    side.towers = CardsOf(loadout.towers);
    side.specials = CardsOf({&loadout.special, 1});
}

// The list must not be empty; both callers check this first. The reference lasts only as long as
// the list.
template <class T> const T& AnyOf(const std::vector<T>& choices)
{
    return choices[Engine::Random::Range(0, static_cast<int>(choices.size()))];
}

} // namespace

void DeveloperBattle::Prepare(std::vector<std::string> levelIds)
{
    levelList = std::move(levelIds);
    std::erase(levelList, "MainMenu");
    level = levelList.empty() ? "" : AnyOf(levelList);

    availableCards.clear();
    if (const auto gamedata = Gamedata::CurrentGamedata())
        for (const Gamedata::CardModel& card : gamedata->cards.items)
            availableCards.push_back(card.id);
    // ValidateSaveData looks ids up by binary search, which needs this order.
    std::ranges::sort(availableCards);

    ReadSaveData();
    ValidateSaveData();
}

void DeveloperBattle::ReadSaveData()
{
    const Preferences& preferences = Preferences::Instance();
    for (const LoadoutKeys& keys : LOADOUT_KEYS) {
        Loadout& loadout = this->*keys.side;
        loadout.cards = SplitAtCommas(preferences.GetString(keys.cards, DefaultCards()));
        loadout.towers = SplitAtCommas(preferences.GetString(keys.towers, DEFAULT_TOWERS));
        loadout.special = preferences.GetString(keys.special, DEFAULT_SPECIAL);

        const std::vector<std::string> levels = SplitAtCommas(preferences.GetString(keys.levels, DEFAULT_LEVELS));
        // Fills all eight levels whatever was stored: "5,3" gives 5, 3 and six zeros, and a ninth
        // value is ignored.
        for (size_t i = 0; i < CARDS; ++i)
            loadout.levels[i] = i < levels.size() ? Tzor::Simulation::ParseNumber<int>(levels[i]).value_or(0) : 0;
    }
}

void DeveloperBattle::ValidateSaveData()
{
    const auto isCard = [this](const std::string& id) { return std::ranges::binary_search(availableCards, id); };
    const auto isTower = [&](const std::string& id) { return isCard(id) && id.find("tower") != id.npos; };
    for (Loadout* loadout : {&player, &opponent}) {
        // Cards and levels are replaced together, because the old levels belonged to other cards.
        // One unknown id is enough to discard the whole list. Without game data no id is known, so
        // both sides get the default cards.
        if (loadout->cards.size() != CARDS || !std::ranges::all_of(loadout->cards, isCard)) {
            loadout->cards = SplitAtCommas(DefaultCards());
            loadout->levels.fill(1);
        }
        if (loadout->towers.size() != TOWERS || !std::ranges::all_of(loadout->towers, isTower))
            loadout->towers = SplitAtCommas(DEFAULT_TOWERS);
    }
}

void DeveloperBattle::WriteSaveData() const
{
    Preferences& preferences = Preferences::Instance();
    for (const LoadoutKeys& keys : LOADOUT_KEYS) {
        const Loadout& loadout = this->*keys.side;
        preferences.SetString(keys.cards, fmt::to_string(fmt::join(loadout.cards, ",")));
        preferences.SetString(keys.levels, fmt::to_string(fmt::join(loadout.levels, ",")));
        preferences.SetString(keys.towers, fmt::to_string(fmt::join(loadout.towers, ",")));
        preferences.SetString(keys.special, loadout.special);
    }
}

Model::KrelData DeveloperBattle::BuildRecord(bool random) const
{
    Model::KrelData record = NewBattleRecord();
    record.levelId = level;
    Equip(record.player, player);
    Equip(record.opponent, opponent);
    // Only the cards are swapped; the opponent keeps the towers and special of its loadout.
    if (const auto gamedata = Gamedata::CurrentGamedata(); random && gamedata && !gamedata->pvpDecksData.items.empty())
        record.opponent.cards = CardsOf(AnyOf(gamedata->pvpDecksData.items).cards);
    return record;
}

} // namespace Krel
