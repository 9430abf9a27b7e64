#pragma once
// A table of the game data: its rows in the order of the document, and an index that finds them by their key.
//
//     if (const CardModel* card = FindByPK(gamedata.cards, id)) ...
//
// data/gamedata/TableLookup.h has other ways to find a row.

#include "json/Fields.h"

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace Tzor::Client::Gamedata {

// Where the rows of a key are. Empty until data/gamedata/TableLookup.h fills it.
template <class T, class TKey> struct TableIndex
{
    TKey T::*key = nullptr;        // the member that is the key
    std::vector<uint32_t> buckets; // each key's first row, by hash; if a bucket is taken, the next free one is used
    std::vector<uint32_t> next;    // for each row, the next one that has the same key
};

template <class T, class TKey = std::string> struct BaseGameData
{
    using Row = T;
    using Key = TKey;

    std::string pk; // the JSON name of the member of T that is the key
    std::vector<T> items;
    TableIndex<T, TKey> index;

    template <class F> static void Fields(F& f)
    {
        f("pk", &BaseGameData::pk);
        f("items", &BaseGameData::items);
    }
};

// The type of a key as a parameter. A text is passed without a copy.
template <class TKey> using KeyArgument = std::conditional_t<std::is_same_v<TKey, std::string>, std::string_view, TKey>;

inline constexpr uint32_t NO_ROW = UINT32_MAX;

// The bucket that holds a key's first row, or the free one where it would be.
template <class T, class TKey> size_t FindBucket(const BaseGameData<T, TKey>& table, KeyArgument<TKey> key)
{
    const std::vector<uint32_t>& buckets = table.index.buckets;
    const size_t mask = buckets.size() - 1;
    size_t place = std::hash<KeyArgument<TKey>>()(key) & mask;
    while (buckets[place] != NO_ROW && table.items[buckets[place]].*table.index.key != key)
        place = (place + 1) & mask;
    return place;
}

// The first row with this key; null if there is none.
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

// An amount of an item, card or currency, such as a reward or a cost. `key` is the id, `value` the amount as a text;
// GetValue in data/gamedata/TableLookup.h turns it into a number.
struct GamedataKeyValueStringInteger
{
    std::string key;
    std::string value;

    template <class F> static void Fields(F& f)
    {
        f("k", &GamedataKeyValueStringInteger::key);
        f("v", &GamedataKeyValueStringInteger::value);
    }
};

// Like GamedataKeyValueStringInteger, for amounts with a fraction.
struct GamedataKeyValueStringFloat
{
    std::string key;
    std::string value;

    template <class F> static void Fields(F& f)
    {
        f("k", &GamedataKeyValueStringFloat::key);
        f("v", &GamedataKeyValueStringFloat::value);
    }
};

} // namespace Tzor::Client::Gamedata
