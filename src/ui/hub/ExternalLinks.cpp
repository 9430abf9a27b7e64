/*
 * Opens web pages for the game and reports the click first where that is wanted. The address and
 * the attribution token are both looked up in the game data by name.
 */
#include "ui/hub/ExternalLinks.h"

#include "engine/Port.h"
#include "engine/ports/Analytics.h"
#include "foundation/AnalyticsNames.h"
#include "foundation/ConstantWrapper.h"
#include "net/ports/Attribution.h"
#include "ui/common/hub/DeepLinksManager.h"

#include <fmt/format.h>

namespace Krel::UI::ExternalLinks {

using Tzor::Client::Gamedata::ConstantWrapper;

void Open(std::string_view page)
{
    DeepLinksManager::OpenOutside(ConstantWrapper().GetUrl(page));
}

void OpenMoreGames(const char* navigationSource)
{
    TrackAttribution("more_games");
    Engine::Port<Engine::Analytics>::Get().LogEvent(
        Constants::ANALYTICS_MORE_GAMES_OPEN, {{Constants::ANALYTICS_PARAMETER_NAVIGATION_SOURCE, navigationSource}});
    // The page's name differs from the one that the attribution token is looked up by.
    Open("moregames_android");
}

void OpenSocialPage(std::string_view network)
{
    TrackAttribution(network);
    // For a network named "chat" the event is "social_chat", and "chat" is also the key of its
    // token and its address.
    Engine::Port<Engine::Analytics>::Get().LogEvent(fmt::format("social_{}", network), {});
    Open(network);
}

void TrackAttribution(std::string_view name)
{
    const std::string token = ConstantWrapper().GetAttributionToken(name);
    if (!token.empty())
        Engine::Port<Tzor::Client::Attribution>::Get().TrackEvent(token, {});
}

} // namespace Krel::UI::ExternalLinks
