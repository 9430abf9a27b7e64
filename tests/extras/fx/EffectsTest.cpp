/*
 * Runs the effect tools in a small world whose templates are written as JSON in the tests. Each
 * test defines its effects or components, lets frames pass and then counts active objects or looks
 * at particles, tracks and loaded assets. Frames matter throughout, as actions, loading and
 * particle changes take effect while the world advances.
 */
#include "../../fx/EffectWorld.h"
#include "extras/fx/AsyncPreload.h"
#include "extras/fx/ECActionSet.h"
#include "extras/fx/EffectEditing.h"
#include "extras/fx/FXConfig.h"
#include "extras/fx/FXPreview.h"
#include "extras/fx/ParticleHelpers.h"
#include "extras/fx/ParticleTreeMeshUpdater.h"
#include "fx/projectiles/FXProjectileTrack.h"
#include "fx/tracks/FXHitAndMessageTracks.h"
#include "particles/ParticleSystem.h"

using namespace Engine;

namespace {

struct EffectExtras : EffectWorld
{
    FXManager& manager = FXManager::Instance();

    // Defines the template under its name before instantiating it, so the name can also be used by
    // code that looks objects up.
    SceneObject& Make(const std::string& name, std::string_view components, std::string_view children = "")
    {
        Define(name, components, children);
        return AssetRef<Template>(name).Get()->Instantiate();
    }
};

TEST_F(EffectExtras, AMessageStartsTheActionsOfItsName)
{
    DefineEffect("ec_door", 9);
    DefineEffect("ec_torch", 9);
    DefineEffect("ec_lonely", 9);
    DefineEffect("ec_call", 0.1f, R"({"type_name": "FXMessageTrack", "events": [
        {"eventId": "FXBroadcastMessageEvent", "messageEventId": "TriggerECAction", "messageData": "door"}]})");
    // The door waits for its message. The torch starts by itself, since the action it depends on
    // exists in the set, even though that one has not played. The lonely one names an ID that no
    // action has and therefore never starts.
    Make("set", R"({"type_name": "ECActionSet", "ECActions": [
        {"ECTarget": "", "EC": "EC/ec_door", "BroadcastID": "door", "UniqueID": "door"},
        {"ECTarget": "", "EC": "EC/ec_torch", "PlayOnAwake": true, "HasDependency": true, "Dependencies": [{"DependencyID": "door"}]},
        {"ECTarget": "", "EC": "EC/ec_lonely", "PlayOnAwake": true, "HasDependency": true, "Dependencies": [{"DependencyID": "gone"}]}]})");
    const auto playing = [this] {
        return std::vector{CountActive("ec_door"), CountActive("ec_torch"), CountActive("ec_lonely")};
    };
    Frames(3);
    EXPECT_EQ(playing(), (std::vector{0, 1, 0}));
    // The second call finds the door already active and must leave one instance, not two.
    for (int call = 0; call < 2; call++) {
        Play("ec_call");
        Frames(3);
        EXPECT_EQ(playing(), (std::vector{1, 1, 0}));
    }
}

TEST_F(EffectExtras, AnEffectIsFetchedWithItsSoundsInLaterFrames)
{
    auto& assets = Tzor::AssetManager::Instance();
    // The sounds' bundle is loaded up front, while the effect itself is left for the routine to
    // fetch.
    assets.LoadBundleNow("audio_bundle");
    const auto isLoaded = [&assets](const char* id) { return assets.GetLoadedAsset(id) != nullptr; };
    const auto fetch = [&assets](const char* id) { return assets.StartRoutine(PreloadFXAsync(id)); };
    constexpr const char* WAKE = "fx_bundle/EC/ec_tower_wake_default.prefab";
    const RoutineHandle fetching = fetch("ec_tower_wake_default"), missing = fetch("ec_nothing");
    // Starting the routine must not load the effect at once; that is left to the following frames.
    EXPECT_FALSE(isLoaded(WAKE));
    Frames(3);
    EXPECT_TRUE(isLoaded(WAKE) && isLoaded("audio_bundle/Events/General/AudioEvent_fx_tower_wake.prefab"));
    // The routine for an unknown effect has to end as well, or whoever waits for it would wait
    // forever.
    EXPECT_FALSE(fetching.IsRunning() || missing.IsRunning());
}

TEST_F(EffectExtras, HelpersEndGatherAndPinParticles)
{
    SceneObject& group =
        Make("group", R"({"type_name": "ParticleSystem", "burst": 3, "radius": 4, "duration": 0.5, "life": 1},
                                          {"type_name": "ParticleControl"}, {"type_name": "ParticleLerp", "targetTime": 0.3})");
    group.Get<ParticleControl>()->Init();
    group.Get<ParticleControl>()->Activate();
    // The burst needs a frame to bring out its three particles before they can be drawn to a
    // point.
    Frames(1);
    group.Get<ParticleLerp>()->LerpTo({1, 2, 3});
    Frames(5);
    EXPECT_TRUE(IsNear(group.Get<ParticleSystem>()->Particles()[2].position, {1, 2, 3}));
    Frames(10);
    EXPECT_FALSE(group.IsActive());

    // Has to exist before the tree is populated. It has no burst or rate of its own, so the two
    // particles counted below come from the two locators.
    const auto& gems =
        *Make("fx_p_emeralds_full", R"({"type_name": "ParticleSystem", "life": 9})").Get<ParticleSystem>();
    Make("tree", R"({"type_name": "ParticleTreeMeshUpdater"})",
         R"({"name": "GemLocator1"}, {"name": "GemLocator2", "position": [0, 7, 0]})")
        .Get<ParticleTreeMeshUpdater>()
        ->PopulateTree(true);
    Frames(1);
    ASSERT_EQ(gems.Count(), 2);
    EXPECT_EQ(gems.Particles()[1].position, glm::vec3(0, 7, 0));
}

