#pragma once
// Takes the place of a list without rows, and tells the player why it is empty. Templates use the piece `list_status`,
// whose parameter `retry` names the method that the button for trying again calls.

#include "engine/scene/SceneObject.h"

namespace Krel::UI {

class ListStatus : public Engine::Component
{
public:
    enum class State
    {
        FILLED, // the list has rows, so no status is shown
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

// Shows the state `otherwise` only if the list has no rows: existing rows stay visible during the next fetch, and after
// it has failed. Does nothing if `status` is null.
void ShowListStatus(const Engine::Handle<ListStatus>& status, bool hasRows, ListStatus::State otherwise);

} // namespace Krel::UI
