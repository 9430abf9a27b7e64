#include "tutorial/FtueComponent.h"

#include "canvas/Canvas.h"
#include "canvas/pointer/PointerEvent.h"
#include "engine/scene/ComponentClass.h"
#include "model/gamedata/Tutorial.h"
#include "tutorial/FtueManager.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/tabs/TabView.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Tzor::FTE {

using Krel::UI::WindowsManager;

static const Engine::ComponentClasses<FtueComponent> tutorialTargetClass;

static constexpr int ABOVE_THE_BLOCKER = 4; // a sorting order

namespace {

// Takes the drags on a lifted target, so that they don't scroll the lists and pages around it. Scrolling could move
// the target out of reach while all else is blocked.
class DragAnchor : public Engine::Component, public Engine::IDragHandler, public Engine::IWheelHandler
{
    void OnDrag(Engine::PointerEvent&) override {}
    void OnWheel(Engine::PointerEvent&) override {}
};

} // namespace

void FtueComponent::SetId(std::string newId)
{
    if (newId == id)
        return;
    RemoveTrigger();
    FtueManager::UnregisterComponent(*this);
    id = std::move(newId);
    shouldRegister = true;
}

// Registers anew, since the list of cards has a target with the same id for each shape of the window. The tutorial
// shall point at the one that is shown.
void FtueComponent::OnEnable()
{
    shouldRegister = true;
}

void FtueComponent::OnLateUpdate()
{
    if (std::exchange(shouldRegister, false) && !id.empty())
        FtueManager::RegisterComponent(*this);
    Block(addedAnchor && IsInView());
}

void FtueComponent::OnDestroy()
{
    FtueManager::UnregisterComponent(*this);
}

// The hub's pages stay active while another is shown.
bool FtueComponent::IsInView() const
{
    const auto* page = Object().GetAbove<Trevane::UI::TabViewCell>();
    return IsActive() && (!page || page->CanvasGroup().Alpha() > 0);
}

void FtueComponent::Block(bool blocks)
{
    if (std::exchange(isBlocking, blocks) == blocks)
        return;
    if (blocks)
        WindowsManager::ShowLoading(LoadingViewType::FTE, true, true);
    else
        WindowsManager::HideLoading(LoadingViewType::FTE);
}

void FtueComponent::ShowTrigger(const Client::Gamedata::FTEData& step)
{
    RemoveTrigger();
    if (!step.arrowPrefab.empty()) {
        arrow = UIPrefabsManager::Load("Krel/FTE/" + step.arrowPrefab, &Object());
        if (!arrow)
            return;
    }
    if (!isLiftable || !step.forceComponent)
        return;

    if (!Object().Get<Engine::Canvas>()) {
        auto& canvas = Object().Add<Engine::Canvas>();
        canvas.SetOverrideSorting(true);
        canvas.SetSortingOrder(ABOVE_THE_BLOCKER);
        addedCanvas = &canvas;
    }
    if (!Object().Get<Engine::Raycaster>())
        addedRaycaster = &Object().Add<Engine::Raycaster>();
    addedAnchor = &Object().Add<DragAnchor>();
    Block(IsInView());
}

void FtueComponent::RemoveTrigger()
{
    if (arrow)
        arrow.Get()->Destroy();
    for (const auto& added : {addedAnchor, addedRaycaster, addedCanvas})
        if (added)
            added.Get()->Destroy();
    Block(false);
}

} // namespace Tzor::FTE
