/*
 * Turns named constants from the game data into the switches, numbers and cooldown tokens that
 * rewarded ads go by. Numbers go through Setting, and tokens through TokenNamedBy, which first
 * looks up a token's name and then that token in the player's inventory. Nothing is cached here,
 * so a changed constant counts from the next call.
 */
#include "store/ads/FyberUtils.h"

#include "data/gamedata/ConstantsManager.h"
#include "data/player/InventoryManager.h"
#include "data/player/PlayerRecords.h"
#include "foundation/IConstants.h"
#include "foundation/Neighbour.h"
#include "net/client/ClientErrorManager.h"
#include "net/client/ClientManager.h"

namespace UI::FyberUtils {

using namespace Tzor::Client;
using namespace ConstantsManager::DataConstants;

namespace {

// The second value stands in for a constant that is 0 or missing.
int Setting(std::string_view key, int otherwise = 0)
{
    const int value = Neighbour<IConstants>().GetIntConstant(key, 0);
    return value != 0 ? value : otherwise;
}

const Model::InventoryToken* TokenNamedBy(std::string_view key)
{
    // Without a manager, or while it holds no inventory, the result is null.
    const auto* manager = Krel::InventoryManager::Existing();
    return manager && manager->Held() ? GetToken(*manager->Held(), Neighbour<IConstants>().GetStringConstant(key))
                                      : nullptr;
}

} // namespace

bool IsFyberEnabled()
{
    // Only exactly 1 turns ads off: a missing constant reads as 0 and leaves them on.
    return Setting(FYBER_DISABLE) != 1;
}

bool IsFyberPrecachingEnabled()
{
    return Setting(FYBER_ENABLE_PRECACHING) == 1;
}

bool IsOfferWallEnabled()
{
    return Setting(FYBER_SHOW_VIDEO_AD_IN_STORE) == 0;
}

const Model::InventoryToken* GetFyberPVPChestTimerToken()
{
    return TokenNamedBy(FYBER_PVP_CHEST_TIMER_TOKEN);
}

const Model::InventoryToken* GetFyberPrismShopResetToken()
{
    return TokenNamedBy(FYBER_PRISM_REFRESH_TOKEN);
}

const Model::InventoryToken* GetFyberEmeraldProductToken()
{
    return TokenNamedBy(FYBER_STORE_EMERALDS_TOKEN);
}

bool IsOnCooldown(const Model::InventoryToken* token)
{
    // A null token counts as no cooldown, and the cooldown is over as soon as the time equals
    // expiresAt.
    return token && token->expiresAt > ClientManager::Instance().GetUTCTime();
}

int GetFyberPVPChestTimerDecreaseTime()
{
    return Setting(FYBER_PVP_CHEST_TIMER_DECREASE_HOURS);
}

int MaxServerAttempts()
{
    // A constant of 0 gives 5, so it can't be used to switch the repeats off.
    return Setting(FYBER_MAX_ATTEMPTS, 5);
}

int WaitSeconds()
{
    return Setting(FYBER_WAIT_RETRIES, 5);
}

void ShowFyberTransactionError()
{
    ClientErrorManager::Instance().ShowErrorMessage("ID_ERROR_PROCESSING_FYBER_REQUEST");
}

} // namespace UI::FyberUtils
