#pragma once
// The banner that shows another star when a side has felled a tower. It removes itself after its outro.

#include "canvas/text/Label.h"
#include "ui/framework/widgets/StarRating.h"

namespace Krel::UI {

class BattleHudPlayerScoreController : public Engine::Component
{
public:
    void Init(int score, std::string_view nickname);
    void Play(int newScore, std::function<void()> onComplete); // no callback if the banner is destroyed early
    void PlayOutro();

    template <class F> static void Fields(F& f)
    {
        f("stars", &BattleHudPlayerScoreController::scoreWidget);
        f("playerName", &BattleHudPlayerScoreController::playerName);
        f("delay", &BattleHudPlayerScoreController::delay);
    }

private:
    Engine::Routine Leave();

    Engine::Handle<StarRatingController> scoreWidget;
    Engine::Handle<Engine::Label> playerName;
    float delay = 1; // seconds for which the banner stays before its outro
};

} // namespace Krel::UI
