#pragma once
// The audio manager with the game's own bundles, heard through the loopback device.

#include "../sound/Listening.h"
#include "assets/AssetManager.h"
#include "audio/AudioEmitter.h"
#include "audio/AudioManager.h"
#include "foundation/Setup.h"

class AudioFixture : public Listening
{
protected:
    ~AudioFixture() override { Setup::fromMenu = false; }

    // An event with a clip for each pitch.
    AudioEvent& Event(std::vector<double> pitches, double seconds, AudioType category = AudioType::SFX)
    {
        auto& event = world.Create(fmt::format("Event{}", pitches.at(0))).Add<AudioEvent>();
        for (const double hertz : pitches)
            event.audioClips.push_back(Tone(hertz, seconds));
        event.audioCategory = category;
        return event;
    }

    Engine::AssetLibrary library;
    Tzor::AssetManager& assets = AddAssets();
    AudioManager& audio = assets.Object().Add<AudioManager>();

private:
    Tzor::AssetManager& AddAssets()
    {
        Setup::fromMenu = true;
        Engine::SceneObject& setup = world.Create("Setup");
        setup.keptAcrossScenes = true;
        auto& manager = setup.Add<Tzor::AssetManager>();
        EXPECT_TRUE(manager.LoadBundleNow("audio_bundle"));
        return manager;
    }
};
