/*
 * Keeps two quest logs, chosen by isGuild, and stores the progress already shown in the device's
 * preferences. UpdateActiveQuest replaces a log and picks its active quest; OnQuestClaimed moves
 * that choice on until the next update. Other code reaches the object as IQuests through
 * ServiceLocator, from OnCreate to OnDestroy.
 */
#include "ui/events/quests/QuestManager.h"

#include "engine/device/Preferences.h"
#include "foundation/ServiceLocator.h"
#include "ui/common/LocalPlayer.h"

namespace Krel {

using Tzor::Trevane::Services::ServiceLocator;

// User "u1" and quest "q7" give "u1_q7", so accounts on one device don't share progress.
static std::string GetQuestPlayerPrefsKey(const std::string& questId)
{
    return LocalPlayer::User().id.value_or("") + "_" + questId;
}

void QuestManager::OnCreate()
{
    ServiceLocator::Register<IQuests>(*this);
}

void QuestManager::OnDestroy()
{
    ServiceLocator::Unregister<IQuests>(*this);
}

void QuestManager::UpdateActiveQuest(const Tzor::Client::Model::Quest& quest, bool isGuild)
{
    QuestLog& log = logs[isGuild];
    log.expireTime = quest.expiresAt;
    log.active.reset();
    if (quest.achievements.empty())
        return; // log.quests stays as it was, for GetUpdatedQuest
    log.quests = quest.achievements;
    // If all quests are claimed, `active` stays empty, which the quest widget shows as waiting for
    // the next log.
    if (const auto open = std::ranges::find(log.quests, false, &UserQuest::claimed); open != log.quests.end())
        log.active = *open;
}

// Searches the player's own log; guild quests aren't considered.
bool QuestManager::IsClaimed(const std::string& questId) const
{
    return std::ranges::any_of(logs[false].quests,
                               [&](const UserQuest& quest) { return quest.id == questId && quest.claimed; });
}

void QuestManager::RefreshQuestProgress(bool isGuild)
{
    if (const auto& quest = GetActiveQuest(isGuild))
        SetQuestProgress(quest->id, quest->progress);
}

void QuestManager::OnQuestClaimed(const std::string& questId, bool isGuild)
{
    QuestLog& log = logs[isGuild];
    // The log still lists the claimed quest as unclaimed, so it is skipped by its id. If no other
    // is left, `active` doesn't change.
    const auto next =
        std::ranges::find_if(log.quests, [&](const UserQuest& quest) { return !quest.claimed && quest.id != questId; });
    if (next != log.quests.end())
        log.active = *next;
}

std::optional<UserQuest> QuestManager::GetUpdatedQuest(bool isGuild) const
{
    const auto& quests = logs[isGuild].quests;
    return quests.empty() ? std::nullopt : std::optional(quests.front());
}

void QuestManager::SetQuestProgress(const std::string& questId, int progress)
{
    Engine::Preferences::Instance().SetInt(GetQuestPlayerPrefsKey(questId), progress);
}

int QuestManager::GetLastQuestProgress(const std::string& questId)
{
    return Engine::Preferences::Instance().GetInt(GetQuestPlayerPrefsKey(questId));
}

void QuestManager::RemoveQuestProgress(const std::string& questId)
{
    Engine::Preferences::Instance().DeleteKey(GetQuestPlayerPrefsKey(questId));
}

} // namespace Krel
