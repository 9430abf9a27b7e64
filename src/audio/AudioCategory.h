#pragma once
// A group of sounds with one volume, which the player and the mixes set, and one multiplier for ducking it. Every frame
// AudioMixer advances the fades of both values, and emitters read them. Times are in seconds.

#include "audio/AudioLerper.h"
#include "engine/scene/Component.h"

class AudioCategory : public Engine::Component
{
public:
    static constexpr float SILENCE = 0.0001f; // the lowest volume that is ever set

    float volumeDB = 0; // the base volume, in decibels; SetVolumeScalar's values are relative to it
    int index = -1;     // the category's AudioType; -1 until AudioManager has set it

    void SetUp(); // sets the base volume, without ducking; further calls do nothing until ShutDown
    void ShutDown() { isSetUp = false; }
    void UpdateLerpers(float dt);

    float GetVolumeScalar();
    void SetVolumeScalar(float scalar, float time = 0);
    float GetDuckMultiplier() const { return duckScalarLerper.GetValue(); }
    void SetDuckMultiplier(float multiplier, float time);

    template <class F> static void Fields(F& f) { f("volume", &AudioCategory::volumeDB); }

private:
    bool isSetUp = false;
    AudioLerper volumeScalarLerper;
    AudioLerper duckScalarLerper{1};
};
