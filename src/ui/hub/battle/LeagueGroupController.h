#pragma once
// The middle of the battle page: the island of the player's league, its name, and the progress to the next league or
// tier.

#include "canvas/Image.h"
#include "model/gamedata/Leagues.h"
#include "ui/framework/widgets/ProgressBarController.h"

namespace Krel::UI {

class LeagueGroupController : public Engine::Component
{
public:
    // The tier is null for a player who hasn't reached the first one.
    void Init(const Tzor::Client::Gamedata::PvpLeagueData& league, const Tzor::Client::Gamedata::SeasonTiersData* tier,
              std::function<void()> onClickIcon);
    void OnClickIcon();

    template <class F> static void Fields(F& f)
    {
        f("island", &LeagueGroupController::island);
        f("leagueIcon", &LeagueGroupController::leagueIcon);
        f("tierIcon", &LeagueGroupController::tierIcon);
        f("leagueName", &LeagueGroupController::leagueName);
        f("trophyBar", &LeagueGroupController::trophyBar);
        f.Method("OnClickIcon", &LeagueGroupController::OnClickIcon);
    }

private:
    void ShowTrophies(int leagueBegins);

    // The template sets these handles, so none of them is null.
    Engine::Handle<Engine::Image> island;
    Engine::Handle<Engine::Image> leagueIcon;
    Engine::Handle<Engine::Image> tierIcon;
    Engine::Handle<Engine::Label> leagueName;
    Engine::Handle<ProgressBarController> trophyBar;
    std::function<void()> iconAction;
};

} // namespace Krel::UI
