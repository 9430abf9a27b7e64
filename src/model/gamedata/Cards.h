#pragma once
// Cards, the units that they put on the field, and the layouts in which the units stand.

#include "simulation/data/AICardModel.h"
#include "json/Fields.h"

#include <string>
#include <vector>

namespace Tzor::Client::Gamedata {

struct CardModel
{
    std::string id;
    std::string icon;
    bool isElite = false;
    std::string localizationName;
    std::string localizationDescription;
    int availableDate = 0; // -2 hidden, -1 unreleased, 0 available, otherwise the hour of release: yyyyMMddHH, UTC
    GameplayCommon::CardTypes cardType{};
    bool freeSpawn = false;
    int rarity = 0; // a GameplayCommon::RarityTypes
    int cost = 0;   // mana
    std::vector<std::string> statsToShow;
    std::vector<std::string> statsToShowPreview;
    std::vector<std::string> statsToShowPopup;
    std::vector<std::string> statsToShowFTE;
    std::vector<GameplayCommon::BotAIRoles> aiRoles;
    std::vector<GameplayCommon::BotAIActions> aiActions;
    // The ids of the units that the card brings, how many of each, and by how many levels they are above the card.
    std::vector<std::string> unit;
    std::vector<int> summonCount;
    std::vector<int> levelOffset;
    std::string layout;
    int spawnInterval = 0;
    int actInterval = 0;
    int cooldown = 0; // milliseconds
    std::string spawnAt;
    int arenaUnlock = 0; // the number of the league that unlocks the card
    std::string growthFormula;

    template <class F> static void Fields(F& f)
    {
        f("id", &CardModel::id);
        f("i", &CardModel::icon);
        f("elite", &CardModel::isElite);
        f("ln", &CardModel::localizationName);
        f("ld", &CardModel::localizationDescription);
        f("d", &CardModel::availableDate);
        f("t", &CardModel::cardType);
        f("fs", &CardModel::freeSpawn);
        f("rarity", &CardModel::rarity);
        f("c", &CardModel::cost);
        f("ss", &CardModel::statsToShow);
        f("ssp", &CardModel::statsToShowPreview);
        f("sspu", &CardModel::statsToShowPopup);
        f("ssfte", &CardModel::statsToShowFTE);
        f("airoles", &CardModel::aiRoles);
        f("aiact", &CardModel::aiActions);
        f("un", &CardModel::unit);
        f("ct", &CardModel::summonCount);
        f("of", &CardModel::levelOffset);
        f("lo", &CardModel::layout);
        f("st", &CardModel::spawnInterval);
        f("at", &CardModel::actInterval);
        f("cd", &CardModel::cooldown);
        f("sa", &CardModel::spawnAt);
        f("u", &CardModel::arenaUnlock);
        f("grow", &CardModel::growthFormula);
    }
};

using UnitModel = Simulation::AIUnitModel;

struct LayoutData
{
    std::string id;
    std::vector<std::string> layout; // "x:y" for each unit, offsets from where the card was dropped

    template <class F> static void Fields(F& f)
    {
        f("id", &LayoutData::id);
        f("lo", &LayoutData::layout);
    }
};

// One module of the units' behaviour programs; the simulation puts programs together from all modules that fit a unit,
// in the order of the table.
struct ProgramData : Simulation::AIProgramData
{
    std::vector<std::string> condition; // only in older game data; the simulation ignores it and joinedByAnd
    bool joinedByAnd = false;
    int order = 0;

    template <class F> static void Fields(F& f)
    {
        AIProgramData::Fields(f);
        f("cond", &ProgramData::condition);
        f("ctype", &ProgramData::joinedByAnd);
        f("order", &ProgramData::order);
    }
};

} // namespace Tzor::Client::Gamedata
