/*
 * Loads a sound event as an asset and plays it when the load calls back. StartEvent builds the
 * path and asks for the asset; the callback plays the sound and leaves its handle in the track's
 * currentAudioId, which ClearPrefab uses to stop it. The track holds one handle, so a later sound
 * replaces an earlier one there.
 */
#include "fx/tracks/FXAudioTrack.h"

#include "assets/AssetId.h"
#include "assets/AssetManager.h"
#include "audio/AudioEvent.h"
#include "audio/AudioManager.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/Setup.h"
#include "fx/FXGlobals.h"
#include "fx/effects/FX.h"

using namespace Engine;
using Tzor::AssetManager;

static const ComponentClasses<FXAudioTrack> audioTrackClass;
static const FXEventRegistration<FXPlayAudioEvent, FXAudioTrack> playAudioEventClass;

void FXAudioTrack::ClearPrefab()
{
    FXTrack::ClearPrefab();
    if (!StopAudioOnDestroy || currentAudioId == AudioManager::REFUSED)
        return;
    if (AudioManager* audio = AudioManager::Existing())
        audio->StopFromId(currentAudioId);
    // Forgetting the handle keeps a second ClearPrefab from stopping the same sound again.
    currentAudioId = AudioManager::REFUSED;
}

void FXAudioTrack::Preload()
{
    for (const FXPlayAudioEvent* event : GetEventsFromTrack<FXPlayAudioEvent>())
        AssetManager::Instance().LoadAsset(event->AssetId(), Tzor::AssetStorage::TEMPORARY);
}

std::string FXPlayAudioEvent::AssetId() const
{
    // The mark must not stand at the very start: "menu_ui_open" has it at 4 and goes to "UI",
    // "_ui_open" has it at 0 and goes to "General". The normalised id only picks the folder; the
    // file name takes audioId as it is written.
    const size_t mark = NormalId(audioId).find("_ui_");
    return fmt::format("Audio_Bundle/Events/{}/{}.prefab", mark != std::string::npos && mark > 0 ? "UI" : "General",
                       audioId);
}

void FXPlayAudioEvent::StartEvent()
{
    const FXBase* effect = parentTrack->parentContainer.Get();
    // OneShot holds back a repeat only if the effect's class is exactly FX; effects of other
    // classes play the sound at each start.
    if (!effect || audioId.empty() || FXGlobals::isAuthoring || !Setup::fromMenu || !AssetManager::Existing() ||
        !AudioManager::Existing() || (hasPlayedEvent && OneShot && effect->Class() == typeid(FX)))
        return;

    // The callback may run after the track is gone, so it holds a handle, copies the one setting
    // it needs, and checks the track, its effect and the audio manager anew.
    const auto play = [track = Handle(parentTrack), checkTime = CheckLastPlayed](std::shared_ptr<Asset> asset) {
        const auto source = std::dynamic_pointer_cast<Template>(asset);
        AudioEvent* sound = source ? source->Root().Get<AudioEvent>() : nullptr;
        FXBase* owner = track ? track.Get()->parentContainer.Get() : nullptr;
        if (!sound || !owner || !AudioManager::Existing())
            return;
        SceneObject* entity = owner->targetEntity.Get(); // the sound is heard from here
        const int handle = AudioManager::Instance().PlayUI(sound, checkTime, entity ? entity : &owner->Object(), true);
        if (auto* audioTrack = dynamic_cast<FXAudioTrack*>(track.Get()))
            audioTrack->currentAudioId = handle;
    };
    AssetManager::Instance().LoadAsset(AssetId(), play, Tzor::AssetStorage::TEMPORARY);
}
