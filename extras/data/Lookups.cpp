/*
 * Answers questions about game data and the player's inventory by searching tables from the start,
 * without keeping an index or a cache. The functions that return row pointers lend out rows of the
 * GamedataWrapper they were given, while inventory items are returned as copies. Names of
 * consumable types come from one table, which also decides how unknown numbers are treated and
 * which icon a currency gets.
 */
#include "extras/data/Lookups.h"

#include "data/gamedata/Cards.h"
#include "data/gamedata/GuildAndChat.h"
#include "data/gamedata/ReadPayload.h"
#include "extras/data/ConstantsManager.h"
#include "foundation/Neighbour.h"
#include "foundation/RandomUtility.h"
#include "foundation/text/Text.h"
#include "net/neighbours/IGameItems.h"
#include "json/Find.h"

namespace Tzor::Client::Gamedata {

std::vector<std::string> GetAvailableCardKeys(const GamedataWrapper& gamedata)
{
    std::vector<std::string> ids = GetCardKeys(gamedata);
    // The row is dereferenced without a check, which relies on each key from GetCardKeys having a
    // row in the same game data. A date of 0 means that the card has no release date.
    std::erase_if(ids, [&](const std::string& id) { return FindByPK(gamedata.cards, id)->availableDate != 0; });
    return ids;
}

std::vector<const CardModel*> GetCardsByType(const GamedataWrapper& gamedata, GameplayCommon::CardTypes type)
{
    // The pointers lead into gamedata.cards, so they must not be used after that table is changed
    // or destroyed.
    std::vector<const CardModel*> cards;
    for (const CardModel& card : gamedata.cards.items)
        if (card.cardType == type)
            cards.push_back(&card);
    return cards;
}

std::optional<std::vector<ProductContents>> GetProductContents(const CatalogData& product)
{
    return ReadPayload<std::vector<ProductContents>>(product.productContents, product.productId);
}

std::string GetLocalizedName(const CatalogData& product)
{
    return Trevane::Localize(product.friendlyName);
}

std::string GetLocalizedDesc(const CatalogData& product)
{
    return Trevane::Localize(product.friendlyDesc);
}

std::string GetLocalizedProductDesc(const CatalogData& product)
{
    return Trevane::Localize(product.productDesc);
}

const GuildExperienceData* FindGuildLevelByXP(const GamedataWrapper& gamedata, int xp)
{
    // The result depends on the order of the rows, which should ascend by expTotal. With totals of
    // 100, 300 and 600, 250 XP finds the row of 300, and exactly 300 XP still finds that row.
    return FindFirst(gamedata.guildExperience, [&](const auto& row) { return row.expTotal >= xp; });
}

std::vector<std::string> GetRoomIds(const GamedataWrapper& gamedata, std::string_view userId)
{
    std::vector<std::string> ids;
    for (const ChatRoomsData& room : gamedata.chatRooms.items)
        ids.push_back(GetRoomId(room, userId));
    return ids;
}

bool IsTelemetryEnabled(const GamedataWrapper& gamedata, std::string_view id, std::string_view eventId)
{
    // The frequency is in thousandths: 0 never passes, 250 passes about one time in four and 1000
    // always passes. Each matching row rolls anew until one passes, so two rows of 500 together
    // let about 75% through. The event id is compared first, so that other rows use up no random
    // number.
    for (const TelemetryData* row : FindMultipleByPK(gamedata.telemetry, id))
        if (row->eventId == eventId && Trevane::RandomUtility::RandRange(1, 1000) <= row->frequency)
            return true;
    return false;
}

} // namespace Tzor::Client::Gamedata

