/*
 * Drives the widgets of one sample page by taps, typed text, account changes and passing frames,
 * and reads back what they show. The fixture loads the page and steps once before a test begins. A
 * widget is found by its type with The, while Part, TextOf and AlphaOf reach into a named one, and
 * Box adds plain rectangles for tests that build their own objects. Animations need frames to
 * pass, so the tests step or settle before they look at an end result, and calls collects the
 * callbacks in order.
 */
#include "../windows/WindowScene.h"
#include "animation/ClipPlayer.h"
#include "canvas/CanvasGroup.h"
#include "canvas/layout/Fitters.h"
#include "canvas/text/TextField.h"
#include "foundation/Providers.h"
#include "foundation/ServiceLocator.h"
#include "foundation/events/GameEventsManager.h"
#include "model/player/User.h"
#include "ui/framework/UIColors.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/layout/SwapUtility.h"
#include "ui/framework/layout/WidePose.h"
#include "ui/framework/widgets/ArrowSelector.h"
#include "ui/framework/widgets/InfoWidgets.h"
#include "ui/framework/widgets/InputLayerController.h"
#include "ui/framework/widgets/ProgressBarController.h"
#include "ui/framework/widgets/ProgressPipController.h"
#include "ui/framework/widgets/StarRating.h"
#include "ui/framework/widgets/TextValidationController.h"
#include "ui/framework/widgets/TimerWidgetController.h"
#include "ui/framework/widgets/UIAnimEventController.h"

using testing::ElementsAre;

namespace {

struct Widgets : WindowScene
{
    Engine::SceneObject& page = *UIPrefabsManager::Load("Skin/SampleWidgets", Windows::GetLayer(UILayer::SCREEN));

    Widgets() { Step(); }

    template <class T> T& The() { return *page.GetBelow<T>(); }
    Engine::SceneObject& Part(std::string_view widget, std::string_view name)
    {
        // Searches inside the widget because names such as Label and Option occur in several of
        // them.
        return Named(Named(page, widget), name);
    }
    std::string TextOf(std::string_view widget, std::string_view name)
    {
        return Part(widget, name).Get<Engine::Label>()->ShownText();
    }
    float AlphaOf(std::string_view widget, std::string_view name)
    {
        return Engine::CanvasGroup::Of(Part(widget, name)).Alpha();
    }

    Engine::RectTransform& Box(Engine::SceneObject& parent, glm::vec2 size, glm::vec2 position = {0, 0})
    {
        auto& rect = world.Create("Box", &parent).Add<Engine::RectTransform>();
        rect.SetSizeDelta(size);
        rect.SetAnchoredPosition(position);
        return rect;
    }
};

} // namespace

TEST_F(Widgets, ABarThatOverflowsIsFullBeforeItsLabelArrives)
{
    auto& bar = The<Krel::UI::ProgressBarController>();
    bar.AnimateWithText(50, 150, 100, Note("done"));
    Step(5);
    EXPECT_NEAR(bar.Fill(), 0.74, 0.01);
    Step(19);
    EXPECT_EQ(bar.Fill(), 1);
    // The bar stops at 1 when the amount reaches 100, while the label goes on counting to 150.
    EXPECT_THAT(TextOf("Progress", "Label"), testing::AnyOf("99/100", "100/100"));
    Settle();
    EXPECT_EQ(TextOf("Progress", "Label"), "150/100");
    EXPECT_THAT(calls, ElementsAre("done"));

    // A total of 0 must give an empty bar, not 0 / 0.
    bar.AnimateWithText(0, 0, 0);
    Step();
    EXPECT_EQ(bar.Fill(), 0);
}

