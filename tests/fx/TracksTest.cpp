#include "EffectWorld.h"

#include "audio/AudioManager.h"
#include "camera/Shake.h"
#include "camera/SuperCamManager.h"
#include "engine/device/Preferences.h"
#include "fx/tracks/FXAnimationTrack.h"
#include "fx/tracks/FXAudioTrack.h"
#include "fx/tracks/FXCameraTracks.h"
#include "graphics/cameras/MeshRenderer.h"
#include "particles/LensFlare.h"
#include "particles/ParticleSystem.h"
#include "particles/TrailRenderer.h"
#include "render/RenderGlobals.h"
#include "render/materials/MaterialOverrideMixer.h"
#include "render/profiles/RenderProfileManager.h"

using namespace Engine;

namespace {

struct Tracks : EffectWorld
{
    RenderGlobals& globals = world.Create("globals").Add<RenderGlobals>();
    FXManager& manager = FXManager::Instance();

    ~Tracks() override { RenderProfileManager::particleDetail = ParticleDetail::IGNORE; }

    SceneObject& Make(const std::string& name, std::string_view components, std::string_view children = "")
    {
        Define(name, components, children);
        return AssetRef<Template>(name).Get()->Instantiate();
    }
};

TEST_F(Tracks, OverridesAndSlowMotionEndWithTheEffectHoweverItEnds)
{
    DefineEffect("ec_gloom", 1, R"(
        {"type_name": "FXVignetteTrack", "base": {"multiplierOverride": 80, "contribution": [[0, 1], [0.99, 1], [1, 0]]}},
        {"type_name": "FXEnvironmentLightingTrack", "additive": {"active": true, "contribution": [[0, 1], [0.99, 1], [1, 0]]}},
        {"type_name": "FXTimeTrack", "timeScale": 0.5})");
    manager.RegisterPooledFX("ec_gloom");
    clock.timeScale.Set("replay", 2);
    const std::function<void(FX&)> endings[] = {
        [&](FX&) { Frames(12); },
        [&](FX& effect) { effect.Stop(); },
        [&](FX& effect) { effect.Object().Destroy(); },
    };
    for (const auto& end : endings) {
        FX& effect = Play("ec_gloom");
        Frames(2);
        EXPECT_EQ(globals.vignetteMixer.Evaluate(20), 80);
        EXPECT_EQ(globals.vignetteContrastMixer.Evaluate(7), 7);
        EXPECT_EQ(globals.globalVertexLightMixer.Evaluate({}, 0).r, 0.5f);
        EXPECT_EQ(clock.timeScale.Value(), 1);

        end(effect);
        EXPECT_EQ(globals.vignetteMixer.Evaluate(20), 20);
        EXPECT_EQ(globals.globalVertexLightMixer.Evaluate({}, 0).r, 0);
        EXPECT_EQ(clock.timeScale.Value(), 2);
        Frames(1);
    }
}

TEST_F(Tracks, TheProfileSwitchesOffWhatADeviceCannotAfford)
{
    DefineEffect("ec_rich", 1,
                 R"({"type_name": "FXBloomTrack", "base": {"contribution": 1}}, {"type_name": "FXVignetteTrack"},
                                  {"type_name": "FXFlareTrack"}, {"type_name": "FXTrailTrack"})");
    RenderProfile& profile = world.Create("profiles").Add<RenderProfileManager>().activeProfile.emplace();
    profile.postfxBloom = profile.fxFlare = false;
    profile.postfxVignette = true;
    profile.fxTrails = "VeryLowest";
    FX& effect = Play("ec_rich");
    effect.UpdateState(0.1f);
    std::vector<bool> active;
    effect.ForEachTrack([&](const FXTrack& track) { active.push_back(track.isActive); });
    EXPECT_EQ(active, (std::vector{false, true, false, false}));
    EXPECT_EQ(globals.bloomMixer.Evaluate(3), 3);
}

TEST_F(Tracks, TheScaleTrackOnlyEnlarges)
{
    const std::vector<std::tuple<float, float, float>> cases{{3, 0.5f, 1.5f}, {3, 2.5f, 3}, {0.5f, 1, 1}};
    for (const auto& [scale, weight, expected] : cases) {
        const std::string id = fmt::format("ec_grow_{}", expected * 10);
        DefineEffect(
            id, 2,
            fmt::format(R"({{"type_name": "FXScaleTrack", "scale": {}, "contributionOverTimeMultiplier": {}}})", scale,
                        weight));
        const FX& effect = Play(id);
        Frames(1);
        EXPECT_EQ(effect.Object().Scale(), glm::vec3(expected));
    }
}

TEST_F(Tracks, LightsFlaresAndTrailsAreOnFromTheirEventToTheEnd)
{
    Define("lamp", R"({"type_name": "CharacterPointLightController"})");
    Define("glare", R"({"type_name": "LensFlare"})");
    Define("ribbon", R"({"type_name": "TrailRenderer", "emit": false})");
    DefineEffect("ec_shine", 1, R"(
        {"type_name": "FXDynamicLightTrack", "prefab": "lamp", "events": [{"eventId": "FXDynamicLightEvent", "trigger": 0.15}]},
        {"type_name": "FXFlareTrack", "prefab": "glare", "brightnessContribution": [[0, 0], [1, 1]], "events": [{"eventId": "FXEnableFlareEvent", "trigger": 0.15}]},
        {"type_name": "FXTrailTrack", "prefab": "ribbon", "events": [{"eventId": "FXTrailEvent", "trigger": 0.15, "emit": true, "lifeTime": 2}]})");
    FX& effect = Play("ec_shine");
    const auto& light = *world.Find("lamp")->Get<PointLightController>();
    const auto& flare = *world.Find("glare_ec_shine")->Get<LensFlare>();
    const auto& trail = *world.Find("ribbon")->Get<TrailRenderer>();
    const auto shining = [&] {
        return std::vector{light.IsEnabled() && light.currentIntensity > 0, flare.IsEnabled(), trail.emit};
    };

    Frames(2);
    EXPECT_EQ(shining(), std::vector(3, false));
    Frames(3);
    EXPECT_EQ(shining(), std::vector(3, true));
    EXPECT_NEAR(flare.globalTint.a, 0.4f, 0.001f);
    EXPECT_EQ(trail.lifetime, 2);
    effect.Stop();
    EXPECT_EQ(shining(), std::vector(3, false));
}

TEST_F(Tracks, AMaterialTrackDyesAllButParticlesUntilItEnds)
{
    auto& body = unit.Add<MeshRenderer>();
    body.SetMaterial(Material::Create("Tzor/Character/Character Ultimate"));
    SceneObject& smoke = Make("smoke", R"({"type_name": "ParticleSystem"}, {"type_name": "ParticleRenderer"})");
    smoke.SetParent(&unit);
    DefineEffect("ec_red", 0.5f,
                 R"({"type_name": "FXMaterialTrack", "propertyList": {"_Tint": "#ff0000"}, "overrideMix": 0.5})");
    Play("ec_red");
    Frames(2);
    EXPECT_EQ(body.properties.GetColor("_Tint"), (Color{1, 0.5f, 0.5f, 1}));
    EXPECT_EQ(smoke.Get<MaterialOverrideMixer>(), nullptr);
    Frames(6);
    EXPECT_FALSE(body.properties.Has("_Tint"));
}

TEST_F(Tracks, AFigureIsPaintedForItsTeamAndPlaysItsClipOnce)
{
    Define("ghost", R"({"type_name": "ClipPlayer", "clip": {"Body.position.y": [[0, 0], [0.5, 5]]}})",
           R"({"name": "Body", "components": [{"type_name": "MeshRenderer"}]})");
    DefineEffect("ec_haunt", 2, R"({"type_name": "FXAnimationTrack", "prefab": "ghost", "destroyOnAnimFinish": true,
                                    "events": [{"eventId": "FXPlayAnimationEvent"}]})");
    FX& effect = *manager.LoadFX("ec_haunt", unit, Tzor::AssetStorage::TEMPORARY, false, 1);
    const auto& track = *effect.Object().Get<FXAnimationTrack>();
    effect.Play();
    Frames(3);
    EXPECT_TRUE(track.IsPlaying());
    EXPECT_NEAR(world.Find("ghost/Body")->Position().y, 2.5f, 0.6f);
    EXPECT_EQ(world.Find("ghost/Body")->Get<MaterialOverrideMixer>()->TeamIndex(), 1);
    Frames(4);
    EXPECT_FALSE(track.IsPlaying());
    EXPECT_EQ(CountActive("ghost"), 0);
}

TEST_F(Tracks, ChildEffectsAreTranslatedAndStoppedByName)
{
    DefineEffect("ec_short", 0.1f);
    DefineEffect("ec_aura_team1", 1, "", true);
    DefineEffect("ec_other", 1, "", true);
    DefineEffect("ec_parent", 2, R"({"type_name": "FXECTrack", "events": [
        {"eventId": "FXSpawnECEvent", "EC_ID": "ec_short", "instanceId": "a"},
        {"eventId": "FXSpawnECEvent", "EC_ID": "ec_aura_default", "instanceId": "a", "trigger": 0.5},
        {"eventId": "FXSpawnECEvent", "EC_ID": "ec_other", "instanceId": "b"},
        {"eventId": "FXStopECEvent", "instanceId": "a", "trigger": 1}]})");
    Play("ec_parent").FXECStart = [](const std::string& id) { return id == "ec_aura_default" ? "ec_aura_team1" : id; };
    Frames(8);
    EXPECT_TRUE(manager.IsActive("ec_aura_team1", unit));
    Frames(5);
    EXPECT_FALSE(manager.IsActive("ec_aura_team1", unit));
    EXPECT_TRUE(manager.IsActive("ec_other", unit));
    Frames(10);
    EXPECT_EQ(CountActive("ec_"), 0);
}