namespace Tzor::Client::Consumables {

namespace {

struct NamedType
{
    Types type;
    const char* name; // in the file name of the type's icon
};

// The spelling goes into icon paths unchanged, including the differing capitals of
// "PvEEnergyPotion" and "PVEEnergyRefill". A type that is missing here is treated as SOFT_CURRENCY
// by both GetType and GetName.
constexpr NamedType ALL_TYPES[] = {
    {Types::SOFT_CURRENCY, "SoftCurrency"}, // first, since unknown numbers count as this type
    {Types::NONE, "Null"},
    {Types::CHEST, "Chest"},
    {Types::ABILITY, "Ability"},
    {Types::TEAM_XP, "TeamXP"},
    {Types::HARD_CURRENCY, "HardCurrency"},
    {Types::PRISM_CURRENCY, "PrismCurrency"},
    {Types::SKILL_POINT, "SkillPoint"},
    {Types::GEM, "Gem"},
    {Types::RECIPE, "Recipe"},
    {Types::XP_POTION, "XPPotion"},
    {Types::PVE_ENERGY_POTION, "PvEEnergyPotion"},
    {Types::PVP_ENERGY_POTION, "PvPEnergyPotion"},
    {Types::TALENT_XP_POTION, "TalentXPPotion"},
    {Types::REVIVE_POTION, "RevivePotion"},
    {Types::IN_APP_PURCHASE, "InAppPurchase"},
    {Types::PVE_ENERGY_REFILL, "PVEEnergyRefill"},
    {Types::PVP_ENERGY_REFILL, "PVPEnergyRefill"},
    {Types::COMPANION, "Companion"},
    {Types::RAINBOW_ROAD_POTION, "RainbowRoadPotion"},
    {Types::CARD, "Card"},
    {Types::GUILD_XP, "GuildXP"},
    {Types::CHARACTER, "Character"},
    {Types::SKIN, "Skin"},
};

// The cast may produce a value that no enumerator has; the search then finds no row and the first
// one stands in. The reference is to a constant table, so it stays valid for the whole run.
const NamedType& Find(int number)
{
    const NamedType* found = Json::FindRow(ALL_TYPES, static_cast<Types>(number), &NamedType::type);
    return found ? *found : ALL_TYPES[0];
}

} // namespace

std::vector<std::optional<Gamedata::Consumable>> FindItems(const Gamedata::GamedataWrapper& gamedata,
                                                           const std::vector<std::string>& keys)
{
    std::vector<std::optional<Gamedata::Consumable>> found;
    for (const std::string& key : keys)
        found.push_back(FindItemByKey(gamedata, key));
    return found;
}

Types GetType(int number)
{
    return Find(number).type;
}

std::string GetName(Types type)
{
    return Find(static_cast<int>(type)).name;
}

} // namespace Tzor::Client::Consumables

namespace Tzor::Client::Model {

// Gems come first, then recipes, then potions, each in inventory order. The type is looked up in
// game data by the item's id, so the list an item is stored in doesn't decide. Asking for NONE
// gives an empty list.
std::vector<InventoryItem> GetItemsOfType(const Inventory& inventory, Consumables::Types type)
{
    std::vector<InventoryItem> found;
    for (const auto* items : {&inventory.gems, &inventory.recipes, &inventory.potions})
        for (const InventoryItem& item : *items)
            if (type != Consumables::Types::NONE && Neighbour<IGameItems>().TypeOf(item.id) == type)
                found.push_back(item);
    return found;
}

// Returns the quantity of one item and not a sum: if two gems match with quantities 2 and 5, the
// result is 2. Gems are searched before potions and potions before recipes, so this order decides
// which match wins. An empty idStart matches the first item there is.
int GetAnyQuantity(const Inventory& inventory, std::string_view idStart)
{
    for (const auto* items : {&inventory.gems, &inventory.potions, &inventory.recipes})
        for (const InventoryItem& item : *items)
            if (item.id.starts_with(idStart))
                return item.quantity;
    return 0;
}

std::string GetCurrencyIconPath(const Product& product)
{
    return std::string(ConstantsManager::CM::CURRENCY_DIR) + Consumables::GetName(product.currencyType);
}

} // namespace Tzor::Client::Model
