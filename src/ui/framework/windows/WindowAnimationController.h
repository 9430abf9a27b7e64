#pragma once
// On a window's object: plays the clips "Idle", "Intro" and "Outro" of the clip player there. Any of them may be
// missing. A callback may be empty; it isn't called if the object is deactivated first.

#include "engine/scene/Component.h"

#include <glm/vec3.hpp>

#include <functional>
#include <optional>

namespace Krel::UI {

class WindowAnimationController : public Engine::Component
{
public:
    enum class WindowAnims
    {
        IDLE,
        INTRO,
        OUTRO,
    };

    bool autoPlay = true; // the window plays its intro and outro by itself

    // Keeps the window off the screen for one frame, in which it is laid out, then plays the intro and the idle clip.
    void StartIntroSequence(std::function<void()> callback);

    // Calls back at once if the clip is missing or loops, or if the object is inactive. The outro ends an intro that is
    // still playing.
    void Play(WindowAnims clip, std::function<void()> callback = {});

    std::string GetAnimationId(WindowAnims clip) const; // empty if there is none

    template <class F> static void Fields(F& f) { f("autoPlay", &WindowAnimationController::autoPlay); }

private:
    void OnDisable() override;
    Engine::Routine RunIntro(std::function<void()> callback);
    Engine::Routine RunClip(WindowAnims clip, std::function<void()> callback);
    void SetOffScreen();
    void SetOriginalPos();

    Engine::RoutineHandle intro;
    std::optional<glm::vec3> originalPosition; // where the window belongs while it is kept out of sight
};

} // namespace Krel::UI
