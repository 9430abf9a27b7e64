#pragma once
// The pictures that stand for gold, dewdrops and prisms in a label's markup.

#include "model/Consumables.h"

#include <string>

namespace Krel {

std::string CurrencySymbol(Tzor::Client::Consumables::Types currency); // empty for any other type

// The currency's picture, followed by the price. The price only has decimals if it isn't whole.
std::string PriceWithSymbol(Tzor::Client::Consumables::Types currency, double price);

} // namespace Krel