TEST_F(Tracks, MessagesReachTheSceneThroughTheirTable)
{
    DefineEffect("ec_call", 0.1f, R"({"type_name": "FXMessageTrack", "events": [
        {"eventId": "FXBroadcastMessageEvent", "messageEventId": "OpenChest"},
        {"eventId": "FXBroadcastMessageEvent", "messageEventId": "TriggerChestOpened"}]})");
    const SceneObject& chest =
        Make("chest", R"({"type_name": "FXRewardChestEventListener"}, {"type_name": "EffectEars"})");
    Play("ec_call");
    Frames(3);
    EXPECT_EQ(chest.Get<EffectEars>()->heard, Texts{"opened"});
}

TEST_F(Tracks, AnEffectTakesTheCameraAndShakesIt)
{
    world.Create("sequencer").Add<SuperCamManager>();
    SuperCamController* rig = SuperCamManager::InitializeCamera(nullptr, SuperCamManager::DEFAULT_IDLE_SEQUENCE, false);
    DefineEffect(
        "ec_blast", 1,
        R"({"type_name": "FXCameraModifierTrack", "PVPSequenceID": "s_battle_intro", "PVPOppSequenceID": "s_none"},
        {"type_name": "FXCameraShakeTrack", "events": [{"eventId": "FXShakeCameraEvent", "trigger": 0.15}]})");
    const auto& track = *Play("ec_blast").Object().Get<FXCameraModifierTrack>();
    EXPECT_EQ(SuperCamManager::Instance().CurrentSequence()->Object().name, "s_battle_intro");

    using enum FXCameraModifierTrack::CamCategories;
    EXPECT_EQ(track.GetDefaultSequenceID(PVP), "s_ec_blast_pvp");
    EXPECT_EQ(track.GetCurrentSequenceID(PVE), "s_ec_blast");
    EXPECT_EQ(track.GetCurrentSequenceID(PVP_OPP), "s_battle_intro");
    Frames(2);
    EXPECT_FALSE(rig->Object().Get<Shake>()->IsShaking());
    Frames(1);
    EXPECT_TRUE(rig->Object().Get<Shake>()->IsShaking());
}

