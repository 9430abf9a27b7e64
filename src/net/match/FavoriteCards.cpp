/*
 * Keeps a tally of card uses for each user in stored records and finds the highest count in it.
 * CountCard works on a tally in memory, and CountFavoriteCard wraps it in a read and a write of
 * the whole record.
 */
#include "net/match/FavoriteCards.h"

#include "foundation/storage/StoredRecord.h"

#include <algorithm>

namespace Tzor::Client {

namespace {

std::string PreferenceKey(const std::string& userId)
{
    return "user_favorite_cards_" + userId;
}

} // namespace

void CountCard(CardCounts& counts, const std::string& cardId)
{
    const auto found = std::ranges::find(counts, cardId, &CardCounts::value_type::first);
    // A new card goes to the end with a count of 1, which keeps the order of first use.
    if (found == counts.end())
        counts.emplace_back(cardId, 1);
    else
        ++found->second;
}

void CountFavoriteCard(const std::string& userId, const std::string& cardId)
{
    auto tally = Trevane::ReadStored<CardCounts>(PreferenceKey(userId));
    CountCard(tally, cardId);
    Trevane::WriteStored(PreferenceKey(userId), tally);
}

std::shared_ptr<Model::UserCard> GetFavoriteCardAndCount(const std::string& userId)
{
    // Starts at a count of 0, and only a higher count replaces the favorite, so a tie goes to the
    // card used first: with A 3, B 5 and C 5, B wins.
    std::pair<std::string, int> favorite;
    for (const auto& entry : Trevane::ReadStored<CardCounts>(PreferenceKey(userId)))
        if (entry.second > favorite.second)
            favorite = entry;
    if (favorite.second == 0)
        return nullptr;
    return std::make_shared<Model::UserCard>(
        Model::UserCard{.id = favorite.first, .level = 0, .accumulated = favorite.second});
}

} // namespace Tzor::Client
