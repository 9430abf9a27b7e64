/*
 * Defines the rows for the stats, evolution, properties, families and hazards tables, with the
 * enums that properties and hazards use. Each row is a plain struct whose static Fields hands a
 * visitor pairs of a document key and a member pointer, so the structs hold no parsing code of
 * their own. The enums have lists of names beside them because the document spells their values as
 * words. Keys are often shorter than the members or worded differently, so Fields is the place to
 * look when tracing a value back to the document.
 */
#pragma once
// Tables about characters with abilities. No screen or battle uses them, but game data holds them.

#include "model/gamedata/BaseGameData.h"

namespace Quax::GameplayCommon {

enum class ModTypes
{
    ADD,
    ADDMULT,
    MULTIPLY,
    BOOL,
    SET,
};
// Repeats the enumerators, so a new one must be added here as well as in the enum.
JSON_ENUM(ModTypes, ADD, ADDMULT, MULTIPLY, BOOL, SET)

enum class PropertyTypes
{
    DAMAGE,
    HEAL,
    SHIELD,
    CLEANSE,
    REVIVE,
    BUFF,
    DEBUFF,
    AILMENT,
    MODIFY,
    NONE, // "NULL" in documents, which can't be a name here
};

// Written out because the document's word NULL differs from the enumerator NONE, while JSON_ENUM
// takes the enumerators themselves. The parameter has no name since only its type matters: it
// selects this overload.
inline std::span<const Json::EnumName> EnumNames(PropertyTypes)
{
    // Static, so that the list is built on the first call and outlives it; the returned span only
    // points to it. Words and numbers pair up by position and must follow the enum: NULL is the
    // tenth word and gets 9, the value of NONE. An enumerator inserted before NONE shifts the
    // later values, so both lists must change with it.
    static const auto names = Json::MakeEnumNames(
        "DAMAGE, HEAL, SHIELD, CLEANSE, REVIVE, BUFF, DEBUFF, AILMENT, MODIFY, NULL", {0, 1, 2, 3, 4, 5, 6, 7, 8, 9});
    return names;
}

enum class HazardTypes
{
    // First here, so it has the value 0 and is what an empty HazardData starts with.
    NONE,
    ALL_DAMAGE,
    CLASS_DAMAGE,
    AFFINITY_DAMAGE,
    ELEMENT_DAMAGE,
    CRITICAL_CHANCE,
    CRITICAL_DAMAGE,
    FAMILY_DAMAGE,
    PROPERTY,
    PROPERTY_DURATION,
    FILL_MANA,
    FILL_SPECIAL,
    INCOMING_DAMAGE,
    BLOCK_DAMAGE,
    ADD_STAT,
    ADDMULT_STAT,
};
JSON_ENUM(HazardTypes, NONE, ALL_DAMAGE, CLASS_DAMAGE, AFFINITY_DAMAGE, ELEMENT_DAMAGE, CRITICAL_CHANCE,
          CRITICAL_DAMAGE, FAMILY_DAMAGE, PROPERTY, PROPERTY_DURATION, FILL_MANA, FILL_SPECIAL, INCOMING_DAMAGE,
          BLOCK_DAMAGE, ADD_STAT, ADDMULT_STAT)

} // namespace Quax::GameplayCommon

namespace Tzor::Client::Gamedata {

// A character's values at its first level, and at the level at which they stop growing.
struct StatData
{
    std::string id;
    int initiativeBase = 0;
    int initiativeMax = 0;
    int healthBase = 0;
    int healthMax = 0;
    int strengthBase = 0;
    int strengthMax = 0;
    int defenseBase = 0;
    int defenseMax = 0;
    int evasionBase = 0;
    int evasionMax = 0;
    int luckBase = 0;
    int luckMax = 0;
    int offset = 0;

    // Calls f once for each member, with a pointer to the member instead of a value, so one list
    // serves every row object. f is a non-const reference and may keep state between calls.
    template <class F> static void Fields(F& f)
    {
        f("id", &StatData::id);
        f("init_base", &StatData::initiativeBase);
        f("init_max", &StatData::initiativeMax);
        f("hp_base", &StatData::healthBase);
        f("hp_max", &StatData::healthMax);
        f("str_base", &StatData::strengthBase);
        f("str_max", &StatData::strengthMax);
        f("def_base", &StatData::defenseBase);
        f("def_max", &StatData::defenseMax);
        f("eva_base", &StatData::evasionBase);
        f("eva_max", &StatData::evasionMax);
        // The document says "crit" where the members say luck; the two names must stay paired
        // here.
        f("crit_base", &StatData::luckBase);
        f("crit_max", &StatData::luckMax);
        f("offset", &StatData::offset);
    }
};

struct EvolutionData
{
    std::string id;
    std::string stat;
    std::string skin;
    int level = 0;
    int levelRequired = 0;
    // A text and not a pointer, so it stays meaningful when the tables are replaced; following it
    // takes a search.
    std::string nextEvoId;
    int gemSlotsUnlocked = 0;
    std::vector<GamedataKeyValueStringInteger> characterRequiredItems;
    std::vector<GamedataKeyValueStringInteger> abilityRequiredItems;

