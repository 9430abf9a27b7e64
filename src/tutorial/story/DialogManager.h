#pragma once
// Plays a story, the lines of one id in the game data's table "dialogue", over the whole screen:
//
//     DialogManager::Instance().ShowDialogs(GetDialogueSequence(gamedata, "story_opening"), onComplete, false);
//
// Screens and popups are hidden meanwhile. It is made at its first use and lives for the whole run.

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

    // The completion runs once, when the last line is left or the player skips. With manualClose the picture then stays
    // until ManualHideDialogs. While the story before fades out, this one waits for that.
    void ShowDialogs(const std::vector<const Tzor::Client::Gamedata::DialogueData*>& dialogs, Callback completion,
                     bool manualClose);
    void HideDialogs();
    void ManualHideDialogs();

private:
    friend class DialogController;

    void Show(Lines lines, bool manualClose);
    void Initialize();
    void OnContainerGone(); // after its outro, or with the game mode

    Engine::Handle<DialogController> dialogController;
    Engine::Handle<Engine::Camera> superCamera; // switched off behind the story's background
    Callback onComplete;
    Callback onFade;
    int originalSortOrder = 0;
    bool keptAwake = false;
    bool closesManually = false;
    bool fading = false;
};

} // namespace Dialogs
