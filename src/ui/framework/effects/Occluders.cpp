/*
 * Carries out the last scheduled request on the listed objects, and does nothing in frames without
 * one.
 */
#include "ui/framework/effects/Occluders.h"

#include "canvas/Canvas.h"

namespace Krel::UI {

void Occluders::Apply(const Objects& objects, int effectOrder)
{
    if (!wish)
        return;
    const bool lifted = *std::exchange(wish, std::nullopt);
    int order = effectOrder;
    for (const auto& handle : objects) {
        Engine::SceneObject* object = handle.Get();
        if (!object || !object->Listens())
            continue;
        if (lifted) {
            auto& canvas = object->GetOrAdd<Engine::Canvas>();
            canvas.SetOverrideSorting(true);
            // Only objects that are really lifted count: with an effect order of 4 the first gets
            // 5 and the next 6, so later entries draw over earlier ones.
            canvas.SetSortingOrder(++order);
            object->GetOrAdd<Engine::Raycaster>();
            continue;
        }
        if (auto* raycaster = object->Get<Engine::Raycaster>())
            raycaster->Destroy();
        if (auto* canvas = object->Get<Engine::Canvas>())
            canvas->Destroy();
    }
}

} // namespace Krel::UI
