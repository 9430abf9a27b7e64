/*
 * Plays sequences and single sounds through their controllers and judges them by what can be heard
 * or by which emitters are running. Time moves on only through Hear, so the checks depend on the
 * order and length of these calls.
 */
#include "extras/audio/AudioControllers.h"

#include "../../audio/AudioFixture.h"
#include "extras/audio/AudioJukeboxSequenced.h"
#include "foundation/events/Messenger.h"

using AudioControllersTest = AudioFixture;

TEST_F(AudioControllersTest, ASequenceMovesOnByDurationOrAtASoundsEnd)
{
    auto& jukebox = world.Create("Sequence").Add<AudioJukeboxSequenced>();
    // The first node leaves after 1 second although its sound lasts 3, the third at the end of its
    // sound. At about 1.5 seconds the tone of 1000 is heard. The last node has used up its half
    // second by 3 seconds, but with nothing after it the sound goes on.
    jukebox.audioJukeboxSequenceNodes = {{&Event({500}, 3), 1}, {}, {&Event({1000}, 1)}, {&Event({1500}, 3), 0.5f}};
    const auto expectAfter = [&](double seconds, std::array<double, 3> strengths, const char* what) {
        Hear(seconds);
        const auto heard = Hear(FRAME_SECONDS);
        for (int i = 0; i < 3; ++i)
            EXPECT_NEAR(Strength(heard[0], 500 * (i + 1)), strengths[i], 0.08) << what << ", tone " << i;
    };
    expectAfter(0.5, {1, 0, 0}, "first");
    expectAfter(1, {0, 1, 0}, "after its duration, past the empty node");
    expectAfter(1.5, {0, 0, 1}, "the last one plays on");
    Tzor::Trevane::Messenger<>::Broadcast(&jukebox.Object(), "Restart");
    expectAfter(0.1, {1, 0, 0}, "restarted");
}

TEST_F(AudioControllersTest, TemplatesMakeTheirSounds)
{
    const Engine::Template widget(Json::ParseText(R"({"components": [
        {"type_name": "UIAudioController", "autoPlay": "audio_bundle/audiobanks/AudioEvent_ui_popup.prefab"},
        {"type_name": "ChestAudioController", "open": "audio_bundle/Events/General/AudioEvent_fx_teleport.prefab"},
        {"type_name": "ActorAudioController", "event": "audio_bundle/Events/General/AudioEvent_fx_hit_wood.prefab"}]})"));
    audio.LoadAudioBank("UI");
    Engine::SceneObject& object = widget.Instantiate();
    Hear(FRAME_SECONDS);
    // Each message must reach exactly one receiver. PlayAudioEvent is sent twice, yet its sound is
    // listed once below.
    for (const char* method : {"Play", "PlayIntroAudio", "PlayOpenAudio", "PlayAudioEvent", "PlayAudioEvent"})
        EXPECT_EQ(object.SendMessage(method), 1) << method;

    std::string playing;
    // Cutting off the 10 letters of "AudioEvent" leaves the part that tells the sounds apart.
    for (const Engine::SceneObject* emitter : AudioManager::InstanceRoot().Children())
        playing += emitter->Get<AudioEmitter>()->GetIsPlaying() ? emitter->name.substr(10) : "";
    EXPECT_EQ(playing, "_fx_hit_wood_ui_popup_fx_teleport");
    object.Destroy();
    EXPECT_EQ(AudioManager::InstanceRoot().Children().size(), 2u);
}
