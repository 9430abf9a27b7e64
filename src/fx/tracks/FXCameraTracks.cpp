/*
 * Chooses, loads and runs camera sequences for effects, and shakes the camera on an event.
 * Initialize turns the current category into a sequence id and loads it. When Setup::fromMenu is
 * set, SuperCamManager then plays the sequence by itself; otherwise UpdateTrack moves the camera
 * by hand from the effect's time. Shaking is separate and shares no state with the sequences.
 */
#include "fx/tracks/FXCameraTracks.h"

#include "camera/Shake.h"
#include "camera/SuperCamController.h"
#include "camera/SuperCamLoader.h"
#include "camera/SuperCamManager.h"
#include "camera/SuperCamSequence.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"
#include "foundation/Setup.h"
#include "fx/FXGlobals.h"
#include "fx/effects/AttackEffect.h"

#include <boost/algorithm/string/replace.hpp>

using namespace Engine;

namespace {

const ComponentClasses<FXCameraModifierTrack, FXCameraShakeTrack> cameraTrackClasses;
const FXEventRegistration<FXShakeCameraEvent, FXCameraShakeTrack> shakeEventClass;

// In the running game only the object of the main camera is asked for a Shake. In a preview or
// while authoring there may be no such camera, so the scene's roots are searched in order and the
// first Shake found is taken.
Shake* FindShaker()
{
    if (Setup::fromMenu && !FXGlobals::isAuthoring) {
        const SuperCamController* rig =
            SuperCamManager::Existing() ? SuperCamManager::Instance().MainCamera() : nullptr;
        return rig ? rig->Object().Get<Shake>() : nullptr;
    }
    for (const SceneObject* root : World::Instance().Roots())
        if (auto* shaker = root->GetBelow<Shake>())
            return shaker;
    return nullptr;
}

} // namespace

FXCameraModifierTrack::CamCategories FXCameraModifierTrack::GetCurrentCategory()
{
    return OverrideMode == CamCategories::NONE ? CamCategories::PVP : OverrideMode;
}

std::string_view FXCameraModifierTrack::GetCategorySuffix(CamCategories category)
{
    return category == CamCategories::PVP ? "_pvp" : category == CamCategories::PVP_OPP ? "_pvpopp" : "";
}

// An opponent's sequence that is unnamed or doesn't exist gives way to the PVP one. With
// PVPOppSequenceID "a" missing and PVPSequenceID "b", PVP_OPP yields "b"; with both ids empty it
// yields the default name. Only the opponent's id is tested for existence, so the other results
// may still fail to load.
std::string FXCameraModifierTrack::GetCurrentSequenceID(CamCategories category) const
{
    using enum CamCategories;
    if (category == PVE && !PVESequenceID.empty())
        return PVESequenceID;
    if (category == PVP_OPP && !PVPOppSequenceID.empty() && SuperCamUtility::SequenceExists(PVPOppSequenceID))
        return PVPOppSequenceID;
    if ((category == PVP || category == PVP_OPP) && !PVPSequenceID.empty())
        return PVPSequenceID;
    return GetDefaultSequenceID(category);
}

std::string FXCameraModifierTrack::GetDefaultSequenceID(CamCategories category) const
{
    const FXBase* effect = parentContainer.Get();
    // Without a parent effect the name of the track's own object is used.
    const std::string& name = (effect ? effect->Object() : Object()).name;
    std::string id = dynamic_cast<const Move*>(effect) ? boost::replace_all_copy(name, "m_", "s_move_")
                                                       : boost::replace_all_copy(name, "ec_", "s_ec_");
    // PVE adds nothing, so "ec_blast" becomes "s_ec_blast" there and "s_ec_blast_pvpopp" for
    // PVP_OPP.
    return id += GetCategorySuffix(category);
}

SuperCamSequence* FXCameraModifierTrack::LoadSequence(const std::string& name)
{
    SceneObject* container = SuperCamUtility::GetSequenceContainer();
    SuperCamSequence* sequence = SuperCamUtility::LoadAndCreateSequence(name, container);
    if (!sequence || Setup::fromMenu)
        return sequence;

    // In a preview no other sequence is running, so this one blends from and into the idle sequence.
    const auto idleName = GetCurrentCategory() == CamCategories::PVE ? SuperCamManager::DEFAULT_IDLE_SEQUENCE
                                                                     : SuperCamManager::PVP_IDLE_SEQUENCE;
    if (SuperCamSequence* idle = SuperCamUtility::LoadAndCreateSequence(idleName, container))
        sequence->prevSequence = sequence->blendSequence = idle;
    return sequence;
}

SuperCamSequence* FXCameraModifierTrack::Sequence() const
{
    return currentSequence.Get();
}

void FXCameraModifierTrack::Initialize()
{
    controller = SuperCamUtility::FindCamera();
    if (!controller)
        return;
    currentSequence = LoadSequence(GetCurrentSequenceID(GetCurrentCategory()));
    // Outside the game the sequence is only loaded here; UpdateTrack shows it.
    if (!Setup::fromMenu || !currentSequence)
        return;
    // The running sequence is stopped first, so that the effect's own takes over at once.
    SuperCamManager::StopSequence();
    SuperCamManager::PlaySequence(currentSequence.Get());
}

void FXCameraModifierTrack::UpdateTrack(float time)
{
    FXTrack::UpdateTrack(time);
    if (Setup::fromMenu || !currentSequence || !controller)
        return;
    SuperCamManager::StopSequence();
    // UpdateCamera takes the share of the sequence that has passed, not a time: at time 1 of a
    // sequence that lasts 4 it gets 0.25. The share isn't clamped here, so it exceeds 1 once the
    // effect outlasts the sequence.
    if (const SuperCamSequence* sequence = currentSequence.Get())
        controller.Get()->UpdateCamera(time / sequence->Duration(), sequence, testPlayerTargets, testOpponentTargets);
}

void FXCameraModifierTrack::Reset()
{
    FXTrack::Reset();
    // Puts the camera back to the start of the sequence.
    if (currentSequence && controller)
        controller.Get()->UpdateCamera(0, currentSequence.Get());
}

void FXShakeCameraEvent::StartEvent()
{
    if (Shake* shaker = FindShaker())
        shaker->ApplyShake(totalShakes, decay, shakeSpeed, amplitude);
}
