#pragma once
// For screens that show many short-lived objects: keeps instances of templates ready, out of sight. Lists and effects
// of this game have pools of their own, so this game doesn't use it. Made at its first use; it ends with the scene, and
// its pools with it.

#include "engine/scene/SceneObject.h"
#include "engine/scene/Singleton.h"

#include <deque>
#include <map>

namespace Engine {
class Template;
}

namespace Krel {

// A component on the root of a pooled template.
class IPoolObject
{
public:
    virtual ~IPoolObject() = default;

    virtual std::string GetPrefabPath() const = 0; // the path of its pool
    virtual Engine::SceneObject& GetTransform() const = 0;
    virtual void OnReuse() = 0;
    virtual void OnRelease() = 0;
};

class PoolManager : public Engine::Singleton<PoolManager>
{
public:
    static constexpr glm::vec3 OFF_SCREEN_POS{99999, 99999, 0};

    static PoolManager& Instance();

    // `path` is that of a template: it begins with the bundle, and has no file extension. If the template already has a
    // pool, nothing changes.
    static void InitPool(const std::string& path, int poolSize);
    static void DestroyPool(const std::string& path); // objects that were moved out of it stay

    // The object that has waited longest, or a new one. Null without a pool. The object stays out of sight until it is
    // moved.
    template <class T> static T* GetObject(const std::string& path) { return dynamic_cast<T*>(Instance().Take(path)); }
    static void ReleaseObject(IPoolObject* object);

private:
    struct PoolConfig
    {
        Engine::Handle<Engine::SceneObject> container;
        std::deque<Engine::Handle<IPoolObject>> queue;
    };

    static std::shared_ptr<Engine::Template> LoadPoolPrefab(const std::string& path);
    static void InstantiatePrefabToPool(const Engine::Template& source, PoolConfig& pool);
    IPoolObject* Take(const std::string& path);

    std::map<std::string, PoolConfig> pools;
};

} // namespace Krel
