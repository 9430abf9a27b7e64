#pragma once
// The items that a claim or a purchase brought. The reply's envelope already updates currencies and the like; cards and
// recipes are added here.

#include "model/store/Mailbox.h"
#include "model/store/ProductDrop.h"

#include <vector>

namespace Tzor::Client {

std::vector<Model::ProductDrop> GetGiftDrops(const Model::Gift& gift); // logs and leaves out unknown items

// Call it once for each reply with drops, after the reply's envelope has been applied.
void UpdateClientWithDrops(const std::vector<Model::ProductDrop>& drops);

} // namespace Tzor::Client
