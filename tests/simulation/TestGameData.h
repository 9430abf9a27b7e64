/*
 * Answers the game's questions about its data from public members that a test can change. The
 * constructor fills in a small set of units and cards, AddUnit and AddCard add to them or replace
 * them by id, and the overrides of IGameDataProvider return what the members hold at the moment of
 * the call. Changes should therefore be made before the match is created, as it may already have
 * read the old values. Models are shared as pointers to const: replacing an entry puts a new
 * object into the map and leaves the old one intact for whoever still holds it.
 */
#pragma once
// Game data for the tests: a few units and cards, and whatever a test adds or changes before it makes a match.
//
//     auto data = std::make_shared<TestGameData>();
//     data->AddUnit("giant", R"({"bmv":1,"btg":0,"hhp":3000,"dbd":200,"hhs":1500,"hrn":2,"hsi":14,"ssz":3,"sms":1})");
//     data->AddCard({.id = "giant", .cost = 5, .unit = {"giant"}});

#include "simulation/data/IGameDataProvider.h"
#include "json/Find.h"

#include <map>

namespace Tzor::Simulation {

class TestGameData : public IGameDataProvider
{
public:
    int initialMana = 5;
    int manaInterval = 84;
    int maxMana = 10;
    int useCardCooldown = 1000;
    int escalationMultiplier = 42;
    int regularTimer = 180;
    int escalationTimer = 60;
    int overtimeLength = 60;
    // Every value is text, even a number. A test that assigns a whole new map, as RecordedGameData
    // does, also drops "ms_json" and has to supply its own.
    std::map<std::string, std::string> constants;
    std::map<std::string, std::shared_ptr<const AICardModel>> cards;
    std::map<std::string, std::shared_ptr<const AIUnitModel>> units;
    std::map<std::string, std::vector<IntVector2>> layouts;
    AIBotBehaviourData bot;
    // Empty unless a test fills it; the constructor adds no programs.
    std::vector<AIProgramData> programs;

    TestGameData()
    {
        // The value is a JSON document of its own, whose root key repeats the name of the
        // constant.
        constants["ms_json"] = R"({"ms_json":[{"id":1,"ms":40,"lc":"Slow"},{"id":2,"ms":60,"lc":"Fast"}]})";
        // Three troops: one fights hand to hand, one shoots at ground and air, and one flies.
        AddUnit("guard", R"({"id":"guard","bmv":1,"btg":1,"hhp":600,"dbd":80,"hhs":1000,"hrn":2,"hsi":11,"ssz":2,
                             "swt":4,"sms":1,"sdt":1000,"gro":"hhp:10:mult,dbd:10:mult"})");
        AddUnit("archer", R"({"id":"archer","bmv":1,"btg":2,"hhp":200,"dbd":50,"hhs":800,"hrn":10,"hsi":12,"ssz":1,
                              "swt":2,"sms":2,"hps":400,"sdt":1000})");
        AddUnit("wasp", R"({"id":"wasp","bmv":2,"btg":2,"hhp":150,"dbd":40,"hhs":900,"hrn":3,"hsi":11,"ssz":1,"swt":1,
                            "sms":2,"sdt":1000})");
        // A building that lets guards out and falls apart, and a spell that hurts all in a circle.
        AddUnit("barracks", R"({"id":"barracks","bmv":0,"hhp":900,"slt":30000,"ssz":4,"sdt":1000,"wpn":["guard"],
                                "wpc":[1],"wsf":6000})");
        AddUnit("meteor",
                R"({"id":"meteor","bat":2,"bmv":3,"btg":2,"dbd":250,"dct":100,"dtc":0,"hsd":5,"splashsched":3,"spt":300,
                              "hps":0})");
        AddUnit("turret", R"({"id":"turret","bmv":0,"btg":4,"hhp":1500,"dbd":60,"hhs":800,"hrn":15,"hsi":15,"ssz":4,
                              "hps":600})");
        AddUnit("keep", R"({"id":"keep","bmv":0,"btg":4,"hhp":2500,"dbd":60,"hhs":1000,"hrn":14,"hsi":14,"ssz":5,
                            "hps":600})");

        using enum GameplayCommon::CardTypes;
        // Cards and units are in separate maps, so "guard" can be the id of both, while the card
        // "archers" summons the unit "archer". Cards that name no type here keep the default of
        // AICardModel.
        AddCard({.id = "guard", .cost = 3, .unit = {"guard"}});
        AddCard({.id = "archers", .cost = 3, .unit = {"archer"}, .summonCount = {2}, .layout = "two"});
        AddCard({.id = "wasps", .cost = 3, .unit = {"wasp"}, .summonCount = {3}, .layout = "triangle"});
        AddCard({.id = "barracks", .cost = 5, .unit = {"barracks"}, .cardType = BUILDING});
        AddCard({.id = "meteor", .cost = 4, .unit = {"meteor"}, .freeSpawn = true, .cardType = SPELL});
        AddCard({.id = "turret", .unit = {"turret"}, .cardType = TOWER});
        AddCard({.id = "keep", .unit = {"keep"}, .cardType = TOWER});
    }

    // The stats are stored as text and not parsed here, so a mistake in the JSON isn't noticed
    // before something reads the unit. An existing unit with this id is replaced.
    void AddUnit(const std::string& id, const std::string& stats)
    {
        units[id] = std::make_shared<const AIUnitModel>(AIUnitModel{.id = id, .statsJSON = stats});
    }
    // Takes a copy, since the card may be completed before it is stored. Its unit ids aren't
    // checked, so units and cards can be added in either order.
    void AddCard(AICardModel card)
    {
        // Ensures that each card added here has at least one action; a list that the test has set
        // itself is kept as it is.
        if (card.aiActions.empty())
            card.aiActions = {GameplayCommon::BotAIActions::play_next_f_tower};
        cards[card.id] = std::make_shared<const AICardModel>(card);
    }

    int GetInitialManaForPlayer() const override { return initialMana; }
    int GetManaInterval() const override { return manaInterval; }
    int GetMaxMana() const override { return maxMana; }
    int GetUseCardCooldown() const override { return useCardCooldown; }
    int GetEscalationMultiplier() const override { return escalationMultiplier; }
    int GetRegularTimer() const override { return regularTimer; }
    int GetEscalationTimer() const override { return escalationTimer; }
    int GetOvertimeLength() const override { return overtimeLength; }
    std::string GetConstant(const std::string& id) const override { return Json::ValueOr(constants, id); }
    // The caller shares the stored model instead of getting a copy, in contrast to layouts, bot
    // data and programs, which are returned by value.
    std::shared_ptr<const AICardModel> GetCardModel(const std::string& id) const override
    {
        return Json::ValueOr(cards, id);
    }
    std::shared_ptr<const AIUnitModel> GetUnitModel(const std::string& id) const override
    {
        return Json::ValueOr(units, id);
    }
    std::vector<IntVector2> GetAILayout(const std::string& id) const override { return Json::ValueOr(layouts, id); }
    AIBotBehaviourData GetBotData() const override { return bot; }
    std::vector<AIProgramData> GetAIPrograms() const override { return programs; }
};

} // namespace Tzor::Simulation
