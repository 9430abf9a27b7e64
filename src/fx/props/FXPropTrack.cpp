/*
 * Carries out the events of a prop track. Events that make or destroy a prop go through
 * FXPropManager, while the others act on the track's own instance or on a slot of the
 * FXPropController found on the effect's target. Each step of that lookup may come out null, and
 * then the event does nothing.
 */
#include "fx/props/FXPropTrack.h"

#include "engine/scene/ComponentClass.h"
#include "fx/effects/FXBase.h"
#include "fx/props/FXPropController.h"
#include "fx/props/FXPropManager.h"
#include "render/materials/MaterialOverrideMixer.h"

using namespace Engine;

namespace {

const ComponentClasses<FXPropTrack> propTrackClass;
const FXEventRegistration<FXEnablePropPrefabEvent, FXPropTrack> enablePropEventClass;
const FXEventRegistration<FXSpawnPropEvent, FXPropTrack> spawnPropEventClass;
const FXEventRegistration<FXSpawnPropFromControllerEvent, FXPropTrack> spawnHeldPropEventClass;
const FXEventRegistration<FXDestroyPropEvent, FXPropTrack> destroyPropEventClass;
const FXEventRegistration<FXUpdatePropControllerEvent, FXPropTrack> updatePropEventClass;

FXPropController* PropsOfTarget(const FXTrack& track)
{
    const FXBase* effect = track.parentContainer.Peek();
    return effect && effect->targetEntity ? effect->targetEntity.Get()->Get<FXPropController>() : nullptr;
}

FXPropController::FXPropState* SlotOfTarget(const FXTrack& track, int index)
{
    FXPropController* props = PropsOfTarget(track);
    return props ? props->Slot(index) : nullptr;
}

} // namespace

void FXPropTrack::Initialize()
{
    FXTrack::Initialize();
    // The callback runs before the instance is hidden, so it sees the instance as
    // FXTrack::Initialize left it, and whatever it does to the active state is overridden below.
    if (const FXBase* effect = parentContainer.Get(); prefabInstance && effect && effect->FXPropCreatedCallback)
        effect->FXPropCreatedCallback(*prefabInstance.Get());
    if (prefabInstance)
        prefabInstance.Get()->SetActive(false);
}

void FXPropTrack::ClearPrefab()
{
    // The target is looked up through the parent effect, and its props are restored before the
    // base class clears the track.
    if (FXPropController* props = restorePropsOnCleanup ? PropsOfTarget(*this) : nullptr)
        props->RestorePropStates();
    FXTrack::ClearPrefab();
}

void FXEnablePropPrefabEvent::StartEvent()
{
    if (SceneObject* instance = parentTrack->prefabInstance.Get())
        instance->SetActive(isEnabled);
}

SceneObject* FXPropIdEvent::Spawn(const SceneObject& original) const
{
    // Null means that a live prop already has this id. That prop stays as it is and isn't moved to
    // the new place.
    SceneObject* prop = FXPropManager::Instance().RegisterProp(original, propId);
    if (!prop)
        return nullptr;
    prop->GetOrAdd<FXTransform>().Initialize(parentTrack->transformInfo);
    // The copy takes over the original's active state, and the track's instance is hidden until an
    // event shows it, so without this line the prop could stay invisible.
    prop->SetActive(true);
    return prop;
}

void FXSpawnPropEvent::StartEvent()
{
    if (const SceneObject* instance = parentTrack->prefabInstance.Get())
        Spawn(*instance);
}

SceneObject* FXSpawnPropFromControllerEvent::FindFirstWithTag(std::string_view tag, SceneObject* object)
{
    // The object itself is tested first, then its parents. For a blade without the tag under a
    // sword tagged "prop", the sword is returned; if nothing up to the root has the tag, the
    // result is null.
    while (object && object->tag != tag)
        object = object->Parent();
    return object;
}

void FXSpawnPropFromControllerEvent::StartEvent()
{
    const auto* slot = SlotOfTarget(*parentTrack, propIndex);
    const SceneObject* held = slot ? FindFirstWithTag(PROP_TAG, slot->propTransform.Get()) : nullptr;
    const SceneObject* prop = held ? Spawn(*held) : nullptr;
    // The copy brings along the mixer of the held object. It is switched off on the copy alone;
    // the held object keeps its own.
    if (auto* mixer = prop ? prop->GetBelow<MaterialOverrideMixer>() : nullptr)
        mixer->SetEnabled(false);
}

void FXDestroyPropEvent::StartEvent()
{
    // Asking for an existing manager avoids making one just to find that it has no props.
    if (FXPropManager* manager = FXPropManager::Existing())
        manager->UnRegisterPropById(propId);
}

void FXUpdatePropControllerEvent::Initialize()
{
    if (FXBase* effect = parentTrack->parentContainer.Get())
        effect->requiredAutoVisiblity = true;
}

void FXUpdatePropControllerEvent::StartEvent()
{
    if (auto* slot = SlotOfTarget(*parentTrack, propIndex)) {
        // Only the wanted state is written to the slot here; the event doesn't touch the object
        // itself.
        slot->propChildUpdate = updateChildren;
        slot->propEnable = isEnabled;
    }
}
