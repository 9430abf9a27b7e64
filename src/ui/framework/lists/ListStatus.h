#pragma once
// What stands in the place of a list that has no rows to show: the piece `list_status`. Its button for trying again
// calls the method that the piece's user names.

#include "engine/scene/SceneObject.h"

namespace Krel::UI {

class ListStatus : public Engine::Component
{
public:
    enum class State
    {
        FILLED, // nothing is shown
        WAITING,
        EMPTY,
        FAILED,
    };

    void Show(State state);

    template <class F> static void Fields(F& f)
    {
        f("waiting", &ListStatus::waiting);
        f("empty", &ListStatus::empty);
        f("failed", &ListStatus::failed);
    }

private:
    Engine::Handle<Engine::SceneObject> waiting;
    Engine::Handle<Engine::SceneObject> empty;
    Engine::Handle<Engine::SceneObject> failed;
};

// Shows the status in place of the list. If the list has rows, it goes on showing them instead, whatever the next fetch
// brings. The status may be missing.
void ShowListStatus(const Engine::Handle<ListStatus>& status, bool hasRows, ListStatus::State otherwise);

} // namespace Krel::UI
