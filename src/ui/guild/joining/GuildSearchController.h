#pragma once
// The search for a guild, by name and filters. It searches once by itself, so that there are suggestions from the
// start.

#include "ui/framework/controls/TextInputController.h"
#include "ui/framework/lists/ListAdapter.h"
#include "ui/framework/lists/ListStatus.h"
#include "ui/framework/widgets/ArrowSelector.h"
#include "ui/framework/windows/ServerRequest.h"
#include "ui/guild/members/GuildInfoGroupController.h"

namespace Krel::UI {

class GuildSearchController : public Engine::Component
{
public:
    void OnClickSearchGuilds();
    void OnClickExpandAdvancedSearch();
    void OnClickCloseAdvancedSearch();
    void OnBrowseLocation();

    template <class F> static void Fields(F& f)
    {
        using This = GuildSearchController;
        f("list", &This::guildsScrollView);
        f("status", &This::status);
        f("guildNameInput", &This::guildNameInput);
        f("advancedSearch", &This::advancedSearchGroup);
        f("guildLocation", &This::guildLocation);
        f("minMembers", &This::minMembers);
        f("maxMembers", &This::maxMembers);
        f("minPoints", &This::minPoints);
        f("joinType", &This::joinType);
        f("canJoin", &This::canJoin);
        f.Method("OnClickSearchGuilds", &This::OnClickSearchGuilds);
        f.Method("OnClickExpandAdvancedSearch", &This::OnClickExpandAdvancedSearch);
        f.Method("OnClickCloseAdvancedSearch", &This::OnClickCloseAdvancedSearch);
        f.Method("OnBrowseLocation", &This::OnBrowseLocation);
    }

private:
    void OnStart() override;
    void OnMinChanged();
    void OnMaxChanged();
    void SelectLocation(const std::string& regionId);
    Guilds::Model::SearchGuildQuery ReadQuery() const;

    // The template sets all of these, so none of them is null.
    Engine::Handle<Tzor::Trevane::UI::ListView> guildsScrollView;
    Engine::Handle<ListStatus> status;
    Engine::Handle<TextInputController> guildNameInput;
    Engine::Handle<Engine::SceneObject> advancedSearchGroup;
    Engine::Handle<Engine::Label> guildLocation;
    Engine::Handle<ArrowNumberSelectorController> minMembers;
    Engine::Handle<ArrowNumberSelectorController> maxMembers;
    Engine::Handle<ArrowNumberSelectorController> minPoints;
    Engine::Handle<ArrowListSelectorController> joinType;
    Engine::Handle<ArrowListSelectorController> canJoin;

    std::string locationSelected; // the id of a region; empty for any
    Tzor::Trevane::UI::ListAdapter<Guilds::GuildPtr> guilds;
    ServerRequest request{this, ServerRequest::NO_VIEW};
};

// One result of the search. A GuildInfoGroupController on the same object shows it. A tap opens the guild's card.
class GuildCellController : public Engine::Component
{
public:
    void Init(Guilds::GuildPtr shown);
    void OnClickGuild();

    template <class F> static void Fields(F& f) { f.Method("OnClickGuild", &GuildCellController::OnClickGuild); }

private:
    Guilds::GuildPtr guild;
};

} // namespace Krel::UI
