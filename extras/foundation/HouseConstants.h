#pragma once
// The constants that only our other games ask for: energy, revivals, gems, and how characters grow. They are in the
// same table as this game's constants. The class derives from ConstantWrapper and is used like it:
//
//     HouseConstants(gamedata).GetGrowthLevelCap()

#include "foundation/ConstantWrapper.h"

namespace Tzor::Client::Gamedata {

class HouseConstants : public ConstantWrapper
{
public:
    using ConstantWrapper::ConstantWrapper;

    double GetEnergyRecoverMinutes() const { return GetDoubleConstant("energy_recover_minutes", 0); }
    std::string GetPVERefillItemId() const { return GetStringConstant("energy_pve_refill_item_id"); }
    std::string GetPVERefillProductId() const { return GetStringConstant("energy_pve_refill_upsell_product"); }
    std::string GetRevivePotionProductId() const { return GetStringConstant("revive_product_01"); }
    std::string GetRevivePotionBundleId() const { return GetStringConstant("revive_product_10"); }
    std::string GetRevivePotionItemId() const { return GetStringConstant("revive_item_id"); }
    std::string GetRainbowRoadRevivePotionItemId() const { return GetStringConstant("rainbow_road_revive"); }
    std::string GetReviveUpsellProductId() const { return GetStringConstant("revive_upsell_product"); }
    double GetGemToEssencesConversionRate() const { return GetDoubleConstant("essence_conversion", 0); }
    int GetGuildCreationEssenceCost() const { return GetIntConstant("guild_essence_create_cost", 0); }
    int GetDonationRequestHighestRarity() const { return GetIntConstant("donation_request_highest_rarity", 0); }
    std::string GetFreeTreeSub() const { return GetStringConstant("free_tree_subscription_product_id"); }
    std::string GetPaidTreeSub() const { return GetStringConstant("paid_tree_subscription_product_id"); }
    std::string GetGachaPullFTEID() const { return GetStringConstant("fte_gacha_pull_id"); }
    std::string GetCompanionUnlockFTEID() const { return GetStringConstant("fte_companion_unlock_id"); }
    std::string GetPVPNameFTEID() const { return GetStringConstant("fte_pvpname_id"); }
    std::string GetGemcraftingFTEGem() const { return GetStringConstant("fte_gemcrafting_gem"); }
    std::string GetPVPBattleLoadingTooltip() const { return GetStringConstant("tooltip_pvp_battle_loading"); }
    int GetRMALevelRequirement() const { return Positive("rma_lvl_req", 6); }
    std::string GetSupportedLanguageFile(std::string_view language) const; // the file's name
    int GetGrowthLevelCap() const { return GetIntConstant("grow_lvl_cap", 60); }
    int GetGrowthCharacterPow() const { return GetIntConstant("grow_chr_pow", 120); } // growth exponents, in per cent
    int GetGrowthEnemyPow() const { return GetIntConstant("grow_ene_pow", 140); }
    // Enemies grow in two phases. LevelSwitch is the level at which the second begins. LevelMod is how much of the
    // growth the first brings, in per cent.
    int GetGrowthEnemyLevelSwitch() const { return GetIntConstant("grow_ene_cur", 40); }
    int GetGrowthEnemyLevelMod() const { return GetIntConstant("grow_ene_mod", 25); }
    int GetBattleAttackConstant() const { return GetIntConstant("bat_atk_const", 100); }
    int GetBattleStatMultiplier() const { return GetIntConstant("bat_stat_pow", 20); }
};

} // namespace Tzor::Client::Gamedata
