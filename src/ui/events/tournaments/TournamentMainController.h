#pragma once
// The deck and the buttons of the tournament that the player is in. TournamentInfoController, on the same object, shows
// how far they have come. The rankings' page makes this screen, and destroys it when it calls back.

#include "ui/cards/decks/PlayerDeckDisplayController.h"
#include "ui/events/tournaments/TournamentHelpers.h"
#include "ui/framework/effects/UIFXController.h"
#include "ui/framework/layout/ObjectGroup.h"
#include "ui/framework/windows/ServerRequest.h"

namespace Krel::UI {

class TournamentMainController : public Engine::Component
{
public:
    static constexpr char PATH[] = "Krel/10.0_Tournament/10.2_TournamentsMain";

    void Init(std::function<void()> complete); // calls back when the prize has been claimed and shown
    void Refresh();
    void OnTabWillBecomeInactive();

    void OnClickBattle();
    void OnClickClaim();
    void OnClickQuit();
    void OnClickInfo();
    void OnClickPrizes();

    template <class F> static void Fields(F& f)
    {
        using This = TournamentMainController;
        f("deckController", &This::deckController);
        f("battleStateObjects", &This::battleStateObjects);
        f("completedStateObjects", &This::completedStateObjects);
        f("idleFx", &This::idleFx);
        f("maxWinFx", &This::maxWinFx);
        f.Method("OnClickBattle", &This::OnClickBattle);
        f.Method("OnClickClaim", &This::OnClickClaim);
        f.Method("OnClickQuit", &This::OnClickQuit);
        f.Method("OnClickInfo", &This::OnClickInfo);
        f.Method("OnClickPrizes", &This::OnClickPrizes);
    }

private:
    void OnCreate() override;
    void OnEnable() override;
    void PlayIdleFx();
    void Quit();

    Engine::Handle<PlayerDeckDisplayController> deckController;
    ObjectGroup battleStateObjects;
    ObjectGroup completedStateObjects;
    Engine::Handle<UIFXController> idleFx;
    Engine::Handle<Engine::SceneObject> maxWinFx;

    std::shared_ptr<const Tournament> tournament = std::make_shared<Tournament>(); // shared with TournamentManager
    TournamentDataPtr data;                                                        // null if not in the game data
    std::function<void()> onComplete;
    ServerRequest quitting{this};
};

} // namespace Krel::UI
