/*
 * Turns a currency into the markup of its picture, and puts that picture in front of a price that
 * the current culture has written.
 */
#include "foundation/text/CurrencySymbol.h"

#include "foundation/Constants.h"
#include "foundation/text/Culture.h"

#include <fmt/format.h>

#include <cmath>

namespace Krel {

std::string CurrencySymbol(Tzor::Client::Consumables::Types currency)
{
    using enum Tzor::Client::Consumables::Types;
    constexpr int PRISM_INDEX = 4;
    for (const auto& [type, index] : {std::pair(SOFT_CURRENCY, Constants::INLINE_CURRENCY_SOFT),
                                      {HARD_CURRENCY, Constants::INLINE_CURRENCY_HARD},
                                      {PRISM_CURRENCY, PRISM_INDEX}})
        if (type == currency)
            return fmt::format(Constants::INLINE_CURRENCY_TEXT, index);
    return {};
}

std::string PriceWithSymbol(Tzor::Client::Consumables::Types currency, double price)
{
    // A price of 5 gets no decimals, 4.5 gets two.
    const int decimals = price == std::floor(price) ? 0 : 2;
    // For a currency without a picture, the result is the bare number.
    return CurrencySymbol(currency) + Tzor::Trevane::Culture::Current().FormatNumber(price, decimals);
}

} // namespace Krel
