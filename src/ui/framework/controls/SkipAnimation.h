#pragma once
// Lets the player hurry a sequence: a tap anywhere makes everything skippable below a SkipAnimationController go on at
// five times its speed. A template puts that one on its root, and a SkippableAnimation beside each clip player whose
// clips end; rows of stars, bars, lists and stats are skippable by themselves.

#include "engine/scene/Component.h"

class ISkippable
{
public:
    static constexpr float SKIP_SPEED = 5;

    virtual ~ISkippable() = default;

    virtual std::string SkipId() const = 0; // for screens that hurry only some; ours hurry all
    virtual bool IsPlaying() const = 0;
    virtual void Skip() = 0;
};

// Beside a clip player. The clip that plays is hurried until it ends.
class SkippableAnimation : public Engine::Component, public ISkippable
{
public:
    std::string SkipId() const override;
    bool IsPlaying() const override;
    void Skip() override;

private:
    void OnUpdate() override;
    void OnDisable() override;
    void EndHurry();

    int hurried = -1; // the entry of the clip player
};

class SkipAnimationController : public Engine::Component
{
public:
    bool skipEnabled = true;

    template <class F> static void Fields(F& f) { f("skipEnabled", &SkipAnimationController::skipEnabled); }

private:
    void OnUpdate() override;
};
