/*
 * Hands out UI objects by template path and takes them back for reuse. InitPool must come first
 * for a path; from then on objects leave at the front of the queue and come back at its end. The
 * containers hang below the manager's object, which is placed far off screen, so waiting objects
 * need no hiding of their own.
 */
#include "extras/ui/framework/PoolManager.h"

#include "engine/scene/ComponentClass.h"
#include "engine/scene/Template.h"
#include "engine/scene/World.h"
#include "ui/framework/UIPrefabsManager.h"

namespace Krel {

static const Engine::ComponentClasses<PoolManager> poolClasses;

PoolManager& PoolManager::Instance()
{
    if (!Existing()) {
        Engine::SceneObject& object = Engine::World::Instance().Create("pool_manager");
        object.Add<PoolManager>();
        object.SetPosition(OFF_SCREEN_POS);
    }
    return Singleton::Instance();
}

std::shared_ptr<Engine::Template> PoolManager::LoadPoolPrefab(const std::string& path)
{
    const auto source = UIPrefabsManager::LoadTemplate(path, {.absolutePath = true});
    return source && source->Root().Get<IPoolObject>() ? source : nullptr;
}

void PoolManager::InstantiatePrefabToPool(const Engine::Template& source, PoolConfig& pool)
{
    pool.queue.emplace_back(source.Instantiate(pool.container.Get()).Get<IPoolObject>());
}

void PoolManager::InitPool(const std::string& path, int poolSize)
{
    PoolManager& manager = Instance();
    const auto source = manager.pools.contains(path) ? nullptr : LoadPoolPrefab(path);
    if (!source)
        return;
    // The entry is made only once the template has loaded, so a path that failed has no pool and a
    // later call tries again.
    PoolConfig& pool = manager.pools[path];
    pool.container = &Engine::World::Instance().Create(path, &manager.Object());
    for (int i = 0; i < poolSize; ++i)
        InstantiatePrefabToPool(*source, pool);
}

void PoolManager::DestroyPool(const std::string& path)
{
    // For an unknown path the extracted node is empty, and nothing is destroyed.
    const auto pool = Instance().pools.extract(path);
    if (Engine::SceneObject* container = pool ? pool.mapped().container.Get() : nullptr)
        container->Destroy();
}

IPoolObject* PoolManager::Take(const std::string& path)
{
    const auto found = pools.find(path);
    if (found == pools.end())
        return nullptr;
    PoolConfig& pool = found->second;
    // Objects that were destroyed while they waited leave empty handles behind.
    while (!pool.queue.empty() && !pool.queue.front())
        pool.queue.pop_front();
    // With a poolSize of 2, the third object taken at once is made here. It joins the queue when
    // it is released, so the pool grows with demand.
    if (pool.queue.empty()) {
        const auto source = LoadPoolPrefab(path);
        if (!source)
            return nullptr;
        InstantiatePrefabToPool(*source, pool);
    }

    IPoolObject* object = pool.queue.front().Get();
    pool.queue.pop_front();
    if (object)
        object->OnReuse();
    return object;
}

void PoolManager::ReleaseObject(IPoolObject* object)
{
    if (!object)
        return;
    // Called before the lookup, so the object hears of its release even if its pool is gone.
    object->OnRelease();
    auto& pools = Instance().pools;
    const auto found = pools.find(object->GetPrefabPath());
    if (found == pools.end())
        return;

    PoolConfig& pool = found->second;
    if (object->GetTransform().Parent() != pool.container.Get())
        object->GetTransform().SetParent(pool.container.Get(), Engine::Placement::LOCAL);
    // An object that is released twice is queued once; otherwise two callers could be given the
    // same one.
    if (const Engine::Handle<IPoolObject> handle(object); std::ranges::find(pool.queue, handle) == pool.queue.end())
        pool.queue.push_back(handle);
}

} // namespace Krel
