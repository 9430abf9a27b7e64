#pragma once
// The player's experience, the features that level and league unlock, and the rewards of levels, achievements and daily
// logins.

#include "data/gamedata/TableLookup.h"
#include "model/gamedata/GamedataWrapper.h"
#include "model/player/Quest.h"
#include "model/player/UserStat.h"

namespace Tzor::Client::Gamedata {

// How much of the next level's experience the player has, as a fraction up to 1. Also 1 at the last level.
template <class T> float CompletedLevelPercentage(const BaseGameData<T, int>& experience, int level, int xp)
{
    const T* next = FindByPK(experience, level + 1);
    return next && next->xpReq > 0 ? std::min(static_cast<float>(xp) / static_cast<float>(next->xpReq), 1.0f) : 1.0f;
}

int GetRequiredXpForLevel(const GamedataWrapper& gamedata, int nextLevel);

// The rewards for reaching this level. Those that are neither an item nor a card are left out.
std::vector<Model::ProductDrop> GetLevelDrops(const GamedataWrapper& gamedata, const PlayerExperienceData& level);

// A feature without a row is never locked. While the tutorial is disabled, no feature is locked.
bool IsLocked(const GamedataWrapper& gamedata, std::string_view feature, const Model::UserStat& player,
              bool tutorialEnabled);
// GetUnlockLevel and GetUnlockLeague return 0 for a feature without a row.
int GetUnlockLevel(const GamedataWrapper& gamedata, std::string_view feature);
int GetUnlockLeague(const GamedataWrapper& gamedata, std::string_view feature);

// The achievements that can be earned only once. Quests, which are rows of the same table, are left out.
std::vector<const AchievementData*> GetAchievements(const GamedataWrapper& gamedata);

// The reward for the login on this day. Chests differ by the player's league. Nothing if the item doesn't exist.
std::optional<Model::ProductDrop> GetRewardDrop(const GamedataWrapper& gamedata, const DailyLoginRewardsData& day,
                                                int league);

} // namespace Tzor::Client::Gamedata
