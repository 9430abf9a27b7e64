/*
 * Signs a listener up with ClientManager when it is created, and stores each state it is told
 * before the subclass's hook runs.
 */
#include "net/ClientListener.h"

#include "engine/SceneObject.h"
#include "net/ClientManager.h"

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
