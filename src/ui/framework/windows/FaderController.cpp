/*
 * Moves the cover through a cycle of four states in which one clip plays at a time. Requests add
 * their callbacks to a list, and the one that finds the fader at rest starts the Fade routine.
 * When the clip ends, Fade sets the next resting state and calls the whole list.
 */
#include "ui/framework/windows/FaderController.h"

#include "animation/AnimatorExtension.h"
#include "animation/ClipPlayer.h"
#include "engine/scene/ComponentClass.h"

namespace Krel::UI {

static const Engine::ComponentClasses<FaderController> faderClasses;

void FaderController::FadeOut(Callback callback)
{
    if (state == FaderState::FADE_IDLE || state == FaderState::FADING_IN)
        return callback ? callback() : void();
    onFadeOutActions.push_back(std::move(callback));
    // A second FadeOut during FADING_OUT gets FADING_OUT back from the exchange, so it only waits
    // along and starts no second clip.
    if (std::exchange(state, FaderState::FADING_OUT) == FaderState::IDLE)
        StartRoutine(Fade(FADER_IN, &onFadeOutActions, FaderState::FADE_IDLE));
}

void FaderController::FadeIn(Callback callback)
{
    if (state == FaderState::IDLE)
        return callback ? callback() : void();
    onFadeInActions.push_back(std::move(callback));
    if (state == FaderState::FADE_IDLE) {
        state = FaderState::FADING_IN;
        StartRoutine(Fade(FADER_OUT, &onFadeInActions, FaderState::IDLE));
    }
}

// The state changes before the callbacks run, so that one of them can begin the opposite fade.
Engine::Routine FaderController::Fade(const char* clip, std::vector<Callback>* waiting, FaderState after)
{
    co_await Tzor::Trevane::AnimatorExtension::PlayWithCallback(fadeAnim, clip);
    state = after;
    // Emptied before the calls, so that a callback which asks for a fade doesn't change the list
    // in the loop.
    for (const Callback& callback : std::exchange(*waiting, {}))
        if (callback)
            callback();
}

} // namespace Krel::UI
