#pragma once
// As long as this object lives, the player sees that the client waits for the server. Kept as a local variable of a
// routine, it also ends when the routine is stopped. If several such objects exist, the view stays until the last one
// is gone. Main thread only.

#include "foundation/IClientDisplay.h"
#include "foundation/Neighbour.h"

namespace Tzor::Client {

class LoadingScope
{
public:
    static constexpr bool BLOCKING = true; // the player can't press anything meanwhile

    explicit LoadingScope(bool blocksInput = false) { Show(blocksInput); }
    ~LoadingScope() { Hide(); }
    LoadingScope(const LoadingScope&) = delete;
    LoadingScope& operator=(const LoadingScope&) = delete;

    // For callers that can't keep a LoadingScope alive. Each Show needs its Hide.
    static void Show(bool blocksInput)
    {
        ++waiting;
        Neighbour<IClientDisplay>().ShowLoading(LoadingView::SERVER, blocksInput);
    }
    static void Hide()
    {
        if (--waiting == 0)
            Neighbour<IClientDisplay>().HideLoading(LoadingView::SERVER);
    }

private:
    static inline int waiting = 0;
};

} // namespace Tzor::Client
