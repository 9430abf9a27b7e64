/*
 * Applies the current particle detail to one system. Refresh picks the flag for the level, then
 * switches the renderer or, from the menu, lets Remove strip a hidden system.
 */
#include "fx/particles/ParticleModifier.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/Setup.h"
#include "particles/ParticleRenderer.h"
#include "render/materials/HueShiftProcessor.h"
#include "render/materials/MaterialOverrideMixer.h"
#include "render/profiles/RenderProfileManager.h"

using namespace Engine;

static const ComponentClasses<ParticleModifier> particleModifierClass;

void ParticleModifier::Refresh()
{
    using enum ParticleDetail;
    const ParticleDetail detail = RenderProfileManager::particleDetail;
    if (!Object().Get<ParticleSystem>() || detail == IGNORE)
        return;
    // A level other than HIGH or MEDIUM falls to the low flag.
    const bool isShown = detail == HIGH ? high : detail == MEDIUM ? medium : low;
    // Switching the renderer can be undone by a later Refresh; what Remove takes away isn't
    // brought back.
    if (auto* renderer = Object().Get<ParticleRenderer>(); renderer && !Setup::fromMenu)
        renderer->SetEnabled(isShown);
    else if (Setup::fromMenu && !isShown)
        Remove();
}

void ParticleModifier::Remove()
{
    if (auto* renderer = Object().Get<ParticleRenderer>()) {
        renderer->materials.clear();
        renderer->SetEnabled(false);
    }
    // Not checked for null, since Refresh calls Remove only after it has found a system.
    auto* system = Object().Get<ParticleSystem>();
    // A system that stays for its children must emit nothing itself.
    system->emission = false;

    // A system with objects below it stays, since playing it also plays the systems on those objects.
    const bool isLeaf = Object().ChildCount() == 0;
    for (Component* helper :
         std::array<Component*, 2>{Object().Get<HueShiftProcessor>(), Object().Get<MaterialOverrideMixer>()}) {
        if (helper && isLeaf)
            helper->Destroy();
        else if (helper)
            helper->SetEnabled(false);
    }
    if (isLeaf)
        system->Destroy();
}
