#include "EffectWorld.h"

#include "fx/projectiles/FXProjectileTrack.h"
#include "fx/tracks/FXHitAndMessageTracks.h"
#include "fx/tracks/FXParticleTrack.h"
#include "particles/ParticleSystem.h"
#include "support/Allocations.h"

using namespace Engine;

// Records the calls of its hooks.
struct ProbeEvent final : FXEvent
{
    static inline std::string calls;

    void StartEvent() override { calls += 'S'; }
    void UpdateEvent(float) override { calls += 'U'; }
    void EndEvent() override { calls += 'E'; }
    void ResetEvent() override { calls += 'R'; }
};

namespace {

const FXEventRegistration<ProbeEvent, FXHitTrack> probeEventClass;

constexpr const char* PROBE_AT_ZERO = R"({"type_name": "FXHitTrack", "events": [{"eventId": "ProbeEvent"}]})";
constexpr const char* SPARKS_TRACK =
    R"({"type_name": "FXParticleTrack", "prefab": "sparks", "place": {"bone": "FX_Root"},
                                        "events": [{"eventId": "FXSpawnParticleEvent"}]})";

struct Timeline : EffectWorld
{
    FXManager& manager = FXManager::Instance();

    Timeline()
    {
        ProbeEvent::calls.clear();
        Define("sparks", R"({"type_name": "ParticleSystem", "loop": true, "rate": 20, "life": 1})");
    }
};

TEST_F(Timeline, EventsGetTheirHooksAsTheTimePasses)
{
    struct Case
    {
        float trigger, duration;
        std::vector<float> times;
        const char* calls; // ProbeEvent::calls, with a dot after each UpdateTrack
    };
    const Case cases[] = {
        {0.5f, -1, {0, 0.25f, 0.5f, 0.75f, 9}, "..S.U.U."},
        {0, -1, {0, 0, 0.1f}, "S.U.U."},
        {0.2f, 0.1f, {0.1f, 0.4f, 0.5f}, ".S.."},
        {0.25f, 0.25f, {0.1f, 0.25f, 0.35f, 0.5f, 0.6f}, ".S.U.UE.."},
        {0.25f, 0.25f, {0.25f, 0.6f}, "S.E."},
        {0.5f, 0, {0.5f, 0.6f}, "S.."},
        {1, -1, {1.9f, 0.1f, 1.1f}, "S.R.S."},
        {0, -1, {0, 1.9f, 0, 0.1f}, "S.U.U.U."},
    };
    auto& track = unit.Add<FXHitTrack>();
    for (const auto& [trigger, duration, times, calls] : cases) {
        track.eventJson =
            fmt::format(R"([{{"eventId": "ProbeEvent", "trigger": {}, "duration": {}}}])", trigger, duration);
        track.SerializeEventsIn(-1, "probe");
        ProbeEvent::calls.clear();
        for (const float time : times) {
            track.UpdateTrack(time);
            ProbeEvent::calls += '.';
        }
        EXPECT_EQ(ProbeEvent::calls, calls) << trigger << " for " << duration;
    }
}

TEST_F(Timeline, TrackDataIsReadLeniently)
{
    auto& track = unit.Add<FXHitTrack>();
    track.eventJson = std::string(R"([{"eventId": "FXHitEvent", "trigger": 0.4, "Frame": 6}, {"eventId": "Nothing"}, 3,
        {"eventId": "FXHitEvent", "Frame": 6, "trigger": 0.4}, {"eventId": "FXHitEvent", "frame": 6, "unknown": 1},
        {"eventId": "FXSpawnProjectileEvent", "speed": 7, "impactBone": 2, "currentSpawnMode": "ALL", "TargetOffset": {"y": 2}}])");
    track.SerializeEventsIn(-1, "data");
    ASSERT_EQ(track.eventList.size(), 4u);
    const auto hits = track.GetEventsFromTrack<FXHitEvent>();
    EXPECT_FLOAT_EQ(hits.at(0)->TriggerTime, 0.2f);
    EXPECT_FLOAT_EQ(hits.at(1)->TriggerTime, 0.4f);
    EXPECT_EQ(std::pair(hits.at(2)->Frame(), hits.at(2)->TriggerTime), std::pair(6, 0.f));
    const auto& shot = *track.GetEventsFromTrack<FXSpawnProjectileEvent>().at(0);
    EXPECT_EQ(shot.Speed, 7);
    EXPECT_EQ(shot.impactBone, ProjectileImpactBone::FX_ROOT);
    EXPECT_EQ(shot.currentSpawnMode, ProjectileSpawnMode::ALL);
    EXPECT_EQ(shot.TargetOffset, glm::vec3(0, 2, 0));

    track.eventJson = std::string("{}");
    track.SerializeEventsIn(-1, "data");
    EXPECT_TRUE(track.eventList.empty());
    EXPECT_EQ(std::exchange(errors, {}).size(), 1u);

    // Events that a template writes as a list are checked when it is packed.
    EXPECT_THROW(DefineEffect("ec_a", 1, R"({"type_name": "FXHitTrack", "events": [{"eventId": "FXHit"}]})"),
                 TemplateError);
    EXPECT_THROW(
        DefineEffect("ec_b", 1, R"({"type_name": "FXHitTrack", "events": [{"eventId": "FXHitEvent", "triger": 1}]})"),
        TemplateError);
}

