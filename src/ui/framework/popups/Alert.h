#pragma once
// Tells the player something, or asks a question, in one call:
//
//     Alert::Show({.title = Localize("ID_LEAVE_TITLE"),
//                  .message = Localize("ID_LEAVE_MESSAGE"),
//                  .windowActions = {leave},
//                  .buttonInfo = {Localize("ID_LEAVE"), Localize("ID_STAY")},
//                  .uiLayer = UILayer::POPUP});
//
// Texts may contain markup and aren't translated: localise them first, and pass what a player wrote through
// EscapeMarkup. The alert may outlive the screen that showed it, so its callbacks capture a Handle rather than `this`.

#include "ui/framework/windows/UILayer.h"

#include <functional>
#include <string>
#include <vector>

class AlertController;

class Alert
{
public:
    using Callback = std::function<void()>;

    static constexpr char GENERIC_ALERT_PREFAB[] = "Krel/0.0_Global/GlobalPopup";

    struct Config
    {
        std::string title{};
        std::string message{};
        std::string prefabName = GENERIC_ALERT_PREFAB;

        // Every button closes the alert, after its action if it has one. The first button is the main one. Without any
        // actions there is only the button "Continue", whatever the labels are.
        std::vector<Callback> windowActions{};
        std::vector<std::string> buttonInfo{};

        bool isFailure = false; // shows a figure that shrugs in place of the one that greets
        bool showClose = true;
        Krel::UI::UILayer uiLayer = Krel::UI::UILayer::CRITICAL;
        Callback onClose{}; // called after the outro, however the alert was closed
    };

    // Null if it can't be opened; no callback is called then.
    static AlertController* Show(Config config);
    static AlertController* Show(std::string title, std::string message, std::string button, Callback action);
    static AlertController* Show(std::string title, std::string message, std::vector<std::string> buttons,
                                 std::vector<Callback> actions);
};
