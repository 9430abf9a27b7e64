#pragma once
// Tracks that move the battle's camera. Without a camera rig they do nothing.

#include "fx/effects/FXTrack.h"

class SuperCamController;
class SuperCamSequence;

// Plays a camera sequence as soon as its effect is loaded. If the track names no sequence, the sequence is called like
// the effect: "s_ec_blast_pvp" for "ec_blast", "s_move_strike_pvp" for the move "m_strike".
class FXCameraModifierTrack final : public FXPlainTrack
{
public:
    enum class CamCategories
    {
        PVE,
        PVP,
        PVP_OPP,
        NONE,
    };

    static inline CamCategories OverrideMode = CamCategories::NONE; // NONE counts as PVP

    std::string PVPSequenceID;
    std::string PVESequenceID;
    std::string PVPOppSequenceID;

    // In a preview the camera looks at these objects.
    std::vector<Engine::Handle<Engine::SceneObject>> testPlayerTargets;
    std::vector<Engine::Handle<Engine::SceneObject>> testOpponentTargets;

    void Initialize() override;
    void Reset() override;
    void UpdateTrack(float time) override;

    static CamCategories GetCurrentCategory();
    static std::string_view GetCategorySuffix(CamCategories category);
    std::string GetCurrentSequenceID(CamCategories category) const;
    std::string GetDefaultSequenceID(CamCategories category) const;
    static SuperCamSequence* LoadSequence(const std::string& name); // null if the sequence doesn't exist
    SuperCamSequence* Sequence() const;

    template <class F> static void Fields(F& f)
    {
        FXTrack::Fields(f);
        f("PVPSequenceID", &FXCameraModifierTrack::PVPSequenceID);
        f("PVESequenceID", &FXCameraModifierTrack::PVESequenceID);
        f("PVPOppSequenceID", &FXCameraModifierTrack::PVPOppSequenceID);
    }

private:
    Engine::Handle<SuperCamSequence> currentSequence;
    Engine::Handle<SuperCamController> controller;
};

class FXCameraShakeTrack final : public FXPlainTrack
{
};

// Shakes the camera. The fields are the arguments of Shake::ApplyShake.
class FXShakeCameraEvent final : public FXEvent
{
public:
    float totalShakes = 0;
    float decay = 0.9f;
    float shakeSpeed = 10;
    glm::vec3 amplitude{1, 1, 0};

    void StartEvent() override;

    template <class F> static void Fields(F& f)
    {
        FXEvent::Fields(f);
        f("totalShakes", &FXShakeCameraEvent::totalShakes);
        f("decay", &FXShakeCameraEvent::decay);
        f("shakeSpeed", &FXShakeCameraEvent::shakeSpeed);
        f("amplitude", &FXShakeCameraEvent::amplitude);
    }
};
