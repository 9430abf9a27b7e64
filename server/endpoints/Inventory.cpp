// What players do with their items: selling, crafting and using them.

#include "data/gamedata/TableLookup.h"
#include "engine/time/Clock.h"
#include "server/World.h"
#include "server/endpoints/Handlers.h"
#include "server/rules/Rewards.h"

namespace Tzor::Server {

using Client::Gamedata::FindByPK;

// Lets players see their items, sell them, craft gems and use potions. Each handler that changes
// something looks the requested id up in the game data and checks the request before it calls
// Take, and grants the result only afterwards. A request that fails these checks ends in Refuse().
// Selling, crafting and potions answer with the whole inventory as it then stands.
Reply GetInventory(Call& call)
{
    return *call.Player().inventory;
}

Reply SellItem(Call& call)
{
    const auto request = call.Body<Model::SellItemRequest>();
    Account& player = call.Player();
    const auto* item = FindByPK(call.world.content.Gamedata().items, request.itemId);
    const int value = item ? item->sellValue : 0;
    // Take stands last, so it runs only for a valid quantity and an item with a price. An unknown
    // item has the value 0 and fails before it. Selling 3 items worth 20 each gives 60 "sc".
    if (request.quantity < 1 || value < 1 || !Take(player, request.itemId, request.quantity))
        return Refuse();
    Give(player, call.world.content.Gamedata(), "sc", request.quantity * value);
    return *player.inventory;
}

Reply CraftGem(Call& call)
{
    const auto request = call.Body<Model::CraftGemRequest>();
    Account& player = call.Player();
    const auto& gamedata = call.world.content.Gamedata();
    const auto* gem =
        Client::Gamedata::FindFirst(gamedata.gems, [&](const auto& row) { return row.id == request.gemId; });
    const auto needed = [&](const auto& item) { return GetValue(item) * request.quantity; };
    // Every ingredient is checked before the first is taken, so lacking one doesn't cost the
    // player the others.
    if (!gem || request.quantity < 1 || request.quantity > 1000 || gem->requiredLevel > player.stat->level ||
        !std::ranges::all_of(gem->requiredItems,
                             [&](const auto& item) { return Owns(player, item.key, needed(item)); }))
        return Refuse();
    for (const auto& item : gem->requiredItems)
        Take(player, item.key, needed(item));
    AddGem(player, gem->id, request.quantity);
    return *player.inventory;
}

// Potions for kinds of battle that this server doesn't hold are refused, so that they aren't lost.
Reply UsePotion(Call& call)
{
    using enum Client::Consumables::Types;
    constexpr int EXPERIENCE_PER_POTION = 25;
    Account& player = call.Player();
    const auto& gamedata = call.world.content.Gamedata();
    const auto* potion = FindByPK(gamedata.items, call.Text("potion_id"));
    const auto type = potion ? static_cast<Client::Consumables::Types>(potion->type) : NONE;
    // An unknown potion has the type NONE, so the type check ends the condition before potion->id
    // would follow a null pointer.
    if ((type != XP_POTION && type != PVE_ENERGY_POTION && type != PVP_ENERGY_POTION) || !Take(player, potion->id, 1))
        return Refuse();
    Model::UserStat& stat = player.stat.Change();
    if (type == XP_POTION)
        GainExperience(player, gamedata, EXPERIENCE_PER_POTION);
    else // energy is full once its recovery time has come
        (type == PVE_ENERGY_POTION ? stat.pveEnergyRecoveryTime : stat.pvpEnergyRecoveryTime) =
            Engine::Clock::Instance().UtcTime();
    return Model::UsePotionResponse{*player.inventory};
}

} // namespace Tzor::Server
