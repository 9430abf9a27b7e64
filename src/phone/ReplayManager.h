#pragma once
// The phone's screen capture, which no desktop has; nothing to do with the replays of matches. Start-up adds it for the
// whole run. The system records by itself, in an overlay of its own; the game can only open the overlay and hear of its
// state.

#include "engine/scene/Component.h"

#include <string>

class ReplayManager : public Engine::Component
{
public:
    enum class OVERLAY_STATE
    {
        SHOWN = 1,
        STARTED,
        STOPPED,
        DISMISSED,
    };

    static bool IsReplaySystemAvailable();
    static bool IsCaptureOverlayOpen();
    static void StartCaptureIntent(); // opens the overlay, or tells the player that it is already open

    // Messages from the phone. A capture's state is an OVERLAY_STATE as a decimal number.
    void OnCaptureStateChanged(const std::string& message);
    void PreviewDismissed(const std::string& result);

    template <class F> static void Fields(F& f)
    {
        f.Method("OnCaptureStateChanged", &ReplayManager::OnCaptureStateChanged);
        f.Method("PreviewDismissed", &ReplayManager::PreviewDismissed);
    }

private:
    static Engine::Routine RestartAudio();
};
