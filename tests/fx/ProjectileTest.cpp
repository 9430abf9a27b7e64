#include "EffectWorld.h"

#include "fx/projectiles/FXKrelParticleSplash.h"
#include "fx/projectiles/FXProjectileTrack.h"

using namespace Engine;

namespace {

struct Projectiles : EffectWorld
{
    SceneObject& foe = AddObject("foe", {0, 0, 10});
    int moveCount = 0;

    Projectiles()
    {
        AddObject("target", {0, 1, 0}, &foe);
        Define("arrow", R"({"type_name": "FXProjectile"})");
        Define("thud", R"({"type_name": "FXProjectile", "projectileLength": 0.2})");
    }

    // Plays a move with one event that shoots. The event has started when this returns.
    Move& Shoot(std::string_view event, std::vector<FXHitData> targets, float hitTick = -1,
                std::string_view flight = "arrow")
    {
        const std::string id = fmt::format("m_{}", moveCount++);
        DefineMove(id,
                   fmt::format(R"({{"type_name": "FXProjectileTrack", "flightProjectile": "{}", "hitProjectile": "thud",
            "place": {{"bone": "FX_Root"}}, "events": [{{"eventId": "FXSpawnProjectileEvent", {}}}]}})",
                               flight, event));
        Move& move = *FXManager::Instance().LoadMove(id, unit);
        const auto custom = std::make_shared<FXKrelCustomInfo>();
        custom->ProjectileTime = hitTick;
        move.SetCustomInfo(custom);
        move.SetTargets(std::move(targets));
        move.Play();
        move.UpdateState(TICK_SECONDS);
        return move;
    }

    FXProjectileTest& Flight() const { return *world.Find("Projectile")->Get<FXProjectileTest>(); }
};

TEST(ProjectileAim, EachAreaAndImpactBone)
{
    using enum ProjectileImpactBone;
    using Impact = ProjectileAim::Impact;
    const auto at = [](const glm::vec3& place) { return Compose(place, NO_ROTATION, glm::vec3(1)); };
    const ProjectileAim::Scene full{.aimed = at({0, 2, 10}),
                                    .targetBone = at({2, 3, 10}),
                                    .targetBoneLocal = {2, 1, 0},
                                    .hasFxRoot = true,
                                    .launcher = glm::vec3(0, 5, 0)};
    const ProjectileAim::Scene boneless{.aimed = full.aimed, .launcher = full.launcher};
    ProjectileAim::Scene fromRoot = full;
    fromRoot.launchesFromRoot = true;

    struct Case
    {
        const ProjectileAim::Scene& scene;
        const char* area;
        ProjectileImpactBone bone;
        std::optional<glm::vec3> point;
        Impact impact = Impact::NONE;
    };
    const Case cases[] = {
        {full, "target", FLIGHT_TARGET, {{1, 3, 10}}, Impact::TARGET_BONE},
        {boneless, "target", FLIGHT_TARGET, {{-1, 2, 10}}, Impact::AIMED},
        {full, "Object_Root", FX_ROOT, {{-1, 0, 10}}, Impact::AIMED},
        {full, "", TARGET, {{-1, 2, 10}}, Impact::AIMED},
        {fromRoot, "", OBJECT_ROOT, {{-1, 0, 10}}, Impact::AIMED},
        {full, "", TARGET_RADIUS, {{-1, 2, 10}}, Impact::TARGET_BONE},
        {full, "Target_Radius", FLIGHT_TARGET, {{0, 3, 8}}, Impact::TARGET_BONE},
        {boneless, "Target_Radius", OBJECT_ROOT, {{0, 2, 10}}, Impact::NONE},
        {boneless, "Target_Radius", FLIGHT_TARGET, {}},
        {boneless, "", TARGET, {}},
        {boneless, "", TARGET_RADIUS, {}},
        {boneless, "", FX_ROOT, {}},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(&each - cases);
        const auto aim = ProjectileAim::Find(each.scene, each.area, {1, 0, 0}, each.bone);
        ASSERT_EQ(aim.has_value(), each.point.has_value());
        if (aim) {
            EXPECT_TRUE(EffectWorld::IsNear(aim->point, *each.point));
            EXPECT_EQ(aim->impact, each.impact);
            EXPECT_EQ(aim->useImpactRadius, each.bone == TARGET_RADIUS);
        }
    }
}

