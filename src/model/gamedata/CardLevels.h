#pragma once
// What it takes to upgrade a card to a level (duplicates and currency) and the experience that it brings, by the card's
// rarity. -1: cards of that rarity can't reach the level.

#include "model/gamedata/BaseGameData.h"
#include "json/Fields.h"

namespace Tzor::Client::Gamedata {

struct CardLevelRequirementsData
{
    int level = 0;
    int requiredDuplicatesCommon = 0;
    int requiredDuplicatesRare = 0;
    int requiredDuplicatesEpic = 0;
    int requiredDuplicatesLegendary = 0;

    template <class F> static void Fields(F& f)
    {
        f("level", &CardLevelRequirementsData::level);
        f("req_com", &CardLevelRequirementsData::requiredDuplicatesCommon);
        f("req_rar", &CardLevelRequirementsData::requiredDuplicatesRare);
        f("req_epi", &CardLevelRequirementsData::requiredDuplicatesEpic);
        f("req_leg", &CardLevelRequirementsData::requiredDuplicatesLegendary);
    }
};

struct CardCostRequirementsData
{
    int level = 0;
    int requiredCurrencyCommon = 0;
    int requiredCurrencyRare = 0;
    int requiredCurrencyEpic = 0;
    int requiredCurrencyLegendary = 0;

    template <class F> static void Fields(F& f)
    {
        f("level", &CardCostRequirementsData::level);
        f("req_com", &CardCostRequirementsData::requiredCurrencyCommon);
        f("req_rar", &CardCostRequirementsData::requiredCurrencyRare);
        f("req_epi", &CardCostRequirementsData::requiredCurrencyEpic);
        f("req_leg", &CardCostRequirementsData::requiredCurrencyLegendary);
    }
};

// The experience that the player gains by upgrading a card to this level.
struct CardUpgradeXpData
{
    int level = 0;
    int xpCommon = 0;
    int xpRare = 0;
    int xpEpic = 0;
    int xpLegendary = 0;

    template <class F> static void Fields(F& f)
    {
        f("level", &CardUpgradeXpData::level);
        f("xp_com", &CardUpgradeXpData::xpCommon);
        f("xp_rar", &CardUpgradeXpData::xpRare);
        f("xp_epi", &CardUpgradeXpData::xpEpic);
        f("xp_leg", &CardUpgradeXpData::xpLegendary);
    }
};

// How the power and the cost of an ability grow, by rarity. The game data has no such table at present.
struct AbilityGrowthData
{
    int rarity = 0;
    float powerWeightLV = 0;
    float powerWeightEV = 0;
    float maxPower = 0;
    float minCost = 0;
    float maxCost = 0;
    float costExponent = 0;

    template <class F> static void Fields(F& f)
    {
        f("rarity", &AbilityGrowthData::rarity);
        f("pow_lv_wt", &AbilityGrowthData::powerWeightLV);
        f("pow_ev_wt", &AbilityGrowthData::powerWeightEV);
        f("mx_pow", &AbilityGrowthData::maxPower);
        f("cost_min", &AbilityGrowthData::minCost);
        f("cost_max", &AbilityGrowthData::maxCost);
        f("cost_exp", &AbilityGrowthData::costExponent);
    }
};

using AbilityGrowthWrapper = BaseGameData<AbilityGrowthData, int>;

} // namespace Tzor::Client::Gamedata
