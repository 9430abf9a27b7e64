/*
 * Runs one timeline row: it borrows an instance of a template, hangs it on a bone and fires timed
 * events as the clock moves. Initialize swaps the old instance for a new one, and Begin then
 * resolves the bone and starts the following. SerializeEventsIn fills the event list and sets both
 * times to 0. After that, UpdateTrack shifts the clock one step, and ProcessEvent compares the old
 * and the new time with the trigger and end of an event.
 */
#include "fx/effects/FXTrack.h"

#include "engine/scene/World.h"
#include "foundation/FindObject.h"
#include "foundation/Setup.h"
#include "fx/FXGlobals.h"
#include "fx/FXManager.h"
#include "fx/FXPoolManager.h"
#include "fx/components/FXVisibilityTracker.h"
#include "fx/effects/FXBase.h"

#include <boost/algorithm/string/erase.hpp>

using namespace Engine;

SceneObject* FXTrack::FindBone(std::string_view bone, SceneObject* root)
{
    // A null root comes back as null, so a caller may pass a target that is gone.
    if (!root || bone == "Object_Root" || bone == "FX_Root" || bone == "Object_Center")
        return root;
    return Tzor::Trevane::Utils::FindGameObject(bone, root, false, true);
}

void FXTrack::OnCreate()
{
    // The qualified call runs this version even where a derived track overrides Reset.
    FXTrack::Reset();
}

void FXTrack::Reset()
{
    parentContainer = Object().GetAbove<FXBase>();
}

void FXTrack::Initialize()
{
    // MakeInstance returns early while an instance is set, so without this step a second
    // Initialize would keep the old one.
    ClearPrefab();
    MakeInstance();
}

void FXTrack::MakeInstance(std::string_view poolName)
{
    const Template* source = srcPrefab.Get();
    if (!source || prefabInstance)
        return;
    SceneObject& instance = FXPoolManager::Take(*source, poolName);
    instance.SetWorldPosition(Object().WorldPosition());
    instance.SetWorldRotation(Object().WorldRotation());
    // Written for true and false alike, since a pooled instance may still carry the value of its
    // last use.
    instance.keptAcrossScenes = parentContainer && parentContainer.Get()->Object().keptAcrossScenes;
    prefabInstance = &instance;
}

void FXTrack::ClearPrefab()
{
    // Detach comes first, while the track can still reach the instance; the next line empties the
    // handle.
    if (auto* placement = OnInstance<FXTransform>())
        placement->Detach();
    FXPoolManager::GiveBack(std::exchange(prefabInstance, nullptr).Get());
}

void FXTrack::Begin()
{
    if (!UsesPrefab() || !parentContainer)
        return;
    // This must precede the lookup below, since it adds the FXTransform if the instance has none.
    SetupAsset(parentContainer.Get()->targetEntity.Get());
    if (auto* placement = OnInstance<FXTransform>()) {
        placement->SetEnabled(true);
        placement->Follow(*this);
    }
}

void FXTrack::UpdateTrack(float time)
{
    if (!isActive)
        return;
    lastTime = std::exchange(runningTime, time);
    // The loop uses an index and stops once the track is gone, since a listener to an event may end the effect.
    for (size_t i = 0; i < eventList.size() && Listens(); i++)
        ProcessEvent(*eventList[i]);
}

void FXTrack::ProcessEvent(FXEvent& event)
{
    if (!isActive || !FXManager::FXSystemEnabled())
        return;
    // An open-ended event has its end at trigger - 1, so the end may be used only after a check of
    // Duration.
    const float trigger = event.TriggerTime, end = trigger + event.Duration;

    // With a trigger of 0.4, the step from 0.38 to 0.41 passes the first test. A trigger of 0
    // fails it when the old time is 0, so the second test lets that event start.
    const bool mayStart = lastTime < trigger || (lastTime <= 0 && (!Setup::fromMenu || !event.hasPlayedEvent));
    // A repeated update at the same time starts nothing, except at time 0, where an event that
    // hasn't played may still start.
    const bool timeMoved = runningTime != lastTime || (runningTime == 0 && !event.hasPlayedEvent);
    if (mayStart && trigger <= runningTime && timeMoved) {
        event.StartEvent();
        event.hasPlayedEvent = true;
        return;
    }
    if (runningTime >= trigger && (event.Duration == FXEvent::OPEN_ENDED || runningTime <= end))
        event.UpdateEvent(runningTime);
    // With trigger 0.5 and duration 0.25, a step from 0.7 to 0.8 ends the event without an update.
    // A step that lands exactly on 0.75 does both, the update first.
    if (event.Duration >= 0 && lastTime < end && end <= runningTime)
        event.EndEvent();
    // A jump from 1.0 back to 0.2 resets an event at 0.4.
    if (lastTime >= trigger && runningTime < trigger) {
        event.hasPlayedEvent = false;
        event.ResetEvent();
    }
}

