/*
 * Opens an alert's window from a Config and then hands that Config over to it. The two shorter
 * forms only pack their arguments into a Config, so they keep its defaults for everything else.
 */
#include "ui/framework/popups/Alert.h"

#include "ui/framework/popups/AlertController.h"
#include "ui/framework/windows/WindowsManager.h"

AlertController* Alert::Show(Config config)
{
    // The prefab name and the layer are read here, before the Config is moved from below.
    auto* alert = Krel::UI::WindowsManager::Open<AlertController>(config.prefabName, config.uiLayer);
    if (alert)
        alert->SetUp(std::move(config));
    return alert;
}

AlertController* Alert::Show(std::string title, std::string message, std::string button, Callback action)
{
    return Show(std::move(title), std::move(message), std::vector{std::move(button)}, std::vector{std::move(action)});
}

AlertController* Alert::Show(std::string title, std::string message, std::vector<std::string> buttons,
                             std::vector<Callback> actions)
{
    return Show({.title = std::move(title),
                 .message = std::move(message),
                 .windowActions = std::move(actions),
                 .buttonInfo = std::move(buttons)});
}
