#pragma once
// Whole matches without players: of two bots, of card plays that a file lists, or as they were recorded.

#include "devtools/ToolData.h"
#include "model/match/KrelData.h"
#include "simulation/AISystem.h"
#include "json/Fields.h"

#include <memory>
#include <string>
#include <vector>

namespace Krel {

// In a script, a JSON list of these.
struct ScriptedPlay
{
    int tick = 0;
    int slot = 0;
    std::string card;
    int level = 1;
    int x = 9; // the cell as the player in that slot sees it, their own side at small y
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

// All print what happens. Throw Json::Error for an unknown card or slot. The seed decides everything, also the decks of
// bots. Return the record.
Tzor::Client::Model::KrelData PlayScript(const ToolData& data, const std::string& seed, const Script& script);
Tzor::Client::Model::KrelData PlayBots(const ToolData& data, const std::string& seed);
void PlayRecord(const ToolData& data, const Tzor::Client::Model::KrelData& record);

// The recorded match before its first tick. Throws Json::Error if game data can't carry it.
std::unique_ptr<Tzor::Simulation::AISystem> StartReplay(const ToolData& data,
                                                        const Tzor::Client::Model::KrelData& record);

} // namespace Krel
