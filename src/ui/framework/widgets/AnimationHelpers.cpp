/*
 * Lets clips raise game events or call code, and switches a clip player on and off as its
 * rectangle enters or leaves the root canvas.
 */
#include "ui/framework/widgets/AnimationHelpers.h"

#include "animation/ClipPlayer.h"
#include "canvas/Canvas.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/events/GameEventsManager.h"

static const Engine::ComponentClasses<UI::UIAnimEventController, UIAnimationController> animationHelperClasses;

void UI::UIAnimEventController::TriggerEvent()
{
    if (!eventString.empty())
        Tzor::Trevane::GameEventsManager::Instance().BroadcastMessage(eventString);
}

void UI::UIAnimEventController::TriggerEventWithId(std::string id)
{
    // Calls a copy, so that the callback may register another one while it runs.
    if (const auto callback = onAnimEvent)
        callback(id);
}

void UIAnimationController::EnableAnimation(bool on)
{
    if (auto* player = Object().Get<Engine::ClipPlayer>())
        player->SetEnabled(on);
}

void UIAnimationController::OnStart()
{
    // Matches the initial wasVisible of false; the first late update that finds the rectangle in
    // view switches the player on.
    EnableAnimation(false);
}

// By its place alone: a clip that fades or shrinks its object to nothing must get to bring it back.
void UIAnimationController::OnLateUpdate()
{
    const Engine::Canvas* canvas = Engine::Canvas::RootOf(Object());
    const auto* rect = Engine::RectTransform::On(Object());
    if (!canvas || !rect)
        return;
    const Engine::Rect box = rect->RectIn(canvas->Object());
    // Growing the box by 1 on each side keeps an object shrunk to a point in view: at 50 it spans
    // 49 to 51.
    const bool isVisible = Engine::Rect::Between(box.Min() - 1.f, box.Max() + 1.f)
                               .Overlaps(Engine::RectTransform::Of(canvas->Object()).LocalRect());
    // Acts on changes alone, so a call of EnableAnimation from elsewhere holds until the
    // visibility next changes.
    if (std::exchange(wasVisible, isVisible) != isVisible)
        EnableAnimation(isVisible);
}
