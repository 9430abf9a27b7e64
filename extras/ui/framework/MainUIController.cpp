/*
 * Gives the windows manager access to the layers and the dimmer of the canvas, and turns the back
 * key into a game event. The manager decides when the dimmer and the critical layer show; the
 * components here only carry that out. In return, the back key asks the manager whether input is
 * blocked or a fade is on.
 */
#include "extras/ui/framework/MainUIController.h"

#include "engine/device/Input.h"
#include "engine/scene/ComponentClass.h"
#include "extras/ui/framework/FrameworkWindowsManager.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"

namespace Tzor::Trevane::UI {

static const Engine::ComponentClasses<MainUIController, DimmerController, AdjustCanvasScaler> mainUIClasses;

Engine::SceneObject* MainUIController::GetLayer(UILayer layer) const
{
    // POPUP is 4 and so finds index 3. NONE wraps round to the largest size_t, which fails the
    // range test.
    const size_t index = static_cast<size_t>(layer) - 1;
    return index < layers.size() ? layers[index].Get() : nullptr;
}

int MainUIController::GetWindowCount(UILayer layer) const
{
    const Engine::SceneObject* container = GetLayer(layer);
    // The comparison counts as 1 for the popup layer, whose dimmer isn't a window.
    return container ? container->ChildCount() - (layer == UILayer::POPUP) : 0;
}

void MainUIController::ToggleCriticalComponents(bool on)
{
    const Engine::SceneObject* critical = GetLayer(UILayer::CRITICAL);
    if (!critical)
        return;
    // Only drawing and hit tests are switched; the layer's object stays active.
    if (auto* canvas = critical->Get<Engine::Canvas>())
        canvas->SetEnabled(on);
    if (auto* raycaster = critical->Get<Engine::Raycaster>())
        raycaster->SetEnabled(on);
}

bool MainUIController::IgnoreBackButton()
{
    return WindowsManager::Instance().BlockingInput() || WindowsManager::Instance().Fading();
}

void MainUIController::OnUpdate()
{
    // A press during a block or fade is dropped, not kept for later.
    if (Engine::Input::WasKeyReleased(Engine::Key::ESCAPE) && !IgnoreBackButton())
        GameEventsManager::Instance().BroadcastMessage(GameEventsConstants::BACK_BUTTON_PRESSED);
}

Engine::SceneObject* DimmerController::DimmerObject() const
{
    return dimmer ? &dimmer.Get()->Object() : nullptr;
}

void DimmerController::EnableDimmer(bool enable)
{
    if (Engine::SceneObject* object = DimmerObject())
        object->SetActive(enable);
}

void DimmerController::SetAsLastSibling()
{
    if (Engine::SceneObject* object = DimmerObject())
        object->SetSiblingIndex(std::numeric_limits<int>::max());
}

void DimmerController::SetDimmerOpacity(float opacity)
{
    if (Engine::Image* image = dimmer.Get())
        image->SetAlpha(opacity);
}

void AdjustCanvasScaler::OnCreate()
{
    const auto* canvas = Object().Get<Engine::Canvas>();
    auto* scaler = Object().Get<Engine::CanvasScaler>();
    if (!canvas || !scaler)
        return;
    // The scaler keeps at least referenceSize in view. A side of 1 always fits, so the other side sets the scale.
    const Engine::Rect pixels = canvas->PixelRect();
    // 1080 by 2400 is tall, as 2400 is over 1836, and gets the width of 337. 1920 by 1080 gets the
    // height of 600.
    scaler->referenceSize = pixels.height >= 1.7f * pixels.width ? glm::vec2(337, 1) : glm::vec2(1, 600);
}

} // namespace Tzor::Trevane::UI
