#pragma once
// Looks for one entry of a list or a map, and returns a pointer into it, or null.
//
//     if (const Card* card = Json::FindRow(deck.cards, id, &Card::id)) ...

#include <algorithm>
#include <functional>
#include <ranges>
#include <utility>

namespace Json {

// The first row that equals the key, or whose `member` does.
template <class Rows, class Key, class Member = std::identity>
auto FindRow(Rows& rows, const Key& key, Member member = {}) -> decltype(&*std::ranges::begin(rows))
{
    const auto found = std::ranges::find(rows, key, member);
    return found == std::ranges::end(rows) ? nullptr : &*found;
}

template <class Rows, class Condition>
auto FindRowIf(Rows& rows, const Condition& condition) -> decltype(&*std::ranges::begin(rows))
{
    const auto found = std::ranges::find_if(rows, condition);
    return found == std::ranges::end(rows) ? nullptr : &*found;
}

template <class Map, class Key> auto FindValue(Map& map, const Key& key) -> decltype(&map.find(key)->second)
{
    const auto found = map.find(key);
    return found == map.end() ? nullptr : &found->second;
}

// A copy of the value that a map holds under the key, or the fallback. FindValue avoids the copy of a large value.
template <class Map, class Key>
typename Map::mapped_type ValueOr(const Map& map, const Key& key, typename Map::mapped_type fallback = {})
{
    const auto found = map.find(key);
    return found == map.end() ? std::move(fallback) : found->second;
}

} // namespace Json
