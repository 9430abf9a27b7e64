/*
 * Counts in a routine on the owner; Restart stops the old count first, so that two never overlap.
 */
#include "ui/framework/windows/RefreshGate.h"

namespace Krel::UI {

void RefreshGate::Restart(Engine::Component& owner)
{
    counting.Stop();
    counting = owner.StartRoutine(Count());
}

Engine::Routine RefreshGate::Count()
{
    for (;;) {
        co_await Engine::Seconds(SECONDS);
        Open();
    }
}

} // namespace Krel::UI
