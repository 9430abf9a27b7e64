// The camera of a real battle: how the device's profile and the effects change it.

#include "../player/Rehearsal.h"
#include "camera/SuperCamManager.h"
#include "engine/scene/World.h"
#include "fx/FXManager.h"
#include "graphics/cameras/Camera.h"
#include "graphics/cameras/MeshRenderer.h"
#include "render/post/PostEffectsController.h"
#include "render/profiles/PlayerGFXLevel.h"
#include "render/profiles/RenderProfileManager.h"

#include <gtest/gtest.h>

namespace Journeys {

// The tests start from the menu and create the Rehearsal themselves, so a test can still change
// the graphics level before its battle is set up.
struct BattleCamera : testing::Test
{
    TestPlayer player;

    void SetUp() override { player.StartInMenu(); }

    // The camera is looked up afresh on each call and dereferenced at once, so call this only
    // after a Rehearsal has been created.
    static Engine::Camera& Cam() { return *SuperCamManager::BattleCamera(); }

    // How long the river is on the screen, in pixels, from one edge of the arena to the other.
    static float RiverLength()
    {
        // Both points are on the river's line, 9 to each side of its middle. A sideways move of
        // the camera shifts both ends alike, so the difference mainly measures how close the
        // camera is.
        return Cam().WorldToScreenPoint({9, 0, 0}).x - Cam().WorldToScreenPoint({-9, 0, 0}).x;
    }
};

TEST_F(BattleCamera, ShowsWhatThePlayersLevelAllows)
{
    // The level must be applied before the Rehearsal is created, so that the camera and the arena
    // are set up under it.
    PlayerGFXLevel::SetCurrentPlayerGFXLevel(1);
    PlayerGFXLevel::Apply();
    const Rehearsal battle(player);
    const auto& effects = *Cam().Object().Get<PostEffectsController>();
    EXPECT_TRUE(effects.IsEnabled() && effects.enableVignette);
    EXPECT_FALSE(effects.enableBloom);

    ASSERT_TRUE(RenderProfileManager::alphasGeoGroup) << "every arena has a group of extra detail";
    EXPECT_FALSE(RenderProfileManager::alphasGeoGroup.Get()->IsActive());
    const auto* river = Engine::World::Instance().Find("LevelContainer/River")->Get<Engine::MeshRenderer>();
    EXPECT_EQ(river->FirstMaterial()->GetShader().Name(), "Tzor/Environment/Environment Playfield") << "still water";
    player.Picture("camera-low-detail", 1);
}

TEST_F(BattleCamera, ShakesAndClosesInWhenAKingFallsAndThenRests)
{
    const Rehearsal battle(player);
    player.Picture("camera-resting", 1.5);
    const float resting = RiverLength();
    const glm::vec3 home = Cam().Object().WorldPosition();

    Engine::SceneObject& king = Engine::World::Instance().Create("King");
    king.SetPosition({0, 0, 13});
    FXManager::Instance().LoadFX("ec_tower_king_fall_team1", king)->Play();
    float farthestAside = 0;
    // The picture swings to both sides, so a single sample might catch it passing through its
    // resting place. Stepping frame by frame keeps the largest distance.
    for (double seconds = 0; seconds < 0.4; seconds += TestPlayer::FRAME_SECONDS) {
        player.Step();
        farthestAside = std::max(farthestAside, std::abs(Cam().Object().WorldPosition().x - home.x));
    }
    EXPECT_GT(farthestAside, 0.01f);
    EXPECT_LT(farthestAside, 0.5f);

    // The loop has used 0.4 seconds already, so this is about 0.8 seconds into the effect. A ratio
    // between 1.06 and 1.10 passes.
    player.Picture("camera-king-falls", 0.4); // when it is closest
    EXPECT_NEAR(RiverLength() / resting, 1.08f, 0.02f);

    // Position and zoom are both compared with the values from before the effect, since a shake
    // could leave a small offset behind even when the idle state is back.
    player.Wait(2.5);
    EXPECT_TRUE(SuperCamManager::Instance().PlayingIdle());
    EXPECT_NEAR(RiverLength(), resting, 0.1f);
    EXPECT_LT(glm::distance(Cam().Object().WorldPosition(), home), 0.001f);
}

} // namespace Journeys
