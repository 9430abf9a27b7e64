#pragma once
// Tracks that change the look of the whole scene while their effect plays, through the mixers of RenderGlobals. Each
// has the layers `base`, `additive` and `anotherAdditive`, which write the channels MOVE, HIT and AILMENT; only `base`
// is on unless the template says otherwise:
//
//     +FXVignetteTrack: {base: {multiplierOverride: 60, contribution: {0: 0, 0.3: 1, 1: 0}}}
//
// Curves run over the effect's length, from 0 to 1. A channel keeps what was written last, so a track writes the ends
// of its curves when it is stopped or its effect ends, however early: contributions should end at 0.

#include "animation/Gradient.h"
#include "fx/effects/FXTrack.h"

#include <array>

class RenderGlobals;

struct FXOverrideLayer
{
    bool active = false;
    Engine::Curve contribution; // 0 leaves the scene as it is, 1 shows the override alone

    template <class F> static void Fields(F& f)
    {
        f("active", &FXOverrideLayer::active);
        f("contribution", &FXOverrideLayer::contribution);
    }
};

struct FXLightingLayer : FXOverrideLayer
{
    Engine::Gradient colorOverride; // middle grey leaves the lighting as it is
    Engine::Curve multiplierOverride = Engine::Curve::Constant(1);

    template <class F> static void Fields(F& f)
    {
        FXOverrideLayer::Fields(f);
        f("colorOverride", &FXLightingLayer::colorOverride);
        f("multiplierOverride", &FXLightingLayer::multiplierOverride);
    }
};

struct FXValueLayer : FXOverrideLayer
{
    float multiplierOverride = 100;

    template <class F> static void Fields(F& f)
    {
        FXOverrideLayer::Fields(f);
        f("multiplierOverride", &FXValueLayer::multiplierOverride);
    }
};

struct FXVignetteLayer : FXValueLayer
{
    float contrastOverride = 0;
    float contrastROverride = 0.5f;
    float contrastGOverride = 0.5f;
    float contrastBOverride = 0.5f;
    Engine::Curve contrastContribution;

    template <class F> static void Fields(F& f)
    {
        FXValueLayer::Fields(f);
        f("contrastOverride", &FXVignetteLayer::contrastOverride);
        f("contrastROverride", &FXVignetteLayer::contrastROverride);
        f("contrastGOverride", &FXVignetteLayer::contrastGOverride);
        f("contrastBOverride", &FXVignetteLayer::contrastBOverride);
        f("contrastContribution", &FXVignetteLayer::contrastContribution);
    }
};

// The base of the tracks below. It decides when a track writes its layers.
class FXOverrideTrack : public FXPlainTrack
{
public:
    void Begin() override { isStopped = false; }
    void UpdateTrack(float time) override;
    void Stop() override;
    void ClearPrefab() override;

private:
    virtual void WriteLayers(RenderGlobals& globals, float n) const = 0;
    void WriteEnd();

    bool hasWritten = false;
    bool isStopped = false;
};

template <class Layer, int LayerCount = 3> class FXLayeredTrack : public FXOverrideTrack
{
public:
    Layer base, additive, anotherAdditive;

    FXLayeredTrack() { base.active = true; }

    template <class F> static void Fields(F& f)
    {
        FXTrack::Fields(f);
        f("base", &FXLayeredTrack::base);
        f("additive", &FXLayeredTrack::additive);
        if constexpr (LayerCount > 2)
            f("anotherAdditive", &FXLayeredTrack::anotherAdditive);
    }

private:
    virtual void Write(RenderGlobals& globals, int channel, const Layer& layer, float n) const = 0;

    void WriteLayers(RenderGlobals& globals, float n) const final
    {
        const std::array layers{&base, &additive, &anotherAdditive};
        for (int channel = 0; channel < LayerCount; channel++)
            if (layers[channel]->active)
                Write(globals, channel, *layers[channel], n);
    }
};

class FXEnvironmentLightingTrack final : public FXLayeredTrack<FXLightingLayer>
{
    bool UpdatesWhileIdle() const override { return true; }
    void Write(RenderGlobals& globals, int channel, const FXLightingLayer& layer, float n) const override;
};

class FXUILightingTrack final : public FXLayeredTrack<FXLightingLayer>
{
    void Write(RenderGlobals& globals, int channel, const FXLightingLayer& layer, float n) const override;
};

// FXBloomTrack and FXVignetteTrack don't run on devices whose profile lacks their post effect.
class FXBloomTrack final : public FXLayeredTrack<FXValueLayer>
{
    void OnCreate() override;
    void Write(RenderGlobals& globals, int channel, const FXValueLayer& layer, float n) const override;
};

class FXVignetteTrack final : public FXLayeredTrack<FXVignetteLayer>
{
    void OnCreate() override;
    void Write(RenderGlobals& globals, int channel, const FXVignetteLayer& layer, float n) const override;
};
