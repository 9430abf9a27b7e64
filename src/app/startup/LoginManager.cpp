/*
 * Starts the login when the title screen asks or Login is called, passes each line on to be shown,
 * and empties the collected log once the client is ready.
 */
#include "app/startup/LoginManager.h"

#include "foundation/text/Text.h"
#include "net/client/ClientManager.h"
#include "ui/framework/loading/TitleScreenController.h"

namespace Tzor::Trevane {

void LoginManager::OnCreate()
{
    ClientListener::OnCreate();
    ::UI::TitleScreenController::onAutoLogin.Add({this, [this] { Login(); }});
}

void LoginManager::Login(UpdateTitleText callback)
{
    // Replaced at each login, so one without a callback sends its lines to the title screen.
    titleTextCallback = std::move(callback);
    AppendLog(Localize("ID_SET_1_STEP_11"));
    Client::ClientManager::Instance().Connect();
}

void LoginManager::AppendLog(const std::string& line)
{
    log += '\n' + line;
    if (titleTextCallback)
        titleTextCallback(line);
    else if (auto* title = ::UI::TitleScreenController::Existing())
        title->SetStatus(line);
}

void LoginManager::OnUpdate()
{
    if (!log.empty() && Client::ClientManager::Instance().IsClientReady())
        log.clear();
}

} // namespace Tzor::Trevane
