#pragma once
// An authored camera shot: a duration and curves over it. Each is a template of its own in the folder of sequences,
// named "s_...", which SuperCamManager plays by name.

#include "camera/curves/CurveGroup.h"
#include "engine/scene/Component.h"

class SuperCamSequence : public Engine::Component
{
public:
    Engine::Handle<SuperCamSequence> prevSequence;  // the shot before it, in previews only
    Engine::Handle<SuperCamSequence> blendSequence; // the shot after it, if no idle sequence is set
    bool looping = false;
    bool holdOnFinish = false;
    bool blendWhenInterrupted = true;    // the sequence that replaces this one blends from its last pose
    bool overrideInterruptBlend = false; // this one cuts, whatever it replaces
    CurveGroups curveGroups;

    float Duration() const { return std::max(duration, 0.01f); } // seconds
    void SetDuration(float seconds) { duration = seconds; }

    // At a share of the sequence's own duration, or of the given one. A group that is missing gives 0.
    glm::vec3 Evaluate(CameraCurve curve, float normal) const { return Evaluate(curve, normal, Duration()); }
    glm::vec3 Evaluate(CameraCurve curve, float normal, float overDuration) const;

    CurveGroup& Group(CameraCurve curve);
    CurveGroup& LookUp(std::string_view id, int splineCount); // adds an empty one if there is none
    CurveGroup* GetById(std::string_view id);                 // the first, or null

    void Init(); // all groups, and all empty

    // Drops groups of an unknown id or the wrong size, and adds those that are missing. Runs at creation.
    void ValidateCurveGroups();
    static bool ValidateGroup(std::string_view id, int splineCount);
    static std::string GetFriendlyName(std::string_view id); // for editors

    template <class F> static void Fields(F& f)
    {
        f("prevSequence", &SuperCamSequence::prevSequence);
        f("blendSequence", &SuperCamSequence::blendSequence);
        f("duration", &SuperCamSequence::duration);
        f("looping", &SuperCamSequence::looping);
        f("curves", &SuperCamSequence::curveGroups);
        f("holdOnFinish", &SuperCamSequence::holdOnFinish);
        f("blendWhenInterrupted", &SuperCamSequence::blendWhenInterrupted);
        f("overrideInterruptBlend", &SuperCamSequence::overrideInterruptBlend);
    }

private:
    void OnCreate() override { ValidateCurveGroups(); }

    float duration = 1;
};
