#pragma once
// What the connection needs from parts of the client that stand above it. Each interface of this folder is small, and
// its owner registers itself:
//
//     ServiceLocator::Register<IChat>(*this);      // and Unregister before it is destroyed
//
//     Neighbour<IChat>().ResetChatConnection();
//
// The methods' own bodies answer for a neighbour that isn't there: at once, and truthfully. An owner overrides them
// all.

#include "foundation/ServiceLocator.h"

namespace Tzor::Client {

template <class T> T& Neighbour()
{
    static T absent;
    T* present = Trevane::Services::ServiceLocator::Get<T>();
    return present ? *present : absent;
}

} // namespace Tzor::Client
