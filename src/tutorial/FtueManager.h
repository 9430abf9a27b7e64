#pragma once
// The tutorial's engine: plays the sequences of the game data's table "fte", one at a time. A step points at targets,
// opens a popup, shows a callout, waits for a game event, and then shows a dialogue, each of these only if its row says
// so. A sequence counts as completed once one of its checkpoints has been passed. Before that, it starts from its first
// step each time.
//
// It lives on Core's object for the whole run. Without it, and while Setup::FTEEnabled is off, the static functions
// answer as if there were no tutorial.

#include "engine/scene/Singleton.h"
#include "model/gamedata/Tutorial.h"
#include "modes/ITutorial.h"
#include "ui/framework/windows/HeldLoadingView.h"

#include <functional>
#include <map>
#include <optional>

namespace Krel::UI {
class BaseCalloutController;
}

namespace Tzor::FTE {

class FteDialogController;
class FtueComponent;

class FtueManager : public Engine::Singleton<FtueManager>
{
public:
    static bool InTutorial();   // whether a sequence is running
    static bool InFteBattles(); // whether the player has yet to win some of the tutorial's battles

    // Starts the sequence with this id. With isPrefix, starts the first sequence that is due and whose id begins with
    // this text. False if none has started.
    static bool CheckAndStartSequence(std::string_view id, bool isPrefix);
    static void ForceCleanUp(); // ends the running sequence

    // Calls back at the next step without a dialogue, or at the end of the sequence; at once if the current step has no
    // dialogue.
    static void WaitForDialogEnd(std::function<void()> onDialogEnd);

    // Shows once more what the running sequence has shown at this target: its arrow and its callout. False if there is
    // nothing to show, or while StepAside hides it.
    static bool RepeatHint(std::string_view componentId);

    // Hides arrows and hints while a panel covers their place, or after a battle has ended. The end of the sequence
    // resets this.
    static void StepAside(bool isAside);

    // Shows a hint in the tutorial's battles, unless the player has already done what it asks for. Call FollowedHint
    // when they have done it.
    static void HintInFteBattles(const std::string& textId);
    static void FollowedHint(const std::string& textId);

    // If two targets have the same id, the one that has appeared last is used.
    static void RegisterComponent(FtueComponent& component);
    static void UnregisterComponent(FtueComponent& component);

private:
    using Step = Client::Gamedata::FTEData;

    // What the current step waits for.
    enum class Wait
    {
        NOTHING,
        EVENT,
        CLEAR_VIEW, // until the fader and the loading screen are gone: the dialogue's box would cover them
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

    static FtueManager* Enabled(); // null if the tutorial is switched off

    void OnCreate() override;
    void OnLateUpdate() override;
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

    std::vector<Step> sequence; // the steps of the running sequence; empty if none runs
    size_t currentIndex = 0;
    Wait wait = Wait::NOTHING;
    // Held during CLEAR_VIEW. A swipe just before the dialogue would turn to a page without the next step's target.
    std::optional<Krel::UI::HeldLoadingView> inputBlock;
    bool hasWaited = false; // whether a step of this sequence has waited for the player
    bool isAside = false;
    bool triggersAreDown = false; // arrows are hidden, since a popup is open
    int stepCount = 0;            // changes with each step, so that a story that ends late knows that its step is over

    std::map<std::string, Engine::Handle<FtueComponent>, std::less<>> components;
    Engine::Handle<FteDialogController> dialogController;
    Engine::Handle<Krel::UI::BaseCalloutController> hint; // the callout that was shown last
    std::vector<std::function<void()>> onDialogEndActions;
    ForTheModes forTheModes;
};

} // namespace Tzor::FTE
