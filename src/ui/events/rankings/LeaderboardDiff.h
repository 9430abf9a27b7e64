#pragma once
// How far each row of a board has moved since the player last looked at the board. If no row has moved since then, the
// previous changes are shown again. Ranks and changes are kept in the preferences, for each player and board.

#include "model/events/Leaderboard.h"

namespace Krel::UI {

enum class LeaderboardType
{
    PVP,
    RAINBOW_ROAD,
};
JSON_ENUM(LeaderboardType, PVP, RAINBOW_ROAD)

// These fill in the positionChange of every row.
namespace LeaderboardDiff {
void GetChangeForUsers(bool global, std::vector<Tzor::Client::Model::UserLeaderboardInfo>& rows, LeaderboardType type);
void GetChangeForGuilds(bool global, std::vector<Tzor::Client::Model::GuildsLeaderboardInfo>& rows,
                        LeaderboardType type);
} // namespace LeaderboardDiff

} // namespace Krel::UI
