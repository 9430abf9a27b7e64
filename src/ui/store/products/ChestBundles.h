#pragma once
// A bundle with a chest comes back from the server as one list of drops. These functions separate what was promised
// besides the chest from what came out of the chest.

#include "ui/store/products/StoreServices.h"

namespace Krel::UI::ChestBundles {

bool IsBundle(const StoreProduct& product);
std::string FindChestId(const StoreProduct& product); // the product if it is a chest, else its last chest, or empty
GuaranteedItems GetGuaranteedItems(const StoreProduct& product);

// For each guaranteed item, removes the last drop of the same kind and quantity. Returns the removed drops in reverse
// order.
std::vector<ProductDrop> SplitGuaranteedFromChestDrops(std::vector<ProductDrop>& drops, GuaranteedItems guaranteed);

std::string GetTournamentTokenId(const std::string& id); // the id of the token that all tickets of one tournament share

} // namespace Krel::UI::ChestBundles
