/*
 * Changes an effect's tracks in memory and turns the result back into text. AddEvent and
 * DeleteEvent work on a track's live eventList, while eventJson keeps its old text until
 * SerializeOut or SerializeEventsOut runs, so that call has to come after the last edit. The two
 * camera functions share one mapping from a category to the field that holds its sequence's name.
 */
#include "extras/fx/EffectEditing.h"

#include "engine/scene/World.h"
#include "fx/FXManager.h"
#include "fx/messages/FXMessageListener.h"
#include "particles/ParticleSystem.h"

using namespace Engine;

namespace {

// Null for NONE, which has no sequence.
std::string FXCameraModifierTrack::*SequenceIdOf(FXCameraModifierTrack::CamCategories category)
{
    using enum FXCameraModifierTrack::CamCategories;
    // A pointer to member lets the getter read and the setter write through the same choice:
    // PVP_OPP, for instance, leads both to PVPOppSequenceID.
    return category == PVE       ? &FXCameraModifierTrack::PVESequenceID
           : category == PVP     ? &FXCameraModifierTrack::PVPSequenceID
           : category == PVP_OPP ? &FXCameraModifierTrack::PVPOppSequenceID
                                 : nullptr;
}

} // namespace

void EffectEditing::SerializeOut(FXBase& effect)
{
    effect.ForEachTrack(SerializeEventsOut);
}

void EffectEditing::SerializeEventsOut(FXTrack& track)
{
    track.eventJson = Json::ToText(FXEventClass::WriteList(track.eventList));
}

FXEvent& EffectEditing::AddEvent(FXTrack& track, const FXEventClass& eventClass, int frame)
{
    FXEvent& event = *track.eventList.emplace_back(eventClass.Create());
    // Events reach their track's instance through parentTrack, as FXAttachEvent::StartEvent does,
    // so it must be set before the event starts.
    event.parentTrack = &track;
    event.currentframe = frame;
    return event;
}

void EffectEditing::DeleteEvent(FXTrack& track, const FXEvent& event)
{
    // Compares addresses, so another event with equal values stays. The list gives up its event
    // here, and callers must not use their reference afterwards.
    std::erase_if(track.eventList, [&](const auto& listed) { return listed.get() == &event; });
}

void EffectEditing::AddAndEdit(FXTrack& track, SceneObject* root)
{
    if (auto* system = track.OnInstance<ParticleSystem>()) {
        system->emission = true;
        system->Stop();
        // Cleared before Play, so that no particles of the previous run mix with the new ones.
        system->Clear();
        system->Play();
    }
    track.UpdateFromTransformInfo(root, {});
}

SceneObject* EffectEditing::GetSequenceFromCat(const FXCameraModifierTrack& track,
                                               FXCameraModifierTrack::CamCategories category)
{
    const auto id = SequenceIdOf(category);
    return id ? World::Instance().Find(track.*id) : nullptr;
}

void EffectEditing::SetSequenceFromCat(FXCameraModifierTrack& track, FXCameraModifierTrack::CamCategories category,
                                       const SceneObject& sequence)
{
    // Stores the name and not the object, so a sequence that is renamed later is no longer found.
    // NONE changes nothing.
    if (const auto id = SequenceIdOf(category))
        track.*id = sequence.name;
}

void EffectEditing::RegisterAllMessageListeners()
{
    FXManager& manager = FXManager::Instance();
    manager.ClearMessageEntity();
    for (const SceneObject* root : World::Instance().Roots())
        for (FXMessageListener* found : root->GetAllBelow<FXMessageListener>())
            manager.RegisterMessageListener(*found);
}
