/*
 * Tries camera helpers on the rig of the fixture: the width of the view, shaking, lens flares and
 * previews of sequences. Most effects show only after Step has run frames, while flares and
 * previews are checked right after the call. The preview test destroys the manager first, so the
 * helpers must do without it.
 */
#include "extras/camera/SuperCamTools.h"

#include "../../camera/SuperCamTest.h"
#include "extras/camera/CamShake.h"
#include "extras/camera/CameraExtension.h"
#include "extras/camera/LensFlareSwitch.h"
#include "particles/LensFlare.h"

using namespace Engine;

using CameraTools = SuperCamTest;

TEST_F(CameraTools, TheWidthOfTheViewFollowsFromItsHeight)
{
    Screen::SetNativeSize({600, 800});
    Step();
    rig.Cam()->fieldOfView = 90;
    // The tangent of half the height, 1 at 45 degrees, times the aspect of 0.75 gives an angle of
    // 36.87 degrees, and twice that is the width.
    EXPECT_NEAR(Tzor::Trevane::CameraExtension::HorizontalFieldOfView(*rig.Cam()), 73.74, 0.01);
}

TEST_F(CameraTools, ARattledObjectEndsWhereItWas)
{
    SceneObject& chest = world.Create("chest");
    auto& rattle = chest.Add<CamShake>();
    rattle.target = &chest;
    rattle.ApplyShake(0.5f, 2, 0.99f);
    for (int frame = 0; frame < 20; frame++) {
        Step();
        EXPECT_LE(glm::length(chest.Position()), 2);
    }
    // Still displaced after 20 frames, so the shake is known to have happened; 10 more must bring
    // the object back.
    EXPECT_NE(chest.Position(), glm::vec3(0));
    for (int frame = 0; frame < 10; frame++)
        Step();
    EXPECT_LT(glm::length(chest.Position()), 1e-4);
}

TEST_F(CameraTools, FlaresAreSwitchedWithoutTheCameraThatShowsTheBattle)
{
    auto& flares = *rig.Object().GetBelow<LensFlareBatch>(Search::ALL);
    Camera& own = world.Create("flares").Add<Camera>();
    for (Camera* drawing : {rig.Cam(), &own}) {
        flares.flareCamera = drawing;
        for (const bool active : {false, true}) {
            SuperCamUtility::ToggleLensFlare(active);
            EXPECT_EQ(flares.IsEnabled(), active);
            // A camera that serves the flares alone goes on and off with them. If they are drawn
            // by the camera of the rig, that one stays on, and the other is left as it was.
            EXPECT_EQ(own.IsEnabled(), active || drawing != &own);
            EXPECT_TRUE(rig.Cam()->IsEnabled());
        }
    }
}

TEST_F(CameraTools, ServesPreviewsWithoutASequencer)
{
    EXPECT_EQ(SuperCamUtility::GetUISettings()->GetSplineColor("Move", 0).ToHex(), "#ff5c6cff");
    // An index without a colour of its own gives white.
    EXPECT_EQ(SuperCamUtility::GetUISettings()->GetSplineColor("Move", 5), Color::White());
    Setup::fromMenu = false;
    manager.Destroy();
    SuperCamUtility::ClearSequencesFromCamera();
    EXPECT_EQ(SuperCamUtility::GetSequenceContainer()->ChildCount(), 0);

    SuperCamSequence& shot = Sequence("s_shot", R"({"curves": {"Move": 2, "Start_Move_Blend": {"0": 1, "1": 0}}})");
    // The earlier sequence is never played here; its end is taken through this link. At 0.5 the
    // blend is one half, so 6 lies midway between an end at 10 and the constant 2.
    shot.prevSequence = &Sequence("s_before", SLIDE);
    SuperCamUtility::PreviewAtTime(rig, 0.5f);
    EXPECT_NEAR(X(), 6, 0.01) << "halfway from the end of the one before";
    SuperCamUtility::CleanUpEditor();
    EXPECT_EQ(SuperCamUtility::FindCamera(), nullptr);
}