TEST_F(Widgets, ASkippedBarShowsItsTargetAndThenCallsBack)
{
    auto& bar = The<Krel::UI::ProgressBarController>();
    bar.bar = &Box(page, {10, 10}).Object(); // this bar is scaled, not filled
    bar.Set(-0.2f);
    bar.Animate(0.8f, Note("done"), 5);
    bar.Skip();
    Step();
    EXPECT_FLOAT_EQ(bar.bar.Get()->Scale().x, 0.8f);
    // Skip shows the target in the next frame; the callback follows one frame later.
    EXPECT_TRUE(calls.empty());
    Step();
    EXPECT_THAT(calls, ElementsAre("done"));

    bar.Animate(0);
    page.SetActive(false);
    EXPECT_FALSE(bar.IsPlaying());
}

TEST_F(Widgets, StarsAndPipsLightOneByOne)
{
    auto& stars = The<Krel::UI::StarRatingController>();
    // There are three stars, so 4 is refused and its callback never comes.
    stars.SetStarRating(4, Note("too many"));
    EXPECT_THAT(std::exchange(errors, {}), ElementsAre("Trying to set more stars than is available!"));
    stars.SetStarRatingImmediate(1);
    stars.AddStars(3, Note("added"));
    Step(15);
    EXPECT_THAT((std::array{AlphaOf("Star1", "Lit"), AlphaOf("Star2", "Lit"), AlphaOf("Star3", "Lit")}),
                ElementsAre(1, 1, 0));
    Settle();
    EXPECT_EQ(AlphaOf("Star3", "Lit"), 1);

    stars.SetStarRating(3);
    Step();
    EXPECT_TRUE(stars.IsPlaying());
    stars.Skip();
    Step(20);
    EXPECT_FALSE(stars.IsPlaying());

    auto& pip = The<Krel::UI::ProgressPipController>();
    pip.ToggleBar(true);
    EXPECT_EQ(AlphaOf("Pip1", "Fill"), 1);
    pip.ToggleBar(false);
    EXPECT_EQ(AlphaOf("Pip1", "Fill"), 0);
    pip.PlayFill(Note("filled"));
    Settle();
    EXPECT_THAT(calls, ElementsAre("added", "filled"));
}

TEST_F(Widgets, ATimerTicksEachSecondAndExpiresOnce)
{
    auto& timer = The<UI::TimerWidgetController>();
    // The second Init takes the place of this one, whose callback must not come even when its time
    // has passed.
    timer.Init(clock.UtcTime() + 1, Note("replaced"));
    timer.Init(clock.UtcTime() + 2.5, Note("expired"), "in {0}!");
    const std::string first = TextOf("Timer", "Label");
    EXPECT_THAT(first, testing::MatchesRegex("in .*2.*!"));
    // 51 frames make about one second, which takes 2.5 down to 1.5.
    Step(51);
    EXPECT_NEAR(timer.TimeLeft(), 1.5, 0.03);
    EXPECT_NE(TextOf("Timer", "Label"), first);
    Step(200);
    // A time that isn't in the future calls back within Init, before the next frame.
    timer.Init(clock.UtcTime(), Note("at once"));
    EXPECT_THAT(calls, ElementsAre("expired", "at once"));
}

TEST_F(Widgets, SelectorsWrapAndTheirLabelsFollowTheSlide)
{
    auto& list = The<Krel::UI::ArrowListSelectorController>();
    // D is not an option, so the list begins at A; going back from there wraps to index 2 at once,
    // while the label waits for the slide.
    list.Init({"A", "B", "C"}, "D");
    Tap(Part("Place", "Previous"));
    EXPECT_EQ(list.GetCurrentIndex(), 2);
    EXPECT_EQ(TextOf("Place", "Option"), "A");
    Step(4);
    Tap(Part("Place", "Previous")); // while the slide still runs
    Settle();
    EXPECT_EQ(TextOf("Place", "Option"), "B");

    auto& number = The<Krel::UI::ArrowNumberSelectorController>();
    EXPECT_EQ(TextOf("Amount", "Option"), "0");
    number.Init(0, 5000, 4000);
    EXPECT_EQ(TextOf("Amount", "Option"), "4000");
    // Each start is first brought between min and 100: 150 becomes 100 and -5 becomes 0, so the
    // tap wraps to the other end. Buttons move by 25, as from 50 to 75; 90 + 25 is over 100 and
    // wraps to 10 instead of stopping at the maximum.
    for (const auto& [min, start, button, result] :
         {std::tuple{0, 150, "Next", 0}, {0, -5, "Previous", 100}, {10, 90, "Next", 10}, {0, 50, "Next", 75}}) {
        number.Init(min, 100, start, Note("step"));
        Tap(Part("Amount", button));
        EXPECT_EQ(number.GetCurrentAmount(), result);
    }
    // One for each tap; Init itself doesn't call back.
    EXPECT_EQ(calls.size(), 4u);
}

