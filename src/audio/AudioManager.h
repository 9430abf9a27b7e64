#pragma once
// The owner of all sound: the player's volumes, the banks, short sounds, the sounds of a battle's units, music and
// ambience. Start-up adds it to the persistent object once the audio bundles are there; until then Existing() is null.
// It has categories and players only if Setup::fromMenu is set. Main thread only. Most callers need only this function,
// which does nothing without a manager:
//
//     AudioManager::PlayIdFromAudioBank("ui_click");
//
// A played sound is known by a handle, which is -1 if it was refused. Missing sounds stay silent.

#include "audio/AudioEvent.h"
#include "engine/scene/Singleton.h"

#include <array>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace Tzor::Client::Model {
struct Options;
}

class AudioCategory;
class AudioEmitter;
class AudioJukebox;

class AudioManager : public Engine::Singleton<AudioManager>
{
public:
    using AudioType = ::AudioType;
    template <class T> using ByName = std::map<std::string, T, std::less<>>;
    using Events = ByName<AudioEventRef>;

    static constexpr int REFUSED = -1;

    // If set, emitters sound from the left or the right, as heard from this object.
    Engine::Handle<Engine::SceneObject> battleListener;

    // With checkTime, a sound is refused within 0.2 s of the last request for it. With pooling, the event's `poolLimit`
    // applies instead.
    int PlayUI(AudioEvent* ev, bool checkTime = false, Engine::SceneObject* panObject = nullptr,
               bool usePoolingIfAvailable = false);
    static int PlayIfPresent(const AudioEventRef& sound); // like PlayUI; does nothing without a manager
    static void PlayEmitter(AudioEmitter* ae);            // for an emitter that a template has placed
    void ClearAudioLastPlayedTime() { lastPlayedAudio.clear(); }

    // Fades the sound out as its event says.
    void StopFromId(int handle);
    void StopFromName(std::string_view name); // stops the first sound whose event has this name
    void StopAllActiveEmitters(bool loopOnly);
    bool IsAudioEmitterPlaying(int handle) const; // may stay true for some frames after the sound's end

    // A key consists of the bank's name, "_" and the entry's id, in upper or lower case: "ui_click".
    int PlayFromAudioBank(std::string_view key);
    static int PlayIdFromAudioBank(std::string_view key);
    // Plays the tick of a number that counts, at each change of its text. A fast display shows more changes than the
    // ear can tell apart, which would become a loud hum, so frames that follow too closely stay silent.
    static void PlayTick(std::string_view key = "ui_progress");
    void LoadAudioBank(std::string_view name);
    void UnloadAudioBank(std::string_view name);
    const Events& AudioBanks() const { return registeredAudioBanks; }

    // Volumes go from 0 to 1.
    float GetVolume(AudioType type) const;
    void SetVolume(AudioType type, float vol);
    void SetVolumes(const Tzor::Client::Model::Options& options); // sets six categories from the player's three volumes
    void ToggleMute(bool mute);
    void ToggleMute(bool mute, AudioType cat);
    void SetDuckMultiplier(AudioType type, float vol, float seconds);
    AudioCategory* Category(AudioType type) const; // null while no mix is loaded

    // The sounds of a battle's units are registered before the battle, and then played by the unit's id, "unit_wasp".
    // Only the Register functions also take the id with "pf_chr_" in front.
    void RegisterSpawnAudio(std::string_view spawnId);
    void RegisterDeathAudio(std::string_view spawnId);
    void RegisterMovementAudio(std::string_view spawnId);
    void PlaySpawnAudio(std::string_view id) { PlayCached(cachedSpawnAudio, id); }
    void PlayDeathAudio(std::string_view id) { PlayCached(cachedDeathAudio, id); }
    void PlayMovementAudio(std::string_view id) { PlayCached(cachedMovementAudio, id); }
    void ResetCache();

    // Ids include the extension: "AudioEvent_menu.prefab", "ambience_nook.ogg". An id that contains "None" means
    // silence. Volumes are in decibels; for music, a volume above 0 keeps the piece's own.
    void PlayMusic(std::string_view id, float volumeoverride);
    void PlayAmbience(std::string_view id, float volumeoverride);
    void PlayCurrentLevelMusic();
    float GetLevelMusicVolume() const;
    AudioEvent* GetMusicAudioEvent() const;
    void EnableLockMusic(bool locked) { lockMusicState = locked; } // locked music is neither changed nor stopped

    // These let the sound fade out. After a forced stop the same piece can start again at once.
    void StopMusic();
    void ForceStopMusic();
    void StopAmbience();
    void ForceStopAmbience();

    void ResumeLastMusicAudio(); // plays at 0 dB; the Force methods below use the last volume
    void ForceResumeLastMusicAudio();
    void ForceResumeLastAmbienceAudio();

    // Plays the event again and again until the scene is left, with at least `frequency` seconds between two starts.
    void SetupRandomAmbience(std::string_view id, float frequency);

    // The parent of emitters that belong to no scene. Made at its first use.
    static Engine::SceneObject& InstanceRoot();

private:
    struct ActiveEmitter
    {
        int handle;
        Engine::Handle<AudioEmitter> emitter;
    };

    void OnCreate() override;
    void OnUpdate() override;
    void Initialize();

    AudioEmitter* TakeEmitter(const AudioEvent& ev, bool checkTime, bool usePoolingIfAvailable);
    bool IsThrottled(const std::string& name);
    void PlayCached(const Events& cache, std::string_view id);
    void StartMusic(const AudioEvent& stream, float volumeoverride);
    void StartAmbience(const std::string& asset, std::shared_ptr<Engine::AudioClip> clip, float volume);

    std::vector<Engine::Handle<AudioCategory>> audioCategories;
    std::array<float, AUDIO_TYPE_COUNT> userVolume{1, 1, 1, 1, 1, 1};

    std::vector<ActiveEmitter> activeEmitters; // oldest first
    ByName<double> lastPlayedAudio;            // when each event was last requested, in real time, by the event's name
    double lastTick = -1;                      // when a number ticked, in game time
    Events registeredAudioBanks;               // keys in lower case
    Events cachedSpawnAudio;
    Events cachedDeathAudio;
    Events cachedMovementAudio;

    Engine::Handle<AudioJukebox> musicPlayer;
    Engine::Handle<AudioJukebox> ambiencePlayer;
    std::string currentMusicId; // the id of the stream that was loaded last
    std::string currentAmbienceId;
    float lastMusicVolume = 0;
    float lastAmbienceVolume = 0;
    bool lockMusicState = false;
};
