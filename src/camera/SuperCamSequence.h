#pragma once
// An authored camera shot: a duration, and curves over it. Each sequence is a template of its own, whose name begins
// with "s_". SuperCamManager plays it by that name.

#include "camera/curves/CurveGroup.h"
#include "engine/scene/Component.h"

class SuperCamSequence : public Engine::Component
{
public:
    Engine::Handle<SuperCamSequence> prevSequence;  // the sequence before this one; only used by previews
    Engine::Handle<SuperCamSequence> blendSequence; // follows this one if SuperCamManager has no idle sequence
    bool looping = false;
    bool holdOnFinish = false;
    bool blendWhenInterrupted = true;    // whether the sequence that replaces this one blends from the last pose
    bool overrideInterruptBlend = false; // whether this one starts with a cut, whatever it replaces
    CurveGroups curveGroups;

    float Duration() const { return std::max(duration, 0.01f); } // seconds
    void SetDuration(float seconds) { duration = seconds; }

    // The curve's value at this share (0 to 1) of the sequence's duration or, if given, of `overDuration`. 0 if the
    // group is missing.
    glm::vec3 Evaluate(CameraCurve curve, float normal) const { return Evaluate(curve, normal, Duration()); }
    glm::vec3 Evaluate(CameraCurve curve, float normal, float overDuration) const;

    CurveGroup& Group(CameraCurve curve);
    CurveGroup& LookUp(std::string_view id, int splineCount); // adds an empty group if there is none
    CurveGroup* GetById(std::string_view id);                 // the first group with this id; null if there is none

    void Init(); // replaces all groups by empty ones

    // Removes groups with an unknown id or the wrong number of splines, and adds missing ones. OnCreate calls it.
    void ValidateCurveGroups();
    static bool ValidateGroup(std::string_view id, int splineCount);
    static std::string GetFriendlyName(std::string_view id); // the id in words, for editors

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
