// Chests that are won or given: their timers, and the ads that hurry or improve them.

#include "server/store/ChestContents.h"

#include "data/player/PlayerRecords.h"
#include "foundation/ConstantWrapper.h"
#include "server/Calendar.h"
#include "server/endpoints/Handlers.h"
#include "server/store/Offers.h"

namespace Tzor::Server {

namespace {

constexpr int64_t CHEST_AD_COOLDOWN_SECONDS = 1800;
constexpr int64_t AD_POLLING_SECONDS = 60; // for how long a client that missed the answer to an ad may ask again
constexpr int CLOCK_TOLERANCE_SECONDS = 2; // how much earlier a client's countdown may end than the server's

Client::Gamedata::ConstantWrapper ConstantsOf(const Call& call)
{
    return Client::Gamedata::ConstantWrapper(call.world.content.Gamedata());
}

// Null if no chest is being unlocked, or if it isn't the one that `recipe` names. An empty recipe stands for any.
const Model::InventoryToken* FindChestTimer(const Call& call, std::string_view recipe = {})
{
    const auto* timer = Model::GetToken(*call.Player().inventory, ConstantsOf(call).GetPVPChestTokenId());
    return timer && (recipe.empty() || timer->referenceId == recipe) ? timer : nullptr;
}

Reply PayAndOpen(Call& call, const Model::Product& chest, int price, bool endsTimer)
{
    Account& player = call.Player();
    if (!Owns(player, chest.recipeName, 1))
        return Refuse();
    if (!Pay(player, chest.currencyType, price))
        return Refuse(402, "ID_ERROR_NOT_AFFORDABLE");
    Take(player, chest.recipeName, 1);
    if (endsTimer || (FindChestTimer(call, chest.recipeName) && !Owns(player, chest.recipeName, 1)))
        RemoveToken(player, ConstantsOf(call).GetPVPChestTokenId());
    return Model::ProductDropWrapper{.drops = GiveProduct(player, call.world.content, chest.id)};
}

int FreeChestsUntilAd(const Call& call)
{
    return ConstantsOf(call).GetFyberUpgradeCount();
}

Reply HurryChestForAd(Call& call)
{
    Account& player = call.Player();
    const int64_t sinceLast = UtcSeconds() - player.store.chestAdAt;
    if (sinceLast < AD_POLLING_SECONDS) {
        player.inventory.Change(); // the client missed the answer with the shortened timer, so send the inventory again
        return {};
    }
    const Model::InventoryToken* running = FindChestTimer(call);
    if (!running || sinceLast < CHEST_AD_COOLDOWN_SECONDS)
        return Refuse();
    Model::InventoryToken timer = *running;
    timer.expiresAt -= ConstantsOf(call).GetFyberChestHours() * SECONDS_IN_HOUR;
    SetToken(player, timer);
    SetToken(player, {.id = ConstantsOf(call).GetFyberChestTokenId(),
                      .expiresAt = static_cast<int>(UtcSeconds() + CHEST_AD_COOLDOWN_SECONDS)});
    player.store.chestAdAt = UtcSeconds();
    return {};
}

} // namespace

Reply OpenBattleChest(Call& call, const Model::Product& chest, bool isUnlocked)
{
    if (!isUnlocked)
        return PayAndOpen(call, chest, static_cast<int>(chest.price), false);
    const Model::InventoryToken* timer = FindChestTimer(call, chest.recipeName);
    if (!timer || timer->expiresAt > UtcSeconds() + CLOCK_TOLERANCE_SECONDS)
        return Refuse();
    return PayAndOpen(call, chest, 0, true);
}

Reply StartChestTimer(Call& call)
{
    const Model::Product* chest = call.world.content.FindProduct(call.Text("product_id"));
    if (!chest || chest->category != "PVP_CHEST" || !Owns(call.Player(), chest->recipeName, 1) || FindChestTimer(call))
        return Refuse();
    SetToken(call.Player(),
             {.id = ConstantsOf(call).GetPVPChestTokenId(),
              .expiresAt = static_cast<int>(UtcSeconds() + int64_t(chest->tokenRefresh * SECONDS_IN_HOUR)),
              .referenceId = chest->recipeName});
    return {};
}

// The less time is left, the lower the price.
Reply HurryChest(Call& call)
{
    const Model::Product* chest = call.world.content.FindProduct(call.Text("productId"));
    const Model::InventoryToken* timer =
        chest && chest->category == "PVP_CHEST" ? FindChestTimer(call, chest->recipeName) : nullptr;
    if (!timer)
        return Refuse();
    const double total = std::max(1.0, std::floor(double(chest->tokenRefresh * SECONDS_IN_HOUR)));
    const double left = std::clamp(double(timer->expiresAt - UtcSeconds() - CLOCK_TOLERANCE_SECONDS), 0.0, total);
    return PayAndOpen(call, *chest, static_cast<int>(std::ceil(left * chest->price / total)), true);
}

Reply OpenFreeChest(Call& call)
{
    Account& player = call.Player();
    const Model::Products offers = OfferedProducts(call.world, player);
    const auto offer = std::ranges::find(offers, "FREE_CHEST", &Model::Product::category);
    if (offer == offers.end())
        return Refuse();
    const Model::Product& chest = **offer;
    FreeChests& chests = player.store.freeChests;
    if (chests.count == 0 && chests.nextAt <= UtcSeconds() + CLOCK_TOLERANCE_SECONDS) {
        chests.nextAt = UtcSeconds();
        FindOffer(call.world, player, chest.id); // adds the chest that has just arrived to chests.count
    }
    if (chests.count == 0)
        return Refuse();
    --chests.count;
    chests.used = chests.used >= FreeChestsUntilAd(call) ? 0 : chests.used + 1;
    std::vector<Model::ProductDrop> drops = GiveProduct(player, call.world.content, chest.id);
    if (std::exchange(chests.isUpgraded, false))
        std::ranges::copy(GiveProduct(player, call.world.content, ConstantsOf(call).GetFyberUpgradeProduct()),
                          std::back_inserter(drops));
    return Model::ProductDropWrapper{.drops = drops, .tokens = FindOffer(call.world, player, chest.id)->tokens};
}

Reply ClaimStarChest(Call& call)
{
    Account& player = call.Player();
    const auto constants = ConstantsOf(call);
    const Model::InventoryToken* pause = Model::GetToken(*player.inventory, constants.GetStarChestTokenId());
    if (player.store.stars < constants.GetStarChestRequiredCount() || (pause && pause->expiresAt > UtcSeconds()))
        return Refuse();
    player.store.stars = 0;
    SetToken(player,
             {.id = constants.GetStarChestTokenId(), .expiresAt = static_cast<int>(UtcSeconds() + SECONDS_IN_DAY)});
    const std::string chest = fmt::format("{}_{}", constants.GetPVPStarChestRecipe(), player.stat->league);
    return Model::ProductDropWrapper{.drops = GiveProduct(player, call.world.content, chest, Told::BY_SERVER)};
}

// No ad network tells this server who has watched an ad. So it believes every client that asks for the reward, and only
// limits how often.
Reply GrantAdReward(Call& call)
{
    const std::string product = call.Text("productId");
    if (product == "TAPDAQ_PVP_CHEST")
        return HurryChestForAd(call);
    FreeChests& chests = call.Player().store.freeChests;
    if (product != "TAPDAQ_FREE_UPGRADE" || chests.used < FreeChestsUntilAd(call))
        return Refuse();
    chests.isUpgraded = true;
    return {};
}

} // namespace Tzor::Server
