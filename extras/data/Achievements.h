#pragma once
// For our other games, whose screens show all achievements and a bonus for days of logging in.

#include "foundation/Setup.h"
#include "model/gamedata/GamedataWrapper.h"
#include "model/player/Quest.h"

namespace Tzor::Client::Gamedata {

// The achievements that the player has yet to complete or to claim, in the order of the table. Without `showAll` an
// achievement is left out until the one that it requires is completed.
std::vector<Model::Achievement> GetDisplayAchievements(const GamedataWrapper& gamedata,
                                                       const std::vector<Model::Achievement>& records,
                                                       bool showAll = Setup::ShowAllQuests);
std::vector<Model::Achievement> GetDisplayDailyQuests(const GamedataWrapper& gamedata, const Model::Quest& quest,
                                                      const std::vector<Model::Achievement>& records);

// The bonus for exactly this number of days, and the next one after it. Null if there is none.
const LoginBonusRewardsData* GetBonusRewardForCount(const GamedataWrapper& gamedata, int days);
const LoginBonusRewardsData* GetNextBonusReward(const GamedataWrapper& gamedata, int days);

} // namespace Tzor::Client::Gamedata
