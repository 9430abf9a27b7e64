/*
 * Turns the text of a link into a move within the hub or a call to the device. GoTo sorts links by
 * their beginning: web addresses go to OpenOutside, while the game's own go to FollowOwnLink
 * without the scheme, and only if a hub is found. FollowOwnLink splits the rest at the slashes and
 * looks the first two parts up in the tables below.
 */
#include "ui/common/hub/DeepLinksManager.h"

#include "engine/Port.h"
#include "engine/ports/Shell.h"
#include "foundation/text/Text.h"
#include "ui/common/callouts/GlobalCalloutsController.h"
#include "ui/common/hub/HubWindows.h"
#include "ui/common/hub/MainHub.h"
#include "ui/framework/popups/Alert.h"
#include "ui/framework/windows/WindowsManager.h"

#include <boost/algorithm/string/predicate.hpp>
#include <boost/algorithm/string/split.hpp>

namespace Krel {

namespace {

using Tzor::Client::Model::HubScreens;
using Tzor::Client::Model::Section;

// The rankings have no row here because they open as a popup and not as a page. These names must
// match exactly, including upper and lower case.
constexpr std::pair<std::string_view, HubScreens> LINKED_PAGES[] = {{"store", HubScreens::REWARDS},
                                                                    {"loadout", HubScreens::LOADOUT},
                                                                    {"main", HubScreens::BATTLE},
                                                                    {"guilds", HubScreens::CHAT},
                                                                    {"tournaments", HubScreens::RANKINGS}};

// Compared without regard to case, so "store/hardcurrency" finds HardCurrency.
constexpr std::pair<std::string_view, Section> LINKED_SECTIONS[] = {{"Cards", Section::CARDS},
                                                                    {"Offer", Section::OFFER},
                                                                    {"Event", Section::EVENT},
                                                                    {"Guild", Section::GUILD},
                                                                    {"Chests", Section::CHESTS},
                                                                    {"HardCurrency", Section::HARD_CURRENCY},
                                                                    {"SoftCurrency", Section::SOFT_CURRENCY},
                                                                    {"Tournament", Section::TOURNAMENT},
                                                                    {"Subscriptions", Section::SUBSCRIPTIONS}};

void FollowOwnLink(UI::IMainHub& hub, std::string_view path)
{
    std::vector<std::string> segments;
    // Splitting yields at least one segment, even for an empty path, so segments[0] exists.
    // "store/hardcurrency" becomes "store" and "hardcurrency".
    boost::split(segments, path, [](char letter) { return letter == '/'; });
    const auto* page = std::ranges::find(LINKED_PAGES, segments[0], [](const auto& row) { return row.first; });
    const bool isRanking = segments[0] == "leaderboards";
    if (!isRanking && page == std::end(LINKED_PAGES))
        return;

    // This comes after the check above, so that a link to an unknown page leaves the open popups
    // alone, and before the rankings open, since it would close them too.
    UI::WindowsManager::CloseAllOnLayer(UI::UILayer::POPUP);
    if (isRanking) {
        // "leaderboards/guilds" shows the ranking of guilds; "leaderboards" alone has no second
        // segment and shows that of players.
        if (auto* popup = UI::OpenPopup<UI::ILeaderboardsPopup>())
            popup->ShowGlobalRanking(segments.size() > 1 && segments[1] == "guilds");
    } else if (page->second == HubScreens::REWARDS && segments.size() > 1) {
        for (const auto& [name, section] : LINKED_SECTIONS)
            if (boost::iequals(name, segments[1]))
                hub.GoToStoreSection(section);
    } else {
        hub.GoToTab(page->second);
    }
}

} // namespace

void DeepLinksManager::GoTo(std::string_view link)
{
    if (link.starts_with("http://") || link.starts_with("https://"))
        OpenOutside(std::string(link));
    else if (UI::IMainHub* hub = UI::IMainHub::Find(); hub && link.starts_with(SCHEME))
        FollowOwnLink(*hub, link.substr(SCHEME.size()));
}

void DeepLinksManager::OpenOutside(const std::string& address)
{
    using Tzor::Trevane::Localize;
    // An empty address isn't passed to the device but ends in the same message as one that can't
    // be opened.
    if (!address.empty() && Engine::Port<Engine::Shell>::Get().OpenUrl(address))
        return;
    // An open alert, or the question for consent, would cover a mere message.
    if (UI::WindowsManager::GetWindowCountForLayer(UI::UILayer::CRITICAL) > 0)
        Alert::Show(
            {.title = Localize("ID_GLOBAL_ERROR"), .message = Localize("ID_HUB_LINK_UNAVAILABLE"), .isFailure = true});
    else
        UI::GlobalCalloutsController::ShowMessage(Localize("ID_HUB_LINK_UNAVAILABLE"));
}

} // namespace Krel
