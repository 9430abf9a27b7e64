#include "ui/store/desktop/TestAdController.h"

#include "engine/device/Input.h"
#include "engine/scene/ComponentClass.h"
#include "ui/framework/widgets/CountUp.h"

namespace Krel::UI {

static const Engine::ComponentClasses<TestAdController> testAdClasses;

void TestAdController::Init(std::function<void(bool)> newAnswer)
{
    answer = std::move(newAnswer);
    StartRoutine(Play());
}

Engine::Routine TestAdController::Play()
{
    for (::UI::CountUp count(seconds); count.Advance(); co_await Engine::NextFrame()) {
        // Buttons don't get the back key while a loading view is shown, and there is one under every ad.
        if (Engine::Input::WasKeyReleased(Engine::Key::ESCAPE))
            Close();
        if (IsClosing())
            co_return;
        if (progress)
            progress.Get()->Set(static_cast<float>(count.Progress()),
                                std::to_string(static_cast<int>(std::ceil(seconds - count.Elapsed()))));
    }
    wasWatched = true;
    Close();
}

void TestAdController::OnDestroy()
{
    if (const auto tell = std::exchange(answer, nullptr))
        tell(wasWatched);
}

} // namespace Krel::UI
