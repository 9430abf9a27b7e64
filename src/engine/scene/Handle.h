#pragma once
// Weak references to objects that others destroy. Whoever keeps a reference to a component or a scene object beyond the
// current call keeps a handle and checks it at each use, callbacks included:
//
//     Handle<Button> button;
//     if (Button* living = button.Get())
//         living->Press();
//
// Any class can be referred to this way by deriving from Tracked, and so can an interface that such a class implements.
// Other threads may hold a handle and pass it on, but only the main thread may call its methods.

#include <cstddef>
#include <memory>
#include <type_traits>

namespace Engine {

class Tracked
{
public:
    // A copy is another object, and no handle refers to it yet.
    Tracked(const Tracked&) : Tracked() {}
    Tracked& operator=(const Tracked&) { return *this; }

    // False from the moment at which the object is destroyed, even while it can still be read: from then on its
    // listeners aren't called.
    bool Listens() const { return life->listens; }

protected:
    Tracked() : life(std::make_shared<Life>()) {}
    virtual ~Tracked() { *life = {.exists = false, .listens = false, .readable = false}; }

    void SetListening(bool value) { life->listens = value && life->exists; }
    void EndLife() { life->exists = life->listens = false; }
    bool HasEnded() const { return !life->exists; }

private:
    template <class T> friend class Handle;

    struct Life
    {
        bool exists = true;
        bool listens = true;
        bool readable = true;
    };
    std::shared_ptr<Life> life;
};

template <class T> class Handle
{
public:
    Handle() = default;
    Handle(std::nullptr_t) {}
    template <class U> Handle(U* pointer) : object(pointer)
    {
        const Tracked* tracked = nullptr;
        if constexpr (std::is_base_of_v<Tracked, U>)
            tracked = pointer;
        else
            tracked = dynamic_cast<const Tracked*>(pointer);
        if (tracked)
            life = tracked->life;
    }
    template <class U> Handle(const Handle<U>& other) : life(other.life), object(other.Peek()) {}

    // Null once the object is destroyed. Don't keep the pointer beyond the current call.
    T* Get() const { return life && life->exists ? object : nullptr; }
    explicit operator bool() const { return Get() != nullptr; }

    // Also returns an object that was destroyed in this frame and isn't freed yet, so that its last values can be read.
    T* Peek() const { return life && life->readable ? object : nullptr; }

    // Whether both were made for the same object, even if that is gone.
    friend bool operator==(const Handle& a, const Handle& b) { return a.life == b.life; }

private:
    template <class U> friend class Handle;

    std::shared_ptr<Tracked::Life> life;
    T* object = nullptr;
};

template <class T> Handle(T*) -> Handle<T>;

} // namespace Engine
