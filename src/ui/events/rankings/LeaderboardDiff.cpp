/*
 * Works out how far each row has moved by comparing a fresh board with the ranks stored at the
 * last look. The two public functions pick the board's name, and a shared template reads the old
 * ranks, fills in the rows and stores the new ranks if something has moved.
 */
#include "ui/events/rankings/LeaderboardDiff.h"

#include "foundation/storage/StoredRecord.h"
#include "ui/common/LocalPlayer.h"

namespace Krel::UI::LeaderboardDiff {

namespace {

struct PositionCache
{
    int position = 0;
    int positionChange = 0;

    template <class F> static void Fields(F& f)
    {
        f("Position", &PositionCache::position);
        f("PositionChange", &PositionCache::positionChange);
    }
};
using Positions = std::map<std::string, PositionCache>; // by the row's id

// How many ranks the row has gained. A new row counts as risen from the end of the old board.
int PlacesGained(const Positions& old, const Tzor::Client::Model::LeaderboardInfo& row)
{
    // A row that went from rank 7 to rank 4 gains 3, and a fall gives a negative number. A stored
    // rank of -1 counts as no rank.
    if (const auto seen = old.find(row.id); seen != old.end() && seen->second.position != -1)
        return seen->second.position - row.position;
    // With 100 rows stored, a new row at rank 98 gains 2. On the very first look nothing is
    // stored, and no row has moved.
    return old.empty() ? 0 : static_cast<int>(old.size()) - row.position;
}

template <class Row> void GetChangeForLeaderboard(const char* board, LeaderboardType type, std::vector<Row>& rows)
{
    // The player's id is part of the key, so accounts on one device don't mix their ranks.
    const std::string key = LocalPlayer::User().id.value_or("") + "LEADERBOARD_CACHE_" + board +
                            (type == LeaderboardType::PVP ? "PVP" : "RAINBOW_ROAD");
    const auto old = Tzor::Trevane::ReadStored<Positions>(key);
    // A row that has dropped out doesn't count as a move by itself.
    const bool hasMoved = std::ranges::any_of(rows, [&](const Row& row) {
        return !row.id.empty() && (!old.contains(row.id) || old.at(row.id).position != row.position);
    });

    Positions now;
    for (Row& row : rows) {
        if (row.id.empty())
            continue;
        // If nothing has moved, each id is known to be in `old`, so at() can't throw here.
        row.positionChange = hasMoved ? PlacesGained(old, row) : old.at(row.id).positionChange;
        now[row.id] = {row.position, row.positionChange};
    }
    // Keeps the stored changes for the next look. An empty reply also ends here and doesn't wipe
    // the old ranks.
    if (!hasMoved)
        return;
    // Replaces the whole record, so a row that has left the board counts as new when it returns.
    Tzor::Trevane::WriteStored(key, now);
}

} // namespace

void GetChangeForUsers(bool global, std::vector<Tzor::Client::Model::UserLeaderboardInfo>& rows, LeaderboardType type)
{
    GetChangeForLeaderboard(global ? "USER_GLOBAL" : "USER_LOCAL", type, rows);
}

void GetChangeForGuilds(bool global, std::vector<Tzor::Client::Model::GuildsLeaderboardInfo>& rows,
                        LeaderboardType type)
{
    GetChangeForLeaderboard(global ? "GUILDS_GLOBAL" : "GUILDS_LOCAL", type, rows);
}

} // namespace Krel::UI::LeaderboardDiff
