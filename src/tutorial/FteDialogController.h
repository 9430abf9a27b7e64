#pragma once
// The box in which the tutorial's presenter says a step's line, until the player taps anywhere. The FtueManager makes
// it for a sequence's first line and removes it at the sequence's end.

#include "engine/scene/SceneObject.h"

#include <functional>

namespace Engine {
class ClipPlayer;
class Label;
} // namespace Engine

namespace Tzor::Client::Gamedata {
struct FTEData;
}

namespace Tzor::FTE {

class FteDialogController : public Engine::Component
{
public:
    static constexpr char PATH[] = "Krel/FTE/FteDialog";
    static constexpr char ANIM_PRESENTER_IN[] = "FTEPresenterIn";
    static constexpr char ANIM_PRESENTER_OUT[] = "FTEPresenterOut";
    static constexpr char ANIM_DIALOG_IN[] = "FTEDialogueIn";
    static constexpr char ANIM_DIALOG_OUT[] = "FTEDialogueOut";
    static constexpr char ANIM_IN_BATTLE[] = "FTEInBattle"; // the places of presenter and box in a battle

    void Init(const Client::Gamedata::FTEData& step, std::function<void()> continued); // calls back at each tap
    void EndDialog();                                                                  // hides the box at once
    bool HasDialog() const { return hasDialog; }
    void ToggleHitBox(bool on);
    void OnClick();

    template <class F> static void Fields(F& f)
    {
        f("title", &FteDialogController::title);
        f("message", &FteDialogController::message);
        f("presenterAnim", &FteDialogController::presenterAnim);
        f("dialogAnim", &FteDialogController::dialogAnim);
        f("stageAnim", &FteDialogController::stageAnim);
        f("buttonHitBox", &FteDialogController::hitBox);
        f.Method("OnClick", &FteDialogController::OnClick);
    }

private:
    void OnCreate() override;

    Engine::Handle<Engine::Label> title;
    Engine::Handle<Engine::Label> message;
    Engine::Handle<Engine::ClipPlayer> presenterAnim;
    Engine::Handle<Engine::ClipPlayer> dialogAnim;
    Engine::Handle<Engine::ClipPlayer> stageAnim; // moves the presenter and the box together
    Engine::Handle<Engine::SceneObject> hitBox;

    std::function<void()> onContinue;
    std::string currentSpeaker; // whose portrait is shown
    bool hasDialog = false;
};

} // namespace Tzor::FTE
