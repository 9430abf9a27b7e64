#pragma once
// Anything that players own or win - items, currencies, cards, gems - as screens show it, whichever table it comes
// from.

#include "model/Consumables.h"
#include "model/gamedata/Cards.h"
#include "model/gamedata/Store.h"

#include <optional>
#include <string_view>

namespace Tzor::Client::Gamedata {

struct GamedataWrapper;

struct Consumable
{
    std::string id;
    Consumables::Types type{};
    std::string icon; // empty if there is none
    int quantity = 0;
    std::string name; // name and description are in the player's language
    std::string description;
    int sellValue = 0;
};

Consumable MakeConsumable(const GamedataWrapper& gamedata, const ItemData& item);
Consumable MakeConsumable(const GamedataWrapper& gamedata, const ItemTypeData& type, int quantity);
Consumable MakeConsumable(const CardModel& card);
Consumable MakeConsumable(const GemData& gem);

const CatalogData* FindByProductId(const GamedataWrapper& gamedata, std::string_view productId);
std::string GetIconPath(const CatalogData& product);

} // namespace Tzor::Client::Gamedata

namespace Tzor::Client::Consumables {

// Finds the item with this key, or else the card with this id.
std::optional<Gamedata::Consumable> FindItemByKey(const Gamedata::GamedataWrapper& gamedata, std::string_view key);

// The rewards that are items, with their amounts; others are left out.
std::vector<Gamedata::Consumable>
GetRewardConsumables(const Gamedata::GamedataWrapper& gamedata,
                     const std::vector<Gamedata::GamedataKeyValueStringInteger>& rewards);

} // namespace Tzor::Client::Consumables
