/*
 * Runs particle systems, trails and lens flares in a small world on a clock that moves only when a
 * test says so. `Make` creates a system from JSON settings and `Run` advances time and world
 * together in equal steps, so counts and positions can be predicted. Tests about looks also take
 * pictures and check single pixels.
 */
#include "particles/ParticleSystem.h"

#include "engine/scene/Template.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "graphics/Graphics.h"
#include "graphics/driver/HeadlessContext.h"
#include "particles/LensFlare.h"
#include "particles/ParticleRenderer.h"
#include "particles/TrailRenderer.h"
#include "support/Allocations.h"

#include <gtest/gtest.h>

namespace Engine {
namespace {

struct Particles : testing::Test
{
    ManualClock clock;
    World world;

    // Reads the JSON into the settings that the system inherits, so what isn't named keeps its
    // default. With a parent, the new system becomes a layer of that parent's group. It does
    // nothing until `Play`, `Emit` or `Simulate` is called.
    ParticleSystem& Make(std::string_view fields, SceneObject* parent = nullptr)
    {
        auto& system = world.Create("system", parent).Add<ParticleSystem>();
        ReadStrictly(Json::ParseText(fields), static_cast<ParticleSettings&>(system));
        system.Object().Add<ParticleRenderer>();
        return system;
    }

    void Run(double seconds)
    {
        // Subtracting 0.05 again and again leaves a tiny rest from rounding. The tolerance keeps
        // that rest from causing an extra step, so `Run(2)` is 40 steps.
        for (double left = seconds; left > 1e-9; left -= 0.05) {
            clock.Advance(0.05);
            world.Step();
        }
    }

    // The camera sees 10 units from bottom to top, around the origin.
    Camera& AddCamera()
    {
        auto& camera = world.Create("camera").Add<Camera>();
        camera.Object().tag = "MainCamera";
        camera.Object().SetPosition({0, 0, -10});
        camera.orthographic = true;
        return camera;
    }

