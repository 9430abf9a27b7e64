/*
 * Reads the switches and numbers for rewarded ads from the game's constants, and looks up the
 * player's tokens that act as ad timers. No state is kept here: the constants supply a token's id,
 * and the inventory supplies the token. A token getter's result can go straight to IsOnCooldown,
 * even if it is null.
 */
#include "store/ads/AdSettings.h"

#include "data/player/InventoryManager.h"
#include "data/player/PlayerRecords.h"
#include "foundation/ConstantWrapper.h"
#include "net/client/ClientErrorManager.h"
#include "net/client/ClientManager.h"

namespace UI::FyberUtils {

using namespace Tzor::Client;
using Gamedata::ConstantWrapper;

namespace {

const Model::InventoryToken* FindToken(const std::string& id)
{
    // Null as long as there is no inventory manager or it holds no inventory yet.
    const auto* manager = Krel::InventoryManager::Existing();
    return manager && manager->Held() ? GetToken(*manager->Held(), id) : nullptr;
}

} // namespace

bool IsFyberEnabled()
{
    // The constant is a switch for turning ads off, hence the negation.
    return !ConstantWrapper().IsFyberDisabled();
}

bool IsFyberPrecachingEnabled()
{
    return ConstantWrapper().IsFyberPrecachingEnabled();
}

bool IsOfferWallEnabled()
{
    return ConstantWrapper().IsOfferWallEnabled();
}

const Model::InventoryToken* GetFyberPVPChestTimerToken()
{
    return FindToken(ConstantWrapper().GetFyberChestTokenId());
}

const Model::InventoryToken* GetFyberPrismShopResetToken()
{
    return FindToken(ConstantWrapper().GetFyberPrismTokenId());
}

const Model::InventoryToken* GetFyberEmeraldProductToken()
{
    return FindToken(ConstantWrapper().GetFyberEmeraldTokenId());
}

bool IsOnCooldown(const Model::InventoryToken* token)
{
    // No token means no cooldown. The end itself is already free: with expiresAt 100, time 99 is
    // on cooldown and time 100 isn't.
    return token && token->expiresAt > ClientManager::Instance().GetUTCTime();
}

int GetFyberPVPChestTimerDecreaseTime()
{
    return ConstantWrapper().GetFyberChestHours();
}

int MaxServerAttempts()
{
    return ConstantWrapper().GetFyberMaxAttempts();
}

int WaitSeconds()
{
    return ConstantWrapper().GetFyberWaitRetries();
}

void ShowFyberTransactionError()
{
    ClientErrorManager::Instance().ShowErrorMessage("ID_ERROR_PROCESSING_FYBER_REQUEST");
}

} // namespace UI::FyberUtils
