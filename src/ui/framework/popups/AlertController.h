#pragma once
// The window of an Alert: the root of "Krel/0.0_Global/GlobalPopup" and of similar templates.

#include "canvas/text/Label.h"
#include "ui/framework/controls/ButtonBaseController.h"
#include "ui/framework/popups/Alert.h"
#include "ui/framework/windows/WindowController.h"

class AlertController : public Krel::UI::WindowController
{
public:
    virtual void SetUp(Alert::Config config);

    // Action i belongs to button i. Only the first click on any of the buttons counts.
    void SetUpActions(std::vector<Callback> actions);

    void Close() override;
    void Close(Callback onScreenClosed) override;

    template <class F> static void Fields(F& f)
    {
        WindowController::Fields(f);
        f("title", &AlertController::title);
        f("message", &AlertController::message);
        f("close", &AlertController::closeButton);
        f("greeter", &AlertController::greeter);
        f("shrugger", &AlertController::shrugger);
        f("actionButtons", &AlertController::actionButtons);
    }

private:
    void Answer(const Callback& action);

    Engine::Handle<Engine::Label> title;
    Engine::Handle<Engine::Label> message;
    Engine::Handle<Engine::SceneObject> closeButton;
    Engine::Handle<Engine::SceneObject> greeter;
    Engine::Handle<Engine::SceneObject> shrugger; // takes the greeter's place if Config::isFailure is set
    std::vector<Engine::Handle<Tzor::Trevane::UI::ButtonBaseController>> actionButtons;

    Callback onAlertClosed;
    bool answered = false;
};
