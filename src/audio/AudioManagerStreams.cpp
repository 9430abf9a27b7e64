// The part of AudioManager that plays music and ambience.

#include "audio/AudioAssets.h"
#include "audio/AudioJukebox.h"
#include "audio/AudioManager.h"
#include "audio/AudioRandomizer.h"
#include "audio/ILevelMusic.h"
#include "data/player/SettingsManager.h"
#include "engine/scene/World.h"
#include "foundation/ServiceLocator.h"

using Engine::Handle;
using Engine::World;
using Tzor::AssetStorage;

namespace {

constexpr const char* MUSIC_OBJECT = "GameMusic";
constexpr const char* RANDOM_AMBIENCE_OBJECT = "AudioAmbience_RandomEmitter";

bool Mentions(std::string_view text, std::string_view part)
{
    return text.find(part) != std::string_view::npos;
}

AudioEvent* CurrentEventOf(const Handle<AudioJukebox>& player)
{
    return player ? player.Get()->CurrentAudioEvent() : nullptr;
}

void StopPlayer(const Handle<AudioJukebox>& player)
{
    if (player)
        player.Get()->StopCurrent();
}

// Clears the name by which NeedsStream knows what is playing, so that the same piece can start again.
void ForgetCurrentId(const Handle<AudioJukebox>& player)
{
    if (const AudioEvent* current = CurrentEventOf(player))
        current->Object().name.clear();
}

// Whether a stream must be loaded for the request. If the id stands for silence, stops the player instead.
bool NeedsStream(const Handle<AudioJukebox>& player, std::string_view id)
{
    const AudioEvent* current = CurrentEventOf(player);
    if (id.empty() || (current && Mentions(current->Object().name, id)))
        return false;
    if (!Mentions(id, "None"))
        return Tzor::AssetManager::Existing();
    StopPlayer(player);
    return false;
}

std::optional<ILevelMusic::Music> MusicOfActiveLevel()
{
    const auto* levels = Tzor::Trevane::Services::ServiceLocator::Get<ILevelMusic>();
    return levels ? levels->MusicOf(World::Instance().scenes.ActiveName()) : std::nullopt;
}

} // namespace

void AudioManager::PlayMusic(std::string_view id, float volumeoverride)
{
    if (lockMusicState || !NeedsStream(musicPlayer, id))
        return;
    const auto arrive = [self = Handle(this), id = std::string(id),
                         volumeoverride](std::shared_ptr<Engine::Asset> asset) {
        if (!self)
            return;
        self.Get()->currentMusicId = id;
        if (const AudioEvent* stream = AudioEventRef(std::dynamic_pointer_cast<Engine::Template>(asset)).Get())
            self.Get()->StartMusic(*stream, volumeoverride);
    };
    Tzor::AssetManager::Instance().LoadStreamingAsset(fmt::format("AudioStream_Bundle/Music/{}", id), arrive);
}

void AudioManager::StartMusic(const AudioEvent& stream, float volumeoverride)
{
    if (!musicPlayer || !stream.GetHasAudioClips())
        return;
    const Engine::SceneObject* present = World::Instance().Find(MUSIC_OBJECT);
    AudioEvent* music = present ? present->Get<AudioEvent>()
                                : InstantiateAudioTemplate<AudioEvent>("Audio_Bundle/Helper/AudioEvent_Music.prefab",
                                                                       AssetStorage::TEMPORARY, MUSIC_OBJECT);
    if (!music)
        return;
    music->Object().keptAcrossScenes = false; // so the next scene makes a new event, to which the jukebox cross-fades
    music->volumeDB = lastMusicVolume = volumeoverride <= 0 ? volumeoverride : stream.volumeDB;
    music->destroyClipsOnDelete = true;
    music->audioClips = {stream.audioClips.front()};
    musicPlayer.Get()->SetAudioEvent(music);
}

void AudioManager::PlayAmbience(std::string_view id, float volumeoverride)
{
    if (!NeedsStream(ambiencePlayer, id))
        return;
    const std::string path = fmt::format("AudioStream_Bundle/Ambience/{}", id);
    const auto arrive = [self = Handle(this), id = std::string(id), path,
                         volumeoverride](std::shared_ptr<Engine::Asset> asset) {
        if (!self)
            return;
        self.Get()->currentAmbienceId = id;
        if (asset)
            self.Get()->StartAmbience(path, std::dynamic_pointer_cast<Engine::AudioClip>(asset), volumeoverride);
    };
    Tzor::AssetManager::Instance().LoadStreamingAsset(path, arrive);
}

void AudioManager::StartAmbience(const std::string& asset, std::shared_ptr<Engine::AudioClip> clip, float volume)
{
    if (!ambiencePlayer)
        return;
    auto* ambience = InstantiateAudioTemplate<AudioEvent>("Audio_Bundle/Helper/AudioEvent_Ambience.prefab",
                                                          AssetStorage::PERMANENT, asset);
    if (!ambience)
        return;
    ambience->volumeDB = lastAmbienceVolume = volume;
    ambience->destroyClipsOnDelete = true;
    ambience->audioClips = {std::move(clip)};
    ambiencePlayer.Get()->SetAudioEvent(ambience);
}

void AudioManager::PlayCurrentLevelMusic()
{
    const Krel::SettingsManager* settings = Krel::SettingsManager::Existing();
    const bool isSwitchedOff = settings && settings->settings.options.musicVol <= 0;
    if (isSwitchedOff && !Mentions(World::Instance().scenes.ActiveName(), "MainMenu"))
        return;
    if (const auto music = MusicOfActiveLevel())
        PlayMusic(music->id, music->volume);
}

float AudioManager::GetLevelMusicVolume() const
{
    const auto music = MusicOfActiveLevel();
    return music ? music->volume : 0;
}

AudioEvent* AudioManager::GetMusicAudioEvent() const
{
    return CurrentEventOf(musicPlayer);
}

void AudioManager::StopMusic()
{
    if (!lockMusicState)
        StopPlayer(musicPlayer);
}

void AudioManager::ForceStopMusic()
{
    StopMusic();
    ForgetCurrentId(musicPlayer);
}

void AudioManager::StopAmbience()
{
    StopPlayer(ambiencePlayer);
}

void AudioManager::ForceStopAmbience()
{
    StopAmbience();
    ForgetCurrentId(ambiencePlayer);
}

void AudioManager::ResumeLastMusicAudio()
{
    PlayMusic(currentMusicId, 0);
}

void AudioManager::ForceResumeLastMusicAudio()
{
    PlayMusic(currentMusicId, lastMusicVolume);
}

void AudioManager::ForceResumeLastAmbienceAudio()
{
    PlayAmbience(currentAmbienceId, lastAmbienceVolume);
}

void AudioManager::SetupRandomAmbience(std::string_view id, float frequency)
{
    if (Mentions(id, "None") || World::Instance().Find(RANDOM_AMBIENCE_OBJECT))
        return;
    const auto prefab = LoadAudioTemplate(fmt::format("audio_bundle/Events/General/{}", id), AssetStorage::TEMPORARY);
    if (!prefab)
        return;
    Engine::SceneObject& object = World::Instance().Create(RANDOM_AMBIENCE_OBJECT);
    object.Add<AudioEmitter>();
    auto& randomizer = object.Add<AudioRandomizer>();
    randomizer.Setup(AudioEventRef(prefab), frequency);
    randomizer.StartTimer();
}
