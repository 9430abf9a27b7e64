#pragma once
// What a recording of the screen includes, as this device remembers it. For platforms that record by themselves; the
// desktop and this game's phones don't.

#include "json/Fields.h"

#include <optional>

namespace Tzor::Trevane::UI {

struct ReplayKitOptions
{
    bool cameraEnabled = false;
    bool microphoneEnabled = false;

    static ReplayKitOptions GetReplayKitOptions(); // reads the stored options at its first call
    static void SaveReplayKitOptions(ReplayKitOptions options);

    // These don't read the stored options: they are false before GetReplayKitOptions or SaveReplayKitOptions is called.
    static bool EnableCamera();
    static bool EnableMicrophone();

    template <class F> static void Fields(F& f)
    {
        f("CameraEnabled", &ReplayKitOptions::cameraEnabled);
        f("MicrophoneEnabled", &ReplayKitOptions::microphoneEnabled);
    }
};

} // namespace Tzor::Trevane::UI
