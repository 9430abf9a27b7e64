#pragma once
// Plays a story, the lines of one id in the game data's table "dialogue", over the whole screen:
//
//     DialogManager::Instance().ShowDialogs(GetDialogueSequence(gamedata, "story_opening"), onComplete, false);
//
// Screens and popups are hidden meanwhile. The manager is made at its first use and lives for the whole run.

#include "engine/scene/Singleton.h"
#include "model/gamedata/Tutorial.h"

#include <functional>

namespace Engine {
class Camera;
}

namespace Dialogs {

class DialogController;

class DialogManager
{
public:
    using Callback = std::function<void()>;
    using Lines = std::vector<Tzor::Client::Gamedata::DialogueData>;

    static DialogManager& Instance();

    // Shows these lines. The callback runs once, after the last line or when the player skips. With manualClose the
    // picture stays until ManualHideDialogs. If an earlier story is still fading out, this one waits.
    void ShowDialogs(const std::vector<const Tzor::Client::Gamedata::DialogueData*>& dialogs, Callback completion,
                     bool manualClose);
    void HideDialogs();
    void ManualHideDialogs();

private:
    friend class DialogController;

    void Show(Lines lines, bool manualClose);
    void Initialize();
    void OnContainerGone(); // called when the DialogController is destroyed

    Engine::Handle<DialogController> dialogController;
    Engine::Handle<Engine::Camera> superCamera; // switched off while a story's background covers it
    Callback onComplete;
    Callback onFade;
    int originalSortOrder = 0;
    bool keptAwake = false;
    bool closesManually = false;
    bool fading = false;
};

} // namespace Dialogs
