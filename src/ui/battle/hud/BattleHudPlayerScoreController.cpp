/*
 * Fills a banner with a name and a star count, then takes it off the canvas again. Init sets the
 * stars without animation, Play hands a new score to the star widget, and PlayOutro starts the
 * routine that ends in the removal.
 */
#include "ui/battle/hud/BattleHudPlayerScoreController.h"

#include "animation/AnimatorExtension.h"
#include "data/player/PlayerRecords.h"
#include "engine/scene/ComponentClass.h"
#include "ui/framework/text/RichTextExtension.h"
#include "ui/framework/windows/WindowsManager.h"

namespace Krel::UI {

static const Engine::ComponentClasses<BattleHudPlayerScoreController> playerScoreClass;

void BattleHudPlayerScoreController::Init(int score, std::string_view nickname)
{
    ::UI::RichTextExtension::PlainText(playerName, Tzor::Client::Model::GetDisplayName(nickname));
    if (scoreWidget)
        scoreWidget.Get()->SetStarRatingImmediate(score);
}

void BattleHudPlayerScoreController::Play(int newScore, std::function<void()> onComplete)
{
    // Without a star widget the callback still runs, at once, so a caller that waits for it goes
    // on. It must not be empty here.
    if (scoreWidget)
        scoreWidget.Get()->AddStars(newScore, std::move(onComplete));
    else
        onComplete();
}

void BattleHudPlayerScoreController::PlayOutro()
{
    StartRoutine(Leave());
}

Engine::Routine BattleHudPlayerScoreController::Leave()
{
    // With the default delay of 1 the outro clip starts one second after PlayOutro.
    co_await Engine::Seconds(delay);
    co_await Tzor::Trevane::AnimatorExtension::PlayWithCallback(Object().Get<Engine::ClipPlayer>(), "Score_Outro");
    WindowsManager::RemoveFromCanvas(Object());
}

} // namespace Krel::UI