TEST_F(Timeline, AnEffectWaitsForItsParticlesTellsItsListenerAndGoes)
{
    DefineEffect("ec_blast", 0.5f, SPARKS_TRACK);
    const Handle effect = &Play("ec_blast");
    const auto& ears = unit.Add<EffectEars>();
    effect.Get()->RegisterListener(&unit);

    Frames(4, 0.125);
    EXPECT_EQ(effect.Get()->currentState, FXBase::FXState::WAIT_AFTER_PLAYING);
    Frames(5);
    EXPECT_TRUE(effect && ears.heard.empty());
    Frames(7);
    EXPECT_FALSE(effect);
    EXPECT_EQ(ears.heard, Texts{"end"});
    EXPECT_EQ(CountActive("sparks"), 0);

    // The particle system is now reused from the pool, and must emit again.
    FX& again = Play("ec_blast");
    Frames(2);
    EXPECT_FALSE(again.HasFinished());
}

TEST_F(Timeline, ALoopWrapsUntilItIsStoppedOrItsTargetIsGone)
{
    DefineEffect("ec_aura", 2, SPARKS_TRACK, true);
    SceneObject& other = world.Create("other");
    const Handle stopped = &Play("ec_aura"), orphaned = &Play("ec_aura", &other);
    Frames(9, 0.25);
    EXPECT_FLOAT_EQ(stopped.Get()->currentTime, 0.25f);

    Frames(20);
    const int64_t before = AllocationCount();
    Frames(30);
    EXPECT_EQ(AllocationCount(), before);

    other.Destroy();
    stopped.Get()->loop = false;
    stopped.Get()->Stop();
    Frames(1);
    EXPECT_TRUE(stopped && !orphaned);
    Frames(11);
    EXPECT_FALSE(stopped);
}

TEST_F(Timeline, FramesAndTicksEachAdvanceTheirOwn)
{
    DefineEffect("ec_slow", 9);
    FX &byFrames = Play("ec_slow"), &byTicks = Play("ec_slow");
    byTicks.useStandardUpdate = false;
    FX& idle = *manager.LoadFX("ec_slow", unit);
    Frames(2);
    battle.ticks.Call(TICK_SECONDS);
    EXPECT_FLOAT_EQ(byFrames.currentTime, 0.2f);
    EXPECT_FLOAT_EQ(byTicks.currentTime, TICK_SECONDS);
    EXPECT_EQ(idle.currentTime, 0);
}

TEST_F(Timeline, ASecondLoadIsRefusedOrReplacesAndBothEnd)
{
    DefineEffect("ec_blast", 0.3f);
    const Handle first = &Play("ec_blast");
    EXPECT_EQ(manager.LoadFX("ec_blast", unit, Tzor::AssetStorage::TEMPORARY, true), nullptr);
    const Handle second = &Play("ec_blast");
    EXPECT_NE(first, second);
    Frames(6);
    EXPECT_FALSE(first || second || manager.IsActive("ec_blast", unit));
    EXPECT_EQ(manager.LoadFX("ec_missing", unit), nullptr);
}

TEST_F(Timeline, AStatusThatComesBackShowsWhileTheOldOnesParticlesFade)
{
    DefineEffect("ec_status", 1, SPARKS_TRACK);
    FX& old = Play("ec_status");
    Frames(3);
    old.StopForGood();
    EXPECT_TRUE(manager.LoadFX("ec_status", unit, Tzor::AssetStorage::TEMPORARY, true));
}

TEST_F(Timeline, APooledEffectStartsAfreshForAnotherUnitOfTheSameName)
{
    DefineEffect("ec_hit", 0.15f, PROBE_AT_ZERO);
    manager.RegisterPooledFX("ec_hit");
    FX& first = Play("ec_hit");
    first.useStandardUpdate = false;
    EXPECT_EQ(first.Object().name, "ec_hit_unit");
    EXPECT_EQ(manager.LoadFX("ec_hit", unit), &first);
    while (first.Object().IsActive())
        first.UpdateState(0.1f);

    // The effect is taken from the pool again before the manager's next pass.
    ProbeEvent::calls.clear();
    FX& second = Play("ec_hit", &world.Create("unit"));
    EXPECT_EQ(&second, &first);
    EXPECT_FALSE(manager.IsActive("ec_hit", unit));
    Frames(1);
    EXPECT_FLOAT_EQ(second.currentTime, 0.1f);
    EXPECT_EQ(ProbeEvent::calls, "S");
}

