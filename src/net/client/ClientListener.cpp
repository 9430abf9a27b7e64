/*
 * Registers the component with ClientManager on creation, and stores each new state first, so
 * SubSystemState is already right inside OnConnectionStateChange.
 */
#include "net/client/ClientListener.h"

#include "engine/scene/SceneObject.h"
#include "net/client/ClientManager.h"

namespace Tzor::Client {

void ClientListener::OnCreate()
{
    Object().keptAcrossScenes = true;
    ClientManager::Instance().RegisterSubsystem(*this);
}

void ClientListener::OnSubSystemState(ConnectionState state)
{
    subSystemState = state;
    OnConnectionStateChange(state);
}

} // namespace Tzor::Client
