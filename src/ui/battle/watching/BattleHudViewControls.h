#pragma once
// The buttons for watching a battle: leave, the next camera and, in a replay, pause and speed.

#include "ui/framework/controls/ButtonBaseController.h"
#include "ui/framework/widgets/InfoWidgets.h"

namespace Krel::UI {

class BattleHudViewControls : public Engine::Component
{
public:
    // What the buttons do. Any of the functions may be empty.
    struct Config
    {
        std::function<void()> onClose{};
        std::function<void()> onChangeCamera{};
        std::function<void(bool playing)> onTogglePlay{};
        std::function<void(float speed)> onChangeSpeed{};
    };

    void Init(Config actions); // also calls onChangeSpeed with the first speed

    void OnClickCloseButton();
    void OnClickCameraButton();
    void OnClickPlayToggleButton();
    void OnClickSpeedButton();

    template <class F> static void Fields(F& f)
    {
        f("play", &BattleHudViewControls::playToggleImage);
        f("speed", &BattleHudViewControls::speedToggleButton);
        f("speedToggles", &BattleHudViewControls::speedToggles);
        f("activeColor", &BattleHudViewControls::speedToggleActiveColor);
        f("inactiveColor", &BattleHudViewControls::speedToggleInactiveColor);
        f("speeds", &BattleHudViewControls::viewSpeedModifiers);
        f.Method("OnClickCloseButton", &BattleHudViewControls::OnClickCloseButton);
        f.Method("OnClickCameraButton", &BattleHudViewControls::OnClickCameraButton);
        f.Method("OnClickPlayToggleButton", &BattleHudViewControls::OnClickPlayToggleButton);
        f.Method("OnClickSpeedButton", &BattleHudViewControls::OnClickSpeedButton);
    }

private:
    void UpdateSpeed();

    Engine::Handle<::UI::ToggleImageWidgetController> playToggleImage;
    Engine::Handle<Tzor::Trevane::UI::ButtonBaseController> speedToggleButton;
    std::vector<Engine::Handle<Engine::Image>> speedToggles; // one image for each speed, lit up to the current one
    Engine::Color speedToggleActiveColor;
    Engine::Color speedToggleInactiveColor;
    std::vector<float> viewSpeedModifiers{1, 2, 3};

    Config config;
    size_t currentSpeedIndex = 0;
    bool playing = true;
};

} // namespace Krel::UI
