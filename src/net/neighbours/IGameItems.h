#pragma once
// The types of the items in gifts and drops, by their keys.

#include "model/Consumables.h"

#include <string>

namespace Tzor::Client {

class IGameItems
{
public:
    virtual ~IGameItems() = default;

    // NONE for a key that is neither an item nor a card.
    virtual Consumables::Types TypeOf(const std::string& /*key*/) const { return Consumables::Types::NONE; }
};

} // namespace Tzor::Client
