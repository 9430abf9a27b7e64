#include "AudioFixture.h"
#include "audio/AudioMixer.h"
#include "engine/Random.h"
#include "foundation/events/Messenger.h"

using Engine::AudioSource;

namespace {

class AudioEmitterTest : public AudioFixture
{
protected:
    std::string Choices(AudioEvent& event, int count)
    {
        std::string choices;
        while (count-- > 0) {
            EXPECT_TRUE(event.PrimeAudioSource(source));
            const auto chosen =
                std::ranges::find(event.audioClips, source.clip, &Engine::AssetRef<Engine::AudioClip>::Shared);
            choices += source.clip ? static_cast<char>('0' + (chosen - event.audioClips.begin())) : '-';
        }
        return choices;
    }

    AudioEmitter& emitter = world.Create("Emitter").Add<AudioEmitter>();
    AudioSource& source = *emitter.Object().Get<AudioSource>();
};

} // namespace

TEST_F(AudioEmitterTest, AnEventChoosesItsClipsByItsMode)
{
    Engine::Random::Seed(1);
    AudioEvent& event = Event({300, 400, 500}, 0.05);
    event.selectMode = AudioEvent::SelectMode::Sequential;
    EXPECT_EQ(Choices(event, 5), "01201");

    for (const auto mode : {AudioEvent::SelectMode::Random, AudioEvent::SelectMode::RandomNoRepeat}) {
        event.selectMode = mode;
        const std::string choices = Choices(event, 100);
        EXPECT_EQ(std::set(choices.begin(), choices.end()).size(), 3u);
        EXPECT_EQ(std::ranges::adjacent_find(choices) != choices.end(), mode == AudioEvent::SelectMode::Random);
    }

    event.chanceToNotPlay = 50;
    EXPECT_NEAR(std::ranges::count(Choices(event, 1000), '-'), 505, 60);
    event.chanceToNotPlay = 99;
    EXPECT_EQ(Choices(event, 300), std::string(300, '-'));
    EXPECT_TRUE(emitter.Play(&event));
    emitter.playMode = AudioEmitter::PlayMode::Stack;
    EXPECT_FALSE(emitter.Play(&event));
    EXPECT_TRUE(emitter.Object().Children().empty());

    event.audioCategory.reset();
    EXPECT_FALSE(event.PrimeAudioSource(source));
}

TEST_F(AudioEmitterTest, AFadeOutGoesOnFromWhereTheFadeInHasGot)
{
    AudioEvent& event = Event({500}, 4);
    event.fadeInTime = 2;
    event.fadeOutTime = 1;
    emitter.Play(&event);
    Hear(1);
    EXPECT_NEAR(StrengthNow(500), 0.5, 0.04);
    emitter.Stop();
    Hear(0.24);
    EXPECT_NEAR(StrengthNow(500), 0.25, 0.04);
    Hear(0.3);
    EXPECT_FALSE(emitter.GetIsPlaying());
}

TEST_F(AudioEmitterTest, IsHeardAtTheProductOfAllVolumesAndCanBeDucked)
{
    AudioEvent& event = Event({500}, 4);
    event.volumeDB = -6;
    audio.SetVolume(AudioType::SFX, 0.8f); // must survive the audio manager's first frame
    emitter.SetPitchST(12);
    emitter.Play(&event);
    Hear(0.1);
    EXPECT_NEAR(StrengthNow(1000), 0.4, 0.02);

    audio.SetDuckMultiplier(AudioType::MUSIC, 0, 0);
    audio.SetDuckMultiplier(AudioType::SFX, -1, 1);
    Hear(0.5);
    EXPECT_NEAR(StrengthNow(1000), 0.2, 0.03);
    audio.SetDuckMultiplier(AudioType::SFX, 1.5f, 0);
    audio.ToggleMute(true);
    Hear(0.1);
    EXPECT_LT(StrengthNow(1000), 0.001);
    audio.ToggleMute(false);
    Hear(0.1);
    EXPECT_NEAR(StrengthNow(1000), 0.4, 0.02);
}

TEST_F(AudioEmitterTest, FurtherSourcesOverlapFollowOrStayAndAreFreed)
{
    emitter.Object().SetPosition({1, 0, 0});
    emitter.playMode = AudioEmitter::PlayMode::Breadcrumb;
    emitter.Play(&Event({500}, 2));
    const Engine::Handle crumb(world.Find("Emitter_AudioEmitter"));
    emitter.playMode = AudioEmitter::PlayMode::Stack;
    emitter.Play(&Event({1000}, 0.5));
    const Engine::Handle stacked(emitter.Object().Children().at(0));

    emitter.Object().SetPosition({5, 0, 0});
    EXPECT_EQ(crumb.Get()->WorldPosition().x, 1);
    EXPECT_EQ(stacked.Get()->WorldPosition().x, 5);
    const auto both = Hear(0.2);
    EXPECT_GT(std::min(Strength(both[0], 500), Strength(both[0], 1000)), 0.9);

    Engine::AudioListener::paused = true;
    Hear(1);
    EXPECT_TRUE(stacked && emitter.GetIsPlaying());
    Engine::AudioListener::paused = false;
    Hear(0.5);
    EXPECT_TRUE(crumb && !stacked);
    emitter.Object().Destroy();
    EXPECT_FALSE(crumb);
}

TEST_F(AudioEmitterTest, PansAgainstTheBattlesListener)
{
    audio.battleListener = &world.Create("Listener");
    audio.battleListener.Get()->SetPosition({0, 30, 0});
    emitter.usePan = true;
    emitter.panObject = &world.Create("Unit");
    for (const auto& [x, pan] : {std::pair{0.f, 0.f}, {4.142f, 0.5f}, {-4.142f, -0.5f}, {40.f, 1.f}}) {
        emitter.panObject.Get()->SetPosition({x, 0, 10});
        emitter.UpdateAudioSources(0);
        EXPECT_NEAR(source.pan, pan, 0.01) << x;
    }
}

TEST_F(AudioEmitterTest, ACategoryFollowsTheMostUrgentActiveMix)
{
    auto& category = world.Create("Category").Add<AudioCategory>();
    category.volumeDB = -6.0206f;
    const auto mix = [&](int priority, float decibels) {
        auto& made = world.Create("Mix").Add<AudioMix>();
        made.audioCategories = {&category};
        made.priority = priority;
        made.volumeDB = decibels;
        made.fadeOutTime = 1;
        return &made;
    };
    const auto expect = [&](double after, double scalar, const char* what) {
        Hear(after);
        EXPECT_NEAR(category.GetVolumeScalar(), scalar / 2, 0.005) << what;
    };

    AudioMix* first = mix(20, -20);
    AudioMix* equal = mix(20, -40);
    expect(0.1, 0.1, "an equal one takes nothing");
    AudioMix* urgent = mix(10, -6.0206f);
    expect(0.1, 0.5, "the lower priority wins");

    Engine::SceneObject* mixer = &AudioMixer::Instance().Object();
    Tzor::Trevane::Messenger<AudioMix*>::Broadcast(mixer, "ActivateAudioMix", urgent);
    Tzor::Trevane::Messenger<AudioMix*, bool>::Broadcast(mixer, "DeactivateAudioMix", urgent, false);
    expect(0.1, 0.5, "activations are counted");
    urgent->Object().Destroy();
    expect(0.5, 0.3, "halfway to the earliest of the others");
    AudioMixer::Instance().ReapplyAudioMix(first);
    expect(0, 0.01, "the equal one has taken over");
    first->Object().Destroy();
    equal->Object().Destroy();
    expect(1.1, 1, "the base counts once");
}
