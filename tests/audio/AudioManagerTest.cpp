#include "AudioFixture.h"
#include "audio/IEmitterPool.h"
#include "audio/KrelAudioManager.h"
#include "data/player/SettingsManager.h"
#include "engine/File.h"
#include "foundation/ServiceLocator.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "support/Folders.h"

using Tzor::Trevane::Services::ServiceLocator;

namespace {

// Reuses released emitters, as the effects' pool does.
struct CountingPool : IEmitterPool
{
    CountingPool() { ServiceLocator::Register<IEmitterPool>(*this); }
    ~CountingPool() override { ServiceLocator::Unregister<IEmitterPool>(*this); }

    bool UsesPooling() const override { return true; }
    int GetActiveCount(std::string_view) const override { return inUse; }
    AudioEmitter& GetEmitter(std::string_view key) override
    {
        ++inUse;
        if (free.empty())
            return Engine::World::Instance().Create(std::string(key)).Add<AudioEmitter>();
        Engine::SceneObject* object = free.back();
        free.pop_back();
        return *object->Get<AudioEmitter>();
    }
    void Release(Engine::SceneObject& object) override
    {
        --inUse;
        free.push_back(&object);
    }

    int inUse = 0;
    std::vector<Engine::SceneObject*> free;
};

class AudioManagerTest : public AudioFixture
{
protected:
    static std::vector<Engine::SceneObject*> Emitters() { return AudioManager::InstanceRoot().Children(); }
};

} // namespace

TEST_F(AudioManagerTest, TheBanksHoldEveryKeyThatTheClientPlays)
{
    std::vector<std::string> keys;
    for (const char* id : {"click",
                           "popup",
                           "plop",
                           "progress",
                           "fx_progress_bar_end",
                           "fx_star_1",
                           "fx_star_2",
                           "fx_star_3",
                           "star_fly",
                           "purchase",
                           "card_levelup",
                           "card_upgrade",
                           "card_loadout_dropdown",
                           "cardfly",
                           "panel_woosh",
                           "speech_bubble",
                           "teleport",
                           "toaster_drop",
                           "toaster_reveal",
                           "tournamentloss",
                           "2x_start",
                           "2x_loop",
                           "2x_stop",
                           "3x_start",
                           "3x_loop",
                           "3x_stop"})
        keys.push_back(std::string("UI_") + id);
    for (const char* id : {"intro", "flyin", "fight", "plop", "cardfly", "chestdrop", "stars", "stars_lost",
                           "countdown_end", "win", "lose"})
        keys.push_back(std::string("battle_") + id);
    for (int seconds = 0; seconds <= 10; ++seconds)
        keys.push_back(fmt::format("battle_countdown_{}", seconds));

    audio.LoadAudioBank("UI");
    audio.LoadAudioBank("Battle");
    audio.LoadAudioBank("Missing");
    for (const std::string& key : keys) {
        EXPECT_NE(AudioManager::PlayIdFromAudioBank(key), -1) << key;
        EXPECT_GT(Synth::PeakDecibels(Hear(0.4)), -45) << key;
        audio.StopAllActiveEmitters(false);
        Hear(0.3);
    }

    audio.UnloadAudioBank("Battle");
    EXPECT_EQ(audio.PlayFromAudioBank("battle_win"), -1);
    EXPECT_NE(audio.PlayFromAudioBank("ui_click"), -1);
}

// Sounds of blows and shots aren't checked, since the effects name them themselves.
TEST_F(AudioManagerTest, EveryUnitAndSpellHasItsSounds)
{
    const auto has = [&](std::string_view id, const char* occasion) {
        return library.Exists(
            fmt::format("audio_bundle/Events/General/Characters/AudioEvent_{}_{}.prefab", id, occasion));
    };
    const Json::Value units = Json::ParseText(Engine::ReadFile(SourcePath("content/gamedata/units.json")).value());
    for (const Json::Value& unit : units.at("items").as_array()) {
        const std::string_view id = unit.at("id").as_string();
        const bool hasHealth = unit.as_object().contains("hbs");
        EXPECT_TRUE(has(id, "spawn")) << id;
        EXPECT_TRUE(has(id, hasHealth ? "death" : "hit")) << id;
    }
}

TEST_F(AudioManagerTest, PlaysTheSoundsOfRegisteredUnitsOnly)
{
    audio.PlaySpawnAudio("unit_wasp");
    audio.RegisterSpawnAudio("pf_chr_unit_wasp");
    audio.RegisterDeathAudio("unit_nobody");
    audio.PlayDeathAudio("unit_wasp");
    audio.PlayDeathAudio("unit_nobody");
    EXPECT_TRUE(Emitters().empty());

    assets.PurgeAssets();
    library.ReleaseUnused();
    audio.SetVolume(AudioType::SFX, 0); // spawns are SFX_IMPORTANT, which has its own volume
    audio.PlaySpawnAudio("unit_wasp");
    EXPECT_GT(Synth::PeakDecibels(Hear(0.3)), -30);
    audio.ResetCache();
    Hear(2);
    audio.PlaySpawnAudio("unit_wasp");
    EXPECT_TRUE(Emitters().empty());
}

