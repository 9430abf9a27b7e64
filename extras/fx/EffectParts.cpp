/*
 * Gives the effect components their behaviour and registers their classes. The two animation
 * components drive the ClipPlayer on their own object: one waits for a message, the other starts
 * at once and watches for the end of the clip. The distortion track passes its layers to a mixer
 * in RenderGlobals.
 */
#include "extras/fx/EffectParts.h"

#include "animation/ClipPlayer.h"
#include "engine/scene/ComponentClass.h"
#include "fx/FXGlobals.h"
#include "fx/props/FXPropManager.h"
#include "fx/tracks/ProfileGate.h"
#include "render/RenderGlobals.h"

static const Engine::ComponentClasses<FXAnimationListener, FXEvoListener, FXCustomVisibilityTracker, FXPropAnimation,
                                      FXDistortionTrack>
    effectPartClasses;

void FXAnimationListener::TriggerAnimation(const std::string& clipName)
{
    auto* player = Object().Get<Engine::ClipPlayer>();
    if (!player || FXGlobals::isAuthoring)
        return;
    if (clipName.empty())
        player->Play();
    else
        player->Play(clipName);
}

void FXPropAnimation::OnStart()
{
    if (auto* player = Object().Get<Engine::ClipPlayer>())
        player->Play();
}

void FXPropAnimation::OnUpdate()
{
    const auto* player = Object().Get<Engine::ClipPlayer>();
    // The end of the clip is found by polling, so a clip that keeps playing keeps the prop. While
    // authoring, the prop outlives its clip.
    if (FXGlobals::isAuthoring || !player || player->IsPlaying())
        return;
    if (const auto* prop = Object().Get<FXProp>()) {
        // A prop is removed through its manager, by id. An object without FXProp has no such id
        // and is destroyed directly.
        FXPropManager::Instance().UnRegisterPropById(prop->propId);
    } else {
        Engine::LogError("Not a prop! No FXProp");
        Object().Destroy();
    }
}

void FXDistortionTrack::OnCreate()
{
    FXTrack::OnCreate();
    GateByProfile(*this, &RenderProfile::postfxDistortion);
}

void FXDistortionTrack::Write(RenderGlobals& globals, int channel, const FXValueLayer& layer, float n) const
{
    globals.distortionMixer.SetOverrideChannel(channel, layer.multiplierOverride, layer.contribution.Evaluate(n));
}
