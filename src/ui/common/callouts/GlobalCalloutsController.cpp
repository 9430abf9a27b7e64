/*
 * Opens callouts from templates, fills and places them, and destroys them when they are over.
 * ShowMessage calls ShowCallout with a Look, which gets its callout from OpenCallout, applies the
 * options and ends in PlayAndClose. The end of the clip, a whileTrue that turns false and a newer
 * callout all lead to ForceComplete. The handle currentCallout remembers the newest callout from
 * OpenCallout, so that the next one can end it.
 */
#include "ui/common/callouts/GlobalCalloutsController.h"

#include "animation/AnimatorExtension.h"
#include "canvas/Canvas.h"
#include "engine/scene/ComponentClass.h"
#include "ui/common/callouts/BubblePlace.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/text/RichTextExtension.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Krel::UI {

namespace {

const Engine::ComponentClasses<BaseCalloutController> calloutClasses;

Engine::Handle<BaseCalloutController> currentCallout;

// The first test comes a frame later. By then PlayAndClose has stored the completion that
// ForceComplete calls.
Engine::Routine LeaveOnceUntrue(BaseCalloutController& callout, std::function<bool()> isTrue)
{
    do
        co_await Engine::NextFrame();
    while (isTrue());
    callout.ForceComplete();
}

} // namespace

std::string BaseCalloutController::Text() const
{
    return label ? label.Get()->Text() : std::string();
}

Engine::Color BaseCalloutController::TextColor() const
{
    return label ? label.Get()->GetColor() : Engine::Color::White();
}

void BaseCalloutController::SetText(std::string text)
{
    ::UI::RichTextExtension::Text(label, std::move(text));
}

void BaseCalloutController::SetTextColor(const Engine::Color& color)
{
    if (label)
        label.Get()->SetColor(color);
}

void BaseCalloutController::PlayAndClose(std::function<void()> onComplete)
{
    completion = std::move(onComplete);
    using Tzor::Trevane::AnimatorExtension::PlayWithCallback;
    StartRoutine(PlayWithCallback(Object().Get<Engine::ClipPlayer>(), [this] { ForceComplete(); }));
}

void BaseCalloutController::ForceComplete()
{
    // Taken out of the member first, so that it runs only once even if this is called again, and
    // so that it can still be called after Destroy.
    const auto onComplete = std::exchange(completion, nullptr);
    Object().Destroy();
    if (onComplete)
        onComplete();
}

glm::vec2 GlobalCalloutsController::GetPresetPosition(PresetPosition preset)
{
    // In a view 1000 high, TOP gives y = 250 and BOTTOM gives y = -250.
    const float share = preset == PresetPosition::TOP ? 0.25f : preset == PresetPosition::BOTTOM ? -0.25f : 0;
    return {0, share * WindowsManager::ViewSize().y};
}

BaseCalloutController* GlobalCalloutsController::CurrentCallout()
{
    return currentCallout.Get();
}

BaseCalloutController* GlobalCalloutsController::OpenCallout(Path path)
{
    const Engine::Handle callout = UIPrefabsManager::Load<BaseCalloutController>(path);
    if (!callout)
        return nullptr;
    WindowsManager::AddToCanvas(callout.Get()->Object(), UILayer::DIALOGUE);

    // ForceComplete calls the callout's onComplete, which may open another one.
    while (currentCallout && !currentCallout.Get()->allowMultiple)
        currentCallout.Get()->ForceComplete();
    // Set after the loop, because a completion that ran there may have opened a callout and made
    // that one current.
    currentCallout = callout;
    return callout.Get();
}

void GlobalCalloutsController::ShowMessage(std::string text)
{
    ShowCallout(std::move(text), {.uiPosition = GetPresetPosition(PresetPosition::MIDDLE)});
}

void GlobalCalloutsController::ShowCallout(std::string text, const Look& look)
{
    BaseCalloutController* callout = OpenCallout(look.path);
    // The text goes in before the placing below, which lays the callout out and clamps it by its
    // size.
    if (callout)
        callout->SetText(std::move(text));
    if (callout && look.color)
        callout->SetTextColor(*look.color);
    // BubblePlace takes a point of the world, so the canvas point is converted. If worldPosition
    // is given too, it wins, as it is set later.
    if (callout && look.uiPosition)
        BubblePlace::Set(callout->RectTransform(),
                         WindowsManager::Instance()->UICanvas()->Object().ToWorld({*look.uiPosition, 0}));
    if (callout && look.worldPosition)
        BubblePlace::Set(callout->RectTransform(), *look.worldPosition);
    if (callout && look.whileTrue)
        callout->StartRoutine(LeaveOnceUntrue(*callout, look.whileTrue));
    ShowCallout(callout, look.onComplete);
}

void GlobalCalloutsController::ShowCallout(BaseCalloutController* callout, Callback onComplete)
{
    BaseCalloutController* current = currentCallout.Get();
    // Here the current callout ends only if neither of the two allows others, while OpenCallout
    // asks just the older one. This matters for a callout that isn't the current one when it is
    // played.
    if (callout && current && current != callout && !current->allowMultiple && !callout->allowMultiple)
        current->ForceComplete();
    if (callout)
        callout->PlayAndClose(std::move(onComplete));
    else if (onComplete)
        onComplete();
}

} // namespace Krel::UI
