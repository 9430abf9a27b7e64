#pragma once
// The commands that enter a match from outside: card plays, towers and emotes. They are recorded, and sent as JSON.
// Positions are in the frame of the player who acts: their own side at small y.
//
// After AISystem::AddAISystemCommand the command belongs to the match; don't change it any more.

#include "json/Fields.h"
#include "json/Json.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Tzor::Simulation {

struct BaseAISystemCommand
{
    int slot = 0;
    int tick = 0;  // when it runs
    int index = 0; // numbers the match's commands; see AISystem::GetNextCommandIndex

    template <class F> static void Fields(F& f)
    {
        f("slot", &BaseAISystemCommand::slot);
        f("tick", &BaseAISystemCommand::tick);
        f("index", &BaseAISystemCommand::index);
    }
};

// Mana that is reserved for a play until the match has it (AISystem::RegisterSpendEnergy). The player gets the mana
// back as soon as nobody holds the reservation any more.
using EnergyReservation = std::shared_ptr<const int>;

struct UseCardAISystemCommand : BaseAISystemCommand
{
    static constexpr std::string_view TypeName = "Tzor.Simulation.UseCardAISystemCommand";

    std::string cardId;
    int level = 0;
    int spawnTick = 0;
    int spawnDelay = 0; // ticks from spawnTick to tick
    int positionX = 0;
    int positionY = 0;
    std::string actionID;     // a whole number as text; empty if the server gave none
    std::string lastActionID; // actionID of the player's previous play, or empty
    int cost = 0;             // for the server; the match uses the card's own cost

    EnergyReservation reserved; // held until the match takes or refuses the play

    // Called once: with false when the play is refused, otherwise with whether there was enough mana when it ran.
    std::function<void(bool)> successCallback;

    template <class F> static void Fields(F& f)
    {
        BaseAISystemCommand::Fields(f);
        f("card_id", &UseCardAISystemCommand::cardId);
        f("card_level", &UseCardAISystemCommand::level);
        f("spawn_tick", &UseCardAISystemCommand::spawnTick);
        f("spawn_delay", &UseCardAISystemCommand::spawnDelay);
        f("pos_x", &UseCardAISystemCommand::positionX);
        f("pos_y", &UseCardAISystemCommand::positionY);
        f("action_id", &UseCardAISystemCommand::actionID);
        f("last_action_id", &UseCardAISystemCommand::lastActionID);
        f("cost", &UseCardAISystemCommand::cost);
    }
};

struct CreateTowerAISystemCommand : BaseAISystemCommand
{
    static constexpr std::string_view TypeName = "Tzor.Simulation.CreateTowerAISystemCommand";

    int objectiveIndex = 0; // 1 and 2 the side towers, 4 the king tower
    int level = 0;
    std::string cardId;

    template <class F> static void Fields(F& f)
    {
        BaseAISystemCommand::Fields(f);
        f("card_id", &CreateTowerAISystemCommand::cardId);
        f("tower_level", &CreateTowerAISystemCommand::level);
        f("objective_index", &CreateTowerAISystemCommand::objectiveIndex);
    }
};

struct PlayEmoteAISystemCommand : BaseAISystemCommand
{
    static constexpr std::string_view TypeName = "Tzor.Simulation.PlayEmoteAISystemCommand";

    Json::Value emoteObj; // only the presentation reads it

    template <class F> static void Fields(F& f)
    {
        BaseAISystemCommand::Fields(f);
        f("EmoteObj", &PlayEmoteAISystemCommand::emoteObj);
    }
};

// Never a null pointer, except in the argument of LoadSerializedCommands.
using AISystemCommand = Json::OneOf<UseCardAISystemCommand, CreateTowerAISystemCommand, PlayEmoteAISystemCommand>;
using AISystemCommands = std::vector<AISystemCommand>;

} // namespace Tzor::Simulation
