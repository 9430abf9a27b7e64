/*
 * Opens windows, alerts, loading views and the fader on the real UI root and checks which lies on
 * top, which blocks input and whose callback runs. Calls go in through the static functions of
 * Windows, and results are read from the scene tree, from EventSystem::HitTest and from `calls`.
 * Opening and closing are spread over frames: a window gets its place after a frame and goes once
 * its outro is over, so several tests check right after a call and again after Settle.
 */
#include "WindowScene.h"
#include "camera/SuperCamManager.h"
#include "canvas/pointer/EventSystem.h"
#include "foundation/ServiceLocator.h"
#include "foundation/events/GameEventsManager.h"
#include "graphics/cameras/Camera.h"
#include "graphics/images/Sprite.h"
#include "modes/ITutorial.h"
#include "render/RenderGlobals.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/popups/AlertController.h"
#include "ui/framework/popups/InputMessagePopupController.h"
#include "ui/framework/windows/FaderController.h"
#include "ui/framework/windows/LoadingLayerController.h"
#include "ui/framework/windows/RefreshGate.h"
#include "ui/framework/windows/ServerRequest.h"

namespace {

using namespace Engine;
using namespace Krel::UI;
using testing::ElementsAre;
using Tzor::Client::ResponseError;

struct GameWindows : WindowScene
{
    static WindowController& Open(UILayer layer)
    {
        return *Windows::Open<WindowController>(Alert::GENERIC_ALERT_PREFAB, layer);
    }
    // Named throws when nothing matches, so the dimmers have to exist under the root even while
    // they are switched off.
    static SceneObject& Dimmer(const char* name = "Dimmer") { return Named(Windows::Instance()->Object(), name); }
    static LoadingLayerController& Loading() { return *Windows::Instance()->LoadingLayer(); }
    // A loading view can exist and yet be hidden by a newer one, so both the pointer and the
    // active flag count.
    static bool IsShown(LoadingViewType type)
    {
        return Loading().View(type) && Loading().View(type)->Object().IsActive();
    }
};

TEST_F(GameWindows, TheNewestPopupLiesOverItsDimmerUnlessAnAlertIsOpen)
{
    WindowController& overlay = Open(UILayer::OVERLAY);
    WindowController& screen = Open(UILayer::SCREEN);
    // The bar is no window: it gets neither the top place nor a dimmer, and the count of two
    // popups further down leaves it out.
    Windows::AddToCanvas(world.Create("HealthBar"), UILayer::POPUP);
    EXPECT_TRUE(screen.TopMostWindow() && !overlay.TopMostWindow() && !Dimmer().IsActive());

    WindowController& first = Open(UILayer::POPUP);
    WindowController& alert = Open(UILayer::CRITICAL);
    WindowController& second = Open(UILayer::POPUP);
    EXPECT_TRUE(alert.TopMostWindow() && !second.TopMostWindow() && !screen.TopMostWindow());
    Step(); // the dimmer appears once it has its picture of the screen
    EXPECT_TRUE(Dimmer("CriticalDimmer").IsActive());

    alert.Close();
    Settle();
    EXPECT_TRUE(second.TopMostWindow() && Dimmer().IsActive() && !Dimmer("CriticalDimmer").IsActive());
    // One dimmer serves the whole layer: it lies between the newest popup and the older one, and
    // stays behind switched off when the popups are gone.
    EXPECT_LT(first.Object().SiblingIndex(), Dimmer().SiblingIndex());
    EXPECT_LT(Dimmer().SiblingIndex(), second.Object().SiblingIndex());

    Windows::CloseAllOnLayer(UILayer::POPUP);
    EXPECT_EQ(Windows::GetWindowCountForLayer(UILayer::POPUP), 2); // both still play their outro
    Settle();
    EXPECT_THAT(Windows::GetLayer(UILayer::POPUP)->Children(), ElementsAre(&Dimmer()));
    EXPECT_TRUE(screen.TopMostWindow() && !Dimmer().IsActive());
}

TEST_F(GameWindows, ManyChangesInAFrameAreAnnouncedOnce)
{
    Tzor::Trevane::GameEventsManager::Instance().RegisterListener("ON_REFRESH_UIFX",
                                                                  Listener<>(Windows::Instance(), Note("refresh")));
    Open(UILayer::POPUP);
    Open(UILayer::POPUP);
    Settle();
    EXPECT_THAT(calls, ElementsAre("refresh"));
}

TEST_F(GameWindows, AWindowWaitsOneFrameOutOfSight)
{
    SceneObject& window = Open(UILayer::POPUP).Object();
    SceneObject& hidden = Open(UILayer::POPUP).Object();
    Step();
    // For its first frame the window is parked far to the side. The one that is switched off
    // during this wait must still end up at its place.
    EXPECT_NEAR(window.WorldPosition().x, 999, 0.01);
    hidden.SetActive(false);
    Step();
    for (SceneObject* each : {&window, &hidden})
        EXPECT_EQ(RectTransform::Of(*each).AnchoredPosition(), glm::vec2(0));
}

TEST_F(GameWindows, EveryWayOfEndingRemovesWindowAndDimmer)
{
    using Way = std::function<void(WindowController&)>;
    const Way close = [&](WindowController& window) { window.Close(Note("closed")); };
    const Way hide = [](WindowController& window) { window.Object().SetActive(false); };
    const Way wait = [&](WindowController&) { Step(); };
    const Way destroy = [](WindowController& window) { window.Object().Destroy(); };

    // The numbers are the callbacks expected. A second Close during the outro adds its callback to
    // the first one's, which makes 2. Hiding a closing window still calls back, but destroying an
    // open one calls nobody.
    for (const auto& [ways, callbacks] : std::vector<std::pair<std::vector<Way>, size_t>>{{{close}, 1},
                                                                                          {{wait, close}, 1},
                                                                                          {{close, wait, close}, 2},
                                                                                          {{hide, close}, 1},
                                                                                          {{close, wait, hide}, 1},
                                                                                          {{destroy}, 0}}) {
        calls.clear();
        const Handle window(&Open(UILayer::POPUP));
        for (const Way& way : ways)
            way(*window.Get());
        Settle();
        EXPECT_EQ(calls.size(), callbacks);
        EXPECT_FALSE(window || Dimmer().IsActive());
    }
}

TEST_F(GameWindows, WhatIsMissingOrNoWindowLeavesNothingBehind)
{
    EXPECT_EQ(Windows::Open("Krel/Nowhere", UILayer::SCREEN), nullptr);
    // What was loaded for this attempt must be gone again, so the layer is empty. The two attempts
    // log two errors between them, which are taken out below.
    EXPECT_EQ(Windows::Open("UI/LoadingView/InputBlocker", UILayer::SCREEN), nullptr);
    EXPECT_EQ(Windows::GetLayer(UILayer::SCREEN)->ChildCount(), 0);
    EXPECT_EQ(std::exchange(errors, {}).size(), 2u);
    EXPECT_TRUE(UIPrefabsManager::PrefabExists("ui_bundle/Krel/MainUI"));
    EXPECT_FALSE(UIPrefabsManager::PrefabExists("Krel/MainUI"));
    EXPECT_TRUE(UIPrefabsManager::LoadSprite("Skin/SampleIcon"));
    EXPECT_FALSE(UIPrefabsManager::LoadSprite("Krel/MainUI"));
}

TEST_F(GameWindows, WithoutARootNothingHappensAndFadesStillAnswer)
{
    // The bundle goes before this test has used the root, so none can be built. The calls must get
    // by without logging an error, and FadeOut calls back at once, as no frame passes before the
    // check.
    Tzor::AssetManager::Instance().UnloadBundle("ui_bundle", true);
    EXPECT_EQ(Alert::Show({}), nullptr);
    Windows::ShowLoading(LoadingViewType::SERVER);
    Windows::FadeOut(Note("covered"));
    EXPECT_EQ(Windows::WorldToUIScreen({1, 2, 3}), glm::vec3(1, 2, 3));
    EXPECT_THAT(calls, ElementsAre("covered"));
}

TEST_F(GameWindows, ConvertBetweenBattleScreenAndCanvas)
{
    Screen::SetNativeSize({674, 1400});
    Screen::dpi = 480;
    world.Create("RenderGlobals").Add<RenderGlobals>();
    world.Create("Sequencer").Add<SuperCamManager>();
    ASSERT_TRUE(
        SuperCamManager::InitializeCamera(&world.Create("Stage"), SuperCamManager::DEFAULT_IDLE_SEQUENCE, true));
    const Camera& camera = *SuperCamManager::BattleCamera();
    Windows::Instance();
    Windows::UpdateDragThreshold();
    Step();
    EXPECT_EQ(EventSystem::Instance().dragThreshold, 30);
    EXPECT_LT(glm::distance(Windows::ViewSize(), {337, 700}), 0.01);

    // The point is at the right edge, a quarter of the way up. The canvas has half as many units
    // as the screen has pixels, 337 by 700, and counts from the middle, so x is 337 / 2 = 168.5
    // and y is 350 / 2 - 350 = -175.
    const glm::vec3 unit = camera.ScreenToWorldPoint({674, 350, 20});
    EXPECT_LT(glm::distance(Windows::SuperCamToUIRect(unit), {168.5, -175}), 0.01);
    EXPECT_LT(glm::distance(Windows::WorldToUIScreen(Windows::SuperCamToUICam(unit)), {674, 350, 10}), 0.01);
}

TEST_F(GameWindows, AnAlertTakesOneAnswer)
{
    const Handle alert(Alert::Show(
        {.windowActions = {Note("buy")}, .buttonInfo = {"Buy", "Later", "3", "4"}, .onClose = Note("closed")}));
    Settle();
    SceneObject& buy = Named(alert.Get()->Object(), "Action1");
    EXPECT_EQ(buy.GetBelow<Label>()->Text(), "Buy");
    Tap(buy);
    Tap(buy);
    // Calls the click directly, past the hit test, so that the alert itself has to refuse another
    // answer. The close callback waits for the outro, which is why `closed` is missing until
    // Settle.
    buy.Get<Tzor::Trevane::UI::ButtonBaseController>()->onClick.Call();
    alert.Get()->Close();
    EXPECT_THAT(calls, ElementsAre("buy"));
    Settle();
    EXPECT_THAT(calls, ElementsAre("buy", "closed"));
    EXPECT_FALSE(alert);
}

TEST_F(GameWindows, AnAlertWithoutActionsOnlyContinues)
{
    const Handle alert(Alert::Show({.buttonInfo = {"Yes", "No"}, .showClose = false}));
    Settle();
    // Without an action there is one button, and it doesn't use the texts in buttonInfo. This test
    // makes no localization table, so the button shows its key.
    const auto buttons = alert.Get()->Object().GetAllBelow<Tzor::Trevane::UI::ButtonBaseController>();
    ASSERT_EQ(buttons.size(), 1u);
    EXPECT_EQ(buttons[0]->buttonText.Get()->Text(), "ID_BUTTON_CONTINUE");
    EXPECT_TRUE(Named(alert.Get()->Object(), "Elder").IsActive());

    Tap(buttons[0]->Object());
    Settle();
    EXPECT_FALSE(alert);
}

TEST_F(GameWindows, AnAcornShrugsAtAFailure)
{
    SceneObject& alert = Alert::Show({.isFailure = true})->Object();
    EXPECT_TRUE(Named(alert, "Acorn").IsActive());
    EXPECT_FALSE(Named(alert, "Elder").IsActive());
}

TEST_F(GameWindows, TheTextPopupConfirmsOnceAndKeepsTheBackKeyWhileTyping)
{
    auto* popup = Windows::Open<InputMessagePopupController>("Krel/0.0_Global/InputMessagePopup", UILayer::POPUP);
    popup->Init([&](const std::string& text) { calls.push_back(text); }, "Hi");
    Settle();
    Tap(Named(popup->Object(), "Message"));
    Type(" oops");
    // The key goes to the text field and not to the popup. It drops what was typed since the tap,
    // so the field is back at Hi and the next typing makes Hi all.
    Hit(Key::ESCAPE);
    ASSERT_FALSE(popup->IsClosing());

    Tap(Named(popup->Object(), "Message"));
    Type(" all");
    Tap(Named(popup->Object(), "Confirm"));
    // The popup still plays its outro here, so the pointer holds, and a second confirm must be
    // ignored.
    popup->OnClickConfirm();
    EXPECT_THAT(calls, ElementsAre("Hi all"));
}

TEST_F(GameWindows, TheBackKeyClosesTheNewestAndThenAsksToQuit)
{
    Alert::Show({.uiLayer = UILayer::POPUP, .onClose = Note("first")});
    Alert::Show({.uiLayer = UILayer::POPUP, .onClose = Note("second")});
    // The first press closes the second alert, the next press the first one, and the third, with
    // no popup left, opens a question on the CRITICAL layer. The game quits by that question's
    // button, not by the key.
    for (int press = 0; press < 3; ++press) {
        Settle();
        Hit(Key::ESCAPE);
    }
    Settle();
    EXPECT_THAT(calls, ElementsAre("second", "first"));
    EXPECT_FALSE(world.IsQuitting());
    Tap(Named(*Windows::GetLayer(UILayer::CRITICAL), "Action1"));
    EXPECT_TRUE(world.IsQuitting());
}

TEST_F(GameWindows, TheBackKeyEndsANoticeButAnswersNoQuestion)
{
    // An empty callback makes the alert a mere notice, which the key may close. With an action the
    // alert stays open and the action isn't run, so `calls` is empty after both rounds.
    for (const Alert::Callback& action : {Alert::Callback(), Alert::Callback(Note("restart"))}) {
        const Handle alert(Alert::Show({.windowActions = {action}, .buttonInfo = {"Continue"}, .showClose = false}));
        Settle();
        Hit(Key::ESCAPE);
        Settle();
        EXPECT_EQ(static_cast<bool>(alert), static_cast<bool>(action));
    }
    EXPECT_THAT(calls, ElementsAre());
}

TEST_F(GameWindows, TheBackKeyWaitsForLoadingViewsFaderAndTutorial)
{
    WindowController& popup = Open(UILayer::POPUP);
    Windows::ShowLoading(LoadingViewType::IAP);
    Windows::HideLoading(LoadingViewType::SERVER);
    EXPECT_FALSE(Loading().Showing());
    Hit(Key::ESCAPE);
    Windows::HideLoading(LoadingViewType::IAP);

    // The fade back in is asked for as soon as the screen is covered, so the key is pressed during
    // a fade, and Settle brings it to an end.
    Windows::FadeOut([] { Windows::FadeIn(); });
    Hit(Key::ESCAPE);
    Settle();

    struct Running : Krel::ITutorial
    {
        bool InTutorial() const override { return true; }
    } tutorial;
    Tzor::Trevane::Services::ServiceLocator::Register<Krel::ITutorial>(tutorial);
    Hit(Key::ESCAPE);
    Tzor::Trevane::Services::ServiceLocator::Unregister<Krel::ITutorial>(tutorial);

    // Asserted, because the reference to the popup would dangle if one of the three presses had
    // closed it.
    ASSERT_EQ(Windows::GetWindowCountForLayer(UILayer::POPUP), 1);
    EXPECT_FALSE(popup.IsClosing());
    Hit(Key::ESCAPE);
    EXPECT_TRUE(popup.IsClosing());
}

TEST_F(GameWindows, EveryLoadingViewBlocksInputOnlyWhenAsked)
{
    // The loop relies on the loading types being numbered without gaps from 0 to
    // SLOW_CONNECTION_2. Each is shown twice, yet there is one view, and one HideLoading ends it.
    for (int value = 0; value <= static_cast<int>(LoadingViewType::SLOW_CONNECTION_2); ++value) {
        for (const bool blocks : {false, true}) {
            Windows::ShowLoading(LoadingViewType(value), blocks);
            Step();
            EXPECT_EQ(EventSystem::HitTest({225, 487}) != nullptr, blocks) << value;
        }
        EXPECT_EQ(Windows::GetWindowCountForLayer(UILayer::LOADING), 1);
        Windows::HideLoading(LoadingViewType(value));
        Settle(); // one type of view takes time to fade out
    }
}

TEST_F(GameWindows, ALoadingViewHidesEarlierOnesUnlessTheyStay)
{
    using enum LoadingViewType;
    Windows::ShowLoading(NO_CONNECTION, false, true);
    for (const LoadingViewType type : {DIMMER, UI, SERVER, IAP})
        Windows::ShowLoading(type);
    EXPECT_TRUE(IsShown(IAP) && IsShown(NO_CONNECTION) && !IsShown(SERVER));

    // The newest of the hidden views comes back, here SERVER. Removing DIMMER while it is hidden
    // leaves NO_CONNECTION, UI and SERVER, which makes 3.
    Windows::HideLoading(IAP);
    EXPECT_TRUE(IsShown(SERVER) && !IsShown(UI) && !IsShown(DIMMER));
    Windows::HideLoading(DIMMER);
    Step();
    EXPECT_EQ(Windows::GetWindowCountForLayer(UILayer::LOADING), 3);
}

TEST_F(GameWindows, ALoadingViewThatLetsInputThroughUnblocksNoOther)
{
    using enum LoadingViewType;
    // With IAP, the newer SERVER view hides the blocking one, which must go on blocking. With
    // SERVER, both calls meet in the same view, and the later false must not undo the earlier
    // request.
    for (const LoadingViewType blocking : {IAP, SERVER}) {
        Windows::ShowLoading(blocking);
        Windows::ShowLoading(SERVER, false);
        Step();
        EXPECT_NE(EventSystem::HitTest({225, 487}), nullptr);
        Windows::HideLoading(SERVER);
        Windows::HideLoading(blocking);
    }
}

TEST_F(GameWindows, AHeldLoadingViewOutlastsAnothersWait)
{
    using enum LoadingViewType;
    // The returned pointer is the hold, and the view lives until the last hold is released.
    // HideLoading gives back what ShowLoading took, not this one.
    std::shared_ptr<void> hold = Loading().Hold(SERVER);
    Windows::ShowLoading(SERVER);
    Windows::HideLoading(SERVER);
    EXPECT_TRUE(Loading().View(SERVER));
    hold.reset();
    Step();
    EXPECT_FALSE(Loading().HasAnyView());

    // A loading view blocks input only as long as one of its holders has asked it to.
    hold = Loading().Hold(SERVER);
    const std::shared_ptr<void> other = Loading().Hold(SERVER, false);
    Step();
    EXPECT_NE(EventSystem::HitTest({225, 487}), nullptr);
    hold.reset();
    Step();
    EXPECT_TRUE(Loading().View(SERVER));
    EXPECT_EQ(EventSystem::HitTest({225, 487}), nullptr);
}

// The hub's battle page blocks input for less than a frame if it comes into view and has nothing to present.
TEST_F(GameWindows, ABlockThatIsOverWithinItsFrameTakesNoTap)
{
    const auto present = []() -> Routine {
        co_await NextFrame();
        // The hold ends with the routine's scope, in the same frame in which it was taken, so the
        // block has to be gone when the hit test follows.
        const std::shared_ptr<void> hold = Loading().Hold(LoadingViewType::INVISIBLE);
    };
    const RoutineHandle presenting = Loading().StartRoutine(present());
    while (presenting.IsRunning())
        Step();
    EXPECT_EQ(EventSystem::HitTest({10, 10}), nullptr);
}

TEST_F(GameWindows, TheFaderQueuesItsCallers)
{
    Windows::FadeIn(Note("uncovered already"));
    Windows::FadeOut(Note("a"));
    Windows::FadeOut(Note("b"));
    // This isn't answered yet: after Settle the screen is still covered and the fader is in
    // FADE_IDLE. FadeOut calls made in that state are answered ahead of the waiting fade in, and
    // `early` and `late` follow in their order once the cover goes.
    Windows::FadeIn(Note("early"));
    Settle();
    EXPECT_EQ(Windows::Instance()->Fader()->CurrentState(), FaderController::FaderState::FADE_IDLE);
    const auto* cover = EventSystem::HitTest({10, 10});
    EXPECT_NE(cover, nullptr);
    Windows::ShowLoading(LoadingViewType::INVISIBLE);
    EXPECT_NE(EventSystem::HitTest({10, 10}), cover) << "it hides what shows how far the game has loaded";
    Windows::HideLoading(LoadingViewType::INVISIBLE);

    Windows::FadeOut(Note("covered already"));
    Windows::FadeIn(Note("late"));
    Windows::FadeOut(Note("at once"));
    Settle();
    EXPECT_THAT(calls, ElementsAre("uncovered already", "a", "b", "covered already", "at once", "early", "late"));
    EXPECT_FALSE(Windows::IsFading());
    EXPECT_EQ(EventSystem::HitTest({10, 10}), nullptr);
}

// Two requests that don't disturb each other: a new question on `search` silences the older one on
// `search`, but not the one on `join`. Both are tied to the component, so its end drops their
// answers.
struct AskingScreen : Component
{
    ServerRequest search{this};
    ServerRequest join{this};
};

TEST_F(GameWindows, AScreenHearsOnlyTheReplyToItsLastQuestion)
{
    auto& screen = world.Create("Screen").Add<AskingScreen>();
    const auto ask = [&]() -> Tzor::Client::Answer<std::string> {
        return screen.search.Expect([this](const std::string& found) { calls.push_back(found); },
                                    [this](const ResponseError& error) { calls.push_back(error.message); });
    };
    const auto stale = ask();
    const auto fresh = ask();
    const Tzor::Client::Done joined = screen.join.Expect(Note("joined"));
    stale({}, "old");
    fresh({}, "new");
    EXPECT_TRUE(IsShown(LoadingViewType::SERVER));
    joined({});
    EXPECT_FALSE(IsShown(LoadingViewType::SERVER));
    ask()(ResponseError{.message = "failed"}, {});

    const auto tooLate = ask();
    // Destroying the screen must also take away the loading view of its open question, as the
    // answer that comes later is no longer heard.
    screen.Object().Destroy();
    Step(2);
    EXPECT_FALSE(IsShown(LoadingViewType::SERVER));
    tooLate({}, "too late");
    EXPECT_THAT(calls, ElementsAre("new", "joined", "failed"));
}

struct CountingScreen : Component
{
    RefreshGate gate;
    int fetches = 0;

    void Refresh() { fetches += gate.Pass(); }
};

TEST_F(GameWindows, AScreenFetchesOnceForManyChanges)
{
    auto& screen = world.Create("Screen").Add<CountingScreen>();
    screen.Refresh();
    // 50 frames of 0.02 seconds make one second, and all that time the second fetch is put off.
    // The 200 frames after it, four seconds, bring a single fetch for all fifty changes.
    for (int change = 0; change < 50; ++change) { // within a second
        screen.gate.OpenAndRefreshSoon(screen, &CountingScreen::Refresh);
        Step();
    }
    EXPECT_EQ(screen.fetches, 1);
    Step(200);
    EXPECT_EQ(screen.fetches, 2);
}

} // namespace
