/*
 * Switches three objects so that at most one of them is active, and picks the state from whether
 * the list has rows.
 */
#include "ui/framework/lists/ListStatus.h"

#include "engine/scene/ComponentClass.h"
#include "ui/framework/layout/UIUtility.h"

namespace Krel::UI {

static const Engine::ComponentClasses<ListStatus> listStatusClasses;

void ListStatus::Show(State state)
{
    // FILLED matches none of the three, so it turns them all off.
    SafeSetActive(waiting, state == State::WAITING);
    SafeSetActive(empty, state == State::EMPTY);
    SafeSetActive(failed, state == State::FAILED);
}

void ShowListStatus(const Engine::Handle<ListStatus>& status, bool hasRows, ListStatus::State otherwise)
{
    if (status)
        status.Get()->Show(hasRows ? ListStatus::State::FILLED : otherwise);
}

} // namespace Krel::UI
