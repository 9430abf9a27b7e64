#pragma once
// The chest in TreasureRevealController's window, with the number of treasures that are still inside. Its model is far
// away from everything else, in front of its own camera, whose picture is shown here. Events in the clips start the
// model's movements.

#include "animation/ClipPlayer.h"
#include "canvas/Image.h"
#include "ui/framework/text/PulseTextController.h"

namespace Krel::UI {

class TreasureRevealToasterController : public Engine::Component
{
public:
    // Null if the template is missing.
    static TreasureRevealToasterController* Create(std::string_view chestId, Engine::SceneObject* parent);

    Engine::Routine PlayIntroAnimation(); // the chest drops in and bursts open
    void PlayRevealAnimation();           // one treasure comes out
    void PlayOutroAnimation();
    void SetDropAmount(int count, bool pulse);

    template <class F> static void Fields(F& f)
    {
        f("animation", &TreasureRevealToasterController::animation);
        f("dropAmount", &TreasureRevealToasterController::dropAmount);
        f("picture", &TreasureRevealToasterController::picture);
        f.Method("Move", &TreasureRevealToasterController::Move);
        f.Method("PlaySound", &TreasureRevealToasterController::PlaySound);
    }

private:
    void Init(std::string_view chestId);
    void OnDestroy() override;

    std::string OpeningClip() const;
    void Move(const std::string& modelClip);
    void PlaySound(const std::string& sound);

    // The template sets these three, so none of them is null.
    Engine::Handle<Engine::ClipPlayer> animation;
    Engine::Handle<PulseTextController> dropAmount;
    Engine::Handle<Engine::RawImage> picture;

    Engine::Handle<Engine::SceneObject> stage;
    Engine::Handle<Engine::ClipPlayer> model;
    int number = 1;
};

} // namespace Krel::UI
