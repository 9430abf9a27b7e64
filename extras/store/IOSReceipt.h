#pragma once
// The receipt of the other phone platform's store, which isn't connected to this game.

#include "simulation/data/ParseNumber.h"

#include <optional>
#include <string_view>

namespace Tzor::Client::Model {

// The counterpart of AndroidReceipt. Only the number of the transaction is read.
struct iOSReceipt
{
    int64_t transactionId = 0;
};

// Returns nothing if the text isn't a number.
inline std::optional<iOSReceipt> ParseIOSReceipt(std::string_view text)
{
    const auto id = Simulation::ParseNumber<int64_t>(text);
    return id ? std::optional(iOSReceipt{*id}) : std::nullopt;
}

} // namespace Tzor::Client::Model
