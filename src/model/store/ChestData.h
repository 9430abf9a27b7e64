#pragma once
// The contents that a chest promises, from the payload of its product.

#include "json/Fields.h"

#include <optional>
#include <string>
#include <vector>

namespace Tzor::Client::Model {

struct ChestData
{
    std::string softCurrency; // a number, or a range such as "1200-1800"
    int totalCards = 0;
    std::vector<int> guaranteedCountForRarity;

    template <class F> static void Fields(F& f)
    {
        f("sc", &ChestData::softCurrency);
        f("t_cards", &ChestData::totalCards);
        f("g_rar", &ChestData::guaranteedCountForRarity);
    }
};

struct ChestDataWrapper
{
    std::optional<ChestData> chestData;

    template <class F> static void Fields(F& f) { f("chest", &ChestDataWrapper::chestData); }
};

} // namespace Tzor::Client::Model
