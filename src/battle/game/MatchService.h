#pragma once
// Shortcuts to the services that find a match and play it.

#include "net/client/ClientManager.h"
#include "net/match/KrelPVPService.h"
#include "net/match/MatchSearch.h"

namespace Krel {

inline Tzor::Client::KrelPVPService& MatchService()
{
    return Tzor::Client::ClientManager::Instance().Get<Tzor::Client::KrelPVPService>();
}

inline Tzor::Client::MatchSearch& SearchService()
{
    return Tzor::Client::ClientManager::Instance().Get<Tzor::Client::MatchSearch>();
}

} // namespace Krel
