#pragma once
// What a claim or a purchase brought: replies hold currencies and the like, but cards and recipes are added here.

#include "model/store/Gift.h"
#include "model/store/ProductDrop.h"

#include <vector>

namespace Tzor::Client {

std::vector<Model::ProductDrop> GetGiftDrops(const Model::Gift& gift); // logs and leaves out unknown items

// Call it once for each reply with drops, after the reply's envelope has been applied.
void UpdateClientWithDrops(const std::vector<Model::ProductDrop>& drops);

} // namespace Tzor::Client
