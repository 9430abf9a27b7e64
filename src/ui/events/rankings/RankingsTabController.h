#pragma once
// The hub's page of tournaments. It shows the screen that fits the player's state in TournamentManager. If there is
// nothing to play, it tells how many entries the player owns.

#include "canvas/text/Label.h"
#include "ui/common/hub/MainHub.h"
#include "ui/framework/tabs/TabView.h"
#include "ui/framework/windows/ServerRequest.h"

namespace Krel::UI {

struct TournamentJoinConfig;

class RankingsTabController : public Tzor::Trevane::UI::TabViewCell, public IRankingsPage
{
public:
    void OnTabWillBecomeActive() override;
    void OnTabWillBecomeInactive() override;
    void OnTabDidBecomeInactive() override;
    void PlayIntro(std::function<void()> onComplete) override;

    void SetUpTournament();
    void OnJoinTournament(const TournamentJoinConfig& config);

    template <class F> static void Fields(F& f)
    {
        using This = RankingsTabController;
        f("content", &This::content);
        f("view", &This::view);
        f("loadingGroup", &This::loadingGroup);
        f("noInfoGroup", &This::noInfoGroup);
        f("ticketsAmount", &This::ticketsAmount);
    }

private:
    void OnEnable() override;
    Engine::Routine FollowCalendar();
    void GetTournament();
    void ToggleNoInfoGroup(bool on);
    template <class Screen> Screen* Shown() const; // null unless the page shows a screen of this class

    // The template sets all of these, so none of them is null.
    Engine::Handle<Engine::SceneObject> content;
    Engine::Handle<Engine::SceneObject> view;
    Engine::Handle<Engine::SceneObject> loadingGroup;
    Engine::Handle<Engine::SceneObject> noInfoGroup;
    Engine::Handle<Engine::Label> ticketsAmount;

    Engine::Handle<Engine::SceneObject> tournamentScreen;
    bool hasIntroCome = false;
    ServerRequest loading{this, ServerRequest::NO_VIEW};
    ServerRequest joining{this};
};

} // namespace Krel::UI
