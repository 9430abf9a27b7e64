#include "audio/AudioManager.h"

#include "assets/AssetId.h"
#include "audio/AudioAssets.h"
#include "audio/AudioBank.h"
#include "audio/AudioEmitter.h"
#include "audio/AudioJukebox.h"
#include "audio/AudioMixer.h"
#include "audio/IEmitterPool.h"
#include "data/player/SettingsManager.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "foundation/ServiceLocator.h"
#include "foundation/Setup.h"
#include "json/Find.h"

#include <boost/algorithm/string/erase.hpp>

using Engine::NormalId;
using Engine::SceneObject;
using Engine::World;
using Tzor::AssetStorage;
using Tzor::Trevane::Services::ServiceLocator;

namespace {

const Engine::ComponentClasses<AudioManager, AudioBank> audioManagerClasses;

constexpr double THROTTLE_SECONDS = 0.2;
constexpr int DEFAULT_POOL_LIMIT = 4;

std::string BankAsset(std::string_view name)
{
    return fmt::format("audio_bundle/audiobanks/audiobank_{}.prefab", name);
}

bool IsSwitchedOff(const AudioEvent& ev)
{
    const Krel::SettingsManager* settings = Krel::SettingsManager::Existing();
    const bool isEffect = ev.audioCategory == AudioType::SFX || ev.audioCategory == AudioType::SFX_IMPORTANT;
    return isEffect && settings && settings->settings.options.sfxVol <= 0;
}

// Adds the unit's sound to the cache, and returns the sound if it is new there.
AudioEvent* CacheUnitSound(AudioManager::Events& cache, std::string_view spawnId, std::string_view occasion)
{
    std::string id = boost::erase_all_copy(std::string(spawnId), "pf_chr_");
    if (id == "unit_grimreaper")
        id = "unit_reaper";
    if (cache.contains(id))
        return nullptr;
    if (id == "unit_spider")
        id = "unit_giantspider";

    const auto prefab =
        LoadAudioTemplate(fmt::format("audio_bundle/Events/General/Characters/AudioEvent_{}_{}.prefab", id, occasion),
                          AssetStorage::TEMPORARY);
    return prefab ? (cache[id] = AudioEventRef(prefab)).Get() : nullptr;
}

} // namespace

SceneObject& AudioManager::InstanceRoot()
{
    static Engine::Handle<SceneObject> root;
    if (!root) {
        root = &World::Instance().Create("AudioInstances");
        root.Get()->keptAcrossScenes = true;
    }
    return *root.Get();
}

void AudioManager::OnCreate()
{
    InstanceRoot();
    if (Setup::fromMenu)
        Initialize();
}

void AudioManager::Initialize()
{
    constexpr auto PERMANENT = AssetStorage::PERMANENT;
    if (auto* mix = InstantiateAudioTemplate<AudioMix>("audio_bundle/audio_mix.prefab", PERMANENT, "Audio_Mix")) {
        audioCategories = mix->audioCategories;
        for (int i = 0; i < std::ssize(audioCategories); ++i)
            if (AudioCategory* category = audioCategories[i].Get())
                category->index = i;

        // If the mix became active only in its OnStart, it would undo volumes that are set earlier in the same frame.
        if (std::exchange(mix->activateAtStart, false))
            AudioMixer::Instance().ActivateAudioMix(mix, true);
    }
    ambiencePlayer = InstantiateAudioTemplate<AudioJukebox>("audio_bundle/audio_ambientplayer.prefab", PERMANENT,
                                                            "Audio_AmbientPlayer");
    musicPlayer =
        InstantiateAudioTemplate<AudioJukebox>("audio_bundle/audio_musicplayer.prefab", PERMANENT, "Audio_MusicPlayer");
}

