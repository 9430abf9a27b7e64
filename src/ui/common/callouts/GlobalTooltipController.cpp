/*
 * Shows tooltips beside their targets and closes the current one at a release, a drag, a turn of
 * the wheel or the escape key. ShowTooltip replaces the tooltip in currentTooltip and leaves the
 * placing to ShowStaticTooltip, which can also be called alone for a tooltip that isn't tracked.
 * OnLateUpdate counts the frames since the showing and decides when to close.
 * OpenGlobalTooltipComponent and ProfileTooltipController load a template, fill it and pass it to
 * ShowTooltip.
 */
#include "ui/common/callouts/GlobalTooltipController.h"

#include "data/player/PlayerRecords.h"
#include "engine/device/Input.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "ui/common/hub/HubWindows.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/text/RichTextExtension.h"
#include "ui/framework/windows/BackButton.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Krel::UI {

using Tzor::Events::BackButtonEventController;

namespace {

const Engine::ComponentClasses<GlobalTooltipController, OpenGlobalTooltipComponent, ProfileTooltipController>
    tooltipClasses;

Engine::Handle<GlobalTooltipController> currentTooltip;

} // namespace

void GlobalTooltipController::SetText(std::string text)
{
    ::UI::RichTextExtension::Text(label, std::move(text));
}

GlobalTooltipController* GlobalTooltipController::Current()
{
    return currentTooltip.Get();
}

void GlobalTooltipController::ShowTooltip(GlobalTooltipController* tooltip, BubbleTarget target, UILayer layer)
{
    if (!tooltip)
        return;
    // Showing the current tooltip again just places it anew. Without this test, it would be
    // destroyed right before it is shown.
    if (tooltip != Current())
        HideStatsTooltip();
    ShowStaticTooltip(tooltip, std::move(target), layer);
    currentTooltip = tooltip;
    // Keeps the back key from closing the window below the tooltip. OnLateUpdate closes the tooltip instead.
    if (tooltip->closeOnTap && !tooltip->Object().Get<BackButtonEventController>())
        tooltip->Object().Add<BackButtonEventController>();
}

void GlobalTooltipController::ShowStaticTooltip(GlobalTooltipController* tooltip, BubbleTarget target, UILayer layer)
{
    if (!tooltip)
        return;
    WindowsManager::AddToCanvas(tooltip->Object(), layer);
    // Starts the count again, so that the touch behind this call is also ignored when an open
    // tooltip is shown once more.
    tooltip->shownFrames = 0;
    // Must come before BubblePlace::Set, which reads the pivot and the arrow's height. With an
    // offset of 0 or less, the template's own pivot and arrow stay.
    if (tooltip->yOffset > 0)
        tooltip->StandAbove();
    BubblePlace::Set(Engine::RectTransform::Of(tooltip->Object()), std::move(target), tooltip->yOffset, tooltip->arrow);
}

void GlobalTooltipController::StandAbove()
{
    // A pivot at the bottom edge lets the tooltip extend upwards from its target. The arrow moves
    // to the bottom edge and keeps its distance from it: a y of 12 becomes -12. Thanks to abs, a
    // second call changes nothing.
    Engine::RectTransform::Of(Object()).SetPivot({0.5f, 0});
    if (Engine::RectTransform* tail = arrow.Get()) {
        const float overhang = std::abs(tail->AnchoredPosition().y);
        tail->SetAnchors({0.5f, 0}, {0.5f, 0});
        tail->SetAnchoredPosition({0, -overhang});
        tail->Object().SetScale(glm::vec3(1));
    }
}

void GlobalTooltipController::HideStatsTooltip()
{
    CloseTooltip(Current());
}

void GlobalTooltipController::CloseTooltip(GlobalTooltipController* tooltip)
{
    if (tooltip)
        tooltip->Object().Destroy();
}

// Runs late in the frame, so that a button within the tooltip gets its click first.
void GlobalTooltipController::OnLateUpdate()
{
    using Engine::Input;
    // The exchange runs before any return, so travel is the movement since the last update. The
    // first value is measured from 0 and means nothing, but the count below skips that update.
    const glm::vec2 travel = glm::abs(Input::PointerPosition() - std::exchange(pointer, Input::PointerPosition()));
    if (shownFrames < 2)
        ++shownFrames;
    // The first update counts to 1 and returns, the second may close. Static tooltips run this
    // too, yet what closes is the current tooltip, which may be newer, so both counts have to
    // reach 2.
    if (!closeOnTap || shownFrames < 2 || !Current() || Current()->shownFrames < 2)
        return;
    // The frame of the press is left out, since a new touch makes the pointer jump from where the
    // last one ended.
    const bool isDragged = Input::IsPointerDown() && !Input::WasPointerPressed() && std::max(travel.x, travel.y) >= 1;
    const bool isScrolled = Input::Wheel() != glm::vec2(0); // a list moves what the tooltip points at
    if (isDragged || isScrolled || Input::WasPointerReleased() || Input::WasKeyReleased(Engine::Key::ESCAPE))
        HideStatsTooltip();
}

void OpenGlobalTooltipComponent::OpenGlobalTooltip()
{
    if (!opens)
        return;
    // OnLateUpdate runs after the click, so at a second tap the tooltip is still open here.
    // Without the return, that tap would open it anew.
    if (activeTooltip) {
        GlobalTooltipController::HideStatsTooltip();
        return;
    }
    activeTooltip = UIPrefabsManager::Load<GlobalTooltipController>("Krel/Tooltips/" + tooltipPrefab);
    if (GlobalTooltipController* tooltip = activeTooltip.Get()) {
        tooltip->yOffset = yOffset;
        tooltip->Init(Tzor::Trevane::Localize(textLocId));
        GlobalTooltipController::ShowTooltip(tooltip, origin ? *origin.Get() : Object(), UILayer::DIALOGUE);
    }
}

void ProfileTooltipController::Show(std::string nickname, BubbleTarget target)
{
    auto* tooltip = UIPrefabsManager::Load<GlobalTooltipController>("Krel/Tooltips/ProfileTooltip");
    // If the template lacks this component, the tooltip is still shown, but Init isn't called.
    if (auto* profile = tooltip ? tooltip->Object().Get<ProfileTooltipController>() : nullptr)
        profile->Init({std::move(nickname)});
    GlobalTooltipController::ShowTooltip(tooltip, std::move(target), UILayer::DIALOGUE);
}

// The tooltip points at a row of a list. In a window of another shape, that row may be about another player.
void ProfileTooltipController::Init(Config newConfig)
{
    if (Engine::SceneObject* layer = WindowsManager::GetLayer(UILayer::DIALOGUE))
        Engine::RectTransform::Of(*layer).onResized.Add({this, &GlobalTooltipController::HideStatsTooltip});
    config = std::move(newConfig);
    ::UI::RichTextExtension::PlainText(profileName, Tzor::Client::Model::GetDisplayName(config.nickname));
}

void ProfileTooltipController::OnClickProfile()
{
    OpenPlayerProfile(config.nickname);
}

} // namespace Krel::UI
