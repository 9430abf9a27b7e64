/*
 * Gives each actor an emitter on an object of its own below the AudioManager's root, which
 * therefore has to be destroyed by hand. Without an event at creation there is no emitter, and
 * PlayAudioEvent does nothing.
 */
#include "extras/audio/AudioControllers.h"

#include "audio/AudioEmitter.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"

static const Engine::ComponentClasses<ActorAudioController, ChestAudioController, UIAudioController> controllerClasses;

void ActorAudioController::OnCreate()
{
    if (const AudioEvent* ev = audioEvent.Get())
        emitter =
            &Engine::World::Instance().Create(ev->Object().name, &AudioManager::InstanceRoot()).Add<AudioEmitter>();
}

void ActorAudioController::OnDestroy()
{
    if (emitter)
        emitter.Get()->Object().Destroy();
}

void ActorAudioController::PlayAudioEvent()
{
    if (emitter)
        emitter.Get()->Play(audioEvent.Get());
}