std::optional<float> FXTrack::Progress(float time) const
{
    const FXBase* effect = parentContainer.Get();
    return effect && effect->fxLength > 0 ? std::optional(time / effect->fxLength) : std::nullopt;
}

void FXTrack::SerializeEventsIn(int trackIndex, std::string_view effectId)
{
    lastTime = runningTime = 0;
    eventList.clear();
    if (eventJson.Text().empty())
        return;

    FXManager& manager = FXManager::Instance();
    const std::string key = fmt::format("{}_{}", effectId, trackIndex);
    // Copies leave here without the Initialize call below, so an event class can't count on it for
    // each of its objects.
    if (auto cached = trackIndex == -1 ? std::nullopt : manager.CloneCachedEventList(key, this)) {
        eventList = std::move(*cached);
        return;
    }
    try {
        // If the text can't be read, the assignment never happens and the list stays empty.
        eventList = FXEventClass::ReadList(Json::ParseText(eventJson.Text()));
    } catch (const Json::Error& error) {
        LogError("track {} of {}: {}", trackIndex, effectId, error.what());
    }
    for (const auto& event : eventList) {
        // The track is set first, so that Initialize can already use it.
        event->parentTrack = this;
        event->Initialize();
    }
    manager.CacheEventList(key, eventList);
}

FXTransform& FXTrack::AddPlacement(SceneObject& instance) const
{
    return instance.Add<FXTransform>();
}

bool FXTrack::TracksVisibility() const
{
    return parentContainer && parentContainer.Get()->requiredAutoVisiblity;
}

void FXTrack::SetupAsset(SceneObject* root)
{
    transformInfo.parentObject = FindBone(transformInfo.attachmentBone, root);
    // Needed even without an instance, since each prop that an event spawns gets a copy of transformInfo.
    if (const FXBase* effect = parentContainer.Get())
        transformInfo.timeLength = effect->fxLength;
    SceneObject* instance = prefabInstance.Get();
    if (!instance)
        return;
    // An instance may already have its FXTransform from an earlier use, so one is added only if it
    // is missing.
    FXTransform* placement = instance->Get<FXTransform>();
    if (!placement)
        placement = &AddPlacement(*instance);
    if (TracksVisibility())
        instance->GetOrAdd<FXAutoVisibilityTracker>().SetupRenderer(transformInfo.parentObject.Get());

    // By now the bone and the length are known, so an override can read them, and its changes
    // still reach the placement.
    FinalizeTransformInfo(transformInfo);
    placement->Initialize(transformInfo);
}

void FXTrack::UpdateFromTransformInfo(SceneObject* root, const Parts& parts)
{
    FXTransformInfo& info = transformInfo;
    // Outside the menu, "Arena_Left" is looked up as the arena point "Left". From the menu, the
    // full name is searched as a bone.
    const bool isArenaPoint = !Setup::fromMenu && info.attachmentBone.find("Arena_") != std::string::npos;
    info.parentObject = isArenaPoint ? FXGlobals::FindArenaPoint(boost::erase_all_copy(info.attachmentBone, "Arena_"))
                                     : FindBone(info.attachmentBone, root);
    SceneObject* instance = prefabInstance.Get();
    if (!instance)
        return;
    // If no bone was found, the instance keeps its present parent and still takes the values
    // below.
    if (info.parentObject)
        instance->SetParent(info.parentObject.Get());
    if (parts.position)
        instance->SetPosition(parts.posOffset ? info.position + info.position_offset : info.position);
    if (parts.rotation && info.isWorld)
        instance->SetWorldEulerAngles(info.rotation);
    else if (parts.rotation)
        instance->SetEulerAngles(info.rotation);
    if (parts.scale)
        instance->SetScale(info.scale);
}

void FXTrack::RefreshBoneId(SceneObject* root, std::string bone)
{
    transformInfo.attachmentBone = std::move(bone);
    // The empty braces leave all of Parts at true, so position, offset, rotation and scale are all
    // set again.
    UpdateFromTransformInfo(root, {});
}
