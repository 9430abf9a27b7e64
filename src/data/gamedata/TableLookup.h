#pragma once
// Makes the tables of the game data ready for FindByPK (model/gamedata/BaseGameData.h), and finds rows in other ways.
//
// The functions return pointers into the table. To hold a row for longer than the current call, use Keep
// (data/gamedata/Gamedata.h).

#include "foundation/text/ParseValue.h"
#include "model/gamedata/BaseGameData.h"
#include "json/Find.h"

#include <algorithm>
#include <bit>
#include <string_view>
#include <type_traits>

namespace Tzor::Client::Gamedata {

// Finds the member of T whose JSON name is `name`, if the member's type is TKey.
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

// Makes a table ready for look-ups by key; LoadGamedata has done this for all tables of the game data. If the table's
// "pk" names no member, nothing is found in it. An empty text is never found either.
template <class T, class TKey> void CreateIndex(BaseGameData<T, TKey>& table)
{
    KeyFinder<T, TKey> finder{table.pk};
    T::Fields(finder);
    table.index = {finder.key};
    if (!finder.key)
        return;

    table.index.buckets.assign(std::bit_ceil(table.items.size() * 2 + 1), NO_ROW);
    table.index.next.assign(table.items.size(), NO_ROW);
    // From the last row to the first, so that the first of several rows with the same key wins.
    for (auto row = static_cast<uint32_t>(table.items.size()); row-- > 0;) {
        const TKey& key = table.items[row].*finder.key;
        if constexpr (std::is_same_v<TKey, std::string>)
            if (key.empty())
                continue;
        uint32_t& bucket = table.index.buckets[FindBucket(table, key)];
        table.index.next[row] = bucket;
        bucket = row;
    }
}

// The first row for which the condition holds; null if there is none.
template <class T, class TKey, class Condition>
const T* FindFirst(const BaseGameData<T, TKey>& table, const Condition& condition)
{
    return Json::FindRowIf(table.items, condition);
}

// The highest value of a column, but at least 0.
template <class T, class TKey> int GetMaxLevel(const BaseGameData<T, TKey>& table, int T::*level = &T::level)
{
    int highest = 0;
    for (const T& row : table.items)
        highest = std::max(highest, row.*level);
    return highest;
}

// Amounts are texts in the tables. A text that is no number counts as 0.
int GetValue(const GamedataKeyValueStringInteger& pair);
float GetValue(const GamedataKeyValueStringFloat& pair);

} // namespace Tzor::Client::Gamedata
