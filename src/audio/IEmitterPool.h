#pragma once
// The part of the effects' pool that sounds use, as an interface, since src/audio can't include src/fx. The pool is
// registered with ServiceLocator for as long as it lives. Without a pool, sounds get emitters of their own.

#include <string_view>

namespace Engine {
class SceneObject;
}
class AudioEmitter;

class IEmitterPool
{
public:
    virtual ~IEmitterPool() = default;

    virtual bool UsesPooling() const = 0;                       // false while pooling is switched off
    virtual int GetActiveCount(std::string_view key) const = 0; // how many emitters with this key are in use

    // Takes a free emitter with this key and activates it, or makes a new one on an object with the key as its name.
    virtual AudioEmitter& GetEmitter(std::string_view key) = 0;
    virtual void Release(Engine::SceneObject& object) = 0;
};
