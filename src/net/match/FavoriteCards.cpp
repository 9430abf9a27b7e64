#include "net/match/FavoriteCards.h"

#include "engine/Log.h"
#include "engine/device/Preferences.h"
#include "json/Json.h"

#include <algorithm>

namespace Tzor::Client {

namespace {

std::string PreferenceKey(const std::string& userId)
{
    return "user_favorite_cards_" + userId;
}

CardCounts ReadTally(const std::string& userId)
{
    const std::string text = Engine::Preferences::Instance().GetString(PreferenceKey(userId));
    if (text.empty())
        return {};
    try {
        return Json::Parse<CardCounts>(text);
    } catch (const Json::Error& error) {
        Engine::LogWarning("the tally of used cards can't be read: {}", error.what());
        return {};
    }
}

} // namespace

void CountCard(CardCounts& counts, const std::string& cardId)
{
    const auto found = std::ranges::find(counts, cardId, &CardCounts::value_type::first);
    if (found == counts.end())
        counts.emplace_back(cardId, 1);
    else
        ++found->second;
}

void CountFavoriteCard(const std::string& userId, const std::string& cardId)
{
    CardCounts tally = ReadTally(userId);
    CountCard(tally, cardId);
    Engine::Preferences::Instance().SetString(PreferenceKey(userId), Json::WriteText(tally));
}

std::shared_ptr<Model::UserCard> GetFavoriteCardAndCount(const std::string& userId)
{
    std::pair<std::string, int> favorite;
    for (const auto& entry : ReadTally(userId))
        if (entry.second > favorite.second)
            favorite = entry;
    if (favorite.second == 0)
        return nullptr;
    return std::make_shared<Model::UserCard>(
        Model::UserCard{.id = favorite.first, .level = 0, .accumulated = favorite.second});
}

} // namespace Tzor::Client
