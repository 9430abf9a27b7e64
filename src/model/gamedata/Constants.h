#pragma once
// Values that the server can change without a new client, and texts.

#include "model/gamedata/BaseGameData.h"

namespace Tzor::Client::Gamedata {

struct ConstantData
{
    std::string id;
    std::string value; // a text, whatever its type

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
