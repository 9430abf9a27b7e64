#pragma once
// Keeps objects for reuse, by a key that is also their name: effects, the instances of tracks, sound emitters, health
// bars. It lives on the effect manager's object, for the whole run; its objects are destroyed with their scene like any
// others. An object from the pool is active, and otherwise as its last user left it.

#include "audio/IEmitterPool.h"
#include "engine/scene/Singleton.h"
#include "engine/scene/Template.h"

#include <map>

class FXPoolManager final : public Engine::Singleton<FXPoolManager>, public IEmitterPool
{
public:
    struct Pool
    {
        std::vector<Engine::Handle<Engine::SceneObject>> free; // the one released last is at the end, and taken first
        std::vector<Engine::Handle<Engine::SceneObject>> inUse;
    };

    // Creates the effect manager, and with it the pool, if there is none yet. In OnDestroy use Existing().
    static FXPoolManager& Instance();

    // Takes an object made from the template. The pool's key is the template's name, followed by "_" and the override
    // if there is one.
    Engine::SceneObject& Get(const Engine::Template& source, std::string_view nameOverride = {});
    Engine::SceneObject& Get(std::string_view id); // takes an object that has no template
    template <class T> T& Get(std::string_view id) { return Get(id).GetOrAdd<T>(); }

    // Deactivates the object and keeps it for reuse. An object that was taken before a Purge is destroyed instead. An
    // object whose name isn't a key of the pool is left alone.
    void Release(Engine::SceneObject& object) override;

    int GetActiveCount(std::string_view key) const override; // how many objects of this key are in use
    const std::map<std::string, Pool, std::less<>>& PoolStack() const { return pools; }
    void Purge(); // destroys the free objects and forgets all keys

    // These two use the pool only while FXManager::usePooling is on. Otherwise they create and destroy objects.
    static Engine::SceneObject& Take(const Engine::Template& source, std::string_view nameOverride = {});
    static void GiveBack(Engine::SceneObject* object); // may be null

private:
    void OnCreate() override;
    void OnDestroy() override;
    bool UsesPooling() const override;
    AudioEmitter& GetEmitter(std::string_view key) override;

    Engine::SceneObject& HandOut(std::string_view key, const Engine::Template* source);
    bool IsInUse(Engine::SceneObject& object) const;

    std::map<std::string, Pool, std::less<>> pools;
    std::vector<Engine::Handle<Engine::SceneObject>> outlived; // objects that were in use at a Purge
};
