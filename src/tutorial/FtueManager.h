#pragma once
// The tutorial's engine: plays the sequences of the game data's table "fte", one at a time. A step points at targets,
// opens a popup, shows a callout, waits for a game event, and then speaks; each of these only if its row says so. A
// sequence counts as completed once one of its checkpoints has been left; any other begins anew the next time.
//
// It lives on Core's object for the whole run. Without it, and while Setup::FTEEnabled is off, the static functions
// answer as if there were no tutorial.

#include "engine/scene/Singleton.h"
#include "model/gamedata/Tutorial.h"
#include "modes/ITutorial.h"

#include <functional>
#include <map>

namespace Krel::UI {
class BaseCalloutController;
}

namespace Tzor::FTE {

class FteDialogController;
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

    // Shows again what the running sequence has already shown at this target: its arrow and its callout. False if there
    // is nothing to show, or while the tutorial steps aside.
    static bool RepeatHint(std::string_view componentId);

    // While a panel lies where arrows and hints would, and once a battle is over. The end of a sequence also ends it.
    static void StepAside(bool isAside);

    // A hint whose time comes in any of the tutorial's battles, until the player has done what it says.
    static void HintInFteBattles(const std::string& textId);
    static void FollowedHint(const std::string& textId);
    static float HintHeight(); // canvas units that the hint above the hand takes; 0 while there is none

    // Of two targets with one id the newer counts.
    static void RegisterComponent(FtueComponent& component);
    static void UnregisterComponent(FtueComponent& component);

private:
    using Step = Client::Gamedata::FTEData;

    // What the current step waits for.
    enum class Wait
    {
        NOTHING,
        EVENT,
        CLEAR_VIEW, // its box would be drawn over the fader and the loading screen
        TAP,
        STORY,
    };

    struct ForTheModes : Krel::ITutorial
    {
        bool InTutorial() const override { return FtueManager::InTutorial(); }
        bool CheckAndStartSequence(std::string_view id, bool isPrefix) override;
        void EndTutorial() override { ForceCleanUp(); }
        void CatchUp(std::function<void()> done) override;
    };

    static FtueManager* Enabled(); // null while there is no tutorial

    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override;

    bool StartSequence(std::string_view id, bool isPrefix);
    const Step* CurrentStep() const { return currentIndex < sequence.size() ? &sequence[currentIndex] : nullptr; }
    void ProcessCurrentStep();
    void OnEvent();
    void StopListening();
    void ExecuteCurrentStep();
    void ShowDialog();
    void EndDialog();
    void NextStep();
    void CompleteSequence();
    void CleanUp();

    void WatchPopups();
    void ShowHint(const std::string& textId);
    void HideHint();
    void ShowTriggers();
    void RemoveTriggers();

    std::vector<Step> sequence; // empty while none runs
    size_t currentIndex = 0;
    Wait wait = Wait::NOTHING;
    bool hasWaited = false; // in this sequence
    bool isAside = false;
    bool triggersAreDown = false; // while a popup is open
    int stepCount = 0;            // by which a story that ends late finds its step gone

    std::map<std::string, Engine::Handle<FtueComponent>, std::less<>> components;
    Engine::Handle<FteDialogController> dialogController;
    Engine::Handle<Krel::UI::BaseCalloutController> hint; // the step's callout
    std::vector<std::function<void()>> onDialogEndActions;
    ForTheModes forTheModes;
};

} // namespace Tzor::FTE
