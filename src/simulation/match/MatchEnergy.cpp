// Energy, and the waits after a card or an ability has been played.

#include "simulation/match/Match.h"
#include "simulation/maths/AIMath.h"

#include <algorithm>

namespace Tzor::Simulation {

void Match::GainEnergy(int slot)
{
    AISystemPlayer& player = GetAIPlayerForSlot(slot);
    // At the maximum the point is lost, but the change is reported all the same.
    player.energy = std::min(player.energy + 1, maxMana);
    state.manaChanged = true;
}

bool Match::SpendEnergy(int slot, int amount)
{
    AISystemPlayer& player = GetAIPlayerForSlot(slot);
    // All or nothing: a player who is short keeps all energy.
    if (player.energy < amount)
        return false;
    player.energy -= amount;
    state.manaChanged = true;
    return true;
}

bool Match::SpecialIsAvailable(int slot) const
{
    const AISystemPlayer& player = GetAIPlayerForSlot(slot);
    // The counter runs upwards in ticks. The limit is in milliseconds and is converted first, and
    // the counter has to exceed it.
    return player.specialCooldown > player.specialCooldownFrames / AIMath::MILISECONDS_PER_TICK;
}

void Match::StartUseCardCooldown(int slot, AIConfig_UseCard config)
{
    AISystemPlayer& player = GetAIPlayerForSlot(slot);
    config.cooldownSeconds = static_cast<float>(provider->GetUseCardCooldown()) / 1000;
    config.team = slot;
    // Must be read before the cooldown grows below. Only a play without a running cooldown loads
    // its card at once, and the others are counted in useCount to wait their turn.
    config.loadCard = player.cooldown == 0;
    player.useCount += !config.loadCard;
    const float ticks = config.cooldownSeconds * AIMath::TICKS_PER_SECOND;
    player.cooldown += ToInteger(ticks);
    Post(AIEventTypes::CARD_USED, nullptr, &config);
}

void Match::CountCooldowns()
{
    for (AISystemPlayer& player : state.standing.players)
        ++player.specialCooldown;

    const int period = provider->GetUseCardCooldown() * AIMath::TICKS_PER_SECOND / 1000;
    for (AISystemPlayer& player : state.standing.players) {
        if (player.cooldown <= 0)
            continue;
        --player.cooldown;
        // Cooldowns add up, so each full period that is left marks the end of one wait, and one
        // waiting card is loaded.
        if (Remainder(player.cooldown, period) == 0 && player.useCount > 0) {
            --player.useCount;
            Post(AIEventTypes::CARD_LOAD, nullptr, player.slot);
        }
    }
}

} // namespace Tzor::Simulation
