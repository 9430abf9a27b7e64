#pragma once
// Plays sound events of the audio bundle by their names. A name with "_ui_" after its first letter is looked for among
// the sounds of screens, any other among the general ones.

#include "fx/effects/FXTrack.h"

class FXAudioTrack final : public FXPlainTrack
{
public:
    bool StopAudioOnDestroy = false; // whether the last sound is stopped when the effect ends
    int currentAudioId = -1;

    void ClearPrefab() override;
    void Preload() override;

    template <class F> static void Fields(F& f)
    {
        FXTrack::Fields(f);
        f("StopAudioOnDestroy", &FXAudioTrack::StopAudioOnDestroy);
    }
};

class FXPlayAudioEvent final : public FXEvent
{
public:
    std::string audioId;
    bool OneShot = true;          // an FX plays the sound at most once in each loop
    bool CheckLastPlayed = false; // whether the sound is skipped if it was played shortly before

    std::string AssetId() const;
    void StartEvent() override;

    template <class F> static void Fields(F& f)
    {
        FXEvent::Fields(f);
        f("audioId", &FXPlayAudioEvent::audioId);
        f("OneShot", &FXPlayAudioEvent::OneShot);
        f("CheckLastPlayed", &FXPlayAudioEvent::CheckLastPlayed);
    }
};
