#pragma once
// Calls a part of the client whose headers the caller can't include, through a small interface that both can include.
// Most of these interfaces are in net/neighbours/. The part that implements one registers itself:
//
//     ServiceLocator::Register<IChat>(*this);      // and Unregister before it is destroyed
//
//     Neighbour<IChat>().ResetChatConnection();
//
// While no implementation is registered, the interface's own methods are called, and return what is true in that case.
// An implementation must override all of them.

#include "foundation/ServiceLocator.h"

namespace Tzor::Client {

template <class T> T& Neighbour()
{
    static T absent;
    T* present = Trevane::Services::ServiceLocator::Get<T>();
    return present ? *present : absent;
}

} // namespace Tzor::Client