TEST_F(Timeline, EachOfSeveralQuickBlowsShows)
{
    Define("star", R"({"type_name": "ParticleSystem", "burst": 1, "life": 0.3})");
    DefineEffect("ec_hit", 0.2f, R"({"type_name": "FXParticleTrack", "prefab": "star", "place": {"bone": "FX_Root"},
                                     "events": [{"eventId": "FXSpawnParticleEvent"}]})");
    manager.RegisterPooledFX("ec_hit");
    for (const double wait : {0.0, 0.1, 0.25}) { // after 0.1 s ec_hit still plays, after 0.25 s only its particle
        Frames(1, wait);
        FX& hit = Play("ec_hit");
        Frames(1, 0.01);
        const auto* star = hit.GetTracksOfType<FXParticleTrack>().at(0)->OnInstance<ParticleSystem>();
        ASSERT_EQ(star->Count(), 1) << wait;
        EXPECT_LT(star->Particles()[0].Age(), 0.1f) << wait;
    }
}

TEST_F(Timeline, SwitchedOffNothingLoadsOrHappensButTimePasses)
{
    DefineEffect("ec_blast", 1, PROBE_AT_ZERO);
    const FX& effect = Play("ec_blast");
    manager.Enable(false);
    Frames(2);
    EXPECT_EQ(manager.LoadFX("ec_blast", unit), nullptr);
    EXPECT_EQ(ProbeEvent::calls, "");
    EXPECT_FLOAT_EQ(effect.currentTime, 0.2f);
}

TEST_F(Timeline, EffectsOfWhatOutlivesASceneGoOnAndAPurgeEndsAll)
{
    DefineEffect("ec_aura", 1, SPARKS_TRACK, true);
    SceneObject& screen = world.Create("screen");
    screen.keptAcrossScenes = true;
    const Handle inScene = &Play("ec_aura"), onScreen = &Play("ec_aura", &world.Create("button", &screen));
    world.LeaveScene();
    Frames(3);
    ASSERT_TRUE(onScreen && !inScene);
    EXPECT_FALSE(onScreen.Get()->HasFinished());

    FX& fading = Play("ec_aura", &world.Create("closed", &screen));
    Frames(3);
    fading.StopForGood();
    manager.PurgeActiveFX();
    EXPECT_EQ(std::exchange(errors, {}), Texts{"PURGING ec_aura"}) << "only the one that nobody has stopped";
    EXPECT_EQ(CountActive("sparks") + CountActive("ec_aura"), 0);
}

TEST_F(Timeline, ThePoolCountsWhatIsOutAndLosesNothing)
{
    FXPoolManager& pool = FXPoolManager::Instance();
    const Handle a = &pool.Get("marker"), b = &pool.Get("marker");
    pool.Release(*a.Get());
    pool.Release(*a.Get());
    EXPECT_EQ(pool.GetActiveCount("marker"), 1);
    EXPECT_EQ(&pool.Get("marker"), a.Get());
    const Handle c = &pool.Get("marker");
    EXPECT_NE(c, a);

    pool.Release(*c.Get());
    c.Get()->Destroy();
    b.Get()->Destroy();
    EXPECT_TRUE(pool.Get("marker").IsActive());
    EXPECT_EQ(pool.GetActiveCount("marker"), 2);

    pool.Release(unit);
    EXPECT_TRUE(unit.IsActive());
    pool.Purge();
    pool.Release(*a.Get());
    EXPECT_FALSE(a);
}

TEST_F(Timeline, AMoveTellsOfOneHitForEachTargetAndIsNotAdvancedByTheManager)
{
    DefineMove("m_strike", R"({"type_name": "FXHitTrack", "events": [{"eventId": "FXHitEvent", "trigger": 0.1},
                               {"eventId": "FXHitEvent", "trigger": 0.3}, {"eventId": "FXHitEvent", "trigger": 0.5}]})");
    const Handle move = manager.LoadMove("m_strike", unit);
    const auto& ears = unit.Add<EffectEars>();
    move.Get()->RegisterListener(&unit);
    move.Get()->SetTargets({{.target = &world.Create("a")}, {.target = &world.Create("b")}});
    move.Get()->Play();
    Frames(20);
    EXPECT_TRUE(ears.heard.empty());

    for (int step = 0; step < 4; step++)
        move.Get()->UpdateState(0.25f);
    EXPECT_EQ(move.Get()->currentHitEventIndex, 3);
    move.Get()->UpdateState(0.25f);
    EXPECT_EQ(ears.heard, (Texts{"hit 0 on a", "hit 1 on b", "end"}));
    EXPECT_FALSE(move);
}

} // namespace
