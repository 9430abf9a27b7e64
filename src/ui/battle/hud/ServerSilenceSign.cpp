/*
 * Switches the sign on or off by asking MatchHeartBeat whether the server is silent. The event
 * serves only as a prompt to ask again, so one method handles both the start and later changes.
 */
#include "ui/battle/hud/ServerSilenceSign.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/events/GameEventsManager.h"
#include "net/client/ClientManager.h"
#include "net/match/MatchHeartBeat.h"
#include "ui/framework/layout/UIUtility.h"

namespace Krel::UI {

using Tzor::Client::ClientManager;
using Tzor::Client::MatchHeartBeat;

static const Engine::ComponentClasses<ServerSilenceSign> silenceSignClass;

void ServerSilenceSign::OnCreate()
{
    Tzor::Trevane::GameEventsManager::Instance().RegisterListener(MatchHeartBeat::SERVER_SILENCE,
                                                                  {this, &ServerSilenceSign::Refresh});
    // The server may already be silent when the sign is created.
    Refresh();
}

void ServerSilenceSign::Refresh()
{
    SafeSetActive(sign, ClientManager::Instance().Get<MatchHeartBeat>().IsServerSilent());
}

} // namespace Krel::UI
