/*
 * Keeps one copy of the recording options in memory in front of the device's store. The first read
 * fills it, a save replaces both, and the two questions about camera and microphone look at the
 * copy alone.
 */
#include "extras/ui/hub/ReplayKitOptions.h"

#include "foundation/storage/StoredRecord.h"

namespace Tzor::Trevane::UI {

namespace {

constexpr char RECORDING_OPTIONS_KEY[] = "USER_PREF_REPLAY_KIT_OPTIONS_KEY";

std::optional<ReplayKitOptions> recordingOptions;

} // namespace

ReplayKitOptions ReplayKitOptions::GetReplayKitOptions()
{
    // Later calls return the copy, so a change that reaches the store by another way isn't seen.
    if (!recordingOptions)
        recordingOptions = ReadStored<ReplayKitOptions>(RECORDING_OPTIONS_KEY);
    return *recordingOptions;
}

void ReplayKitOptions::SaveReplayKitOptions(ReplayKitOptions options)
{
    recordingOptions = options;
    WriteStored(RECORDING_OPTIONS_KEY, options);
}

bool ReplayKitOptions::EnableCamera()
{
    return recordingOptions && recordingOptions->cameraEnabled;
}

bool ReplayKitOptions::EnableMicrophone()
{
    return recordingOptions && recordingOptions->microphoneEnabled;
}

} // namespace Tzor::Trevane::UI
