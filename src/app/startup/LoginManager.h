#pragma once
// Starts the login, and keeps a log of its steps until the game is ready. Start-up adds it for the whole run, unless
// the game runs offline.

#include "engine/scene/Singleton.h"
#include "net/client/ClientListener.h"

namespace Tzor::Trevane {

class LoginManager : public Engine::Singleton<LoginManager, Client::ClientListener>
{
public:
    using UpdateTitleText = std::function<void(const std::string& line)>;

    // Each line about the login's progress goes to the callback or, without one, to the title screen.
    void Login(UpdateTitleText callback = {});

    void AppendLog(const std::string& line); // the line must be in the player's language
    const std::string& Log() const { return log; }

private:
    void OnCreate() override;
    void OnUpdate() override;

    std::string log;
    UpdateTitleText titleTextCallback;
};

} // namespace Tzor::Trevane
