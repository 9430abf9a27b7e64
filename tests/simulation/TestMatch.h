#pragma once
// Matches for the tests: both sides with a deck and three towers each.

#include "simulation/AISystem.h"

#include "TestGameData.h"

namespace Tzor::Simulation {

struct TestPlay
{
    int tick = 0;
    int slot = 0;
    const char* card = "";
    int x = 0; // as the player sees the field, which is mirrored for slot 1
    int y = 0;
};

inline std::unique_ptr<AISystem> MakeMatch(std::shared_ptr<const IGameDataProvider> data, int localSlot = 0,
                                           bool isReplay = false)
{
    auto system =
        std::make_unique<AISystem>(std::move(data), MatchSettings{.matchID = "a match", .delayCommands = isReplay});
    system->SetLocalPriority(localSlot);
    return system;
}

inline void AddTowers(AISystem& system)
{
    for (int slot : {0, 1})
        for (int objective : {1, 2, 4})
            system.AddAISystemCommand(system.NewTowerCommand(slot, objective == 4 ? "keep" : "turret", 1, objective));
}

// `number` becomes the action id. A player's plays of the same tick run in the order of their action ids.
inline std::shared_ptr<UseCardAISystemCommand> MakePlay(AISystem& system, const TestPlay& play, int number)
{
    const auto command = system.NewUseCardCommand(play.slot, 1, play.card, play.tick, 0, play.x, play.y);
    command->actionID = std::to_string(number);
    return command;
}

inline void TickTo(AISystem& system, int tick)
{
    while (system.TotalTicks() < tick && system.ShouldTick()) {
        system.Tick();
        system.LateTick();
    }
}

// Six towers and a crowd that fight and never fall. Some walk and some fly, some strike near and some far, some hit an
// area.
inline std::unique_ptr<AISystem> MakeBrawl(int agents)
{
    const auto data = std::make_shared<TestGameData>();
    data->manaInterval = 1;
    const auto addUnit = [&](const std::string& id, const std::string& stats) {
        data->AddUnit(id, R"({"hhp":100000000,"hsi":12,)" + stats);
        if (!data->GetCardModel(id)) // "turret" and "keep" have a card already
            data->AddCard({.id = id, .unit = {id}});
    };
    addUnit("sword", R"("bmv":1,"btg":1,"dbd":80,"hhs":1000,"hrn":2,"ssz":2,"swt":4,"sms":1})");
    addUnit("bow", R"("bmv":1,"btg":2,"dbd":50,"hhs":800,"hrn":10,"ssz":1,"swt":2,"sms":2,"hps":400,"hsd":2})");
    addUnit("wing", R"("bmv":2,"btg":2,"dbd":40,"hhs":900,"hrn":3,"ssz":1,"swt":1,"sms":2,"zsl":500})");
    addUnit("drum", R"("bmv":1,"btg":1,"dbd":30,"hhs":1500,"hrn":6,"ssz":2,"swt":4,"sms":1,"dtc":0})");
    addUnit("turret", R"("bmv":0,"btg":2,"dbd":60,"hhs":800,"hrn":15,"ssz":4,"hps":600})");
    addUnit("keep", R"("bmv":0,"btg":2,"dbd":60,"hhs":1000,"hrn":14,"ssz":5,"hps":600})");

    // A tutorial has no clock, so the match goes on for ever.
    auto system = std::make_unique<AISystem>(data, MatchSettings{.matchID = "a brawl", .isFTE = true});
    AddTowers(*system);
    const char* cards[] = {"sword", "bow", "wing", "drum"};
    for (int i = 0; i < agents - 6; ++i) {
        const TestPlay play{1 + i / 10, i % 2, cards[i / 2 % 4], 2000 + i * 1237 % 14000, 14000 - i * 571 % 1000};
        system->AddAISystemCommand(MakePlay(*system, play, i + 1));
    }
    TickTo(*system, 2000);
    return system;
}

} // namespace Tzor::Simulation
