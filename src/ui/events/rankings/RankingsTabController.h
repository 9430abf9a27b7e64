#pragma once
// The hub's page of tournaments. It holds the one screen that fits the player's state, which TournamentManager keeps;
// without such a screen it tells how many entries he owns.

#include "canvas/text/Label.h"
#include "ui/common/hub/MainHub.h"
#include "ui/framework/tabs/TabView.h"
#include "ui/framework/windows/ServerRequest.h"

namespace Krel::UI {

struct TournamentJoinConfig
{
    std::string tournamentId;
    bool useFreeTokens = false;
};

// The classes on the roots of the page's screens implement these two. A callback may destroy the screen.
class ITournamentList
{
public:
    static constexpr char PATH[] = "Krel/10.0_Tournament/10.1_TournamentsList";
    virtual ~ITournamentList() = default;
    virtual void Init(std::function<void(const TournamentJoinConfig&)> onJoin) = 0;
};

class ITournamentScreen
{
public:
    static constexpr char MAIN_PATH[] = "Krel/10.0_Tournament/10.2_TournamentsMain";
    static constexpr char DRAFT_PATH[] = "Krel/10.0_Tournament/10.2_ChooseCard";
    virtual ~ITournamentScreen() = default;
    virtual void Init(std::function<void()> onComplete) = 0; // to be called when the state has moved on
    virtual void Refresh() {}
    virtual void OnTabWillBecomeInactive() {}
    virtual void PlayResultsAnimation(std::function<void()> onComplete) { onComplete(); } // never empty
};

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
    void GetTournament();
    void ToggleNoInfoGroup(bool on);
    ITournamentScreen* RunningScreen() const; // null while the list or nothing is shown

    // The template has all of these.
    Engine::Handle<Engine::SceneObject> content;
    Engine::Handle<Engine::SceneObject> view;
    Engine::Handle<Engine::SceneObject> loadingGroup;
    Engine::Handle<Engine::SceneObject> noInfoGroup;
    Engine::Handle<Engine::Label> ticketsAmount;

    Engine::Handle<Engine::SceneObject> tournamentScreen;
    ServerRequest loading{this, ServerRequest::NO_VIEW};
    ServerRequest joining{this};
};

} // namespace Krel::UI
