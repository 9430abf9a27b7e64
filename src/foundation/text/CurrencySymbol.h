#pragma once
// The pictures that stand for gold, dewdrops and prisms in a label's markup.

#include "model/Consumables.h"

#include <string>

namespace Krel {

std::string CurrencySymbol(Tzor::Client::Consumables::Types currency); // empty for any other type

} // namespace Krel
