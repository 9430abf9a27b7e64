/*
 * Holds three components that work independently of each other. The star row turns a rating into
 * animator triggers and sounds, the input controller turns pointer positions into movements for
 * its delegate, and the animation controller switches a clip player on and off as its rectangle
 * enters and leaves the canvas.
 */
#include "extras/ui/framework/WidgetParts.h"

#include "animation/ClipPlayer.h"
#include "audio/AudioManager.h"
#include "canvas/Canvas.h"
#include "engine/device/Input.h"
#include "engine/scene/ComponentClass.h"

static const Engine::ComponentClasses<UI::StarRatingWidgetController, UI::CanvasInputController, UIAnimationController>
    widgetPartClasses;

namespace UI {

void StarRatingWidgetController::OnEnable()
{
    // A negative count means that no rating has been shown yet.
    if (shownCount >= 0)
        SetStarRatingImmediate(shownCount);
}

// Stars that were lit before the widget's first frame stay lit.
void StarRatingWidgetController::OnStart()
{
    // With 2 of 5 stars shown, those at 2, 3 and 4 are turned off.
    for (int index = std::max(shownCount, 0); index < StarCount(); index++)
        if (stars[index])
            stars[index].Get()->SetTrigger("StarRatingGroupOff");
}

void StarRatingWidgetController::Light(int index)
{
    // An "off" trigger that is still waiting could put the star out again.
    stars[index].Get()->ResetTrigger("StarRatingGroupOff");
    stars[index].Get()->SetTrigger("StarRatingGroupOn");
}

void StarRatingWidgetController::Reveal(int index)
{
    Light(index);
    // Sounds are numbered from 1, so the star at index 0 plays "ui_fx_star_1".
    AudioManager::PlayIdFromAudioBank(fmt::format("ui_fx_star_{}", index + 1));
}

void CanvasInputController::OnUpdate()
{
    const glm::vec2 position = Engine::Input::PointerPosition();
    if (!heldAt || *heldAt == position)
        return;
    // From (100, 50) to (110, 50) the delegate gets (-10, 0, 0). The exchange also stores the new
    // position, so each movement is reported once.
    if (dragDelegate)
        dragDelegate.Get()->OnDrag({std::exchange(*heldAt, position) - position, 0});
    else
        Engine::LogError("CanvasInputController.DragDelegate not set!");
}

} // namespace UI

void UIAnimationController::EnableAnimation(bool on)
{
    if (auto* player = Object().Get<Engine::ClipPlayer>())
        player->SetEnabled(on);
}

void UIAnimationController::OnStart()
{
    // Matches the initial wasVisible of false; the first late update that finds the rectangle in
    // view starts the player.
    EnableAnimation(false);
}

// An object that its clip has faded or shrunk to nothing still counts as visible, since the clip must bring it back.
void UIAnimationController::OnLateUpdate()
{
    const Engine::Canvas* canvas = Engine::Canvas::RootOf(Object());
    const auto* rect = Engine::RectTransform::On(Object());
    if (!canvas || !rect)
        return;
    const Engine::Rect box = rect->RectIn(canvas->Object());
    // The margin of 1 gives a rectangle without size an area: a point at (5, 5) becomes 4 to 6 on
    // both axes and can overlap.
    const bool isVisible = Engine::Rect::Between(box.Min() - 1.f, box.Max() + 1.f)
                               .Overlaps(Engine::RectTransform::Of(canvas->Object()).LocalRect());
    // Acts only on a change, so a call of EnableAnimation from elsewhere holds until the rectangle
    // next enters or leaves.
    if (std::exchange(wasVisible, isVisible) != isVisible)
        EnableAnimation(isVisible);
}