TEST_F(Widgets, OnlyThePanelOfTheLocalPlayerFollowsTheAccount)
{
    using namespace Tzor::Trevane;
    struct Account : Services::IUserProvider
    {
        Tzor::Client::Model::User user;
        const Tzor::Client::Model::User* User() const override { return &user; }
    } account;
    // The account is a local object, so it has to be unregistered before it goes out of scope.
    Services::ServiceLocator::Register<Services::IUserProvider>(account);
    const auto renameTo = [&](const char* name) {
        account.user.nickname = name;
        GameEventsManager::Instance().BroadcastMessage("ACCOUNT_UPDATED");
        return TextOf("Player", "Nickname");
    };

    auto& panel = The<Krel::UI::UserInfoController>();
    panel.SetInfoForLocalUser();
    EXPECT_EQ(renameTo("Fern#12"), "Fern");
    // The icon's name loses its pf_ prefix, an unknown badge gives the default, and without a
    // guild the icon is ignored.
    for (const auto& [guild, icon, shown] : {std::tuple{"Owls", "pf_guild_icon_02", "guild_icon_02"},
                                             {"Owls", "no_such_badge", "guild_icon_default"},
                                             {"", "pf_guild_icon_02", "guild_icon_none"}}) {
        panel.Init({"<size=99>Nettle", guild, icon, 5});
        EXPECT_EQ(Part("Player", "GuildIcon").Get<Engine::Image>()->GetSprite().Get()->name, shown);
    }
    // After Init the panel belongs to another player, so the account's new name doesn't reach it.
    // The tag in the nickname is shown as plain text.
    EXPECT_EQ(renameTo("Moss"), "<size=99>Nettle");
    Services::ServiceLocator::Unregister<Services::IUserProvider>(account);
}

TEST_F(Widgets, ANameIsCheckedWhileItIsTyped)
{
    auto& check = The<Krel::UI::TextValidationController>();
    const auto warningFor = [&](const char* text) {
        The<Engine::TextField>().SetText(text);
        EXPECT_EQ(check.IsValid(), !Part("Name", "WarningText").IsActive());
        return TextOf("Name", "WarningText");
    };
    check.Init({"^[a-z0-9]+$", 3, 12, "ID_EMPTY"});
    EXPECT_EQ(warningFor("ab"), "ID_17_NAME_WARNING_LENGTH");
    EXPECT_EQ(warningFor("abcd!"), "ID_17_NAME_WARNING_INVALID_CHARACTERS");
    EXPECT_EQ(warningFor(""), "ID_EMPTY");
    EXPECT_EQ(warningFor("abc1"), "");
    check.OverrideValid(false);
    EXPECT_FALSE(check.IsValid());

    // The bracket never closes, so this is no valid pattern. Some rule still applies: it accepts
    // a! and refuses !a.
    check.Init({"(", 0, 12, ""});
    EXPECT_EQ(warningFor("a!"), "");
    EXPECT_NE(warningFor("!a"), "");
}

