#pragma once
// Straight motions for objects without a clip: once, in a loop, or there and back. They run on game time. Only
// templates of our other games have them; this game's objects move by clips.

#include "engine/scene/Codecs.h"
#include "engine/scene/Component.h"

namespace Krel {

// The base of ShiftPosition and ShiftScale. On its own it only measures the time.
class ShiftBase : public Engine::Component
{
public:
    bool playOnStart = false;
    float lifetime = 1; // seconds of one pass
    bool destroyAtLifetimeEnd = false;
    bool convertToScreenSpace = false; // for ShiftPosition: converts `delta` from canvas to world units
    bool loop = false;
    bool pingPong = false;

    void Activate();
    void Deactivate(); // ends the current pass; `loop` and `pingPong` may begin the next
    bool IsPlaying() const { return isPlaying; }
    float Progress() const { return progress; }

    template <class F> static void Fields(F& f)
    {
        f("playOnStart", &ShiftBase::playOnStart);
        f("lifetime", &ShiftBase::lifetime);
        f("destroyAtLifetimeEnd", &ShiftBase::destroyAtLifetimeEnd);
        f("convertToScreenSpace", &ShiftBase::convertToScreenSpace);
        f("loop", &ShiftBase::loop);
        f("pingPong", &ShiftBase::pingPong);
        f.Method("Activate", &ShiftBase::Activate);
        f.Method("Deactivate", &ShiftBase::Deactivate);
    }

protected:
    virtual void Init() {} // called once, before the first pass
    virtual void UpdateAction() {}

private:
    void OnStart() override;
    void OnUpdate() override;
    void InitOnce();

    float lifeTimer = 0;
    float progress = 0;
    int playCount = 0;
    bool isInitialized = false;
    bool isPlaying = false;
    bool isReturning = false;
};

class ShiftPosition : public ShiftBase
{
public:
    glm::vec3 delta{0, 0, 0};
    // To be set for objects whose parent isn't at the world's origin, but not together with `convertToScreenSpace`,
    // which moves the object in world space.
    bool useLocalPositionAsStart = false;

    template <class F> static void Fields(F& f)
    {
        ShiftBase::Fields(f);
        f("delta", &ShiftPosition::delta);
        f("useLocalPositionAsStart", &ShiftPosition::useLocalPositionAsStart);
    }

private:
    void Init() override;
    void UpdateAction() override;

    glm::vec3 from{0, 0, 0};
    float screenScale = 1;
};

class ShiftScale : public ShiftBase
{
public:
    glm::vec3 from{1, 1, 1};
    glm::vec3 to{1, 1, 1};

    template <class F> static void Fields(F& f)
    {
        ShiftBase::Fields(f);
        f("from", &ShiftScale::from);
        f("to", &ShiftScale::to);
    }

private:
    void UpdateAction() override;
};

// Reads from the canvas on its object how many canvas units make a world unit, for shifts that convert them.
class ShiftRoot : public Engine::Component
{
public:
    static inline float rootScale = 1;

private:
    void OnStart() override;
};

} // namespace Krel