// Frees one emitter a frame, which spreads the work when many sounds end together. Those that wait still count towards
// their sound's pool limit, so a frame longer than a 25th of a second frees more: else slow devices would lose sounds.
void AudioManager::OnUpdate()
{
    std::erase_if(activeEmitters, [](const ActiveEmitter& active) { return !active.emitter; });
    for (int most = 1 + static_cast<int>(25 * Engine::Clock::Instance().RealFrameTime()); most > 0; --most) {
        const auto finished = std::ranges::find_if(
            activeEmitters, [](const ActiveEmitter& active) { return !active.emitter.Get()->GetIsPlaying(); });
        if (finished == activeEmitters.end())
            return;

        const AudioEmitter& emitter = *finished->emitter.Get();
        activeEmitters.erase(finished);
        if (auto* pool = ServiceLocator::Get<IEmitterPool>(); pool && emitter.usePooling)
            pool->Release(emitter.Object());
        else
            emitter.Object().Destroy();
    }
}

int AudioManager::PlayUI(AudioEvent* ev, bool checkTime, SceneObject* panObject, bool usePoolingIfAvailable)
{
    if (!ev || IsSwitchedOff(*ev))
        return REFUSED;
    AudioEmitter* emitter = TakeEmitter(*ev, checkTime, usePoolingIfAvailable);
    if (!emitter)
        return REFUSED;
    emitter->usePan = panObject != nullptr;
    emitter->panObject = panObject;
    emitter->Play(ev);
    static int lastHandle = 0; // not the object's id: a pooled emitter plays one sound after the other
    activeEmitters.push_back({++lastHandle, emitter});
    return lastHandle;
}

AudioEmitter* AudioManager::TakeEmitter(const AudioEvent& ev, bool checkTime, bool usePoolingIfAvailable)
{
    const std::string& name = ev.Object().name;
    if (auto* pool = ServiceLocator::Get<IEmitterPool>(); usePoolingIfAvailable && pool && pool->UsesPooling()) {
        if (pool->GetActiveCount(name) >= (ev.poolLimit == -1 ? DEFAULT_POOL_LIMIT : ev.poolLimit))
            return nullptr;
        AudioEmitter& emitter = pool->GetEmitter(name);
        emitter.usePooling = true;
        return &emitter;
    }
    if (checkTime && IsThrottled(name))
        return nullptr;
    return &World::Instance().Create(name, &InstanceRoot()).Add<AudioEmitter>();
}

// A refused request counts too, so only the first of a steady stream of requests is heard.
bool AudioManager::IsThrottled(const std::string& name)
{
    const double now = Engine::Clock::Instance().RealTime();
    const auto [last, isFirst] = lastPlayedAudio.try_emplace(name, now);
    return !isFirst && now - std::exchange(last->second, now) < THROTTLE_SECONDS;
}

int AudioManager::PlayIfPresent(const AudioEventRef& sound)
{
    return Existing() ? Instance().PlayUI(sound.Get()) : REFUSED;
}

void AudioManager::PlayEmitter(AudioEmitter* ae)
{
    if (ae)
        ae->SelectAndPlayAudioClip();
}

void AudioManager::StopFromId(int handle)
{
    const auto found = std::ranges::find(activeEmitters, handle, &ActiveEmitter::handle);
    if (found != activeEmitters.end() && found->emitter)
        found->emitter.Get()->Stop();
}

void AudioManager::StopFromName(std::string_view name)
{
    for (const ActiveEmitter& active : activeEmitters)
        if (AudioEmitter* emitter = active.emitter.Get(); emitter && emitter->Object().name == name)
            return emitter->Stop();
}

void AudioManager::StopAllActiveEmitters(bool loopOnly)
{
    for (const ActiveEmitter& active : activeEmitters)
        if (AudioEmitter* emitter = active.emitter.Get())
            emitter->Stop(loopOnly);
}

bool AudioManager::IsAudioEmitterPlaying(int handle) const
{
    return std::ranges::count(activeEmitters, handle, &ActiveEmitter::handle) > 0;
}

int AudioManager::PlayFromAudioBank(std::string_view key)
{
    const auto* found = Json::FindValue(registeredAudioBanks, NormalId(key));
    return found ? PlayUI(found->Get()) : REFUSED;
}

