#include "ui/common/callouts/GlobalCalloutsController.h"

#include "animation/AnimatorExtension.h"
#include "engine/scene/ComponentClass.h"
#include "ui/common/callouts/ClampIntoView.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/text/RichTextExtension.h"
#include "ui/framework/windows/WindowsManager.h"

using Krel::UI::UILayer;
using Krel::UI::WindowsManager;
using Tzor::Trevane::AnimatorExtension::PlayWithCallback;

namespace {

const Engine::ComponentClasses<Krel::UI::BaseCalloutController, UI::TextCalloutWidgetController> calloutClasses;

Engine::Handle<Krel::UI::BaseCalloutController> currentCallout;
Engine::Handle<UI::TextCalloutWidgetController> currentTextCallout;

// What a caller may say about a callout; the template decides the rest.
struct CalloutLook
{
    std::optional<Engine::Color> color{};
    std::optional<glm::vec2> uiPosition{};
    std::optional<glm::vec3> worldPosition{};
};

void OpenAndPlayCallout(std::string text, const CalloutLook& look, std::string_view path,
                        std::function<void()> onComplete)
{
    Krel::UI::BaseCalloutController* callout = Krel::UI::GlobalCalloutsController::OpenCallout(path);
    if (!callout) {
        if (onComplete)
            onComplete();
        return;
    }
    callout->SetText(std::move(text));
    if (look.color)
        callout->SetTextColor(*look.color);
    if (look.uiPosition)
        Krel::UI::PlaceInView(callout->RectTransform(), *look.uiPosition);
    if (look.worldPosition) {
        using Windows = Krel::UI::WindowsManager;
        Krel::UI::PlaceInView(callout->RectTransform(),
                              Windows::ScreenPointToUIRect(Windows::WorldToUIScreen(*look.worldPosition)));
    }
    callout->PlayAndClose(std::move(onComplete));
}

} // namespace

namespace Krel::UI {

std::string BaseCalloutController::Text() const
{
    return label ? label.Get()->Text() : std::string();
}

void BaseCalloutController::SetText(std::string text)
{
    ::UI::RichTextExtension::Text(label, std::move(text));
}

Engine::Color BaseCalloutController::TextColor() const
{
    return label ? label.Get()->GetColor() : Engine::Color::White();
}

void BaseCalloutController::SetTextColor(const Engine::Color& color)
{
    if (label)
        label.Get()->SetColor(color);
}

void BaseCalloutController::PlayAndClose(std::function<void()> onComplete)
{
    completion = std::move(onComplete);
    StartRoutine(PlayWithCallback(Object().Get<Engine::ClipPlayer>(), [this] { ForceComplete(); }));
}

void BaseCalloutController::ForceComplete()
{
    const auto onComplete = std::exchange(completion, nullptr);
    Object().Destroy();
    if (onComplete)
        onComplete();
}

glm::vec2 GlobalCalloutsController::GetPresetPosition(PresetPosition preset)
{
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

    // The completion of the one that goes may itself open another.
    while (currentCallout && !currentCallout.Get()->allowMultiple)
        currentCallout.Get()->ForceComplete();
    currentCallout = callout;
    return callout.Get();
}

void GlobalCalloutsController::ShowMessage(std::string text)
{
    ShowCallout(std::move(text), GetPresetPosition(PresetPosition::MIDDLE), HUD_TEXT);
}

void GlobalCalloutsController::ShowCallout(std::string text, Path path, Callback onComplete)
{
    OpenAndPlayCallout(std::move(text), {}, path, std::move(onComplete));
}

void GlobalCalloutsController::ShowCallout(std::string text, glm::vec2 uiPosition, Path path, Callback onComplete)
{
    OpenAndPlayCallout(std::move(text), {.uiPosition = uiPosition}, path, std::move(onComplete));
}

void GlobalCalloutsController::ShowCallout(std::string text, glm::vec3 worldPosition, Path path, Callback onComplete)
{
    OpenAndPlayCallout(std::move(text), {.worldPosition = worldPosition}, path, std::move(onComplete));
}

void GlobalCalloutsController::ShowCallout(std::string text, Engine::Color color, Path path, Callback onComplete)
{
    OpenAndPlayCallout(std::move(text), {.color = color}, path, std::move(onComplete));
}

void GlobalCalloutsController::ShowCallout(std::string text, Engine::Color color, glm::vec2 uiPosition, Path path,
                                           Callback onComplete)
{
    OpenAndPlayCallout(std::move(text), {.color = color, .uiPosition = uiPosition}, path, std::move(onComplete));
}

void GlobalCalloutsController::ShowCallout(std::string text, Engine::Color color, glm::vec3 worldPosition, Path path,
                                           Callback onComplete)
{
    OpenAndPlayCallout(std::move(text), {.color = color, .worldPosition = worldPosition}, path, std::move(onComplete));
}

void GlobalCalloutsController::ShowCallout(BaseCalloutController* callout, Callback onComplete)
{
    if (!callout) {
        if (onComplete)
            onComplete();
        return;
    }
    BaseCalloutController* current = currentCallout.Get();
    if (current && current != callout && !current->allowMultiple && !callout->allowMultiple)
        current->ForceComplete();
    callout->PlayAndClose(std::move(onComplete));
}

} // namespace Krel::UI

namespace UI {

TextCalloutWidgetController* TextCalloutWidgetController::OpenCallout(std::string_view path)
{
    const Engine::Handle callout = UIPrefabsManager::Load<TextCalloutWidgetController>(path);
    if (!callout)
        return nullptr;
    WindowsManager::AddToCanvas(callout.Get()->Object(), UILayer::OVERLAY);
    while (currentTextCallout)
        currentTextCallout.Get()->CompleteCallout();
    currentTextCallout = callout;
    return callout.Get();
}

void TextCalloutWidgetController::Play(TextCalloutWidgetController* callout, std::string text, Callback onComplete)
{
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
    completion = std::move(onComplete);
    StartRoutine(PlayWithCallback(Object().Get<Engine::ClipPlayer>(), [this] { CompleteCallout(); }));
}

void TextCalloutWidgetController::CompleteCallout()
{
    if (const Callback onComplete = std::exchange(completion, nullptr))
        onComplete();
    Object().Destroy();
}

} // namespace UI