TEST_F(Projectiles, ItLandsInTheLastTickBeforeTheHitAndLeavesNothingBehind)
{
    battle.tickCount = 30;
    Move& move = Shoot(R"("useProjectileGameData": true, "TargetArea": "target")", {{.target = &foe}}, 40);
    EXPECT_FLOAT_EQ(Flight().FlightTime(), 0.264f);
    Ticks(8);
    EXPECT_TRUE(Flight().IsInFlight());
    EXPECT_FALSE(move.HasFinished());

    foe.Destroy();
    Ticks(1);
    EXPECT_TRUE(move.HasFinished());
    EXPECT_TRUE(IsNear(world.Find("arrow")->WorldPosition(), {0, 1, 10}));
    EXPECT_TRUE(IsNear(world.Find("thud")->WorldPosition(), {0, 1, 10}));
    Ticks(9);
    for (const char* name : {"Projectile", "arrow", "thud", "hitentity"})
        EXPECT_EQ(CountActive(name), 0) << name;
}

TEST_F(Projectiles, OneThatIsInTheAirWhenTheTicksEndLandsByFrames)
{
    Shoot(R"("useProjectileGameData": true, "TargetArea": "target")", {{.target = &foe}}, 10);
    Ticks(2);
    ASSERT_TRUE(Flight().IsInFlight());
    Flight().forceStandardUpdate = true;
    Frames(30, TICK_SECONDS);
    for (const char* name : {"Projectile", "arrow", "thud", "hitentity"})
        EXPECT_EQ(CountActive(name), 0) << name;
}

TEST_F(Projectiles, AnArcBulgesAndALateLaunchLandsAtOnce)
{
    Shoot(R"("Speed": 10, "CalculateTrajectory": true)", {{.target = &foe}});
    EXPECT_TRUE(IsNear(Flight().CalculateFlightProjectilePosition(0.5f), {0, 1.225f, 5}));
    EXPECT_EQ(Flight().CalculateFlightProjectilePosition(1), glm::vec3(0, 0, 10));
    Ticks(3);
    EXPECT_GT(world.Find("arrow")->Forward().y, 0.2f);

    FXManager::usePooling = false;
    EXPECT_TRUE(Shoot(R"("useProjectileGameData": true)", {{.target = &foe}}, 0).HasFinished());
    EXPECT_EQ(CountActive("thud"), 1);
    Ticks(60);
    FXManager::usePooling = true;
    EXPECT_EQ(CountActive("hit_foe") + CountActive("thud") + CountActive("arrow"), 0);
}

TEST_F(Projectiles, ModesAndMissingThingsDecideHowManyAreLaunched)
{
    SceneObject& dead = world.Create("dead");
    const std::vector<FXHitData> targets{
        {.target = &foe, .secondaryTargetList = {&unit, &dead, &foe}}, {.target = &dead}, {.target = &unit}};
    dead.Destroy();
    const std::vector<std::pair<const char*, int>> cases{
        {R"("currentSpawnMode": "SINGLE")", 1},
        {R"("currentSpawnMode": "ALL")", 2},
        {R"("currentSpawnMode": "SECONDARY")", 2},
        {R"("currentSpawnMode": "ALL", "impactBone": "TARGET")", 1},
        {R"("impactBone": "FX_ROOT")", 0},
        {R"("projectileSource": "ENEMY_CENTER_AIR")", 0},
        {R"("projectileSource": "FRIENDLY_KING_TOWER")", 0},
    };
    for (const auto& [event, count] : cases) {
        const int before = CountActive("Projectile");
        EXPECT_EQ(Shoot(event, targets).ProjectileIndex(), 1) << event;
        EXPECT_EQ(CountActive("Projectile") - before, count) << event;
    }

    EXPECT_EQ(Shoot(R"("Speed": 1)", {}).currentState, FXBase::FXState::IDLE);
    battle.isFastUpdating = true;
    EXPECT_TRUE(Shoot(R"("Speed": 1)", targets).HasFinished());
}

