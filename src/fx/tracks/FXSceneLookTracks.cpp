/*
 * Turns an effect's progress into values for the mixers of lighting, bloom and vignette, which
 * other effects may use too. FXOverrideTrack decides when to write and remembers whether it has,
 * while the tracks derived from it choose the mixer and evaluate a layer at n. Updates write until
 * Stop, which blocks further writing until Begin or ClearPrefab lifts the block.
 */
#include "fx/tracks/FXSceneLookTracks.h"

#include "engine/scene/ComponentClass.h"
#include "fx/tracks/ProfileGate.h"
#include "render/RenderGlobals.h"

namespace {

const Engine::ComponentClasses<FXEnvironmentLightingTrack, FXUILightingTrack, FXBloomTrack, FXVignetteTrack>
    overrideTrackClasses;

void WriteLight(VertexLightMixer& mixer, int channel, const FXLightingLayer& layer, float n)
{
    mixer.SetOverrideChannel(channel, layer.colorOverride.Evaluate(n), layer.multiplierOverride.Evaluate(n),
                             layer.contribution.Evaluate(n));
}

void WriteValue(PostEffectsMixer& mixer, int channel, const FXValueLayer& layer, float n)
{
    // Unlike in WriteLight, the override is a fixed number, and only its contribution follows a
    // curve.
    mixer.SetOverrideChannel(channel, layer.multiplierOverride, layer.contribution.Evaluate(n));
}

} // namespace

void FXOverrideTrack::UpdateTrack(float time)
{
    FXTrack::UpdateTrack(time);
    RenderGlobals* globals = RenderGlobals::Existing();
    const auto progress = Progress(time);
    // An update that wrote after Stop would replace the end values and set hasWritten again.
    if (!isActive || isStopped || !globals || !progress)
        return;
    WriteLayers(*globals, Engine::Clamp01(*progress));
    hasWritten = true;
}

void FXOverrideTrack::Stop()
{
    WriteEnd();
    isStopped = true;
}

void FXOverrideTrack::ClearPrefab()
{
    WriteEnd();
    isStopped = false;
}

// Leaves the curves' end values in the channel, once. A track that hasn't written to the channel leaves it alone, since
// another effect may be using it.
void FXOverrideTrack::WriteEnd()
{
    // The flag is cleared even if there are no globals. When ClearPrefab follows Stop, it finds
    // false and writes nothing, so a channel that another effect has taken over since then isn't
    // disturbed.
    if (RenderGlobals* globals = RenderGlobals::Existing(); std::exchange(hasWritten, false) && globals)
        WriteLayers(*globals, 1);
}

void FXEnvironmentLightingTrack::Write(RenderGlobals& globals, int channel, const FXLightingLayer& layer, float n) const
{
    WriteLight(globals.globalVertexLightMixer, channel, layer, n);
}

void FXUILightingTrack::Write(RenderGlobals& globals, int channel, const FXLightingLayer& layer, float n) const
{
    WriteLight(globals.uiVertexLightMixer, channel, layer, n);
}

void FXBloomTrack::OnCreate()
{
    FXTrack::OnCreate();
    // This sets isActive, which UpdateTrack checks. A track that is gated off writes nothing, so
    // WriteEnd has nothing to end.
    GateByProfile(*this, &RenderProfile::postfxBloom);
}

void FXBloomTrack::Write(RenderGlobals& globals, int channel, const FXValueLayer& layer, float n) const
{
    WriteValue(globals.bloomMixer, channel, layer, n);
}

void FXVignetteTrack::OnCreate()
{
    FXTrack::OnCreate();
    GateByProfile(*this, &RenderProfile::postfxVignette);
}

void FXVignetteTrack::Write(RenderGlobals& globals, int channel, const FXVignetteLayer& layer, float n) const
{
    WriteValue(globals.vignetteMixer, channel, layer, n);
    // One curve mixes all four contrast values, separately from the contribution of the vignette
    // itself.
    const float mix = layer.contrastContribution.Evaluate(n);
    globals.vignetteContrastMixer.SetOverrideChannel(channel, layer.contrastOverride, mix);
    globals.vignetteContrastRMixer.SetOverrideChannel(channel, layer.contrastROverride, mix);
    globals.vignetteContrastGMixer.SetOverrideChannel(channel, layer.contrastGOverride, mix);
    globals.vignetteContrastBMixer.SetOverrideChannel(channel, layer.contrastBOverride, mix);
}
