#pragma once
// More ways to look up game data and what the player owns, for the screens of our other games.

#include "data/gamedata/Consumables.h"
#include "data/gamedata/TableLookup.h"
#include "model/gamedata/GamedataWrapper.h"
#include "model/player/Inventory.h"
#include "model/store/Product.h"

#include <optional>

namespace Tzor::Client::Gamedata {

// The rows of these keys, in the order of the keys; those without a row are left out.
template <class T> std::vector<const T*> GetDataByIds(const BaseGameData<T>& table, const std::vector<std::string>& ids)
{
    std::vector<const T*> rows;
    for (const std::string& id : ids)
        if (const T* row = FindByPK(table, id))
            rows.push_back(row);
    return rows;
}

// The ids of the cards that have always been out; a card with a release date isn't among them, even once it is out.
std::vector<std::string> GetAvailableCardKeys(const GamedataWrapper& gamedata);
std::vector<const CardModel*> GetCardsByType(const GamedataWrapper& gamedata, GameplayCommon::CardTypes type);
const GuildExperienceData* FindGuildLevelByXP(const GamedataWrapper& gamedata, int xp); // first with expTotal >= xp
std::vector<std::string> GetRoomIds(const GamedataWrapper& gamedata, std::string_view userId); // of all chat rooms

// nullopt if the product lists no contents or unreadable ones.
std::optional<std::vector<ProductContents>> GetProductContents(const CatalogData& product);

// The product's name and its two descriptions, in the player's language.
std::string GetLocalizedName(const CatalogData& product);
std::string GetLocalizedDesc(const CatalogData& product);
std::string GetLocalizedProductDesc(const CatalogData& product);

// Decides by chance whether this event is to be sent.
bool IsTelemetryEnabled(const GamedataWrapper& gamedata, std::string_view id, std::string_view eventId);

} // namespace Tzor::Client::Gamedata

namespace Tzor::Client::Consumables {

// One element for each key, in the same order; empty if the key is neither an item's nor a card's.
std::vector<std::optional<Gamedata::Consumable>> FindItems(const Gamedata::GamedataWrapper& gamedata,
                                                           const std::vector<std::string>& keys);
constexpr bool IsCurrency(Types type)
{
    return type == Types::SOFT_CURRENCY || type == Types::HARD_CURRENCY;
}
Types GetType(int number);       // SOFT_CURRENCY for a number that no type has
std::string GetName(Types type); // as the file names of icons have it: "HardCurrency"

} // namespace Tzor::Client::Consumables

namespace Tzor::Client::Model {

// The player's items that have this type in game data.
std::vector<InventoryItem> GetItemsOfType(const Inventory& inventory, Consumables::Types type);
// The quantity of the first item whose id begins with idStart.
int GetAnyQuantity(const Inventory& inventory, std::string_view idStart);
std::string GetCurrencyIconPath(const Product& product);

} // namespace Tzor::Client::Model
