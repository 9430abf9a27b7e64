/*
 * Adds the guild's perks to the basic rewards for a card's rarity; a level without perks adds
 * nothing.
 */
#include "data/guild/DonationReward.h"

#include "data/gamedata/GuildAndChat.h"

#include <cmath>

namespace Tzor::Client::Gamedata {

DonationReward GetDonationReward(const GamedataWrapper& gamedata, int rarity, int guildLevel)
{
    const auto raised = [](int amount, float share) {
        // Only the extra is rounded up: 10 with a share of 0.25 gives 10 + ceil(2.5) = 13.
        return amount + static_cast<int>(std::ceil(static_cast<float>(amount) * share));
    };
    const GuildPerksData* perks = FindGuildPerks(gamedata, guildLevel);
    return {raised(GetXpRewardForRarity(gamedata, rarity), perks ? perks->expIncrease : 0),
            raised(GetCurrencyRewardForRarity(gamedata, rarity), perks ? perks->scIncrease : 0)};
}

} // namespace Tzor::Client::Gamedata
