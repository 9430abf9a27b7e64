/*
 * Copies scene objects into the world as props and destroys them by id or all at once. Props with
 * an empty id sit in a separate list that only ClearPool empties.
 */
#include "fx/props/FXPropManager.h"

#include "engine/scene/World.h"

using namespace Engine;

SceneObject* FXPropManager::RegisterProp(const SceneObject& original, const std::string& id)
{
    // An entry whose handle is empty doesn't block its id: the new prop overwrites it below.
    if (const auto taken = PropList.find(id); taken != PropList.end() && taken->second)
        return nullptr;
    SceneObject& prop = World::Instance().Copy(original);
    prop.Add<FXProp>().propId = id;
    if (id.empty()) {
        NoIdPropList.emplace_back(&prop);
    } else {
        prop.name = "prop_" + id;
        PropList[id] = &prop;
    }
    return &prop;
}

void FXPropManager::UnRegisterPropById(const std::string& id)
{
    if (const auto entry = PropList.extract(id); entry && entry.mapped())
        DeleteProp(*entry.mapped().Get());
}

void FXPropManager::ClearPool()
{
    // Both containers are emptied before the first object is destroyed, so the loops run over
    // local data that no call made meanwhile can change.
    auto props = std::exchange(NoIdPropList, {});
    for (const auto& [id, prop] : std::exchange(PropList, {}))
        props.push_back(prop);
    for (const auto& prop : props)
        if (prop)
            DeleteProp(*prop.Get());
}
