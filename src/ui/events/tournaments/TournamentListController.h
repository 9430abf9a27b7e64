#pragma once
// The tournaments that are running, coming or just over, for a player who is in none. The rankings' page makes this
// screen, and joins the tournament that the player has chosen and agreed to pay for.

#include "ui/events/EventCountdown.h"
#include "ui/events/tournaments/TournamentHelpers.h"
#include "ui/framework/controls/ButtonBaseController.h"
#include "ui/framework/lists/ListAdapter.h"

namespace Krel::UI {

class TournamentListCellController : public Engine::Component
{
public:
    static constexpr char PATH[] = "Krel/10.0_Tournament/TournamentCell_Timer";

    struct TournamentListCellConfig
    {
        TournamentDataPtr tournament; // null if the game data doesn't know the tournament; its cell then stays empty
        TournamentConfig tournamentConfig;
    };

    void Init(const TournamentListCellConfig& newConfig, TournamentJoinCallback join);
    void OnClickCell();

    template <class F> static void Fields(F& f)
    {
        using This = TournamentListCellController;
        f("button", &This::button);
        f("content", &This::content);
        f("name", &This::name);
        f("icon", &This::icon);
        f("bgIcon", &This::bgIcon);
        f("topPrizeCurrency", &This::topPrizeCurrency);
        f("topPrizeCards", &This::topPrizeCards);
        f("runningGroup", &This::runningGroup);
        f("waitingGroup", &This::waitingGroup);
        f("entryFee", &This::entryFee);
        f("timer", &This::timer);
        f.Method("OnClickCell", &This::OnClickCell);
    }

private:
    void ShowState(EventState state);

    // The template sets all of these, so none of them is null.
    Engine::Handle<Tzor::Trevane::UI::ButtonBaseController> button;
    Engine::Handle<Engine::SceneObject> content;
    Engine::Handle<Engine::Label> name;
    Engine::Handle<Engine::Image> icon;
    Engine::Handle<Engine::Image> bgIcon;
    Engine::Handle<Engine::Label> topPrizeCurrency;
    Engine::Handle<Engine::Label> topPrizeCards;
    Engine::Handle<Engine::SceneObject> runningGroup;
    Engine::Handle<Engine::SceneObject> waitingGroup;
    std::vector<Engine::Handle<Engine::Label>> entryFee; // one label in runningGroup and one in waitingGroup
    Engine::Handle<EventCountdown> timer;

    TournamentListCellConfig config;
    TournamentJoinCallback onJoin;
};

class TournamentListController : public Engine::Component
{
public:
    static constexpr char PATH[] = "Krel/10.0_Tournament/10.1_TournamentsList";

    void Init(TournamentJoinCallback onJoin);

    template <class F> static void Fields(F& f) { f("scrollView", &TournamentListController::scrollView); }

private:
    Engine::Handle<Tzor::Trevane::UI::ListView> scrollView;
    Tzor::Trevane::UI::ListAdapter<TournamentListCellController::TournamentListCellConfig> tournamentCellConfigs;
};

} // namespace Krel::UI
