#pragma once
// Lets the player hurry a sequence: a tap anywhere calls Skip on every ISkippable that is playing below a
// SkipAnimationController. Most then go on at five times their speed; a bar jumps to its end. A template has the
// controller on its root, and a SkippableAnimation on the object of each clip player whose clips end. Rows of stars,
// bars and stats need none, since they are skippable themselves.

#include "engine/scene/Component.h"

class ISkippable
{
public:
    static constexpr float SKIP_SPEED = 5;

    virtual ~ISkippable() = default;

    virtual bool IsPlaying() const = 0;
    virtual void Skip() = 0;
};

// Speeds up the current clip of its object's clip player until the clip ends.
class SkippableAnimation : public Engine::Component, public ISkippable
{
public:
    bool IsPlaying() const override;
    void Skip() override;

private:
    void OnUpdate() override;
    void OnDisable() override;
    void EndHurry();

    int hurried = -1; // the index of the clip that is sped up; -1 for none
};

class SkipAnimationController : public Engine::Component
{
public:
    bool skipEnabled = true;

    template <class F> static void Fields(F& f) { f("skipEnabled", &SkipAnimationController::skipEnabled); }

private:
    void OnUpdate() override;
};
