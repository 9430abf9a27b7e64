#pragma once
// Shows that the client waits for the server, as long as this object lives: on
// the stack of a routine also when that is stopped.

#include "net/neighbours/IClientDisplay.h"
#include "net/neighbours/Neighbour.h"

namespace Tzor::Client {

class LoadingScope
{
public:
    static constexpr bool BLOCKING = true; // takes the player's input

    explicit LoadingScope(bool blocksInput = false)
    {
        Neighbour<IClientDisplay>().ShowLoading(LoadingView::SERVER, blocksInput);
    }
    ~LoadingScope() { Neighbour<IClientDisplay>().HideLoading(LoadingView::SERVER); }
    LoadingScope(const LoadingScope&) = delete;
    LoadingScope& operator=(const LoadingScope&) = delete;
};

} // namespace Tzor::Client
