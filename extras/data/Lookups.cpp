#include "extras/data/Lookups.h"

#include "data/gamedata/ConstantsManager.h"
#include "data/gamedata/GuildAndChat.h"
#include "data/gamedata/ReadPayload.h"
#include "foundation/Neighbour.h"
#include "foundation/RandomUtility.h"
#include "net/neighbours/IGameItems.h"

namespace Tzor::Client::Gamedata {

std::vector<const CardModel*> GetCardsByType(const GamedataWrapper& gamedata, GameplayCommon::CardTypes type)
{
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

const GuildExperienceData* FindGuildLevelByXP(const GamedataWrapper& gamedata, int xp)
{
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
    for (const TelemetryData* row : FindMultipleByPK(gamedata.telemetry, id))
        if (row->eventId == eventId && Trevane::RandomUtility::RandRange(1, 1000) <= row->frequency)
            return true;
    return false;
}

} // namespace Tzor::Client::Gamedata

namespace Tzor::Client::Consumables {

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
    using enum Types;
    for (const Types type : {NONE,
                             CHEST,
                             ABILITY,
                             TEAM_XP,
                             SOFT_CURRENCY,
                             HARD_CURRENCY,
                             PRISM_CURRENCY,
                             SKILL_POINT,
                             GEM,
                             RECIPE,
                             XP_POTION,
                             PVE_ENERGY_POTION,
                             PVP_ENERGY_POTION,
                             TALENT_XP_POTION,
                             REVIVE_POTION,
                             IN_APP_PURCHASE,
                             PVE_ENERGY_REFILL,
                             PVP_ENERGY_REFILL,
                             COMPANION,
                             RAINBOW_ROAD_POTION,
                             CARD,
                             GUILD_XP,
                             CHARACTER,
                             SKIN})
        if (static_cast<int>(type) == number)
            return type;
    return SOFT_CURRENCY;
}

} // namespace Tzor::Client::Consumables

namespace Tzor::Client::Model {

std::vector<InventoryItem> GetItemsOfType(const Inventory& inventory, Consumables::Types type)
{
    std::vector<InventoryItem> found;
    for (const auto* items : {&inventory.gems, &inventory.recipes, &inventory.potions})
        for (const InventoryItem& item : *items)
            if (type != Consumables::Types::NONE && Neighbour<IGameItems>().TypeOf(item.id) == type)
                found.push_back(item);
    return found;
}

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
    const char* icon = product.currencyType == Consumables::Types::HARD_CURRENCY     ? "HardCurrency"
                       : product.currencyType == Consumables::Types::PRISM_CURRENCY  ? "PrismCurrency"
                       : product.currencyType == Consumables::Types::IN_APP_PURCHASE ? "InAppPurchase"
                                                                                     : "SoftCurrency";
    return std::string(ConstantsManager::CM::CURRENCY_DIR) + icon;
}

} // namespace Tzor::Client::Model
