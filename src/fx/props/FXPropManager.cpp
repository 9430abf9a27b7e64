#include "fx/props/FXPropManager.h"

#include "animation/ClipPlayer.h"
#include "engine/scene/ComponentClass.h"
#include "fx/FXGlobals.h"

using namespace Engine;

static const ComponentClasses<FXPropAnimation> propAnimationClass;

SceneObject* FXPropManager::RegisterProp(const SceneObject& original, const std::string& id)
{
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
    auto props = std::exchange(NoIdPropList, {});
    for (const auto& [id, prop] : std::exchange(PropList, {}))
        props.push_back(prop);
    for (const auto& prop : props)
        if (prop)
            DeleteProp(*prop.Get());
}

void FXPropAnimation::OnStart()
{
    if (auto* player = Object().Get<ClipPlayer>())
        player->Play();
}

void FXPropAnimation::OnUpdate()
{
    const auto* player = Object().Get<ClipPlayer>();
    if (FXGlobals::isAuthoring || !player || player->IsPlaying())
        return;
    if (const auto* prop = Object().Get<FXProp>()) {
        FXPropManager::Instance().UnRegisterPropById(prop->propId);
    } else {
        LogError("Not a prop! No FXProp");
        Object().Destroy();
    }
}
