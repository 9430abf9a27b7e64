#pragma once
// A table of the game data: its rows in the order of the document, and the index by which FindByPK finds them.

#include "json/Fields.h"

#include <cstdint>
#include <string>
#include <vector>

namespace Tzor::Client::Gamedata {

// Where the rows of a key are. Empty until data/gamedata/Tables.h fills it.
template <class T, class TKey> struct TableIndex
{
    TKey T::*key = nullptr;        // the member that is the key
    std::vector<uint32_t> buckets; // the first row of each key, at or after the place that its hash names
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

// An amount by the id of an item, card or currency: rewards, costs, needs. The value is a text; GetValue of
// data/gamedata/Tables.h reads it.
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

// The same with a fraction.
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
