#pragma once
// Spreads work over all cores.

#include <functional>
#include <string>

namespace Krel {

// Calls the work for each number from 0 to below the count, in no order and on several threads, and returns when all is
// done. A terminal at the standard error shows how far it is. The work must not throw.
void ForEachInParallel(const std::string& title, int count, const std::function<void(int)>& work);

} // namespace Krel