    // Takes a new picture on each call. Screen points count y upwards and picture rows count
    // downwards, so y = 0 is the row `height - 1`.
    static Pixel SeenAt(const Camera& camera, const glm::vec3& point)
    {
        const Picture picture = Graphics::TakePicture();
        const glm::vec3 pixel = camera.WorldToScreenPoint(point);
        return picture.At(static_cast<int>(pixel.x), picture.height - 1 - static_cast<int>(pixel.y));
    }
};

TEST_F(Particles, EmitsByBurstsRatesAndRounds)
{
    // With a duration of 0.6, rounds start at 0, 0.6, 1.2 and 1.8, and 4 * 5 = 20. In the third
    // case the burst at 1.5 comes too late for the only round, which leaves 5 + 2 = 7. A looping
    // rate of 10.2 gives 20.4 in two seconds, of which 20 are whole particles.
    const std::vector<std::pair<const char*, int>> afterTwoSeconds{
        {R"({"life": 9, "burst": 5})", 5},
        {R"({"life": 9, "burst": 5, "delay": 3})", 0},
        {R"({"life": 9, "burst": 5, "bursts": [{"time": 0.5, "count": 2}, {"time": 1.5, "count": 9}]})", 7},
        {R"({"life": 9, "burst": 5, "loop": true, "duration": 0.6})", 20},
        {R"({"life": 9, "rate": 10.5, "delay": 0.32})", 10},
        {R"({"life": 9, "rate": 10.2, "loop": true})", 20},
        {R"({"life": 9, "rate": 100, "loop": true, "maxParticles": 8})", 8},
        {R"({"life": 9, "burst": 5, "emission": false})", 0},
        {R"({"life": 1, "burst": 5})", 0},
    };
    // Systems from earlier cases stay in the world, which does no harm, since each is asked for
    // its own count.
    for (const auto& [fields, count] : afterTwoSeconds) {
        ParticleSystem& system = Make(fields);
        system.Play();
        Run(2);
        EXPECT_EQ(system.Count(), count) << fields;
    }
}

TEST_F(Particles, AGroupLivesUntilItsLastLayerIsOver)
{
    ParticleSystem& group = Make("{}");
    ParticleSystem& late = Make(R"({"delay": 1, "burst": 3, "life": 0.5})", &group.Object());
    EXPECT_FALSE(group.IsAlive());

    group.Play();
    Run(0.5);
    EXPECT_EQ(late.Count(), 0);
    // The group has no particles of its own and the layer hasn't begun yet, but the group must
    // already count as alive because of what is still to come. With `false` it answers for itself
    // alone.
    EXPECT_TRUE(group.IsAlive() && group.IsPlaying());
    EXPECT_FALSE(group.IsAlive(false));
    Run(0.8);
    EXPECT_EQ(late.Count(), 3);
    Run(0.5);
    // 1.8 seconds have passed, and the layer's particles ended at 1 + 0.5.
    EXPECT_FALSE(group.IsAlive() || group.IsPlaying());
}

TEST_F(Particles, StopLetsParticlesFinishAndSimulatePauses)
{
    ParticleSystem& system = Make(R"({"loop": true, "burst": 4, "duration": 0.2, "life": 0.5})");
    // Emits the first burst and then holds the system still: in the second that follows, neither
    // does a particle end nor does a new round begin.
    system.Simulate(0.001f);
    Run(1);
    EXPECT_EQ(system.Count(), 4);
    EXPECT_FALSE(system.IsPlaying());

    system.Play();
    Run(0.25);
    // The second round began at 0.2, while the first four particles live until 0.5.
    EXPECT_EQ(system.Count(), 8);
    system.Stop();
    Run(0.35);
    // About 0.6 seconds after the start the first burst is over and the second, which lives until
    // 0.7, is not. Stopping only prevents new rounds.
    EXPECT_EQ(system.Count(), 4);
    Run(0.3);
    EXPECT_FALSE(system.IsAlive());
}

TEST_F(Particles, AParticleKeepsItsIndexWhileOthersComeAndGo)
{
    ParticleSystem& system = Make(R"({"loop": true, "rate": 60, "life": [0.1, 1], "maxParticles": 20})");
    system.Play();
    std::map<float, int> indexByChance;
    for (int frame = 0; frame < 40; frame++) {
        Run(0.05);
        std::set<int> taken;
        for (const Particle& particle : system.Particles()) {
            // `chance` serves as the particle's identity here. `emplace` keeps the first index
            // stored for it, so a later change of index shows up as a difference.
            EXPECT_EQ(indexByChance.emplace(particle.chance, particle.index).first->second, particle.index);
            EXPECT_TRUE(taken.insert(particle.index).second);
            EXPECT_LT(particle.index, 20);
        }
    }
    // More particles than twice the limit of 20 have been seen, so indices must have been given
    // out again.
    EXPECT_GT(indexByChance.size(), 40u);
}

TEST_F(Particles, InTheWorldTheyStayBehindEvenly)
{
    ParticleSystem& system = Make(R"({"space": "WORLD", "ratePerDistance": 1, "life": 9})");
    system.Play();
    // One step at the origin comes first, so that the move has a starting point. The jump of 4
    // units then happens within a single step, and the particles have to be spread along the way
    // instead of all appearing at its end.
    Run(0.05);
    system.Object().SetPosition({4, 0, 0});
    Run(0.05);
    std::vector<float> places;
    for (const Particle& particle : system.Particles())
        places.push_back(particle.position.x);
    EXPECT_EQ(places, (std::vector<float>{1, 2, 3, 4}));
}

TEST_F(Particles, OrbitPullAndBounce)
{
    ParticleSystem& drawn =
        Make(R"({"shape": "DISC", "radius": 2, "arc": 0, "orbit": 90, "pull": 0.693147, "life": 9})");
    ParticleSystem& fallen = Make(R"({"velocity": [0, 3, 0], "gravity": 20, "bounce": 0.3, "life": 9})");
    drawn.Emit(1);
    fallen.Emit(1);
    Run(1);
    // The distance of 2 shrinks to 1 in a second, as exp(-0.693147) is one half, while the orbit
    // makes a quarter turn.
    EXPECT_LT(glm::distance(drawn.Particles()[0].position, glm::vec3(1, 0, 0)), 0.01f);
    // Without the ground it would be at 3 - 20 / 2 = -7 by now.
    EXPECT_NEAR(fallen.Particles()[0].position.y, 0, 0.05f);
}

TEST_F(Particles, ManySystemsAreOneCallAndAllocateNothing)
{
    AddCamera();
    for (int i = 0; i < 30; i++) {
        ParticleSystem& system = Make(R"({"loop": true, "rate": 40, "life": 1, "maxParticles": 10, "size": 0.1})");
        system.Object().Get<ParticleRenderer>()->glow = static_cast<float>(i % 2);
        system.Play();
    }
    // Lets the systems fill up to their limit first, so that memory needed while they grow isn't
    // counted.
    Run(3);
    const int64_t before = AllocationCount();
    Run(2);
    EXPECT_EQ(AllocationCount(), before);
    EXPECT_EQ(Graphics::Counts().drawCalls, 1);
    // 30 systems with 10 particles each, and two triangles per particle. Glowing and plain systems
    // alternate and still have to share the one call.
    EXPECT_EQ(Graphics::Counts().triangles, 600);
}

TEST_F(Particles, SmokeCoversLightAddsAndABeamReachesAhead)
{
    const HeadlessContext context;
    Camera& camera = AddCamera();
    camera.backgroundColor = {0, 0, 1, 1};
    // Emits one particle directly. No time passes before the pictures are taken, so it stays where
    // it was put.
    const auto show = [&](const glm::vec3& place, float glow) {
        ParticleSystem& system = Make(R"({"color": "#ff0000"})");
        system.Object().SetPosition(place);
        system.Emit(1);
        auto* renderer = system.Object().Get<ParticleRenderer>();
        renderer->glow = glow;
        return renderer;
    };
    show({-1, 3, 0}, 0);
    show({1, 3, 0}, 1);
    ParticleRenderer* beam = show({0, 0, 0}, 0);
    beam->facing = ParticleFacing::STRETCHED;
    beam->lengthScale = -3;
    beam->Object().LookAt({0, -1, 0}, {0, 0, 1});

    // On the blue background, red without glow covers the blue, and red with glow is added to it,
    // which gives magenta.
    EXPECT_EQ(SeenAt(camera, {-1, 3, 0}), Pixel(255, 0, 0, 255));
    EXPECT_EQ(SeenAt(camera, {1, 3, 0}), Pixel(255, 0, 255, 255));
    // The beam looks down and its length of -3 makes it reach forwards: it covers the point at
    // -2.8, ends before -3.2 and doesn't stick out behind its origin.
    EXPECT_GT(SeenAt(camera, {0, -2.8f, 0}).r, 200);
    EXPECT_EQ(SeenAt(camera, {0, -3.2f, 0}).r, 0);
    EXPECT_EQ(SeenAt(camera, {0, 0.2f, 0}).r, 0);
}

TEST_F(Particles, ATrailFollowsLeavesGapsAndFades)
{
    const HeadlessContext context;
    const Camera& camera = AddCamera();
    auto& trail = world.Create("trail").Add<TrailRenderer>();
    trail.lifetime = 2;
    trail.width = 1;
    for (int y = -4; y <= 4; y++) {
        // Switched off for the one step at y = 0, which has to leave a gap there and not a
        // straight join between the two halves.
        trail.emit = y != 0;
        trail.Object().SetPosition({0, y, 0});
        Run(0.05);
    }
    EXPECT_GT(SeenAt(camera, {0.2f, -2.5f, 0}).r, 200);
    EXPECT_GT(SeenAt(camera, {0.2f, 2.5f, 0}).r, 200);
    EXPECT_EQ(SeenAt(camera, {0, 0, 0}).r, 0);

    trail.emit = false;
    // Slightly longer than the lifetime of 2, so even the newest point has expired.
    Run(2.1);
    EXPECT_EQ(trail.PointCount(), 0);
}

TEST_F(Particles, AFlareShowsAtItsPlaceAndOpposite)
{
    const HeadlessContext context;
    Camera& camera = AddCamera();
    camera.Object().Add<LensFlareBatch>();
    auto& flare = world.Create("flare").Add<LensFlare>();
    flare.Object().SetPosition({1, 3, 0});
    // `along` runs on the line from the flare through the middle of the picture: 0 is the flare's
    // own place and 2 lies just as far on the other side, so (1, 3) becomes (-1, -3).
    flare.elements = {{.along = 0, .color = {1, 0, 0, 1}}, {.along = 2, .color = {0, 1, 0, 1}}};

    EXPECT_GT(SeenAt(camera, {1, 3, 0}).r, 200);
    EXPECT_GT(SeenAt(camera, {-1, -3, 0}).g, 200);
    flare.SetEnabled(false);
    EXPECT_EQ(SeenAt(camera, {1, 3, 0}).r, 0);
}

} // namespace
} // namespace Engine
