#pragma once
// The quest logs of the player and of their guild, as the server last sent them, and how much of each quest's progress
// the player has been shown. This manager exists from the start of the game to its end.

#include "engine/scene/Singleton.h"
#include "model/player/Quest.h"
#include "net/neighbours/IQuests.h"

namespace Krel {

using UserQuest = Tzor::Client::Model::Achievement;

class QuestManager : public Engine::Singleton<QuestManager>, public Tzor::Client::IQuests
{
public:
    void UpdateActiveQuest(const Tzor::Client::Model::Quest& quest, bool isGuild) override;
    bool IsClaimed(const std::string& questId) const override;
    void RefreshQuestProgress(bool isGuild) override; // marks the active quest's progress as seen

    // Makes the next unclaimed quest the active one, for screens that don't wait until the server has sent the new log.
    void OnQuestClaimed(const std::string& questId, bool isGuild);

    // GetActiveQuest returns the first quest that isn't claimed, GetUpdatedQuest the first one, claimed or not.
    const std::optional<UserQuest>& GetActiveQuest(bool isGuild) const { return logs[isGuild].active; }
    std::optional<UserQuest> GetUpdatedQuest(bool isGuild) const;
    int64_t GetExpireTime(bool isGuild) const { return logs[isGuild].expireTime; } // UTC seconds

    // The progress that the player was shown last. It is kept on the device between runs.
    static void SetQuestProgress(const std::string& questId, int progress);
    static int GetLastQuestProgress(const std::string& questId);
    static void RemoveQuestProgress(const std::string& questId); // forgets that the player has seen any progress

private:
    struct QuestLog
    {
        std::vector<UserQuest> quests;
        std::optional<UserQuest> active;
        int64_t expireTime = 0;
    };

    void OnCreate() override;
    void OnDestroy() override;

    QuestLog logs[2]; // the player's log, then the guild's
};

} // namespace Krel
