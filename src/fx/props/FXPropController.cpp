/*
 * Keeps renderers in line with the propEnable flags. Other code only changes the flags; OnUpdate
 * then switches the renderers of those slots where RendererThatLags finds a difference.
 */
#include "fx/props/FXPropController.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/Setup.h"

using namespace Engine;

static const ComponentClasses<FXPropController> propControllerClass;

void FXPropController::OnCreate()
{
    if (Setup::fromMenu && propList.empty())
        Destroy();
}

// The slot's renderer if it must still be switched on or off; null if there is nothing to do.
Renderer* FXPropController::RendererThatLags(FXPropState& slot)
{
    const SceneObject* object = slot.propTransform.Get();
    // The lookup is repeated until a renderer is found, and its result is then kept in the slot.
    if (object && !slot.RendererMain && (slot.RendererMain = object->Get<Renderer>())) {
        const auto below = object->GetAllBelow<Renderer>();
        slot.childRenderer.assign(below.begin(), below.end());
    }
    Renderer* main = object ? slot.RendererMain.Get() : nullptr;
    return main && main->IsEnabled() != slot.propEnable ? main : nullptr;
}

void FXPropController::OnUpdate()
{
    for (FXPropState& slot : propList) {
        Renderer* main = RendererThatLags(slot);
        if (!main)
            continue;
        main->SetEnabled(slot.propEnable);
        // Reached only when the main renderer lags, so a child that differs on its own isn't
        // corrected.
        for (const auto& child : slot.childRenderer)
            if (slot.propChildUpdate && child)
                child.Get()->SetEnabled(slot.propEnable);
    }
}

void FXPropController::RestorePropStates()
{
    for (FXPropState& slot : propList)
        if (slot.propTransform && slot.RendererMain)
            slot.propEnable = true;
}

void FXPropController::StorePropStates()
{
    storeState.clear();
    // Slots that don't lag add no entry, so positions don't match propList: if only the third slot
    // lags, its state is entry 0.
    for (FXPropState& slot : propList)
        if (const Renderer* main = RendererThatLags(slot))
            storeState.push_back(main->IsEnabled());
}
