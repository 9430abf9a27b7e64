#pragma once
// What a member gets for giving a card away. The server and the screens count it alike.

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
