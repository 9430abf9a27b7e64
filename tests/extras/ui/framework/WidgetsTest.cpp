/*
 * Checks small widgets of the older interface, each on a page in the screen layer. Most of them do
 * their work in a step of the world, so the tests change something, step, and then look at sizes,
 * visibility or players. The steps are part of what is checked: some states may last for one step
 * only.
 */
#include "../../../ui/framework/windows/WindowScene.h"
#include "animation/ClipPlayer.h"
#include "canvas/CanvasGroup.h"
#include "canvas/layout/Fitters.h"
#include "engine/scene/Template.h"
#include "extras/ui/framework/CurrencyBoxWidget.h"
#include "extras/ui/framework/LayoutHelpers.h"
#include "extras/ui/framework/WidgetParts.h"

namespace {

struct OlderWidgets : WindowScene
{
    Engine::SceneObject& page = *Windows::GetLayer(UILayer::SCREEN);

    // Makes a box whose size and position are relative to its anchors; without a position it lies
    // on its anchor.
    Engine::RectTransform& Box(Engine::SceneObject& parent, glm::vec2 size, glm::vec2 position = {0, 0})
    {
        auto& rect = world.Create("Box", &parent).Add<Engine::RectTransform>();
        rect.SetSizeDelta(size);
        rect.SetAnchoredPosition(position);
        return rect;
    }
};

} // namespace

TEST_F(OlderWidgets, SizesFollowOtherSizesBeforeAnythingShows)
{
    Engine::RectTransform& rect = Box(page, {10, 20});
    auto& copy = rect.Object().Add<Tzor::Trevane::UI::CopyRectComponent>();
    copy.referenceRect = &Box(page, {70, 80});
    copy.copyWidth = true;
    // The box is transparent until its size has been copied, so that nobody sees it jump.
    EXPECT_EQ(Engine::CanvasGroup::Of(rect.Object()).Alpha(), 0);
    Step();
    // Only the width is copied: 70 comes from the reference, while 20 is the box's own height.
    EXPECT_EQ(rect.Size(), glm::vec2(70, 20));
    EXPECT_EQ(Engine::CanvasGroup::Of(rect.Object()).Alpha(), 1);

    Engine::RectTransform& child = Box(rect.Object(), {1, 1});
    rect.Object().Add<Engine::AspectFitter>().SetMode(Engine::AspectMode::WIDTH_CONTROLS_HEIGHT);
    auto& fitter = rect.Object().Add<Tzor::Trevane::UI::LayoutElementFitter>();
    Step();
    // The fitter hides the children for one step while it measures, and the next step brings them
    // back.
    EXPECT_FALSE(child.IsActive());
    Step();
    EXPECT_TRUE(child.IsActive());
    // The height now follows the width, so the copied 70 replaces the former 20.
    EXPECT_EQ(fitter.Preferred().y, 70);
}

TEST_F(OlderWidgets, AnOrnamentRunsOnlyOnTheScreen)
{
    // At 900 the ornament lies outside the screen, so its player is switched off; moved back to 0,
    // it runs again after a step.
    Engine::RectTransform& ornament = Box(page, {10, 10}, {900, 0});
    const auto& player = ornament.Object().Add<Engine::ClipPlayer>();
    ornament.Object().Add<UIAnimationController>();
    Step();
    EXPECT_FALSE(player.IsEnabled());
    ornament.SetAnchoredPosition({0, 0});
    Step();
    EXPECT_TRUE(player.IsEnabled());
}

TEST_F(OlderWidgets, APurseShowsTheIconOfItsCurrency)
{
    // The component names its icon and amount by the names of the children, so the names in both
    // places must agree.
    const Engine::Template purse(Json::ParseText(R"({
        "components": [{"type_name": "CurrencyBoxWidget", "currencyIcon": "Icon", "currencyAmount": "Amount"}],
        "children": [{"name": "Icon", "components": [{"type_name": "Engine::Image"}]},
                     {"name": "Amount", "components": [{"type_name": "Engine::Label"}]}]})"));
    const Engine::SceneObject& box = purse.Instantiate(&page);
    box.Get<UI::CurrencyBoxWidget>()->ShowUserCurrency(Tzor::Client::Consumables::Types::CHEST);
    EXPECT_EQ(Named(box, "Icon").Get<Engine::Image>()->GetSprite().Get()->name, "icon_hc");
}

TEST_F(OlderWidgets, ADragIsToldInTheCanvassUnits)
{
    // Collects each reported distance with a space after it, so a second report would show up in
    // the text.
    struct Ear : Engine::Component, UI::ICanvasDragInputListener
    {
        std::string heard;
        void OnDrag(const glm::vec3& delta) override { heard += fmt::format("{} ", delta.x); }
    };
    Engine::SceneObject& area = Box(page, {999, 999}).Object();
    area.Add<Engine::HitArea>();
    auto& ear = area.Add<Ear>();
    area.Add<UI::CanvasInputController>().dragDelegate = &ear;
    Touch(Engine::InputEvent::POINTER_DOWN, {100, 100});
    Touch(Engine::InputEvent::POINTER_MOVE, {140, 100});
    Step(2);
    Touch(Engine::InputEvent::POINTER_UP, {140, 100});
    // The pointer went from 100 to 140, and the distance is told as old minus new: 100 - 140 =
    // -40. The second step without a move adds no further report.
    EXPECT_EQ(ear.heard, "-40 ");
}
