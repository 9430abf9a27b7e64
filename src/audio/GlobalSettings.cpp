#include "audio/GlobalSettings.h"

#include "audio/AudioCategory.h"
#include "engine/device/Preferences.h"
#include "engine/device/Screen.h"
#include "engine/scene/World.h"
#include "foundation/events/Messenger.h"
#include "sound/AudioListener.h"

namespace Tzor::Trevane {

Engine::SceneObject& GlobalSettings::GetGlobalSettingsGameObject()
{
    if (!Existing()) {
        Engine::SceneObject& object = Engine::World::Instance().Create("GlobalSettings");
        object.keptAcrossScenes = true;
        object.Add<GlobalSettings>();
    }
    return Instance().Object();
}

void GlobalSettings::OnCreate()
{
    for (Switch* stored : {&audioMuted, &musicMuted, &fullScreen}) {
        stored->isOn = Engine::Preferences::Instance().GetInt(stored->key) == 1;
        Messenger<bool&>::AddListener(Object(), std::string("Get") + stored->key,
                                      {this, [stored](bool& answer) { answer = stored->isOn; }});
    }
    Messenger<>::AddListener(Object(), "ToggleIsAudioMuted", {this, [this] { MuteAudio(!audioMuted.isOn); }});
    Messenger<>::AddListener(Object(), "ToggleIsMusicMuted", {this, [this] { MuteMusic(!musicMuted.isOn); }});
    Messenger<>::AddListener(Object(), "ToggleIsFullScreen", {this, &GlobalSettings::SetFullScreen});
    Messenger<bool>::AddListener(Object(), "SetIsFullScreen", {this, [this](bool) { SetFullScreen(); }});

    MuteAudio(audioMuted.isOn);
    MuteMusic(musicMuted.isOn);
}

void GlobalSettings::MuteAudio(bool mute)
{
    Engine::AudioListener::volume = mute ? AudioCategory::SILENCE : 1;
    audioMuted.Set(mute);
}

void GlobalSettings::MuteMusic(bool mute)
{
    Messenger<bool, bool>::BroadcastToAllListeners("MuteAudioJukebox", mute, true);
    musicMuted.Set(mute);
}

void GlobalSettings::SetFullScreen()
{
    if (!std::exchange(Engine::Screen::fullScreen, true))
        Engine::Screen::SetResolution(glm::ivec2(0));
    fullScreen.Set(true);
}

void GlobalSettings::Switch::Set(bool on)
{
    if (std::exchange(isOn, on) != on)
        Engine::Preferences::Instance().SetInt(key, on);
}

} // namespace Tzor::Trevane
