/*
 * Judges what a player has learned by the state of the account, so that tutorial steps can be
 * completed without a report from the client. CompleteWhatWasLearned tests the conditions of each
 * open step, and TrophiesForLesson spreads a league's trophies over the lessons.
 */
#include "server/rules/Tutorial.h"

#include "data/gamedata/Leagues.h"
#include "server/rules/Rewards.h"

namespace Tzor::Server {

using Client::Gamedata::GamedataWrapper;

static bool HasCompleted(const Account& player, std::string_view step)
{
    return std::ranges::count(*player.settings.fte, step) > 0;
}

static bool MeetsTutorialCondition(const Account& player, std::string_view condition, const Json::Value& value)
{
    if (condition == "wins")
        return value.is_int64() && player.stat->totalWins >= value.get_int64();
    if (condition == "chosen_card")
        return HasChosenCard(player);
    if (!value.is_string())
        return false;
    const std::string_view id = value.get_string();
    if (condition == "opened")
        return !Owns(player, id, 1);
    return condition == "upgraded" && FindCard(player, id) && FindCard(player, id)->level > 1;
}

bool HasChosenCard(const Account& player)
{
    return player.hasChosenCard || HasCompleted(player, "chosen_card"); // older servers noted it as a step
}

int TrophiesForLesson(const GamedataWrapper& gamedata)
{
    const auto* league = Client::Gamedata::GetLeagueByIndex(gamedata, 1);
    const int lessons = std::max(1, static_cast<int>(gamedata.fteBattles.items.size()));
    // Rounded up, so that the lessons together don't fall short: 100 trophies over 3 lessons give
    // (100 + 2) / 3 = 34 each, 102 in all.
    return league ? (league->trophiesForPromo + lessons - 1) / lessons : 0;
}

void CompleteWhatWasLearned(Account& player, const GamedataWrapper& gamedata)
{
    const auto isMet = [&](const auto& entry) { return MeetsTutorialCondition(player, entry.first, entry.second); };
    // Steps without conditions are passed over, since all_of is true for an empty list and would
    // complete them at once.
    for (const Client::Gamedata::FTEData& step : gamedata.fte.items)
        if (!step.contextualConditions.empty() && !HasCompleted(player, step.id) &&
            std::ranges::all_of(step.contextualConditions, isMet))
            player.settings.fte->push_back(step.id);
}

} // namespace Tzor::Server
