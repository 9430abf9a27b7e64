#pragma once
// A component of which there is one, found in the scene or made at first use:
//
//     class Clouds : public Singleton<Clouds>
//
// Main thread only.

#include "engine/World.h"

#include <boost/core/demangle.hpp>

#include <typeinfo>

namespace Tzor::Trevane {

template <class T> class Singleton : public Engine::Component
{
public:
    static T& Instance()
    {
        static Engine::Handle<T> instance;
        if (T* living = instance.Get())
            return *living;

        T* found = nullptr;
        for (const Engine::SceneObject* root : Engine::World::Instance().Roots())
            if (!found)
                found = root->GetBelow<T>();
        if (!found)
            found = &Engine::World::Instance()
                         .Create("Singleton " + boost::core::demangle(typeid(T).name()))
                         .template Add<T>();
        instance = found;
        return *found;
    }
};

} // namespace Tzor::Trevane
