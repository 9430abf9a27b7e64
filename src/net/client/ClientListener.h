#pragma once
// The base of components that follow the state of the client's connection. Their objects stay when the scene changes.

#include "engine/scene/Component.h"

namespace Tzor::Client {

enum class ConnectionState
{
    DISCONNECTED,
    CONNECTING,
    CONNECTED,
};

class ClientListener : public Engine::Component
{
public:
    ConnectionState SubSystemState() const { return subSystemState; }
    void OnSubSystemState(ConnectionState state);

protected:
    void OnCreate() override; // overrides must call ClientListener::OnCreate
    virtual void OnConnectionStateChange(ConnectionState /*state*/) {}

private:
    ConnectionState subSystemState = ConnectionState::DISCONNECTED;
};

} // namespace Tzor::Client
