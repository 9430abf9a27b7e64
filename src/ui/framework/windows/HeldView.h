#pragma once
// A loading view for work that goes on without the screen that began it; a screen's own requests use a ServerRequest.
// It blocks input until it is released, or until its last copy is gone, even if other code shows and hides the same
// view. Main thread only.

#include "ui/framework/windows/LoadingViewType.h"

#include <memory>

namespace Krel::UI {

class HeldView
{
public:
    explicit HeldView(LoadingViewType type = LoadingViewType::SERVER);

    void Release() const; // releases the view for all copies of this object

private:
    std::shared_ptr<std::shared_ptr<void>> hold = std::make_shared<std::shared_ptr<void>>();
};

} // namespace Krel::UI
