#pragma once
// The service that speaks the match protocol, for this folder's sources.

#include "net/client/ClientManager.h"
#include "net/match/KrelPVPService.h"

namespace Krel {

inline Tzor::Client::KrelPVPService& MatchService()
{
    return Tzor::Client::ClientManager::Instance().Get<Tzor::Client::KrelPVPService>();
}

} // namespace Krel