TEST_F(Tracks, SoundsComeFromThePoolAndMayEndWithTheirEffect)
{
    const Preferences preferences;
    Tzor::AssetManager::Instance().LoadBundleNow("audio_bundle");
    Tzor::AssetManager::Instance().Object().Add<AudioManager>();
    const auto sounding = [this] {
        int count = 0;
        for (const SceneObject* root : world.Roots())
            for (const AudioSource* source : root->GetAllBelow<AudioSource>())
                count += source->IsPlaying();
        return count;
    };
    DefineEffect("ec_crash", 0.1f, R"({"type_name": "FXAudioTrack", "StopAudioOnDestroy": true,
                                       "events": [{"eventId": "FXPlayAudioEvent", "audioId": "AudioEvent_fx_tower_fall"}]})");
    Play("ec_crash");
    Frames(2, 0.02);
    EXPECT_EQ(sounding(), 1);
    EXPECT_EQ(FXPoolManager::Instance().PoolStack().size(), 1u);
    Frames(20, 0.02);
    EXPECT_EQ(sounding(), 0);

    // Each particle is heard once, in the frame in which it dies, however long the frames are.
    auto& rain = *Make("rain", R"({"type_name": "ParticleSystem", "burst": 2, "life": 0.35},
        {"type_name": "ParticleAudio", "threshold": 0, "audioEvent": "audio_bundle/events/general/audioevent_fx_tower_fall.prefab"})")
                      .Get<ParticleSystem>();
    for (const std::vector<double>& frames : std::vector<std::vector<double>>{
             {0.1}, {0.05}, {0.04}, {1.0 / 30}, {0.025}, {1.0 / 60}, {1.0 / 144}, {0.007, 0.09, 0.01}, {0.03, 0.3}}) {
        rain.Play();
        size_t frame = 0;
        do {
            EXPECT_EQ(sounding(), 0) << frames.front() << ", frame " << frame;
            Frames(1, frames[frame++ % frames.size()]);
        } while (rain.Count() > 0);
        EXPECT_EQ(sounding(), 2) << frames.front();
        Frames(60, 0.1);
    }
}

TEST(AudioTrack, SoundsOfScreensHaveAFolderOfTheirOwn)
{
    for (const auto& [id, folder] : {std::pair("sfx_UI_pop", "UI"), {"_ui_pop", "General"}, {"roar", "General"}}) {
        FXPlayAudioEvent event;
        event.audioId = id;
        EXPECT_EQ(event.AssetId(), fmt::format("Audio_Bundle/Events/{}/{}.prefab", folder, id));
    }
}

TEST_F(Tracks, LowDetailTakesOutTheSystemsThatSaySo)
{
    constexpr const char* OPTIONAL =
        R"({"type_name": "ParticleSystem"}, {"type_name": "ParticleRenderer"}, {"type_name": "ParticleModifier", "low": false})";
    EXPECT_TRUE(Make("unfiltered", OPTIONAL).Get<ParticleSystem>()->emission);
    RenderProfileManager::particleDetail = ParticleDetail::LOW;
    EXPECT_EQ(Make("leaf", OPTIONAL).Get<ParticleSystem>(), nullptr);
    EXPECT_FALSE(Make("parent", OPTIONAL, R"({"name": "layer"})").Get<ParticleSystem>()->emission);
}

} // namespace
