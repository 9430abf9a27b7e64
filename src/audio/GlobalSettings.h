#pragma once
// The device's own switches, kept in the preferences: all sound off, music off, full screen. Made at first use and kept
// across scenes. Its object answers, on the messenger:
//
//     "ToggleIsAudioMuted", "ToggleIsMusicMuted", "ToggleIsFullScreen", "SetIsFullScreen" (bool)
//     "GetIsAudioMuted", "GetIsMusicMuted", "GetIsFullScreen" (bool&)

#include "engine/scene/Singleton.h"

namespace Tzor::Trevane {

class GlobalSettings : public Engine::Singleton<GlobalSettings>
{
public:
    static Engine::SceneObject& GetGlobalSettingsGameObject();

    void MuteAudio(bool mute);
    void MuteMusic(bool mute);
    void SetFullScreen(); // switches to full screen; no code switches back

private:
    struct Switch
    {
        const char* key; // such as "IsAudioMuted": the preference's key, and the end of the messages' names
        bool isOn = false;

        void Set(bool on);
    };

    void OnCreate() override;

    Switch audioMuted{"IsAudioMuted"};
    Switch musicMuted{"IsMusicMuted"};
    Switch fullScreen{"IsFullScreen"};
};

} // namespace Tzor::Trevane
