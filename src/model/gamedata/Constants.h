#pragma once
// The tables of texts, and of constants: values that the server can change without a new client.

#include "model/gamedata/BaseGameData.h"

namespace Tzor::Client::Gamedata {

struct ConstantData
{
    std::string id;
    std::string value; // always a text, even for a number

    template <class F> static void Fields(F& f)
    {
        f("id", &ConstantData::id);
        f("value", &ConstantData::value);
    }
};

struct LocalizationData
{
    std::string id;
    std::string text;

    template <class F> static void Fields(F& f)
    {
        f("id", &LocalizationData::id);
        f("desc", &LocalizationData::text);
    }
};

// The texts in the game data; a language file has the same form.
using LocalizationWrapper = BaseGameData<LocalizationData>;

} // namespace Tzor::Client::Gamedata
