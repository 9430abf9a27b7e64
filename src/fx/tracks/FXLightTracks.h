#pragma once
// Tracks for a point light and for a lens flare. Each is inactive on devices whose profile doesn't allow it.

#include "animation/Gradient.h"
#include "fx/effects/FXTrack.h"

// Shows a point light. Its template has a PointLightController, which is dark until an event switches it on.
class FXDynamicLightTrack final : public FXTrack
{
public:
    void Initialize() override;
    void Reset() override;
    void Stop() override;

private:
    void OnCreate() override;
};

class FXDynamicLightEvent final : public FXEvent
{
public:
    bool lightEnabled = true;

    void StartEvent() override;
    void UpdateEvent(float time) override;

    template <class F> static void Fields(F& f)
    {
        FXEvent::Fields(f);
        f("lightEnabled", &FXDynamicLightEvent::lightEnabled);
    }
};

// Shows a lens flare. Its template has a LensFlare, which an event enables. The curves run from 0 to 1 over the
// effect's length.
class FXFlareTrack final : public FXTrack
{
public:
    Engine::Curve scaleContribution;
    Engine::Curve brightnessContribution;
    Engine::Gradient tintGradient;

    void Initialize() override;
    void Reset() override;
    void UpdateTrack(float time) override;
    void Stop() override;
    void ClearPrefab() override;

    template <class F> static void Fields(F& f)
    {
        FXTrack::Fields(f);
        f("scaleContribution", &FXFlareTrack::scaleContribution);
        f("brightnessContribution", &FXFlareTrack::brightnessContribution);
        f("tintGradient", &FXFlareTrack::tintGradient);
    }

private:
    void OnCreate() override;
};

class FXEnableFlareEvent final : public FXEvent
{
public:
    bool flareEnabled = true;

    void StartEvent() override;
    void ResetEvent() override;

    template <class F> static void Fields(F& f)
    {
        FXEvent::Fields(f);
        f("flareEnabled", &FXEnableFlareEvent::flareEnabled);
    }
};
