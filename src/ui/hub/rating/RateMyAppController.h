#pragma once
// Asks whether the player is having fun, and then for a rating or for feedback. The answers are reported to telemetry.

#include "engine/scene/SceneObject.h"
#include "ui/framework/windows/WindowController.h"

namespace Krel::UI {

class RateMyAppController : public WindowController
{
public:
    using WindowController::Close;
    void Close() override; // has the same effect as OnButtonLater

    template <class F> static void Fields(F& f)
    {
        WindowController::Fields(f);
        f("mainGroup", &RateMyAppController::mainGroup);
        f("rateUsGroup", &RateMyAppController::rateUsGroup);
        f("feedbackGroup", &RateMyAppController::feedbackGroup);
        f.Method("OnHavingFun", &RateMyAppController::OnHavingFun);
        f.Method("OnButtonRate", &RateMyAppController::OnButtonRate);
        f.Method("OnGiveFeedback", &RateMyAppController::OnGiveFeedback);
        f.Method("OnButtonLater", &RateMyAppController::OnButtonLater);
        f.Method("OnButtonNever", &RateMyAppController::OnButtonNever);
    }

private:
    void OnHavingFun(bool yes);
    void OnButtonRate();
    void OnGiveFeedback();
    void OnButtonLater();
    void OnButtonNever();
    void Conclude(std::string_view answer, void (*effect)());

    Engine::Handle<Engine::SceneObject> mainGroup;
    Engine::Handle<Engine::SceneObject> rateUsGroup;
    Engine::Handle<Engine::SceneObject> feedbackGroup;
    std::string answers;
};

} // namespace Krel::UI
