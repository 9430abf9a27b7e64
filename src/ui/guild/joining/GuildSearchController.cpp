/*
 * Turns the controls of a search form into a query and lists the guilds that come back. OnStart
 * gives the selectors their ranges and first values before it runs the first search, since
 * ReadQuery reads them all. The two member selectors push each other so that the minimum stays
 * below the maximum. The region comes from a popup through SelectLocation, and a tap on a result
 * opens that guild's card.
 */
#include "ui/guild/joining/GuildSearchController.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/ConstantWrapper.h"
#include "foundation/text/Text.h"
#include "net/services/GuildService.h"
#include "ui/common/hub/HubWindows.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/text/RichTextExtension.h"
#include "ui/guild/joining/GuildPickers.h"

namespace Krel::UI {

using Tzor::Client::Gamedata::ConstantWrapper;
using namespace Guilds;
using Tzor::Trevane::Localize;

static const Engine::ComponentClasses<GuildSearchController, GuildCellController> guildSearchClasses;

void GuildSearchController::OnStart()
{
    guilds.Attach<GuildCellController>(guildsScrollView, TemplatePath("GuildCell"),
                                       [](GuildCellController& cell, const GuildPtr& guild, int) { cell.Init(guild); });
    const int mostMembers = ConstantWrapper().GetGuildMaxMembers();
    // The two ranges are shifted by one, which leaves room for the corrections in OnMinChanged and
    // OnMaxChanged. With 50 members at most, the minimum runs from 0 to 49 and the maximum from 1
    // to 50, so a minimum of 49 can still push the maximum to 50.
    minMembers.Get()->Init(0, mostMembers - 1, 0, [this] { OnMinChanged(); });
    maxMembers.Get()->Init(1, mostMembers, mostMembers, [this] { OnMaxChanged(); });
    minPoints.Get()->Init(0, ConstantWrapper().GetGuildMaxRequiredTrophies(), 0);
    canJoin.Get()->Init({Localize("ID_BUTTON_YES"), Localize("ID_BUTTON_NO")});
    joinType.Get()->Init(
        {Localize("ID_GLOBAL_ANY"), TypeText(Model::GuildTypes::OPEN), TypeText(Model::GuildTypes::ASK_TO_JOIN)});
    // The id is already empty here; the call is needed for the label, which gets the text for any
    // region.
    SelectLocation("");
    OnClickSearchGuilds();
}

Model::SearchGuildQuery GuildSearchController::ReadQuery() const
{
    // The query writes "no restriction" as "*", while locationSelected stays empty for RegionText.
    const auto orAny = [](const std::string& text) { return text.empty() ? "*" : text; };
    // canJoin is true at index 0 because OnStart lists yes before no.
    Model::SearchGuildQuery query{.name = orAny(guildNameInput.Get()->GetCurrentText()),
                                  .region = orAny(locationSelected),
                                  .minMembers = minMembers.Get()->GetCurrentAmount(),
                                  .maxMembers = maxMembers.Get()->GetCurrentAmount(),
                                  .minPoints = minPoints.Get()->GetCurrentAmount(),
                                  .canJoin = canJoin.Get()->GetCurrentIndex() == 0,
                                  .level = 1};
    // Index 0 is any type and leaves guildType unset. Index 1 becomes "0" and index 2 becomes "1",
    // so this depends on the order of the entries in OnStart.
    if (const int type = joinType.Get()->GetCurrentIndex(); type > 0)
        query.guildType = std::to_string(type - 1);
    return query;
}

void GuildSearchController::OnClickSearchGuilds()
{
    // The rows are counted when this is called, not when it is created, so show has to set the
    // items first.
    const auto showStatus = [this](ListStatus::State state) { ShowListStatus(status, !guilds.Items().empty(), state); };
    const auto show = [=, this](Model::GuildSearchResponse found) {
        // Null entries go first, so that a reply with nothing else counts as no guild found and no
        // cell gets a null guild.
        std::erase(found.guilds, nullptr);
        if (found.guilds.empty())
            ShowMessage("ID_GUILD_NONE_FOUND");
        guilds.SetItems(std::move(found.guilds));
        showStatus(ListStatus::State::EMPTY);
    };
    OnClickCloseAdvancedSearch();
    showStatus(ListStatus::State::WAITING);
    // A failure leaves the earlier results in the list and changes only the status.
    Service().SearchGuild(ReadQuery(),
                          request.Expect(show, [=](const auto&) { showStatus(ListStatus::State::FAILED); }));
}

void GuildSearchController::OnClickExpandAdvancedSearch()
{
    SafeSetActive(advancedSearchGroup, true);
}

void GuildSearchController::OnClickCloseAdvancedSearch()
{
    SafeSetActive(advancedSearchGroup, false);
}

void GuildSearchController::OnMinChanged()
{
    // If the minimum goes up to 10 while the maximum is 10, the maximum becomes 11. Should that
    // call OnMaxChanged in turn, it finds 10 below 11 and does nothing.
    if (const int least = minMembers.Get()->GetCurrentAmount(); least >= maxMembers.Get()->GetCurrentAmount())
        maxMembers.Get()->SetSelection(least + 1);
}

void GuildSearchController::OnMaxChanged()
{
    // The mirror case: a maximum of 5 with a minimum of 7 lowers the minimum to 4.
    if (const int most = maxMembers.Get()->GetCurrentAmount(); minMembers.Get()->GetCurrentAmount() >= most)
        minMembers.Get()->SetSelection(most - 1);
}

void GuildSearchController::OnBrowseLocation()
{
    if (auto* picker = OpenPopup<GuildLocationSelectionController>())
        picker->Init({this, &GuildSearchController::SelectLocation}, true);
}

void GuildSearchController::SelectLocation(const std::string& regionId)
{
    locationSelected = regionId;
    ::UI::RichTextExtension::Text(guildLocation, GuildLocationSelectionController::RegionText(regionId));
}

void GuildCellController::Init(GuildPtr shown)
{
    guild = std::move(shown);
    if (auto* view = Object().Get<GuildInfoGroupController>())
        view->Init(guild);
}

void GuildCellController::OnClickGuild()
{
    // Without a guild no popup is opened at all, so the dereference below is reached only with
    // one.
    if (auto* card = guild ? OpenPopup<IGuildInfoPopup>() : nullptr)
        card->Init(*guild);
}

} // namespace Krel::UI
