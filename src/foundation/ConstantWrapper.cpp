/*
 * Looks up constants of the game data by key and converts their text. The getters for numbers and
 * flags go through Read, which returns the fallback if there is no game data, no row or no
 * readable value; Positive builds on them with a stricter test. GetConstantIntByID goes its own
 * way, since it looks at several rows.
 */
#include "foundation/ConstantWrapper.h"

#include "foundation/CurrentGamedata.h"
#include "foundation/text/ParseValue.h"
#include "model/gamedata/GamedataWrapper.h"
#include "simulation/data/SplitText.h"

#include <fmt/format.h>

#include <array>

namespace Tzor::Client::Gamedata {

static std::string RarityName(int rarity)
{
    constexpr std::array NAMES = {"Common", "Rare", "Epic", "Legendary"};
    // Rarity 2 leads to the key "overflow_Epic"; one out of range, such as 4, leads to
    // "overflow_4" instead of reading past the array.
    return rarity >= 0 && rarity < std::ssize(NAMES) ? NAMES[rarity] : std::to_string(rarity);
}

ConstantWrapper::ConstantWrapper() : gamedata(CurrentGamedata()) {}

// A shared pointer with an empty owner counts no references, so the given game data must outlive
// this wrapper.
ConstantWrapper::ConstantWrapper(const GamedataWrapper& gamedata) : gamedata(std::shared_ptr<void>(), &gamedata) {}

int ConstantWrapper::GetCardOverdraftLimitForRarity(int rarity) const
{
    return GetIntConstant("overflow_" + RarityName(rarity), 1);
}

int ConstantWrapper::GetCardOverdraftConversionForRarity(int rarity) const
{
    return GetIntConstant("overflow_conversion_" + RarityName(rarity), 1);
}

std::string ConstantWrapper::GetUrl(std::string_view page) const
{
    return GetStringConstant(fmt::format("url_{}", page));
}

std::string ConstantWrapper::GetAttributionToken(std::string_view name) const
{
    return GetStringConstant(fmt::format("attribution_token_{}", name));
}

std::vector<std::string> ConstantWrapper::GetSupportedLanguages() const
{
    // English is there even without a row; "de,fr" gives en, de, fr.
    std::vector<std::string> languages = {"en"};
    const std::string list = GetStringConstant("supported_lang");
    if (!list.empty())
        for (std::string_view language : Simulation::SplitText(list, ","))
            languages.emplace_back(language);
    return languages;
}

int ConstantWrapper::GetIntConstant(std::string_view key, int fallback) const
{
    return Read(key, fallback);
}

float ConstantWrapper::GetFloatConstant(std::string_view key, float fallback) const
{
    return Read(key, fallback);
}

double ConstantWrapper::GetDoubleConstant(std::string_view key, double fallback) const
{
    return Read(key, fallback);
}

bool ConstantWrapper::GetBoolConstant(std::string_view key, bool fallback) const
{
    return Read(key, fallback);
}

std::string ConstantWrapper::GetStringConstant(std::string_view key) const
{
    const ConstantData* row = gamedata ? FindByPK(gamedata->constants, key) : nullptr;
    // An empty result can mean a missing row as well as an empty value.
    return row ? row->value : std::string();
}

int ConstantWrapper::GetConstantIntByID(std::string_view key) const
{
    // An unreadable row doesn't end the search: "abc" followed by "12" gives 12.
    if (gamedata)
        for (const ConstantData* row : FindMultipleByPK(gamedata->constants, key))
            if (const auto number = ParseValue<int>(row->value))
                return *number;
    return 0;
}

template <class T> T ConstantWrapper::Read(std::string_view key, T fallback) const
{
    const ConstantData* row = gamedata ? FindByPK(gamedata->constants, key) : nullptr;
    return row ? ParseValue<T>(row->value).value_or(fallback) : fallback;
}

int ConstantWrapper::Positive(std::string_view key, int fallback) const
{
    // With 0 as the inner fallback, a missing or unreadable row fails the same test as a bad
    // number: for a fallback of 90, "-5", "0" and no row all give 90.
    const int value = GetIntConstant(key, 0);
    return value > 0 ? value : fallback;
}

} // namespace Tzor::Client::Gamedata
