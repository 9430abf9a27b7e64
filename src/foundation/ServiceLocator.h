#pragma once
// Finds a service by its type, so that its users needn't know who supplies it. Lives for the whole run; main thread
// only.
//
// The first provider registered for a type stays until it is unregistered; later ones are ignored. Get returns null
// while no provider is registered, so callers must check.

#include "foundation/Providers.h"

#include <memory>
#include <typeindex>
#include <unordered_map>

namespace Tzor::Trevane::Services {

class ServiceLocator
{
public:
    // The caller still owns the provider, and must unregister it before it is destroyed.
    template <class T> static void Register(T& provider)
    {
        Register(std::shared_ptr<T>(std::shared_ptr<void>(), &provider));
    }

    template <class T> static void Register(std::shared_ptr<T> provider)
    {
        if (provider)
            Providers().emplace(typeid(T), std::move(provider));
    }

    template <class T> static T* Get()
    {
        const auto found = Providers().find(typeid(T));
        return found == Providers().end() ? nullptr : static_cast<T*>(found->second.get());
    }

    // Does nothing if another provider is registered.
    template <class T> static void Unregister(const T& provider)
    {
        if (Get<T>() == &provider)
            Providers().erase(typeid(T));
    }

    template <class T> static bool IsRegistered() { return Get<T>() != nullptr; }

private:
    static std::unordered_map<std::type_index, std::shared_ptr<void>>& Providers();
};

} // namespace Tzor::Trevane::Services
