#pragma once
// The experience and perks of guild levels, and the rewards for donations.

#include "model/gamedata/BaseGameData.h"

namespace Tzor::Client::Gamedata {

struct GuildExperienceData
{
    int level = 0;
    int expRequired = 0; // from the level below
    int expTotal = 0;
    std::vector<GamedataKeyValueStringInteger> rewards;

    template <class F> static void Fields(F& f)
    {
        f("level", &GuildExperienceData::level);
        f("exp_req", &GuildExperienceData::expRequired);
        f("exp_tot", &GuildExperienceData::expTotal);
        f("rewards", &GuildExperienceData::rewards);
    }
};

struct GuildPerksData
{
    int level = 0;
    float expIncrease = 0;
    float scIncrease = 0; // how much more soft currency a donation brings: 0.1 is a tenth more
    std::vector<GamedataKeyValueStringFloat> questItemsIncrease;
    float cardDiscount = 0;
    int freeChestQty = 0;

    template <class F> static void Fields(F& f)
    {
        f("id", &GuildPerksData::level);
        f("xp_inc", &GuildPerksData::expIncrease);
        f("sc_inc", &GuildPerksData::scIncrease);
        f("quest_item_inc", &GuildPerksData::questItemsIncrease);
        f("card_dec", &GuildPerksData::cardDiscount);
        f("free_token_qty", &GuildPerksData::freeChestQty);
    }
};

// What donating one card brings.
struct DonationRewardsData
{
    int donationRarity = 0;
    int donationXP = 0;      // to the guild
    int donationEssence = 0; // to the donor

    template <class F> static void Fields(F& f)
    {
        f("donation_rarity", &DonationRewardsData::donationRarity);
        f("donation_xp", &DonationRewardsData::donationXP);
        f("donation_essence", &DonationRewardsData::donationEssence);
    }
};

} // namespace Tzor::Client::Gamedata
