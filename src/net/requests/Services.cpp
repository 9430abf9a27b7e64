/*
 * Builds the map of services for one client, with each service stored under its own class.
 * MakeServices names the classes, and Make creates them, all with the same weak client.
 */
#include "net/requests/Services.h"

#include "net/match/KrelPVPService.h"
#include "net/match/MatchSearch.h"
#include "net/match/PlaysAgainstBot.h"
#include "net/match/SpectateService.h"
#include "net/services/AchievementService.h"
#include "net/services/ChatService.h"
#include "net/services/EventServices.h"
#include "net/services/GiftService.h"
#include "net/services/GuildService.h"
#include "net/services/PlayerServices.h"
#include "net/services/ProductService.h"
#include "net/services/SessionService.h"
#include "net/services/TournamentService.h"
#include "net/services/UserService.h"

namespace Tzor::Client {

namespace {

template <class... Each> Services Make(const std::weak_ptr<Client>& client)
{
    // The pack expands to one map entry per class. The key is the concrete class, not Service, so
    // a lookup must name exactly that class. Service uses shared_from_this, which needs the
    // shared_ptr.
    return {{typeid(Each), std::make_shared<Each>(client)}...};
}

} // namespace

Services MakeServices(const std::weak_ptr<Client>& client)
{
    return Make<AchievementService, CardService, ChatService, EventService, GiftService, GuildService, KrelPVPService,
                LiveEventsService, MatchSearch, PlaysAgainstBot, ProductService, SessionService, SpectateService,
                TournamentService, UserInventoryService, UserService, UserSettingsService, UserStatService>(client);
}

} // namespace Tzor::Client