TEST_F(EffectExtras, ADetachedInstanceStaysAndChangesItsLayer)
{
    Define("ash", R"({"type_name": "ParticleSystem", "burst": 1})");
    DefineEffect("ec_ash", 4, R"({"type_name": "FXParticleTrack", "prefab": "ash", "place": {"bone": "FX_Root"},
        "events": [{"eventId": "FXSpawnParticleEvent"}, {"eventId": "FXAttachEvent", "attach": false, "trigger": 0.05},
                   {"eventId": "FXSetLayerEvent", "layer": 9}]})");
    const SceneObject& instance = *Play("ec_ash").Object().Get<FXTrack>()->prefabInstance.Get();
    // The unit moves once before the detaching event and once after it. The instance must follow
    // the first move to 4 and ignore the second to 9.
    unit.SetPosition({4, 0, 0});
    Frames(2);
    unit.SetPosition({9, 0, 0});
    Frames(1);
    EXPECT_TRUE(IsNear(instance.WorldPosition(), {4, 0, 0}));
    EXPECT_EQ(instance.layer, 9);
}

TEST_F(EffectExtras, TrackDataIsWrittenBackAsItWasRead)
{
    auto& track = unit.Add<FXHitTrack>();
    // The hit has both a trigger and a frame, and the frame wins: 6 frames at 30 per second give
    // the 0.2 expected below, not 0.4.
    track.eventJson = std::string(R"([{"eventId": "FXHitEvent", "trigger": 0.4, "Frame": 6},
        {"eventId": "FXSpawnProjectileEvent", "speed": 7, "currentSpawnMode": "ALL", "TargetOffset": {"y": 2}}])");
    track.SerializeEventsIn(-1, "data");
    EffectEditing::SerializeEventsOut(track);
    // Reads what the line above wrote. The list must be replaced rather than extended, or it would
    // hold four events instead of two.
    track.SerializeEventsIn(-1, "data");
    ASSERT_EQ(track.eventList.size(), 2u);
    EXPECT_FLOAT_EQ(track.GetEventsFromTrack<FXHitEvent>().at(0)->TriggerTime, 0.2f);
    const auto& shot = *track.GetEventsFromTrack<FXSpawnProjectileEvent>().at(0);
    EXPECT_EQ(shot.Speed, 7);
    EXPECT_EQ(shot.currentSpawnMode, ProjectileSpawnMode::ALL);
    EXPECT_EQ(shot.TargetOffset, glm::vec3(0, 2, 0));
}

TEST_F(EffectExtras, APreviewPlaysOutsideTheGameUntilItIsStopped)
{
    Setup::fromMenu = false;
    Define("sparks", R"({"type_name": "ParticleSystem", "loop": true, "rate": 20, "life": 1})");
    DefineEffect("ec_blast", 0.2f, R"({"type_name": "FXParticleTrack", "prefab": "sparks",
        "place": {"bone": "FX_Root"}, "events": [{"eventId": "FXSpawnParticleEvent"}]})");
    auto& preview = unit.Add<FXPreview>();
    preview.fx = manager.LoadFX("ec_blast", unit);
    preview.Play();
    // Until isReady is set, a refresh leaves the effect at time 0, and the frames of the world do
    // not move it either.
    preview.Refresh(0.1f);
    Frames(3);
    EXPECT_EQ(preview.fx.Get()->currentTime, 0);

    preview.isReady = true;
    // Three seconds are many times the effect's length of 0.2, yet it is still there with one
    // active instance, so repeated playing does not pile up sparks.
    for (int step = 0; step < 30; step++)
        preview.Refresh(0.1f);
    ASSERT_TRUE(preview.fx);
    EXPECT_EQ(CountActive("sparks"), 1);
    preview.Stop();
    EXPECT_EQ(preview.fx.Get()->currentState, FXBase::FXState::IDLE);
    EXPECT_EQ(CountActive("sparks"), 0);

    auto& config = unit.Add<FXConfig>();
    const size_t count = config.trackInfo.size();
    // Building the list again must not append the tracks a second time.
    config.BuildTrackList();
    EXPECT_EQ(config.trackInfo.size(), count);
    // Names are compared whole, so the mere beginning "FX" finds nothing.
    EXPECT_TRUE(config.DoesTrackExist("FXBloomTrack") && !config.DoesTrackExist("FX"));
}

} // namespace