TEST_F(Widgets, ThePaletteAnswersOrFallsBack)
{
    using Tzor::Client::Consumables::Types;
    using UI::UIColorsHelper;
    EXPECT_NE(UIColorsHelper::GetRarityColor(3).textColor, UIColorsHelper::GetRarityColor(0).textColor);
    EXPECT_EQ(UIColorsHelper::GetRarityColor(4).textColor, Engine::Color::Clear());
    // A currency without a colour of its own returns the fallback; TEAM_XP has one, as its alpha
    // of 1 can't come from the clear fallback.
    EXPECT_EQ(UIColorsHelper::GetCurrencyColor(Types::PRISM_CURRENCY, Engine::Color::White()), Engine::Color::White());
    EXPECT_EQ(UIColorsHelper::GetCurrencyColor(Types::TEAM_XP, Engine::Color::Clear()).a, 1);
}

TEST_F(Widgets, SwappedThingsEndInEachOthersContainers)
{
    using Krel::UI::SwapUtility;
    Engine::SceneObject &left = Box(page, {50, 50}, {-80, 0}).Object(), &right = Box(page, {50, 50}, {80, 30}).Object();
    auto& first = Box(left, {10, 10}).Object().Add<SwapUtility::Swapable>();
    auto& second = Box(right, {10, 10}).Object().Add<SwapUtility::Swapable>();
    SwapUtility::SwapAnimated(page, first, second, 0.2f, Note("swapped"));
    EXPECT_EQ(first.SwapContainer(), &page);
    Settle();
    EXPECT_EQ(first.SwapContainer(), &right);
    EXPECT_EQ(second.SwapContainer(), &left);
    EXPECT_LT(glm::length(first.Object().Position()), 0.1);
    EXPECT_THAT(calls, ElementsAre("swapped"));
}

TEST_F(Widgets, AWidePlaceIsArrangedAnewAndANarrowOneAsBefore)
{
    Engine::RectTransform& rect = Box(page, {100, 100});
    Engine::RectTransform& child = Box(rect.Object(), {10, 10}, {1, 2});
    child.Object().name = "Child";
    const auto clip = std::make_shared<Engine::Clip>();
    clip->tracks = {{.path = "Child", .property = "anchoredPosition", .times = {0}, .values = {{30, 40, 0, 0}}}};
    auto& pose = rect.Object().Add<Krel::UI::WidePose>();
    pose.ratio = 2;
    pose.clip = clip;

    // At a height of 100, the ratio of 2 is reached at 200 but not at 199. Going down to 150 must
    // bring back the old position, and 200 then applies the clip a second time.
    for (const int width : {199, 200, 300, 150, 200}) {
        rect.SetSize({width, 100});
        Step();
        EXPECT_EQ(child.AnchoredPosition(), width < 200 ? glm::vec2(1, 2) : glm::vec2(30, 40)) << width;
    }
}

TEST_F(Widgets, RelaysHandThePointerOn)
{
    using Layer = Krel::UI::InputLayerController;
    struct Ear : Engine::Component, Layer::IInputLayerListener
    {
        std::string heard;
        void OnLayerPointerDown(Engine::PointerEvent&) override { heard += "down "; }
        void OnLayerEndDrag(Engine::PointerEvent&) override { heard += "end "; }
    };
    Engine::SceneObject& area = Box(page, {999, 999}).Object();
    area.Add<Engine::HitArea>();
    auto& ear = area.Add<Ear>();
    auto& layer = area.Add<Layer>();
    // Added twice and removed once, the listener still hears each event once: every add counts,
    // and a removal takes back one.
    layer.AddListener(&ear);
    layer.AddListener(&ear);
    layer.RemoveListener(&ear);

    Touch(Engine::InputEvent::POINTER_DOWN, {100, 100});
    // 40 pixels are far enough to become a drag, so lifting the finger also ends one.
    Touch(Engine::InputEvent::POINTER_MOVE, {140, 100});
    Step(2);
    Touch(Engine::InputEvent::POINTER_UP, {140, 100});
    EXPECT_EQ(ear.heard, "down end ");
}
