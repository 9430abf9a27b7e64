/*
 * Starts and stops effects by their index in one of three lists: particle systems, clip players
 * and FX controllers. An index outside its list or an empty handle plays nothing; for FX
 * controllers, ControllerAt also logs which of the two it was.
 */
#include "ui/framework/effects/AnimationEventFXTrigger.h"

#include "engine/scene/ComponentClass.h"

static const Engine::ComponentClasses<AnimationEventFXTrigger> fxTriggerClasses;

template <class T> static T* ListedAt(const std::vector<Engine::Handle<T>>& list, int index)
{
    // In a list of three, 0 to 2 are valid, while -1 and 3 give null without touching the list.
    return index >= 0 && index < std::ssize(list) ? list[index].Get() : nullptr;
}

void AnimationEventFXTrigger::PlayParticle(int index)
{
    if (Engine::ParticleSystem* system = ListedAt(particles, index))
        system->Play();
}

void AnimationEventFXTrigger::StopPartcle(int index)
{
    if (Engine::ParticleSystem* system = ListedAt(particles, index))
        system->Stop();
}

void AnimationEventFXTrigger::PlayAnimation(int index)
{
    if (Engine::ClipPlayer* player = ListedAt(animations, index))
        player->Play();
}

Krel::UI::UIFXController* AnimationEventFXTrigger::ControllerAt(int index) const
{
    Krel::UI::UIFXController* controller = ListedAt(fxControllers, index);
    // ListedAt gives null in both cases, so the range is tested again to choose the message.
    if (index < 0 || index >= std::ssize(fxControllers))
        Engine::LogError("Invalid index: {}", index);
    else if (!controller)
        Engine::LogError("FXController at index is null: {}", index);
    return controller;
}

void AnimationEventFXTrigger::PlayEC(int index)
{
    if (auto* controller = ControllerAt(index))
        controller->PlayEC();
}

void AnimationEventFXTrigger::StopEC(int index)
{
    if (auto* controller = ControllerAt(index))
        controller->StopEC();
}
