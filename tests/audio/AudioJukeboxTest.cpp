#include "audio/AudioJukebox.h"

#include "AudioFixture.h"
#include "audio/AudioRandomizer.h"
#include "audio/GlobalSettings.h"
#include "audio/ILevelMusic.h"
#include "data/player/SettingsManager.h"
#include "foundation/ServiceLocator.h"
#include "foundation/events/Messenger.h"

using Tzor::Trevane::GlobalSettings;
using Tzor::Trevane::Messenger;

namespace {

// Streams are tones here, named by their pitch.
class AudioJukeboxTest : public AudioFixture
{
protected:
    AudioJukeboxTest()
    {
        for (const int hertz : {500, 1000, 1500}) {
            auto piece = std::make_shared<Engine::Template>(
                Json::ParseText(R"({"components": [{"type_name": "AudioEvent", "category": "MUSIC", "volume": -6}]})"));
            piece->Root().Get<AudioEvent>()->audioClips = {Tone(hertz, 1)};
            assets.RegisterAsset(Tzor::AssetStorage::PERMANENT, piece,
                                 fmt::format("audiostream_bundle/music/m{}", hertz));
            assets.RegisterAsset(Tzor::AssetStorage::PERMANENT, Tone(hertz, 1),
                                 fmt::format("audiostream_bundle/ambience/a{}", hertz));
        }
    }

    void ExpectAfter(double seconds, std::array<double, 3> strengths, const char* what)
    {
        Hear(seconds);
        const auto heard = Hear(FRAME_SECONDS);
        for (int i = 0; i < 3; ++i)
            EXPECT_NEAR(Strength(heard[0], 500 * (i + 1)), strengths[i], 0.08) << what << ", tone " << i;
    }
};

} // namespace

TEST_F(AudioJukeboxTest, MusicBeginsAndChangesAtOnceAndFadesOut)
{
    audio.PlayMusic("m500", 0);
    ExpectAfter(0.2, {1, 0, 0}, "from its first beat on");
    ExpectAfter(2, {1, 0, 0}, "looping");
    audio.PlayMusic("m1000", 1);
    ExpectAfter(0.2, {0, 0.5, 0}, "the next piece, at its own volume");

    audio.EnableLockMusic(true);
    audio.PlayMusic("m500", 0);
    audio.StopMusic();
    ExpectAfter(1.2, {0, 0.5, 0}, "locked");
    audio.EnableLockMusic(false);
    audio.PlayMusic("None", 0);
    ExpectAfter(0.5, {0, 0.25, 0}, "fading out");
    ExpectAfter(0.6, {0, 0, 0}, "stopped");
    EXPECT_FALSE(world.Find("GameMusic"));

    audio.ForceResumeLastMusicAudio();
    ExpectAfter(1.2, {0, 0.5, 0}, "resumed as it was");
    audio.ResumeLastMusicAudio();
    ExpectAfter(0.2, {0, 1, 0}, "resumed at 0 dB");
}

TEST_F(AudioJukeboxTest, APieceFadesInEachTimeItBegins)
{
    auto& jukebox = world.Create("Jukebox").Add<AudioJukebox>();
    AudioEvent& piece = Event({500}, 9);
    for (const char* time : {"first", "second"}) {
        jukebox.SetAudioEvent(&piece);
        ExpectAfter(0.5, {0.5, 0, 0}, time);
        ExpectAfter(1, {1, 0, 0}, time);
    }
}

TEST_F(AudioJukeboxTest, MusicOutlastsItsSceneAndFadesOutUnderTheNextOnes)
{
    audio.PlayMusic("m500", 0);
    Hear(1.2);
    world.LeaveScene();
    audio.SetVolume(AudioType::MUSIC, 0.8f);
    ExpectAfter(0.1, {0.8, 0, 0}, "still following the player's volume");
    audio.PlayMusic("m1000", 0);
    ExpectAfter(0.5, {0.4, 0.8, 0}, "halfway");
    ExpectAfter(0.7, {0, 0.8, 0}, "changed");
}

TEST_F(AudioJukeboxTest, AmbienceCrossFadesAndDropsItsStreams)
{
    audio.PlayAmbience("a500", 1);
    Hear(2.2);
    audio.PlayAmbience("a500", -40);
    ExpectAfter(0.2, {1, 0, 0}, "the same id changes nothing");
    audio.PlayAmbience("a1000", 0);
    ExpectAfter(1, {0.5, 0.5, 0}, "halfway");
    audio.PlayAmbience("a1500", -6);
    ExpectAfter(2.2, {0, 0, 0.5}, "a third one in the middle of the fade");
    for (const char* id : {"AudioStream_Bundle/Ambience/a500", "AudioStream_Bundle/Ambience/a1000"})
        EXPECT_FALSE(assets.GetLoadedAsset(id)) << id;

    audio.ForceStopAmbience();
    audio.ForceResumeLastAmbienceAudio();
    ExpectAfter(2.2, {0, 0, 0.5}, "after a forced stop");
}

