/*
 * Plays a window's clips in routines on its object: RunIntro chains the intro and the idle clip,
 * and Play runs a single one. SetOffScreen and SetOriginalPos share originalPosition, which has a
 * value only while the window is moved away, so the outro and OnDisable can ask for it back at any
 * time.
 */
#include "ui/framework/windows/WindowAnimationController.h"

#include "animation/AnimatorExtension.h"
#include "animation/ClipPlayer.h"
#include "engine/scene/ComponentClass.h"

namespace Krel::UI {

static const Engine::ComponentClasses<WindowAnimationController> windowAnimationClasses;

std::string WindowAnimationController::GetAnimationId(WindowAnims clip) const
{
    // In the order of WindowAnims, whose value is the index.
    constexpr std::string_view NAMES[] = {"Idle", "Intro", "Outro"};
    const auto* player = Object().Get<Engine::ClipPlayer>();
    const Engine::ClipState* state = player ? player->State(NAMES[static_cast<size_t>(clip)]) : nullptr;
    return state ? state->name : std::string();
}

void WindowAnimationController::StartIntroSequence(std::function<void()> callback)
{
    if (!Object().IsActive() || GetAnimationId(WindowAnims::INTRO).empty())
        return Play(WindowAnims::IDLE, std::move(callback));
    intro.Stop();
    intro = StartRoutine(RunIntro(std::move(callback)));
}

Engine::Routine WindowAnimationController::RunIntro(std::function<void()> callback)
{
    SetOffScreen();
    co_await Engine::NextFrame();
    SetOriginalPos();
    // The caller's callback waits for the idle step, after the intro.
    co_await RunClip(WindowAnims::INTRO, nullptr);
    co_await RunClip(WindowAnims::IDLE, std::move(callback));
}

void WindowAnimationController::Play(WindowAnims clip, std::function<void()> callback)
{
    if (clip == WindowAnims::OUTRO) {
        // An intro left running would start the idle clip during the outro, and one stopped in its
        // first frame leaves the window off the screen.
        intro.Stop();
        SetOriginalPos();
    }
    if (Object().IsActive())
        StartRoutine(RunClip(clip, std::move(callback)));
    else if (callback)
        callback();
}

Engine::Routine WindowAnimationController::RunClip(WindowAnims clip, std::function<void()> callback)
{
    if (const std::string name = GetAnimationId(clip); !name.empty())
        co_await Tzor::Trevane::AnimatorExtension::PlayWithCallback(Object().Get<Engine::ClipPlayer>(), name);
    if (callback)
        callback();
}

void WindowAnimationController::SetOffScreen()
{
    // Saved once, or a second intro begun in that frame would take the far position for the
    // original.
    if (!originalPosition)
        originalPosition = Object().Position();
    Object().SetWorldPosition({999, 999, Object().WorldPosition().z});
}

void WindowAnimationController::SetOriginalPos()
{
    if (const auto position = std::exchange(originalPosition, std::nullopt))
        Object().SetPosition(*position);
}

void WindowAnimationController::OnDisable()
{
    // Deactivation can come before RunIntro has put the window back.
    SetOriginalPos();
}

} // namespace Krel::UI