int AudioManager::PlayIdFromAudioBank(std::string_view key)
{
    return Existing() ? Instance().PlayFromAudioBank(key) : REFUSED;
}

void AudioManager::PlayTick(std::string_view key)
{
    constexpr double SHORTEST_PAUSE = 0.025;                 // seconds
    const double now = Engine::Clock::Instance().GameTime(); // the same for all numbers that change in this frame
    if (!Existing() || (now != Instance().lastTick && now - Instance().lastTick < SHORTEST_PAUSE))
        return;
    Instance().lastTick = now;
    Instance().PlayFromAudioBank(key);
}

void AudioManager::LoadAudioBank(std::string_view name)
{
    const auto prefab = LoadAudioTemplate(BankAsset(name), AssetStorage::PERMANENT);
    if (const AudioBank* bank = prefab ? prefab->Root().Get<AudioBank>() : nullptr)
        for (const AudioBank::AudioBankInfo& entry : bank->audiobankList)
            registeredAudioBanks.try_emplace(NormalId(fmt::format("{}_{}", name, entry.id)), entry.audioEvent);
}

void AudioManager::UnloadAudioBank(std::string_view name)
{
    const std::string mark = NormalId(name) + '_'; // keys of other banks that contain it are removed, too
    std::erase_if(registeredAudioBanks, [&](const auto& entry) { return entry.first.find(mark) != std::string::npos; });
    if (Tzor::AssetManager* assets = Tzor::AssetManager::Existing())
        assets->UnloadAsset(BankAsset(name));
}

AudioCategory* AudioManager::Category(AudioType type) const
{
    const auto index = static_cast<size_t>(type);
    return index < audioCategories.size() ? audioCategories[index].Get() : nullptr;
}

float AudioManager::GetVolume(AudioType type) const
{
    return userVolume.at(static_cast<size_t>(type));
}

void AudioManager::SetVolume(AudioType type, float vol)
{
    userVolume.at(static_cast<size_t>(type)) = vol;
    ToggleMute(false, type);
}

void AudioManager::SetVolumes(const Tzor::Client::Model::Options& options)
{
    SetVolume(AudioType::MUSIC, options.musicVol);
    for (const AudioType type : {AudioType::UI, AudioType::SFX, AudioType::SFX_IMPORTANT})
        SetVolume(type, options.sfxVol);
    for (const AudioType type : {AudioType::AMBIENCE, AudioType::AMBIENCEFX})
        SetVolume(type, options.ambienceVol);
}

void AudioManager::ToggleMute(bool mute)
{
    for (int type = 0; type < AUDIO_TYPE_COUNT; ++type)
        ToggleMute(mute, static_cast<AudioType>(type));
}

void AudioManager::ToggleMute(bool mute, AudioType cat)
{
    if (AudioCategory* category = Category(cat))
        category->SetVolumeScalar(mute ? 0 : GetVolume(cat));
}

void AudioManager::SetDuckMultiplier(AudioType type, float vol, float seconds)
{
    if (AudioCategory* category = Category(type))
        category->SetDuckMultiplier(vol, seconds);
}

void AudioManager::RegisterSpawnAudio(std::string_view spawnId)
{
    if (AudioEvent* ev = CacheUnitSound(cachedSpawnAudio, spawnId, "spawn"))
        ev->audioCategory = AudioType::SFX_IMPORTANT;
}

void AudioManager::RegisterDeathAudio(std::string_view spawnId)
{
    CacheUnitSound(cachedDeathAudio, spawnId, "death");
}

void AudioManager::RegisterMovementAudio(std::string_view spawnId)
{
    CacheUnitSound(cachedMovementAudio, spawnId, "movement");
}

void AudioManager::PlayCached(const Events& cache, std::string_view id)
{
    if (const auto found = cache.find(id); found != cache.end())
        PlayUI(found->second.Get(), true, nullptr, true);
}

void AudioManager::ResetCache()
{
    cachedSpawnAudio.clear();
    cachedDeathAudio.clear();
    cachedMovementAudio.clear();
}
