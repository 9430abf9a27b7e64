#pragma once
// The base of classes with one object at a time. The object is the instance from its construction to its destruction.
// Components derive from Singleton (engine/scene/Singleton.h) instead, which is used in the same way:
//
//     class CardManager : public Engine::SingleInstance<CardManager>
//
//     CardManager::Instance().Upgrade(card);            // if it must exist
//     if (CardManager* cards = CardManager::Existing()) // if it may be missing
//
// Main thread only.

#include <typeinfo>

namespace Engine {

// Throws std::logic_error, which names the class.
[[noreturn]] void ThrowMissingInstance(const std::type_info& type);

template <class T> class SingleInstance
{
public:
    SingleInstance(const SingleInstance&) = delete;
    SingleInstance& operator=(const SingleInstance&) = delete;

    // Null if there is none.
    static T* Existing() { return static_cast<T*>(newest); }

    // Throws std::logic_error if there is none.
    static T& Instance()
    {
        if (!newest)
            ThrowMissingInstance(typeid(T));
        return *Existing();
    }

protected:
    SingleInstance() { newest = this; }
    ~SingleInstance()
    {
        if (newest == this)
            newest = nullptr;
    }

private:
    static inline SingleInstance* newest = nullptr;
};

} // namespace Engine