    template <class F> static void Fields(F& f)
    {
        f("id", &EvolutionData::id);
        f("stat", &EvolutionData::stat);
        f("skin", &EvolutionData::skin);
        f("level", &EvolutionData::level);
        f("level_req", &EvolutionData::levelRequired);
        f("next_id", &EvolutionData::nextEvoId);
        f("gem_slots_unlocked", &EvolutionData::gemSlotsUnlocked);
        f("chr_req_items", &EvolutionData::characterRequiredItems);
        f("abil_req_items", &EvolutionData::abilityRequiredItems);
    }
};

// What an ability does to its target.
struct PropertyData
{
    std::string id;
    std::string family;
    Quax::GameplayCommon::ModTypes modType{};
    // Starts as DAMAGE, the enumerator with value 0, and not as NONE, which is 9. A default row
    // therefore can't be told from a damage row by this member.
    Quax::GameplayCommon::PropertyTypes propertyType{};
    std::string tid;
    int basePower = 0;
    int maxPower = 0;
    int hitValue = 0;
    std::string attribute;
    int attributeBase = 0;
    int attributeMod = 0;
    std::string attributeSource;
    int duration = 0;
    int stack = 0;
    int chance = 0;
    int critRate = 0;
    int critDamage = 0;
    bool preciseHit = false;
    bool canModAttribute = false;
    int mightID = 0;
    int mightWeight = 0;
    int mightMod = 0;

    template <class F> static void Fields(F& f)
    {
        f("id", &PropertyData::id);
        f("fam", &PropertyData::family);
        f("mtyp", &PropertyData::modType);
        f("ptyp", &PropertyData::propertyType);
        f("tid", &PropertyData::tid);
        f("base_pow", &PropertyData::basePower);
        f("max_pow", &PropertyData::maxPower);
        f("hitval", &PropertyData::hitValue);
        f("attribute", &PropertyData::attribute);
        f("att_bas", &PropertyData::attributeBase);
        f("att_mult", &PropertyData::attributeMod);
        f("att_src", &PropertyData::attributeSource);
        f("dur", &PropertyData::duration);
        f("stack", &PropertyData::stack);
        f("hitchance", &PropertyData::chance);
        f("crit_rate", &PropertyData::critRate);
        f("crit_dmg", &PropertyData::critDamage);
        f("precise", &PropertyData::preciseHit);
        f("modable", &PropertyData::canModAttribute);
        f("mid", &PropertyData::mightID);
        f("mwt", &PropertyData::mightWeight);
        f("mmod", &PropertyData::mightMod);
    }
};

// The name, icons and description that all properties of a family share.
struct FamilyData
{
    std::string id;
    std::string familyClass;
    std::string callout;
    std::string friendlyName;
    bool showModifierIcon = false;
    // A list, whereas HazardData has a single text under the same key.
    std::vector<std::string> icon;
    std::string description;

    template <class F> static void Fields(F& f)
    {
        f("id", &FamilyData::id);
        f("class", &FamilyData::familyClass);
        f("callout", &FamilyData::callout);
        f("fid", &FamilyData::friendlyName);
        f("showmod", &FamilyData::showModifierIcon);
        f("icon", &FamilyData::icon);
        f("desc", &FamilyData::description);
    }
};

// A modifier that applies to a whole battle.
struct HazardData
{
    std::string id;
    std::string friendlyName;
    std::string icon;
    std::string family;
    std::string hudDisplay;
    Quax::GameplayCommon::HazardTypes hazardType{};
    std::string targetID;
    int modValue = 0;
    int triggerCount = 0;
    std::string tagFilter;

    template <class F> static void Fields(F& f)
    {
        f("id", &HazardData::id);
        f("fid", &HazardData::friendlyName);
        f("icon", &HazardData::icon);
        f("family", &HazardData::family);
        f("hpbar", &HazardData::hudDisplay);
        f("htype", &HazardData::hazardType);
        f("tid", &HazardData::targetID);
        f("mod", &HazardData::modValue);
        // The key "dur" fills a trigger count here, but the duration in PropertyData.
        f("dur", &HazardData::triggerCount);
        f("tfilter", &HazardData::tagFilter);
    }
};

} // namespace Tzor::Client::Gamedata
