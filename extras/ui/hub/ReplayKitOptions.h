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

    static ReplayKitOptions GetReplayKitOptions(); // reads them the first time
    static void SaveReplayKitOptions(ReplayKitOptions options);

    // These read nothing: they are false until the options have been got or saved.
    static bool EnableCamera();
    static bool EnableMicrophone();

    template <class F> static void Fields(F& f)
    {
        f("CameraEnabled", &ReplayKitOptions::cameraEnabled);
        f("MicrophoneEnabled", &ReplayKitOptions::microphoneEnabled);
    }
};

} // namespace Tzor::Trevane::UI
