#pragma once
// Keeps a loading view open, even if other code hides the same view, until Release is called or the last copy of the
// HeldLoadingView is gone. The view blocks input. For work that may outlive the screen that began it; a screen's own
// requests use a ServerRequest. Main thread only.

#include "ui/framework/windows/LoadingViewType.h"

#include <memory>

namespace Krel::UI {

class HeldLoadingView
{
public:
    explicit HeldLoadingView(LoadingViewType type = LoadingViewType::SERVER);

    void Release() const; // releases the view for all copies of this object

private:
    std::shared_ptr<std::shared_ptr<void>> hold = std::make_shared<std::shared_ptr<void>>();
};

} // namespace Krel::UI
