/*
 * Turns rows from the tables of items, item types, cards and gems into one common shape, so that
 * whoever shows them needn't know the source. An overload of MakeConsumable for each kind of row
 * picks the icon and puts the texts into the player's language. The functions in the second
 * namespace start from keys instead: they find the row and hand it to the matching overload.
 * Results own their strings and don't depend on the tables afterwards.
 */
#include "data/gamedata/Consumables.h"

#include "data/gamedata/TableLookup.h"
#include "foundation/Constants.h"
#include "foundation/text/Text.h"
#include "model/gamedata/GamedataWrapper.h"

#include <array>

namespace Tzor::Client::Gamedata {

using Consumables::Types;
using Trevane::Localize;

namespace {

// Puts the folder in front of the name. An empty name would give the bare folder, so an icon that
// may be missing has to be checked before.
std::string IconPath(std::string_view icon)
{
    return std::string(Krel::Constants::COMMON_ICONS_DIR).append(icon);
}

// The item that holds a currency's name and description. Null if the type is no currency.
const ItemData* FindCurrencyItem(const GamedataWrapper& gamedata, int type)
{
    // Pairs a currency's type with the key of its row in the table of items.
    constexpr std::array<std::pair<Types, std::string_view>, 3> CURRENCIES = {
        {{Types::SOFT_CURRENCY, "sc"}, {Types::HARD_CURRENCY, "hc"}, {Types::PRISM_CURRENCY, "pc"}}};
    for (const auto& [currency, item] : CURRENCIES)
        if (static_cast<Types>(type) == currency)
            return FindByPK(gamedata.items, item);
    return nullptr;
}

} // namespace

Consumable MakeConsumable(const GamedataWrapper& gamedata, const ItemData& item)
{
    // The item's own icon comes first, then that of its type. If the item names none and its type
    // has no row, the path stays empty.
    std::string icon;
    if (!item.icon.empty())
        icon = IconPath(item.icon);
    else if (const ItemTypeData* type = FindByPK(gamedata.itemTypes, item.type))
        icon = IconPath(type->icon);
    return {.id = item.id,
            .type = static_cast<Types>(item.type),
            .icon = icon,
            .quantity = item.quantity,
            .name = Localize(item.friendlyName),
            .description = Localize(item.description),
            .sellValue = item.sellValue};
}

Consumable MakeConsumable(const GamedataWrapper& gamedata, const ItemTypeData& type, int quantity)
{
    // Null for types other than the three currencies, and also if the currency's item has no row.
    // Name and description are then both the type's own description, which isn't passed through
    // Localize.
    const ItemData* item = FindCurrencyItem(gamedata, type.id);
    // The id is the type's number as text, not the key of the currency's item.
    return {.id = std::to_string(type.id),
            .type = static_cast<Types>(type.id),
            .icon = IconPath(type.icon),
            .quantity = quantity,
            .name = item ? Localize(item->friendlyName) : type.description,
            .description = item ? Localize(item->description) : type.description};
}

Consumable MakeConsumable(const CardModel& card)
{
    // A card's icon is used as it stands, without the common folder. Quantity and sell value keep
    // their default of 0.
    return {.id = card.id,
            .type = Types::CARD,
            .icon = card.icon,
            .name = Localize(card.localizationName),
            .description = Localize(card.localizationDescription)};
}

Consumable MakeConsumable(const GemData& gem)
{
    // The path is built from the id, so a picture must be named after its gem: the id "ruby" leads
    // to "UI/CommonIcons/Gems/icon_ruby".
    return {.id = gem.id,
            .type = Types::GEM,
            .icon = "UI/CommonIcons/Gems/icon_" + gem.id,
            .quantity = 1,
            .name = Localize(gem.friendlyName),
            .description = Localize(gem.description),
            .sellValue = gem.sellValue};
}

const CatalogData* FindByProductId(const GamedataWrapper& gamedata, std::string_view productId)
{
    // Compares the product id of the rows, whereas the lookups by key elsewhere in this file use
    // FindByPK.
    return FindFirst(gamedata.catalog, [&](const CatalogData& product) { return product.productId == productId; });
}

std::string GetIconPath(const CatalogData& product)
{
    return IconPath(product.icon);
}

} // namespace Tzor::Client::Gamedata

namespace Tzor::Client::Consumables {

std::optional<Gamedata::Consumable> FindItemByKey(const Gamedata::GamedataWrapper& gamedata, std::string_view key)
{
    // Items are tried first, so an item hides a card with the same key.
    if (const Gamedata::ItemData* item = FindByPK(gamedata.items, key))
        return MakeConsumable(gamedata, *item);
    if (const Gamedata::CardModel* card = FindByPK(gamedata.cards, key))
        return Gamedata::MakeConsumable(*card);
    return std::nullopt;
}

std::vector<Gamedata::Consumable>
GetRewardConsumables(const Gamedata::GamedataWrapper& gamedata,
                     const std::vector<Gamedata::GamedataKeyValueStringInteger>& rewards)
{
    // The order of the rewards is kept, and two rewards with the same key stay two entries.
    std::vector<Gamedata::Consumable> consumables;
    for (const Gamedata::GamedataKeyValueStringInteger& reward : rewards)
        if (const Gamedata::ItemData* item = FindByPK(gamedata.items, reward.key)) {
            consumables.push_back(MakeConsumable(gamedata, *item));
            // Replaces the quantity from the item's row, which MakeConsumable has filled in, with
            // the amount of the reward.
            consumables.back().quantity = GetValue(reward);
        }
    return consumables;
}

} // namespace Tzor::Client::Consumables
