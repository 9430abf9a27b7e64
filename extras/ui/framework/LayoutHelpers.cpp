/*
 * Two components that correct sizes after the layout has run, and hide their content until then.
 * One feeds a preferred size to the layout on each update; the other copies a size once per
 * request, in a routine at the end of the frame.
 */
#include "extras/ui/framework/LayoutHelpers.h"

#include "canvas/CanvasGroup.h"
#include "canvas/layout/Fitters.h"
#include "engine/scene/ComponentClass.h"

namespace Tzor::Trevane::UI {

static const Engine::ComponentClasses<LayoutElementFitter, CopyRectComponent> layoutHelperClasses;

void LayoutElementFitter::OnStart()
{
    hidesChildren = true;
    for (Engine::SceneObject* child : Object().Children())
        child->SetActive(false);
    StartRoutine(RevealLater());
}

Engine::Routine LayoutElementFitter::RevealLater()
{
    co_await Engine::NextFrame();
    Reveal();
}

// Disabling ends the routine that would reveal the children, so they are revealed here.
void LayoutElementFitter::OnDisable()
{
    LayoutElement::OnDisable();
    Reveal();
}

void LayoutElementFitter::Reveal()
{
    // The flag lets this act only once, so a later disable doesn't show children that were hidden
    // for other reasons.
    if (std::exchange(hidesChildren, false))
        for (Engine::SceneObject* child : Object().Children())
            child->SetActive(true);
}

void LayoutElementFitter::OnUpdate()
{
    const auto* fitter = Object().Get<Engine::AspectFitter>();
    // Written this way, the test also rejects NaN.
    if (!fitter || !(fitter->Ratio() > 0))
        return;
    const glm::vec2 size = GetRect().Size();
    // At a ratio of 1.5, a height of 100 asks for a width of 150, and a width of 300 for a height
    // of 200.
    if (fitter->Mode() == Engine::AspectMode::HEIGHT_CONTROLS_WIDTH)
        SetPreferred(Engine::HORIZONTAL, size.y * fitter->Ratio());
    else if (fitter->Mode() == Engine::AspectMode::WIDTH_CONTROLS_HEIGHT)
        SetPreferred(Engine::VERTICAL, size.x / fitter->Ratio());
}

void CopyRectComponent::OnEnable()
{
    // Starts a copy that was requested while the object was inactive.
    if (isDue)
        CopyRect();
}

void CopyRectComponent::CopyRect()
{
    isDue = true;
    Engine::CanvasGroup::Of(Object()).SetAlpha(0);
    if (Object().IsActive())
        StartRoutine(CopyLater());
}

Engine::Routine CopyRectComponent::CopyLater()
{
    co_await Engine::EndOfFrame();
    if (const Engine::RectTransform* reference = referenceRect.Get()) {
        Engine::RectTransform& rect = Engine::RectTransform::Of(Object());
        // Picks per axis: with only copyWidth set, 200 by 50 and a reference of 300 by 80 give 300
        // by 50.
        rect.SetSize(glm::mix(rect.Size(), reference->Size(), glm::bvec2(copyWidth, copyHeight)));
    }
    Engine::CanvasGroup::Of(Object()).SetAlpha(1);
    // Cleared only here, so a copy cut short by disabling starts again in OnEnable.
    isDue = false;
}

} // namespace Tzor::Trevane::UI
