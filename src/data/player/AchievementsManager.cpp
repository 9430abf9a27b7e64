/*
 * Finds an achievement's row in the current game data, and derives from it which badge the
 * achievement uses and under which reference its progress goes to the game platform. While the
 * object lives, it is registered as the IAchievements service.
 */
#include "data/player/AchievementsManager.h"

#include "data/gamedata/Gamedata.h"
#include "data/gamedata/TableLookup.h"
#include "engine/Port.h"
#include "engine/ports/GamePlatform.h"
#include "foundation/ServiceLocator.h"

namespace Krel {

using namespace Tzor::Client;
using Tzor::Events::NotificationType;
using Tzor::Trevane::Services::ServiceLocator;

namespace {

std::shared_ptr<const Gamedata::AchievementData> FindRow(const std::string& id)
{
    const auto gamedata = Gamedata::CurrentGamedata();
    return gamedata ? Gamedata::Keep(gamedata, Gamedata::FindByPK(gamedata->achievements, id)) : nullptr;
}

} // namespace

AchievementsManager::AchievementsManager()
{
    ServiceLocator::Register<IAchievements>(*this);
}

AchievementsManager::~AchievementsManager()
{
    ServiceLocator::Unregister<IAchievements>(*this);
}

NotificationType AchievementsManager::BadgeOf(const std::string& achievementId) const
{
    const auto row = FindRow(achievementId);
    // Without game data or for an unknown id the answer is NONE, a type for which
    // NotificationsManager stores nothing.
    if (!row)
        return NotificationType::NONE;
    // The guild test comes first, so a guild achievement that resets daily still gets the guild
    // badge.
    if (row->type == Gamedata::AchievementType::GUILD)
        return NotificationType::GUILD_QUEST;
    const bool isDaily = row->resetFreq == Gamedata::AchievementData::DAILY;
    // Every reset frequency other than daily counts as a story quest.
    return isDaily ? NotificationType::DAILY_QUESTS : NotificationType::STORY_QUESTS;
}

void AchievementsManager::UpdateAchievement(const std::string& achievementId, double percent)
{
    if (const auto row = FindRow(achievementId); row && !row->googlePlayRef.empty())
        Engine::Port<Engine::GamePlatform>::Get().ReportAchievement(row->googlePlayRef, percent);
}

void AchievementsManager::LoadAchievements(std::function<void(bool)> callback) const
{
    Engine::Port<Engine::GamePlatform>::Get().LoadAchievements(std::move(callback));
}

} // namespace Krel
