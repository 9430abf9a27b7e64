/*
 * Shows a text on a callout made from a template, and removes it when its clip ends. Each
 * ShowTextCallout goes through OpenCallout and then Play; the overloads differ in what they set on
 * the callout in between. All callouts share one handle to the current one, which OpenCallout uses
 * to complete the old callout before the new one takes its place.
 */
#include "extras/ui/common/TextCalloutWidget.h"

#include "animation/AnimatorExtension.h"
#include "engine/scene/ComponentClass.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/text/RichTextExtension.h"
#include "ui/framework/windows/WindowsManager.h"

namespace UI {

namespace {

const Engine::ComponentClasses<TextCalloutWidgetController> textCalloutClasses;

// Nothing resets this by hand: it counts as empty once its callout has been destroyed, which is
// also what ends the loop in OpenCallout.
Engine::Handle<TextCalloutWidgetController> currentTextCallout;

} // namespace

TextCalloutWidgetController* TextCalloutWidgetController::OpenCallout(std::string_view path)
{
    const Engine::Handle callout = UIPrefabsManager::Load<TextCalloutWidgetController>(path);
    // Returning before the loop leaves the current callout running if the template is missing.
    if (!callout)
        return nullptr;
    Krel::UI::WindowsManager::AddToCanvas(callout.Get()->Object(), Krel::UI::UILayer::OVERLAY);
    // This is a loop because the callback of a completed callout may open another one, which must
    // then be completed too.
    while (currentTextCallout)
        currentTextCallout.Get()->CompleteCallout();
    currentTextCallout = callout;
    return callout.Get();
}

void TextCalloutWidgetController::Play(TextCalloutWidgetController* callout, std::string text, Callback onComplete)
{
    // Without a callout, the callback runs at once, so a caller that waits for it still goes on.
    if (callout)
        callout->PlayAndClose(std::move(text), std::move(onComplete));
    else if (onComplete)
        onComplete();
}

void TextCalloutWidgetController::ShowTextCallout(std::string text, Callback onComplete, std::string_view path)
{
    Play(OpenCallout(path), std::move(text), std::move(onComplete));
}

void TextCalloutWidgetController::ShowTextCallout(std::string text, glm::vec3 worldPosition, Callback onComplete,
                                                  std::string_view path)
{
    TextCalloutWidgetController* callout = OpenCallout(path);
    if (callout)
        callout->Object().SetWorldPosition(worldPosition);
    Play(callout, std::move(text), std::move(onComplete));
}

void TextCalloutWidgetController::ShowTextCallout(std::string text, Engine::Color color, Callback onComplete,
                                                  std::string_view path)
{
    TextCalloutWidgetController* callout = OpenCallout(path);
    if (callout && callout->label)
        callout->label.Get()->SetColor(color);
    Play(callout, std::move(text), std::move(onComplete));
}

void TextCalloutWidgetController::PlayAndClose(std::string text, Callback onComplete)
{
    RichTextExtension::Text(label, std::move(text));
    // Kept in a member, so that OpenCallout can complete the callout before its clip ends and the
    // callback still runs.
    completion = std::move(onComplete);
    StartRoutine(Tzor::Trevane::AnimatorExtension::PlayWithCallback(Object().Get<Engine::ClipPlayer>(),
                                                                    [this] { CompleteCallout(); }));
}

void TextCalloutWidgetController::CompleteCallout()
{
    // The member is emptied before the call. If the callback opens another callout, OpenCallout
    // comes back here for this one, and the callback must not run twice.
    if (const Callback onComplete = std::exchange(completion, nullptr))
        onComplete();
    Object().Destroy();
}

} // namespace UI
