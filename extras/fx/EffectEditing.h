#pragma once
// What an editor of timelines does with an effect before it saves the effect's template. The game only plays effects.

#include "fx/effects/FXBase.h"
#include "fx/tracks/FXCameraTracks.h"

namespace EffectEditing {

// Writes the events of each track into its `eventJson`.
void SerializeOut(FXBase& effect);
void SerializeEventsOut(FXTrack& track);

FXEvent& AddEvent(FXTrack& track, const FXEventClass& eventClass, int frame); // sets `currentframe`, not TriggerTime
void DeleteEvent(FXTrack& track, const FXEvent& event);
void AddAndEdit(FXTrack& track, Engine::SceneObject* root); // places the track's instance, and restarts its particles

// The object that the track names as the category's camera sequence; null if the scene has no such object.
Engine::SceneObject* GetSequenceFromCat(const FXCameraModifierTrack& track,
                                        FXCameraModifierTrack::CamCategories category);
void SetSequenceFromCat(FXCameraModifierTrack& track, FXCameraModifierTrack::CamCategories category,
                        const Engine::SceneObject& sequence);

// Registers the listeners of the scene, and no others. In the game listeners register themselves.
void RegisterAllMessageListeners();

} // namespace EffectEditing
