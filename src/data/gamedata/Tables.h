#pragma once
// Finds rows in the tables of the game data: by the key that a table's "pk" names, or by any condition.
//
//     if (const CardModel* card = FindByPK(gamedata.cards, id)) ...
//
// What is found lies in the table. Whoever keeps a row for longer than the call takes it through Keep
// (data/gamedata/Gamedata.h).

#include "model/gamedata/BaseGameData.h"

#include <algorithm>
#include <bit>
#include <functional>
#include <optional>
#include <string_view>
#include <type_traits>

namespace Tzor::Client::Gamedata {

// How a key is handed over, so that looking a text up copies none.
template <class TKey> using KeyArgument = std::conditional_t<std::is_same_v<TKey, std::string>, std::string_view, TKey>;

inline constexpr uint32_t NO_ROW = UINT32_MAX;

// Finds the member that a JSON name belongs to, if it can be a key of this type.
template <class T, class TKey> struct KeyFinder
{
    std::string_view name;
    TKey T::*key = nullptr;

    template <class Member, class Class> void operator()(std::string_view memberName, Member Class::*member)
    {
        if constexpr (std::is_same_v<Member, TKey>)
            if (memberName == name)
                key = member;
    }
};

// The place of a key's first row, or of the free bucket where it would be.
template <class T, class TKey> size_t FindBucket(const BaseGameData<T, TKey>& table, KeyArgument<TKey> key)
{
    const std::vector<uint32_t>& buckets = table.index.buckets;
    const size_t mask = buckets.size() - 1;
    size_t place = std::hash<KeyArgument<TKey>>()(key) & mask;
    while (buckets[place] != NO_ROW && table.items[buckets[place]].*table.index.key != key)
        place = (place + 1) & mask;
    return place;
}

// A table is looked up by key only after this; LoadGamedata has done it for all of its own. A "pk" that names no member
// leaves nothing to be found, and so does an empty text as a key.
template <class T, class TKey> void CreateIndex(BaseGameData<T, TKey>& table)
{
    KeyFinder<T, TKey> finder{table.pk};
    T::Fields(finder);
    table.index = {finder.key};
    if (!finder.key)
        return;

    table.index.buckets.assign(std::bit_ceil(table.items.size() * 2 + 1), NO_ROW);
    table.index.next.assign(table.items.size(), NO_ROW);
    for (auto row = static_cast<uint32_t>(table.items.size()); row-- > 0;) // backwards: the first row of a key wins
    {
        const TKey& key = table.items[row].*finder.key;
        if constexpr (std::is_same_v<TKey, std::string>)
            if (key.empty())
                continue;
        uint32_t& bucket = table.index.buckets[FindBucket(table, key)];
        table.index.next[row] = bucket;
        bucket = row;
    }
}

// Null if there is none.
template <class T, class TKey> const T* FindByPK(const BaseGameData<T, TKey>& table, KeyArgument<TKey> key)
{
    if (table.index.buckets.empty())
        return nullptr;
    const uint32_t row = table.index.buckets[FindBucket(table, key)];
    return row == NO_ROW ? nullptr : &table.items[row];
}

// All rows of a key, in the order of the table.
template <class T, class TKey>
std::vector<const T*> FindMultipleByPK(const BaseGameData<T, TKey>& table, KeyArgument<TKey> key)
{
    std::vector<const T*> rows;
    if (const T* first = FindByPK(table, key))
        for (auto row = static_cast<uint32_t>(first - table.items.data()); row != NO_ROW; row = table.index.next[row])
            rows.push_back(&table.items[row]);
    return rows;
}

// The rows of these keys, in the order of the keys; those without a row are left out.
template <class T> std::vector<const T*> GetDataByIds(const BaseGameData<T>& table, const std::vector<std::string>& ids)
{
    std::vector<const T*> rows;
    for (const std::string& id : ids)
        if (const T* row = FindByPK(table, id))
            rows.push_back(row);
    return rows;
}

// The first row for which the condition holds; null if there is none.
template <class T, class TKey, class Condition>
const T* FindFirst(const BaseGameData<T, TKey>& table, const Condition& condition)
{
    const auto found = std::ranges::find_if(table.items, condition);
    return found == table.items.end() ? nullptr : &*found;
}

// The highest value of a column, but at least 0.
template <class T, class TKey> int GetMaxLevel(const BaseGameData<T, TKey>& table, int T::*level = &T::level)
{
    int highest = 0;
    for (const T& row : table.items)
        highest = std::max(highest, row.*level);
    return highest;
}

// Amounts are texts in the tables. What is no number counts as 0.
int GetValue(const GamedataKeyValueStringInteger& pair);
float GetValue(const GamedataKeyValueStringFloat& pair);

// A number with a point as its decimal sign, or "true" or "false" in any case; blanks around it don't matter. None for
// any other text, and for a number that doesn't fit the type.
template <class T> std::optional<T> ParseValue(std::string_view text);
template <> std::optional<bool> ParseValue(std::string_view text);
extern template std::optional<int> ParseValue(std::string_view text);
extern template std::optional<float> ParseValue(std::string_view text);
extern template std::optional<double> ParseValue(std::string_view text);

} // namespace Tzor::Client::Gamedata
