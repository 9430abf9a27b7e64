/*
 * Lends out scene objects and takes them back, sorted by key. HandOut reuses a free object or
 * makes one, and Release finds the way back through the object's name, so a borrower must not
 * rename it. Purge forgets all keys but remembers the objects still in use in `outlived`, so that
 * these are destroyed and not reused when they return.
 */
#include "fx/FXPoolManager.h"

#include "audio/AudioEmitter.h"
#include "engine/scene/World.h"
#include "foundation/ServiceLocator.h"
#include "fx/FXManager.h"

using namespace Engine;
using Tzor::Trevane::Services::ServiceLocator;

FXPoolManager& FXPoolManager::Instance()
{
    if (!Existing())
        FXManager::Instance();
    return Singleton::Instance();
}

void FXPoolManager::OnCreate()
{
    ServiceLocator::Register<IEmitterPool>(*this);
}

void FXPoolManager::OnDestroy()
{
    ServiceLocator::Unregister<IEmitterPool>(*this);
    Purge();
}

SceneObject& FXPoolManager::Get(const Template& source, std::string_view nameOverride)
{
    const std::string& name = source.Root().name;
    return nameOverride.empty() ? HandOut(name, &source) : HandOut(fmt::format("{}_{}", name, nameOverride), &source);
}

SceneObject& FXPoolManager::Get(std::string_view id)
{
    return HandOut(id, nullptr);
}

SceneObject& FXPoolManager::HandOut(std::string_view key, const Template* source)
{
    auto found = pools.find(key);
    if (found == pools.end())
        found = pools.emplace(key, Pool()).first;
    Pool& pool = found->second;

    SceneObject* object = nullptr;
    // Handles of objects that were destroyed with their scene give null and are dropped on the
    // way. The object that is found is popped as well, since the loop's step runs once more before
    // the test.
    for (; !object && !pool.free.empty(); pool.free.pop_back())
        object = pool.free.back().Get();
    if (!object) {
        object = source ? &source->Instantiate() : &World::Instance().Create({});
        object->name = key;
        std::erase_if(pool.inUse, [](const auto& handle) { return !handle; });
    }
    pool.inUse.emplace_back(object);
    object->SetActive(true);
    return *object;
}

void FXPoolManager::Release(SceneObject& object)
{
    const Handle handle(&object);
    // Checked before the name, because the same key may have been created again since the Purge,
    // and the old object would end up in the new pool.
    if (std::erase(outlived, handle) > 0) {
        object.Destroy();
        return;
    }
    const auto found = pools.find(object.name);
    if (found == pools.end() || !handle)
        return;
    Pool& pool = found->second;
    // An object released twice must not be listed twice as free, or two users would get it. One
    // that is in neither list is accepted.
    if (std::erase(pool.inUse, handle) == 0 && std::ranges::count(pool.free, handle) > 0)
        return;
    pool.free.push_back(handle);
    object.keptAcrossScenes = false;
    object.SetActive(false);
}

int FXPoolManager::GetActiveCount(std::string_view key) const
{
    const auto found = pools.find(key);
    if (found == pools.end())
        return 0;
    return static_cast<int>(std::ranges::count_if(found->second.inUse, [](const auto& handle) { return !!handle; }));
}

void FXPoolManager::Purge()
{
    // The map is emptied first, so that code that runs while the objects are destroyed finds no
    // old pool.
    const auto purged = std::exchange(pools, {});
    std::erase_if(outlived, [](const auto& handle) { return !handle; });
    for (const auto& [key, pool] : purged)
        outlived.insert(outlived.end(), pool.inUse.begin(), pool.inUse.end());
    for (const auto& [key, pool] : purged)
        for (const auto& handle : pool.free)
            if (SceneObject* object = handle.Get())
                object->Destroy();
}

bool FXPoolManager::IsInUse(SceneObject& object) const
{
    const auto found = pools.find(object.name);
    return found != pools.end() && std::ranges::count(found->second.inUse, Handle(&object)) > 0;
}

SceneObject& FXPoolManager::Take(const Template& source, std::string_view nameOverride)
{
    return FXManager::usePooling ? Instance().Get(source, nameOverride) : source.Instantiate();
}

void FXPoolManager::GiveBack(SceneObject* object)
{
    if (!object)
        return;
    // Objects made while pooling was off, or taken before a Purge, aren't in use here and are
    // destroyed.
    if (FXPoolManager* pool = Existing(); pool && pool->IsInUse(*object))
        pool->Release(*object);
    else
        object->Destroy();
}

bool FXPoolManager::UsesPooling() const
{
    return FXManager::usePooling;
}

AudioEmitter& FXPoolManager::GetEmitter(std::string_view key)
{
    return Get<AudioEmitter>(key);
}
