#pragma once
// Leads from start-up into the game: back into a match that still runs, else into the tutorial's first battle, else
// into the menu. Also starts the battles that developers set up. Lives on an object of the scene until the next scene
// is loaded.

#include "app/startup/DeveloperBattle.h"
#include "engine/scene/Singleton.h"

namespace Krel {

class KrelScreen : public Engine::Singleton<KrelScreen>
{
public:
    struct Launch
    {
        bool menuFlow = false; // true: into the menu; false: straight into the chosen battle
        bool sandbox = false;
        bool pvp = false; // true: against an opponent whom the server finds
        bool random = false;
    };

    static inline bool AutoConnect = true; // whether a running match is rejoined

    DeveloperBattle developerBattle;

    static void Open();
    static void Abandon(); // to be called when the connection has ended; Open then stops waiting

    // For a developers' screen that sets up a battle by hand: prepares it, and shows a black background.
    void OpenDebug(std::vector<std::string> levelIds);

    void LoadIntoGame(Launch launch) { StartRoutine(Enter(launch)); }

private:
    using Record = std::shared_ptr<Tzor::Client::Model::KrelData>;

    Engine::Routine RejoinOrEnter();
    Engine::Routine Enter(Launch launch);
    Engine::Routine EnterFirstBattle(Record record);
};

} // namespace Krel
