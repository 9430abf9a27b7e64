#pragma once
// The achievements and quests of a player and of the guild: their progress, how rewards are claimed, and the pushes.

#include "model/store/ProductDrop.h"
#include "json/Fields.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace Tzor::Client::Model {

// How far the player is with a row of the achievements table.
struct Achievement
{
    std::string id;
    bool completed = false;
    int progress = 0;
    int total = 0;
    bool claimed = false;

    template <class F> static void Fields(F& f)
    {
        f("id", &Achievement::id);
        f("completed", &Achievement::completed);
        f("progress", &Achievement::progress);
        f("total", &Achievement::total);
        f("claimed", &Achievement::claimed);
    }
};

enum class QuestType
{
    DAILY,
    WEEKLY,
};
JSON_ENUM(QuestType, DAILY, WEEKLY)

struct Quest
{
    QuestType type{};
    int64_t expiresAt = 0; // UTC seconds
    std::vector<Achievement> achievements;

    template <class F> static void Fields(F& f)
    {
        f("type", &Quest::type);
        f("e_at", &Quest::expiresAt);
        f("items", &Quest::achievements);
    }
};

// The content of some replies, and of the push "achievementUpdate".
struct AchievementsQuestsResponse
{
    std::vector<Achievement> achievements;
    std::vector<Quest> quests;

    template <class F> static void Fields(F& f)
    {
        f("achievements", &AchievementsQuestsResponse::achievements);
        f("quests", &AchievementsQuestsResponse::quests);
    }
};

struct ClaimAchievementRequest
{
    std::string achievementId;

    template <class F> static void Fields(F& f) { f("a_id", &ClaimAchievementRequest::achievementId); }
};

struct ClaimQuestResponse
{
    std::optional<ProductDropWrapper> rewards;
    std::optional<AchievementsQuestsResponse> achievements;

    template <class F> static void Fields(F& f)
    {
        f("rewards", &ClaimQuestResponse::rewards);
        f("achievements", &ClaimQuestResponse::achievements);
    }
};

struct AchievementReceived
{
    std::string id;

    template <class F> static void Fields(F& f) { f("id", &AchievementReceived::id); }
};

} // namespace Tzor::Client::Model

namespace Tzor::Client {

// The push "achievementReceived".
struct AchievementsWrapper
{
    std::vector<Model::AchievementReceived> items;

    template <class F> static void Fields(F& f) { f("items", &AchievementsWrapper::items); }
};

} // namespace Tzor::Client
