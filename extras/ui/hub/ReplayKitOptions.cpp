#include "extras/ui/hub/ReplayKitOptions.h"

#include "engine/device/Preferences.h"
#include "json/Json.h"

namespace Tzor::Trevane::UI {

namespace {

constexpr char RECORDING_OPTIONS_KEY[] = "USER_PREF_REPLAY_KIT_OPTIONS_KEY";

std::optional<ReplayKitOptions> recordingOptions;

} // namespace

ReplayKitOptions ReplayKitOptions::GetReplayKitOptions()
{
    if (!recordingOptions) {
        try {
            recordingOptions =
                Json::Parse<ReplayKitOptions>(Engine::Preferences::Instance().GetString(RECORDING_OPTIONS_KEY, "{}"));
        } catch (const Json::Error&) {
            recordingOptions.emplace();
        }
    }
    return *recordingOptions;
}

void ReplayKitOptions::SaveReplayKitOptions(ReplayKitOptions options)
{
    recordingOptions = options;
    Engine::Preferences::Instance().SetString(RECORDING_OPTIONS_KEY, Json::WriteText(options));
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