TEST_F(Projectiles, EachSecondaryTargetIsHitWhereItStands)
{
    SceneObject& boneless = AddObject("boneless", {3, 0, 6});
    for (const char* area : {"", "target", "Object_Root", "Target_Radius"}) {
        SCOPED_TRACE(area);
        Shoot(fmt::format(R"("currentSpawnMode": "SECONDARY", "TargetArea": "{}", "impactBone": "OBJECT_ROOT",
                              "Speed": 60)",
                          area),
              {{.target = &foe, .secondaryTargetList = {&boneless}}});
        Ticks(6);
        for (const char* piece : {"arrow", "thud"}) {
            ASSERT_EQ(CountActive(piece), 1) << piece;
            EXPECT_TRUE(IsNear(world.Find(piece)->WorldPosition(), {3, 0, 6})) << piece;
        }
        Ticks(9);
        EXPECT_EQ(CountActive("Projectile"), 0);
    }
}

TEST_F(Projectiles, EachSourceIsItsPlace)
{
    battle.kings = {&AddObject("their king", {0, 0, 14}), &AddObject("our king", {0, 0, -14})};
    AddObject("enemy_center_air", {0, 6, 8}, &world.Create("stage0", &world.Create("default_layout")));
    const std::vector<std::pair<const char*, glm::vec3>> cases{
        {"PLAYER", {0, 0, 0}},         {"ENEMY_CENTER_AIR", {0, 6, 8}},      {"ENEMY_TARGETBONE", {0, 1, 10}},
        {"ENEMY_FX_ROOT", {0, 0, 10}}, {"FRIENDLY_KING_TOWER", {0, 0, -14}}, {"ENEMY_KING_TOWER", {0, 0, 14}},
    };
    for (const auto& [source, place] : cases) {
        Move& move = Shoot(fmt::format(R"("projectileSource": "{}")", source), {{.target = &foe}});
        EXPECT_TRUE(IsNear(world.Find("arrow")->WorldPosition(), place)) << source;
        Flight().Object().Destroy();
        EXPECT_TRUE(move.HasFinished()) << source;
    }
}

TEST_F(Projectiles, AVolleySpreadsOverTheSplashOfItsTarget)
{
    Define(
        "darts",
        R"({"type_name": "ParticleSystem", "burst": 30, "life": 3, "space": "WORLD"}, {"type_name": "FXKrelParticleSplash"})");
    Define(
        "volley",
        R"({"type_name": "FXProjectile"}, {"type_name": "FXParticleTrack", "prefab": "darts", "place": {"bone": "FX_Root"}})");
    Shoot(R"("Speed": 10)", {{.target = &foe}}, -1, "volley");
    const auto widestFrom = [this](const glm::vec3& centre) {
        float widest = 0;
        for (const Particle& particle : world.Find("darts")->Get<ParticleSystem>()->Particles())
            widest = std::max(widest, glm::distance(particle.position, centre));
        return widest;
    };
    Ticks(1);
    EXPECT_EQ(world.Find("darts")->Get<ParticleSystem>()->Count(), 30);
    EXPECT_LT(widestFrom({0, 0, 0}), 0.01f);
    Ticks(35);
    EXPECT_NEAR(widestFrom({0, 0, 10}), 1.8f, 0.2f);
    Ticks(60);
    EXPECT_EQ(CountActive("Projectile") + CountActive("darts"), 0);
}

} // namespace
