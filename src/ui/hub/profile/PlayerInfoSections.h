#pragma once
// The parts of a profile that show seasons and totals.

#include "canvas/Image.h"
#include "model/player/Profile.h"
#include "ui/framework/widgets/TimerWidgetController.h"

namespace Krel::UI {

// The icon of the tier for this number of trophies. Empty below the first tier.
Engine::AssetRef<Engine::Sprite> GetTierIconForTrophies(int trophies);

// The player's standing in the season. Shows nothing for a player who is in no tier.
class PlayerInfoSeasonSectionController : public Engine::Component
{
public:
    void Init(const Tzor::Client::Model::UserProfileResponse& profile);

    template <class F> static void Fields(F& f)
    {
        f("currentSeason", &PlayerInfoSeasonSectionController::currentSeasonGroup);
        f("highest", &PlayerInfoSeasonSectionController::highest);
        f("forGuild", &PlayerInfoSeasonSectionController::forGuild);
        f("seasonTimer", &PlayerInfoSeasonSectionController::seasonTimer);
        f("pastSeasons", &PlayerInfoSeasonSectionController::pastSeasonsGroup);
        f("best", &PlayerInfoSeasonSectionController::best);
        f("previous", &PlayerInfoSeasonSectionController::previous);
    }

private:
    bool ShowCurrentSeason(const Tzor::Client::Model::UserProfileResponse& profile);
    bool ShowPastSeasons(const Tzor::Client::Model::UserPVP& record);

    // The template sets all of these. `highest`, `forGuild`, `best` and `previous` are tiles with an Icon, a Value and
    // a Rank.
    Engine::Handle<Engine::SceneObject> currentSeasonGroup;
    Engine::Handle<Engine::SceneObject> highest;
    Engine::Handle<Engine::SceneObject> forGuild;
    Engine::Handle<::UI::TimerWidgetController> seasonTimer;
    Engine::Handle<Engine::SceneObject> pastSeasonsGroup;
    Engine::Handle<Engine::SceneObject> best;
    Engine::Handle<Engine::SceneObject> previous;
};

// The player's totals. Adds a child to its object for each of them.
class PlayerInfoStatsSectionController : public Engine::Component
{
public:
    void Init(const Tzor::Client::Model::UserProfileResponse& profile);
};

} // namespace Krel::UI
