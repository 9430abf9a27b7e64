/*
 * A tap makes SkipAnimationController call Skip on the playing skippables below it.
 * SkippableAnimation then speeds up the first enabled clip and remembers its index, until OnUpdate
 * sees that the clip has ended or OnDisable cuts it short.
 */
#include "ui/framework/controls/SkipAnimation.h"

#include "animation/ClipPlayer.h"
#include "engine/device/Input.h"
#include "engine/scene/ComponentClass.h"

static const Engine::ComponentClasses<SkippableAnimation, SkipAnimationController> skipClasses;

namespace {

Engine::ClipState* ClipEntry(const Engine::SceneObject& object, int index)
{
    const auto* player = object.Get<Engine::ClipPlayer>();
    return player && index >= 0 ? player->StateAt(index) : nullptr;
}

} // namespace

bool SkippableAnimation::IsPlaying() const
{
    const auto* player = Object().Get<Engine::ClipPlayer>();
    return player && player->IsPlaying();
}

void SkippableAnimation::Skip()
{
    // A null entry ends the loop, so nothing is hurried if no clip is enabled.
    for (int index = 0; Engine::ClipState* entry = ClipEntry(Object(), index); ++index)
        if (entry->enabled) {
            // Only one index is remembered, so the clip hurried before must get its speed back
            // first.
            EndHurry();
            hurried = index;
            entry->speed = SKIP_SPEED;
            return;
        }
}

void SkippableAnimation::OnUpdate()
{
    if (const Engine::ClipState* entry = hurried < 0 ? nullptr : ClipEntry(Object(), hurried); entry && !entry->enabled)
        EndHurry();
}

void SkippableAnimation::OnDisable()
{
    EndHurry();
}

void SkippableAnimation::EndHurry()
{
    // Clearing the index makes a repeated call harmless: ClipEntry gives null for -1.
    if (Engine::ClipState* entry = ClipEntry(Object(), std::exchange(hurried, -1)))
        entry->speed = 1;
}

void SkipAnimationController::OnUpdate()
{
    if (!skipEnabled || !Engine::Input::WasPointerPressed())
        return;
    for (ISkippable* skippable : Object().GetAllBelow<ISkippable>())
        if (skippable->IsPlaying())
            skippable->Skip();
}
