#pragma once
// The reward for donating a card. The server and the screens both compute it here.

namespace Tzor::Client::Gamedata {

struct GamedataWrapper;

struct DonationReward
{
    int xp = 0; // experience for the donor, and as much for their guild
    int softCurrency = 0;
};

// Includes the perks of a guild of this level. Each amount is rounded up.
DonationReward GetDonationReward(const GamedataWrapper& gamedata, int rarity, int guildLevel);

} // namespace Tzor::Client::Gamedata
