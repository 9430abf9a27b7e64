#pragma once
// Plays whole matches without players: with two bots, with card plays that a file lists, or from a record.

#include "devtools/ToolData.h"
#include "model/match/KrelData.h"
#include "simulation/AISystem.h"
#include "json/Fields.h"

#include <memory>
#include <string>
#include <vector>

namespace Krel {

// One card play. A script is a JSON list of these.
struct ScriptedPlay
{
    int tick = 0;
    int slot = 0;
    std::string card;
    int level = 1;
    int x = 9; // the cell as the player in that slot sees it, with their own side at small y
    int y = 10;

    template <class F> static void Fields(F& f)
    {
        f("tick", &ScriptedPlay::tick);
        f("slot", &ScriptedPlay::slot);
        f("card", &ScriptedPlay::card);
        f("level", &ScriptedPlay::level);
        f("x", &ScriptedPlay::x);
        f("y", &ScriptedPlay::y);
    }
};
using Script = std::vector<ScriptedPlay>;

// Each plays a whole match and prints what happens. PlayScript and PlayBots return the match's record; their
// seed decides everything, even the decks of bots. Throws Json::Error for an unknown card or slot.
Tzor::Client::Model::KrelData PlayScript(const ToolData& data, const std::string& seed, const Script& script);
Tzor::Client::Model::KrelData PlayBots(const ToolData& data, const std::string& seed);
void PlayRecord(const ToolData& data, const Tzor::Client::Model::KrelData& record);

// Sets up a recorded match before its first tick. Throws Json::Error if it can't be played with this game data.
std::unique_ptr<Tzor::Simulation::AISystem> StartReplay(const ToolData& data,
                                                        const Tzor::Client::Model::KrelData& record);

} // namespace Krel
