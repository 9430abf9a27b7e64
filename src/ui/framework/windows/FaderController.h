#pragma once
// On the UI root: covers all screens while the game changes its scene, but not the layers LOADING and CRITICAL. Fading
// out covers, fading in uncovers. Callbacks may be empty.

#include "engine/scene/Component.h"

#include <functional>
#include <vector>

namespace Engine {
class ClipPlayer;
}

namespace Krel::UI {

class FaderController : public Engine::Component
{
public:
    using Callback = std::function<void()>;

    enum class FaderState
    {
        IDLE, // uncovered
        FADING_OUT,
        FADE_IDLE, // covered
        FADING_IN,
    };

    static constexpr char FADER_IN[] = "FaderIn"; // FadeOut plays this clip: the cover fades in
    static constexpr char FADER_OUT[] = "FaderOut";

    FaderState CurrentState() const { return state; }

    // While the screen is being uncovered, this calls back at once and covers nothing.
    void FadeOut(Callback callback);

    // While the screen is still being covered, this doesn't uncover it. A later call does, and then runs this callback
    // too.
    void FadeIn(Callback callback);

    template <class F> static void Fields(F& f) { f("fadeAnim", &FaderController::fadeAnim); }

private:
    Engine::Routine Fade(const char* clip, std::vector<Callback>* waiting, FaderState after);

    Engine::Handle<Engine::ClipPlayer> fadeAnim;
    FaderState state = FaderState::IDLE;
    std::vector<Callback> onFadeOutActions;
    std::vector<Callback> onFadeInActions;
};

} // namespace Krel::UI