TEST_F(AudioManagerTest, ThrottlesRepeatsWithoutAPoolAndLimitsThemWithOne)
{
    AudioEvent& event = Event({500}, 1);
    std::string played;
    for (const double wait : {0.0, 0.15, 0.15, 0.3}) {
        clock.Advance(wait);
        played += audio.PlayUI(&event, true, nullptr, true) == -1 ? '-' : '+';
    }
    EXPECT_EQ(played, "+--+");
    Hear(2);

    CountingPool pool;
    for (const auto& [limit, voices] : {std::pair{-1, 4}, {2, 2}, {0, 0}}) {
        event.poolLimit = limit;
        for (int i = 0; i < 6; ++i)
            EXPECT_EQ(audio.PlayUI(&event, true, nullptr, true) != -1, i < voices) << limit;
        Hear(0.1);
        EXPECT_NEAR(StrengthNow(500), voices, 0.2);
        Hear(2);
        EXPECT_EQ(pool.inUse, 0);
    }
}

TEST_F(AudioManagerTest, AReusedEmitterHasNothingOfItsLastSound)
{
    CountingPool pool;
    audio.battleListener = &world.Create("Listener");
    Engine::SceneObject& unit = world.Create("Unit");
    unit.SetPosition({40, 0, 10});
    AudioEvent& event = Event({500}, 0.2);

    const int first = audio.PlayUI(&event, false, &unit, true);
    EXPECT_LT(StrengthNow(500), 0.1); // StrengthNow hears only the left speaker, and the unit is on the right
    Hear(1);
    ASSERT_EQ(pool.free.size(), 1u);

    const int second = audio.PlayUI(&event, false, nullptr, true);
    audio.StopFromId(first);
    EXPECT_FALSE(audio.IsAudioEmitterPlaying(first));
    EXPECT_TRUE(audio.IsAudioEmitterPlaying(second));
    Hear(FRAME_SECONDS);
    EXPECT_NEAR(StrengthNow(500), 1, 0.1);
}

TEST_F(AudioManagerTest, RefusesOnlyEffectsWhileThePlayerHasSwitchedThemOff)
{
    Krel::SettingsManager settings;
    settings.settings.options.sfxVol = 0;
    for (const AudioType type : {AudioType::UI, AudioType::SFX, AudioType::SFX_IMPORTANT, AudioType::MUSIC})
        EXPECT_EQ(audio.PlayUI(&Event({500}, 0.1, type)) == -1,
                  type == AudioType::SFX || type == AudioType::SFX_IMPORTANT);
}

TEST_F(AudioManagerTest, StopsSoundsAndFreesOneEmitterAFrame)
{
    AudioEvent& loop = Event({500}, 1);
    loop.loop = true;
    const int looping = audio.PlayUI(&loop), byId = audio.PlayUI(&Event({600}, 3));
    const int byName = audio.PlayUI(&Event({700}, 3)), destroyed = audio.PlayUI(&Event({800}, 3));
    audio.StopAllActiveEmitters(true);
    Hear(0.1);
    EXPECT_FALSE(audio.IsAudioEmitterPlaying(looping));

    Emitters().back()->Destroy();
    audio.StopFromId(byId);
    audio.StopFromName("Event700");
    Hear(FRAME_SECONDS);
    EXPECT_FALSE(audio.IsAudioEmitterPlaying(byId) || audio.IsAudioEmitterPlaying(destroyed));
    EXPECT_TRUE(audio.IsAudioEmitterPlaying(byName));
    Hear(FRAME_SECONDS);
    EXPECT_TRUE(Emitters().empty());
}

TEST_F(AudioManagerTest, ASlowDeviceLosesNoSounds)
{
    const CountingPool pool;
    AudioEvent& event = Event({500}, 0.05);
    event.poolLimit = 3;
    for (const int rate : {60, 30, 20, 10})
        for (int volley = 0; volley < 5; ++volley) {
            for (int i = 0; i < event.poolLimit; ++i)
                EXPECT_NE(audio.PlayUI(&event, false, nullptr, true), -1) << rate << " frames a second";
            Hear(0.3, 1.0 / rate);
        }
}

TEST_F(AudioManagerTest, CountingNumbersAreEquallyLoudOnDisplaysOfAllSpeeds)
{
    audio.LoadAudioBank("UI");
    std::map<int, float> loudness;
    for (const int rate : {30, 60, 90, 120, 144}) {
        Synth::Samples heard(2);
        for (int frame = 0; frame < 2 * rate; ++frame) {
            AudioManager::PlayTick();
            AudioManager::PlayTick(); // of another number
            if (frame == 0) {
                EXPECT_EQ(Emitters().size(), 2u);
            }
            const Synth::Samples part = Hear(1.0 / rate, 1.0 / rate);
            for (size_t side = 0; side < heard.size(); ++side)
                heard[side].insert(heard[side].end(), part[side].begin(), part[side].end());
        }
        loudness[rate] = Synth::MeanLoudness(heard);
        EXPECT_NEAR(loudness[rate], loudness[30], 1.5) << rate << " frames a second";
        Hear(5);
    }
}

TEST_F(AudioManagerTest, APurchaseMakesItsSound)
{
    world.Create("Sounds").Add<KrelAudioManager>();
    audio.LoadAudioBank("UI");
    Hear(FRAME_SECONDS);
    Tzor::Trevane::GameEventsManager::Instance().BroadcastMessage("PRODUCT_PURCHASE_SUCCESSFUL");
    ASSERT_EQ(Emitters().size(), 1u);
    EXPECT_EQ(Emitters()[0]->name, "AudioEvent_ui_purchase");
}
