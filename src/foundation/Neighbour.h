#pragma once
// How to reach a part of the client on a higher floor, through a small interface that is declared on a lower one. Most
// of them are in net/neighbours/. The owner of such an interface registers itself:
//
//     ServiceLocator::Register<IChat>(*this);      // and Unregister before it is destroyed
//
//     Neighbour<IChat>().ResetChatConnection();
//
// While nobody is registered, the interface's own method bodies answer, at once and truthfully. An owner must override
// them all.

#include "foundation/ServiceLocator.h"

namespace Tzor::Client {

template <class T> T& Neighbour()
{
    static T absent;
    T* present = Trevane::Services::ServiceLocator::Get<T>();
    return present ? *present : absent;
}

} // namespace Tzor::Client
