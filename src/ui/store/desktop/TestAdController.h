#pragma once
// The desktop's rewarded ad: a picture that closes by itself after a few seconds.

#include "ui/framework/widgets/ProgressBarController.h"
#include "ui/framework/windows/WindowController.h"

namespace Krel::UI {

class TestAdController : public WindowController
{
public:
    static constexpr char TEMPLATE[] = "Krel/4.0_Store/TestAd";

    void Init(std::function<void(bool wasWatched)> newAnswer); // calls back once, when the window has closed

    template <class F> static void Fields(F& f)
    {
        WindowController::Fields(f);
        f("seconds", &TestAdController::seconds);
        f("progress", &TestAdController::progress);
    }

private:
    void OnDestroy() override;
    Engine::Routine Play();

    float seconds = 5;
    Engine::Handle<ProgressBarController> progress;
    std::function<void(bool wasWatched)> answer;
    bool wasWatched = false;
};

} // namespace Krel::UI
