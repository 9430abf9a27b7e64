#pragma once
// The tutorial's engine. It lives on Core's object for the whole run. Without it, and while Setup::FTEEnabled is off,
// the static functions answer as if there were no tutorial.

#include "engine/Singleton.h"

#include <functional>
#include <map>

namespace Tzor::FTE {

class FtueComponent;

class FtueManager : public Engine::Singleton<FtueManager>
{
public:
    static bool InTutorial();   // a sequence is running
    static bool InFteBattles(); // the player has yet to win all of the tutorial's battles

    // Starts the sequence with this id or, as a prefix, the first one that is due. False if none has started.
    static bool CheckAndStartSequence(std::string_view id, bool isPrefix);
    static void ForceCleanUp(); // gives the running sequence up

    // Calls back when the present step's dialogue has ended; at once if there is none.
    static void WaitForDialogEnd(std::function<void()> onDialogEnd);

    // Of two targets with one id the newer counts.
    static void RegisterComponent(FtueComponent& component);
    static void UnregisterComponent(FtueComponent& component);

private:
    static FtueManager* Enabled(); // null while there is no tutorial

    std::map<std::string, Engine::Handle<FtueComponent>, std::less<>> components;
};

} // namespace Tzor::FTE
