/*
 * Steps through a list of match ids, starts the replay at the current index, and fetches new ids
 * when the list is empty or used up.
 */
#include "extras/battle/ReplayDemo.h"

#include "battle/records/KrelReplayManager.h"
#include "net/client/ClientManager.h"
#include "net/match/KrelPVPService.h"

namespace Krel {

using namespace Tzor::Client;

void ReplayDemo::LoadIntoNextMatch()
{
    if (index + 1 < cachedMatches.size())
        return Show(index + 1);
    ClientManager::Instance().Get<KrelPVPService>().GetLatestMatches(
        [this, living = Engine::Handle(this)](const Error& error, const std::vector<std::string>& ids) {
            // The answer may come after this object is gone, so the handle is tested before any
            // member is touched.
            if (!living || error || ids.empty())
                return;
            cachedMatches = ids;
            Show(0);
        });
}

void ReplayDemo::Show(size_t match)
{
    index = match;
    KrelReplayManager::StartReplay({.matchId = cachedMatches[match]}, "", false);
}

} // namespace Krel
