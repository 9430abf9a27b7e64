/*
 * Passes the game's requests for a screen capture straight to the phone, and turns the phone's
 * state messages into a game event. A capture that starts or stops also sets off a routine that
 * stops music and ambience in one frame and resumes them in the next.
 */
#include "phone/ReplayManager.h"

#include "audio/AudioManager.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/IClientDisplay.h"
#include "foundation/Neighbour.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "phone/Phone.h"
#include "simulation/data/ParseNumber.h"

static const Engine::ComponentClasses<ReplayManager> replayManagerClass;

bool ReplayManager::IsReplaySystemAvailable()
{
    return Phone::Get().IsCaptureSupported();
}

bool ReplayManager::IsCaptureOverlayOpen()
{
    return IsReplaySystemAvailable() && Phone::Get().IsCaptureOverlayOpen();
}

void ReplayManager::StartCaptureIntent()
{
    // An open overlay implies that the system supports captures, so the second branch is left with
    // a closed overlay. Without support, nothing happens at all.
    if (IsCaptureOverlayOpen())
        Tzor::Client::Neighbour<Tzor::Client::IClientDisplay>().ShowAlert(
            {.title = "ID_BUTTON_RECORDING", .message = "ID_BUTTON_RECORDING", .isCritical = false});
    else if (IsReplaySystemAvailable())
        Phone::Get().StartCaptureIntent();
}

void ReplayManager::OnCaptureStateChanged(const std::string& message)
{
    Tzor::Trevane::GameEventsManager::Instance().BroadcastMessage(
        Tzor::Trevane::GameEventsConstants::ANDROID_VIDEO_CAPTURE_OVERLAY_STATE_CHANGED);
    // Text that isn't a number becomes 0, which is no state: "2" restarts the audio, while "4" or
    // "abc" is only broadcast.
    const auto state = static_cast<OVERLAY_STATE>(Tzor::Simulation::ParseNumber<int>(message).value_or(0));
    if (state == OVERLAY_STATE::STARTED || state == OVERLAY_STATE::STOPPED)
        StartRoutine(RestartAudio());
}

void ReplayManager::PreviewDismissed(const std::string&)
{
    if (AudioManager* audio = AudioManager::Existing())
        audio->ToggleMute(false);
}

// The system interrupts the sound when a capture starts or stops.
Engine::Routine ReplayManager::RestartAudio()
{
    co_await Engine::NextFrame();
    if (AudioManager* audio = AudioManager::Existing()) {
        audio->ForceStopMusic();
        audio->ForceStopAmbience();
    }
    co_await Engine::NextFrame();
    // Looked up again, because the manager may have gone during the wait.
    if (AudioManager* audio = AudioManager::Existing()) {
        audio->ForceResumeLastMusicAudio();
        audio->ForceResumeLastAmbienceAudio();
    }
}
