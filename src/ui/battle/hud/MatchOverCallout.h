#pragma once
// The callout at the end of a match: who won, in the winner's colour and with their stars.

#include "battle/game/KrelGame.h"
#include "ui/common/callouts/GlobalCalloutsController.h"
#include "ui/framework/widgets/StarRating.h"

namespace Krel::UI {

class MatchOverCallout : public BaseCalloutController
{
public:
    void Init(const KrelGame& game);

    template <class F> static void Fields(F& f)
    {
        BaseCalloutController::Fields(f);
        f("stars", &MatchOverCallout::stars);
        f("winner", &MatchOverCallout::winner);
        f("playerColor", &MatchOverCallout::playerColor);
        f("opponentColor", &MatchOverCallout::opponentColor);
    }

private:
    Engine::Handle<StarRatingController> stars; // hidden after a draw
    Engine::Handle<Engine::SceneObject> winner; // the word "Winner" below the name that spectators see
    Engine::Color playerColor;
    Engine::Color opponentColor;
};

} // namespace Krel::UI
