#pragma once
// Opens the chat's window for the hub and the guild's page, which find it as their IOpenChat. Start-up adds it, for the
// whole run.

#include "engine/Component.h"
#include "ui/common/hub/HubWidgets.h"

namespace Krel::UI {

class ChatWindowOpener : public Engine::Component, public IOpenChat
{
public:
    bool OpenChatWindow() override { return Open(false); }
    bool OpenGuildChatWindow() override { return Open(true); }

private:
    void OnCreate() override;
    void OnDestroy() override;

    static bool Open(bool atGuild);
};

} // namespace Krel::UI
