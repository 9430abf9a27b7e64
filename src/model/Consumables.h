#pragma once
// The kinds of things that a player owns, wins or pays with.

#include "json/Fields.h"

namespace Tzor::Client::Consumables {

enum class Types
{
    NONE = 0,
    CHEST = 2,
    ABILITY = 3,
    TEAM_XP = 4,
    SOFT_CURRENCY = 6,
    HARD_CURRENCY = 7,
    PRISM_CURRENCY = 8,
    SKILL_POINT = 11,
    GEM = 12,
    RECIPE = 13,
    XP_POTION = 14,
    PVE_ENERGY_POTION = 15,
    PVP_ENERGY_POTION = 16,
    TALENT_XP_POTION = 17,
    REVIVE_POTION = 18,
    IN_APP_PURCHASE = 19, // as a currency: real money
    PVE_ENERGY_REFILL = 20,
    PVP_ENERGY_REFILL = 21,
    COMPANION = 22,
    RAINBOW_ROAD_POTION = 23,
    CARD = 24,
    GUILD_XP = 25,
    CHARACTER = 31,
    SKIN = 32,
};
JSON_ENUM(Types) // no names are listed, so that requests contain the numbers

} // namespace Tzor::Client::Consumables
