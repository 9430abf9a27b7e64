/*
 * Turns the text amounts of key-value pairs into numbers with ParseValue, using 0 where that
 * fails.
 */
#include "data/gamedata/TableLookup.h"

namespace Tzor::Client::Gamedata {

int GetValue(const GamedataKeyValueStringInteger& pair)
{
    return ParseValue<int>(pair.value).value_or(0);
}

float GetValue(const GamedataKeyValueStringFloat& pair)
{
    return ParseValue<float>(pair.value).value_or(0);
}

} // namespace Tzor::Client::Gamedata
