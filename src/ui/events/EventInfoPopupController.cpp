/*
 * Shows the pages of one event side by side in a list that is as wide as its content needs.
 * OpenEventInfo opens the popup, whose Init turns the gamedata's rows into page configs; the list
 * adapter then passes each config to a cell.
 */
#include "ui/events/EventInfoPopupController.h"

#include "data/gamedata/Leagues.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/CurrentGamedata.h"
#include "foundation/text/Text.h"
#include "ui/common/hub/HubWindows.h"
#include "ui/events/EventHelpers.h"

namespace Krel::UI {

using Tzor::Trevane::Localize;

static const Engine::ComponentClasses<EventInfoCellController, EventInfoPopupController> eventInfoClasses;

constexpr float MAX_PAGES_IN_VIEW = 2.15f; // a third page shows its edge

void OpenEventInfo(const std::string& eventId, const std::string& headerId)
{
    if (auto* popup = OpenPopup<EventInfoPopupController>())
        popup->Init(eventId, headerId);
}

void EventInfoCellController::Init(const Config& config)
{
    eventInfoTitle.Get()->SetText(Localize(config.titleLocId));
    // A page without a description shows the general text about tournaments, and one whose picture
    // isn't found shows a stock picture.
    eventInfoText.Get()->SetText(
        Localize(config.eventLocId.empty() ? "ID_FEATURE_DESC_TOURNAMENTS" : config.eventLocId));
    const auto picture = FindNamedIcon(config.imgPath);
    eventInfoImg.Get()->SetSprite(picture ? picture : FindNamedIcon("Tournaments/pf_icon_tournament_info_01"));
}

void EventInfoPopupController::Init(const std::string& eventId, const std::string& headerId)
{
    if (!headerId.empty())
        headerText.Get()->SetText(Localize(headerId));

    std::vector<EventInfoCellController::Config> pages;
    // Without gamedata the list stays empty, but the popup still opens.
    if (const auto gamedata = Tzor::Client::Gamedata::CurrentGamedata())
        for (const auto* page : GetEventInfo(*gamedata, eventId))
            pages.push_back({page->headerId, page->description, page->imagePath});
    Engine::RectTransform& list = *Engine::RectTransform::On(eventInfoScroll.Get()->Object());
    // No page or one page gives 1, two give 2, and three or more give 2.15.
    const float pagesInView = std::clamp(static_cast<float>(pages.size()), 1.0f, MAX_PAGES_IN_VIEW);
    // A page counts as wide as the list wishes to be high: at a height of 400, five pages make the
    // list 860 wide and the rest is reached by scrolling.
    list.SetSizeDelta({list.SizeDelta().x, list.WishedSize(Engine::VERTICAL) * pagesInView});
    cellConfigs.Attach<EventInfoCellController>(eventInfoScroll, "Krel/10.0_Tournament/TournamentInfoCell",
                                                [](auto& cell, const auto& page, int) { cell.Init(page); });
    cellConfigs.SetItems(std::move(pages));
}

} // namespace Krel::UI
