/*
 * Checks the older windows manager, its throbbers, its fader and the oldest button in the scene
 * that WindowScene provides. One test leaves out SetUp and finds the throbber on the loading layer
 * of Windows; the other tests of the manager call SetUp before they open or show anything.
 * Callbacks add words to the shared calls list, so one comparison covers which of them ran, how
 * often and in what order. What the player would see is read from the scene objects themselves.
 */
#include "../../../ui/framework/windows/WindowScene.h"
#include "animation/Animator.h"
#include "extras/ui/framework/FrameworkWindowsManager.h"
#include "extras/ui/framework/QuaxButtonController.h"
#include "extras/ui/framework/ThrobberController.h"
#include "ui/framework/windows/LoadingLayerController.h"

namespace {

namespace Old = Tzor::Trevane::UI;
using testing::ElementsAre;

struct OlderWindows : WindowScene
{
    Old::WindowsManager& old = Old::WindowsManager::Instance();

    // Gives the active direct children of the loading layer, each name cut to what follows its
    // last slash: in "UI/LoadingView/CenterThrobber" that slash is at 14, so the name starts at
    // 15. Without a slash rfind gives npos, and npos + 1 wraps to 0, which keeps the whole name.
    std::vector<std::string> ShownOnLoadingLayer()
    {
        std::vector<std::string> names;
        for (const Engine::SceneObject* child : Named(old.MainCanvas()->Object(), "LoadingLayer").Children())
            if (child->IsActive())
                names.push_back(child->name.substr(child->name.rfind('/') + 1));
        return names;
    }
};

TEST_F(OlderWindows, TheBareManagerShowsTheGamesThrobberAndTouchesNoneOfItsLayers)
{
    old.ShowThrobber("any", true);
    EXPECT_TRUE(Windows::Instance()->LoadingLayer()->View(LoadingViewType::SERVER));
    // The name differs from the one the throbber was shown with, and still the view goes away.
    old.HideThrobber("other", false);
    EXPECT_FALSE(Windows::Instance()->LoadingLayer()->HasAnyView());
    EXPECT_FALSE(old.Fading() || old.BlockingInput() || old.GetUICamera());

    Engine::SceneObject& dialogue = world.Create("Dialogue");
    old.AddToCanvas(dialogue, Old::UILayer::DIALOGUE);
    // Without SetUp neither of these calls reaches the scene: the dialogue gets no parent and the
    // screen layer stays active.
    old.ForceToggleLayers(false, Old::UILayer::DIALOGUE);
    EXPECT_EQ(dialogue.Parent(), nullptr);
    EXPECT_TRUE(Windows::GetLayer(UILayer::SCREEN)->IsActive());
}

TEST_F(OlderWindows, EachPathIsOpenOnceAndPopupsAreDimmed)
{
    old.SetUp();
    const std::string path = "UI/LoadingView/CenterThrobber";
    Engine::SceneObject* first = old.OpenWindow(path, Old::UILayer::POPUP);
    old.OpenWindow("UI/LoadingView/CornerThrobber", Old::UILayer::POPUP);
    // The path is already open, so the callback gets the first window and not a second copy. That
    // is why three requests leave only 2 active windows.
    old.OpenWindowAsync(
        path, [&](Engine::SceneObject* window) { calls.push_back(window == first ? "same" : "other"); },
        Old::UILayer::POPUP);
    const Engine::SceneObject& dimmer = Named(old.MainCanvas()->Object(), "Dimmer");
    EXPECT_THAT(calls, ElementsAre("same"));
    EXPECT_EQ(old.ActiveWindows(Old::UILayer::POPUP), 2);
    // Index 1 means that exactly one sibling comes before the dimmer.
    EXPECT_TRUE(dimmer.IsActive() && dimmer.SiblingIndex() == 1);

    old.CloseAllWindows(Old::UILayer::POPUP);
    EXPECT_FALSE(old.IsWindowOpen(path) || dimmer.IsActive());
    EXPECT_EQ(old.ActiveWindows(), 0);
}

TEST_F(OlderWindows, TheCanvasFollowsTheShapeOfTheScreen)
{
    // The size is set before SetUp, and one step passes before the canvas is measured. The screen
    // is taller than wide here, 1536 / 2048 = 0.75.
    Engine::Screen::SetNativeSize({1536, 2048});
    old.SetUp();
    Step();
    EXPECT_NEAR(old.MainCanvas()->Size().y, 600, 0.01);
}

TEST_F(OlderWindows, OneThrobberShowsAndOneBlockerServesAll)
{
    old.SetUp();
    Old::ThrobberController& throbbers = *old.ThrobberControl();
    // Hears changes of the blocking state, not requests: three blocking throbbers add a single
    // "on", and "off" comes once after the hides.
    throbbers.onInputBlockingChange.Add({&throbbers, [this](bool blocks) { calls.push_back(blocks ? "on" : "off"); }});
    throbbers.ShowThrobber("server_throbber", true);
    throbbers.ShowThrobber("server_throbber", true);
    throbbers.ShowThrobber("default_throbber", true);
    EXPECT_THAT(ShownOnLoadingLayer(), testing::UnorderedElementsAre("ThrobberInputBlocker", "CenterThrobber"));

    // This one doesn't block, so it adds nothing to calls. After the three hides the blocker is
    // gone but one throbber remains, which ClearDependencies then removes.
    throbbers.ShowThrobber("heartbeat_throbber", false);
    throbbers.HideThrobber("heartbeat_throbber", true);
    throbbers.HideThrobber("default_throbber", true);
    throbbers.HideThrobber("server_throbber", true);
    EXPECT_THAT(ShownOnLoadingLayer(), ElementsAre("ConnectionCornerThrobber"));
    EXPECT_THAT(calls, ElementsAre("on", "off"));
    throbbers.ClearDependencies();
    EXPECT_THAT(ShownOnLoadingLayer(), testing::IsEmpty());
}

TEST_F(OlderWindows, TheLoadingViewLiesOverTheFaderUntilTheLastUncovering)
{
    old.SetUp();
    old.FadeOutToLoadingView(Note("covered"), {}, true);
    Settle();
    // ElementsAre also checks the order: the loading view comes after the fader and so lies over
    // it.
    EXPECT_THAT(ShownOnLoadingLayer(), ElementsAre("FaderView", "LoadingView"));
    old.FadeInFromLoadingView(Note("uncovered"));
    Settle();
    EXPECT_THAT(ShownOnLoadingLayer(), testing::IsEmpty());

    old.FadeOut(false, {});
    Settle();
    // Both requests are made before the fade has run. Each callback is called, in the order of the
    // requests, and only the second is told that it is the last.
    for (int i = 0; i < 2; ++i)
        old.FadeIn([this](bool isLast) { calls.push_back(isLast ? "last" : "more"); });
    Settle();
    EXPECT_THAT(calls, ElementsAre("covered", "uncovered", "more", "last"));
    EXPECT_FALSE(old.Fading());
}

TEST_F(OlderWindows, TheOldestButtonDrivesItsAnimator)
{
    Engine::SceneObject& object = world.Create("Button");
    object.Add<Engine::Button>();
    auto& animator = object.Add<Engine::Animator>();
    auto& button = object.Add<Quax::UI::ButtonBaseController>();
    Engine::PointerEvent event;

    // In the state OFF a pointer down must not set Press; in GLOW the same event does, until the
    // pointer goes up.
    button.SetState(Quax::UI::ButtonState::OFF);
    button.OnPointerDown(event);
    EXPECT_TRUE(animator.GetBool("Active") && !animator.GetBool("IconOn") && !animator.GetBool("Press"));
    button.SetState(Quax::UI::ButtonState::GLOW);
    button.OnPointerDown(event);
    EXPECT_TRUE(animator.GetBool("Glow") && animator.GetBool("Press"));
    button.OnPointerUp(event);
    EXPECT_FALSE(animator.GetBool("Press"));
}

} // namespace
