#pragma once
// Components with only one instance. The first that is created becomes the instance, just before its OnCreate, and
// stays so until it is destroyed:
//
//     class Jukebox : public Singleton<Jukebox>                      // somebody adds it
//     class HubWindow : public Singleton<HubWindow, WindowController> // with another base class
//     class Clouds : public LazySingleton<Clouds>                    // made at its first use
//
//     Jukebox::Instance().Play();               // if it must exist
//     if (Jukebox* jukebox = Jukebox::Existing()) // if it may be missing, as in every OnDestroy
//
// Main thread only.

#include "engine/scene/Component.h"

#include <typeinfo>

namespace Engine {

[[noreturn]] void ThrowMissingInstance(const std::type_info& type);
void AddLazyInstance(std::unique_ptr<Component> component);

template <class T, class Base = Component> class Singleton : public Base
{
public:
    // Null if there is none. Creates nothing.
    static T* Existing() { return static_cast<T*>(Registered().Get()); }

    // Throws std::logic_error if there is none.
    static T& Instance()
    {
        if (!Existing())
            ThrowMissingInstance(typeid(T));
        return *Existing();
    }

    bool IsInstance() const { return Registered().Get() == this; }

protected:
    void BecomeInstance() { Registered() = this; } // for a class whose newest object is the instance

    static Handle<Singleton>& Registered()
    {
        static Handle<Singleton> instance;
        return instance;
    }

private:
    void RegisterInstance() override
    {
        if (!Existing() || !Registered().Get()->Listens())
            BecomeInstance();
    }
};

template <class T, class Base = Component> class LazySingleton : public Singleton<T, Base>
{
public:
    // Makes the instance if there is none, on an object of its own in the present scene.
    static T& Instance()
    {
        if (!Singleton<T, Base>::Existing())
            AddLazyInstance(std::make_unique<T>());
        return Singleton<T, Base>::Instance();
    }
};

} // namespace Engine