TEST_F(AudioJukeboxTest, TheDevicesSwitchesMuteMusicOrAllAndAreRemembered)
{
    audio.PlayMusic("m500", 0);
    audio.PlayAmbience("a1000", 0);
    Messenger<>::Broadcast(&GlobalSettings::GetGlobalSettingsGameObject(), "ToggleIsMusicMuted");
    ExpectAfter(2.2, {0, 1, 0}, "music off");
    Messenger<>::Broadcast(&GlobalSettings::GetGlobalSettingsGameObject(), "ToggleIsAudioMuted");
    ExpectAfter(0.1, {0, 0, 0}, "all off");

    GlobalSettings::Instance().Object().Destroy();
    Messenger<>::Broadcast(&GlobalSettings::GetGlobalSettingsGameObject(), "ToggleIsAudioMuted");
    world.Create("Late").Add<AudioJukebox>().SetAudioEvent(&Event({1500}, 3));
    ExpectAfter(1.2, {0, 1, 0}, "music still off, also for a new jukebox");
}

TEST_F(AudioJukeboxTest, PlaysTheLevelsMusicUnlessThePlayerHasSwitchedItOff)
{
    struct Levels : ILevelMusic
    {
        std::optional<Music> MusicOf(std::string_view level) const override
        {
            return Music{level == "arena" ? "m500" : "m1000", -6};
        }
    } levels;
    Tzor::Trevane::Services::ServiceLocator::Register<ILevelMusic>(levels);
    Krel::SettingsManager settings;
    const auto enter = [&](const char* scene, float musicVolume) {
        world.scenes.Open(Engine::Template(Json::ParseText("{}")), scene, Engine::SceneMode::REPLACE);
        settings.settings.options.musicVol = musicVolume;
        audio.PlayCurrentLevelMusic();
    };
    enter("arena", 0);
    ExpectAfter(1.3, {0, 0, 0}, "off");
    enter("MainMenu", 0);
    ExpectAfter(1.3, {0, 0.5, 0}, "the menu's plays, so that the slider can bring it back");
    enter("arena", 1);
    ExpectAfter(1.3, {0.5, 0, 0}, "on");
    Tzor::Trevane::Services::ServiceLocator::Unregister<ILevelMusic>(levels);
}

TEST_F(AudioJukeboxTest, RandomAmbienceStartsByItsIntervalOrAtTheLastOnesEnd)
{
    for (const auto& [length, starts] : {std::pair{0.4, 4}, {1.5, 3}}) {
        Engine::SceneObject& object = world.Create("Random");
        auto& emitter = object.Add<AudioEmitter>();
        object.Add<AudioRandomizer>().Setup(&Event({500}, length), 1);
        object.Get<AudioRandomizer>()->StartTimer();
        int started = 0;
        for (int frame = 0; frame < 225; ++frame) {
            const bool wasPlaying = emitter.GetIsPlaying();
            Hear(FRAME_SECONDS);
            started += !wasPlaying && emitter.GetIsPlaying();
        }
        EXPECT_EQ(started, starts) << length;
        object.Destroy();
    }

    audio.SetupRandomAmbience("AudioEvent_ambient_owl.prefab", 0.5f);
    EXPECT_GT(Synth::PeakDecibels(Hear(12)), -45);
    world.LeaveScene();
    EXPECT_FALSE(world.Find("AudioAmbience_RandomEmitter"));
}

TEST_F(AudioJukeboxTest, StreamsTheGamesOwnMusicAndAmbience)
{
    for (const char* piece : {"menu", "menu_findmatch", "battle", "60_seconds", "30_seconds", "sudden_death"}) {
        audio.PlayMusic(fmt::format("AudioEvent_{}.prefab", piece), 1);
        Hear(1);
        EXPECT_NEAR(Synth::MeanLoudness(Hear(3)), -22.5, 5) << piece;
        audio.StopMusic();
        Hear(1.1);
    }
    audio.PlayAmbience("ambience_nook.ogg", 0);
    Hear(2);
    EXPECT_NEAR(Synth::MeanLoudness(Hear(3)), -33, 4);
}
