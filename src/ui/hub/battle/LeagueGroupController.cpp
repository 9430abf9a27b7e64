/*
 * Fills the league display with pictures, a name and a trophy bar, and passes taps on the icon to
 * its owner. Init can be called again whenever the league or the tier changes, and it replaces the
 * tap action too.
 */
#include "ui/hub/battle/LeagueGroupController.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/Constants.h"
#include "foundation/CurrentGamedata.h"
#include "foundation/text/Text.h"
#include "model/gamedata/GamedataWrapper.h"
#include "ui/common/LocalPlayer.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/images/KrelSpriteManager.h"

namespace Krel::UI {

static const Engine::ComponentClasses<LeagueGroupController> leagueGroupClass;

void LeagueGroupController::Init(const Tzor::Client::Gamedata::PvpLeagueData& league,
                                 const Tzor::Client::Gamedata::SeasonTiersData* tier, std::function<void()> onClickIcon)
{
    iconAction = std::move(onClickIcon);
    // Without a picture for this league, the island keeps the one that it has.
    if (const auto picture = KrelSpriteManager::Find("island_" + league.id))
        island.Get()->SetSprite(picture);
    leagueIcon.Get()->SetSprite(UIPrefabsManager::LoadSprite(Constants::LEAGUE_ICONS_DIR + league.id));
    leagueName.Get()->SetText(Tzor::Trevane::Localize(league.locId));
    // The icon is also switched on again here, since an earlier call without a tier may have
    // hidden it.
    tierIcon.Get()->Object().SetActive(tier != nullptr);
    if (tier)
        tierIcon.Get()->SetSprite(UIPrefabsManager::LoadSprite(Constants::LEAGUE_ICONS_DIR + tier->id));
    ShowTrophies(league.trophiesForPromo);
}

// A player stays in a league even with slightly fewer trophies than it begins at. So the goal must be above the
// league's beginning as well as above the player's trophies.
void LeagueGroupController::ShowTrophies(int leagueBegins)
{
    const int trophies = LocalPlayer::Stat().trophies;
    std::optional<int> goal;
    // Takes the first row above both limits, so the rows must be in rising order. With 975
    // trophies in a league that begins at 1000, the row for 1000 is passed over and the one for
    // 1300 becomes the goal, which fills the bar to 975 / 1300 = 0.75. The tiers are searched
    // after the leagues and matter only if no league is left to reach.
    const auto findGoal = [&](const auto& rows) {
        for (const auto& row : rows)
            if (!goal && row.trophiesForPromo > std::max(trophies, leagueBegins))
                goal = row.trophiesForPromo;
    };
    if (const auto gamedata = Tzor::Client::Gamedata::CurrentGamedata()) {
        findGoal(gamedata->pvpLeaguesData.items);
        findGoal(gamedata->seasonTiersData.items);
    }

    // With no goal left, the bar is full and shows just the number of trophies.
    if (goal)
        trophyBar.Get()->Set(static_cast<float>(trophies) / static_cast<float>(*goal),
                             fmt::format("{} / {}", trophies, *goal));
    else
        trophyBar.Get()->Set(1, std::to_string(trophies));
}

void LeagueGroupController::OnClickIcon()
{
    if (iconAction)
        iconAction();
}

} // namespace Krel::UI
