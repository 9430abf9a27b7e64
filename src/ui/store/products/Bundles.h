#pragma once
// A bundle with a chest comes back from the server as one list of drops. These tell what was promised beside the chest
// from what came out of it.

#include "ui/store/products/StoreServices.h"

namespace Krel::UI::Bundles {

bool IsBundle(const StoreProduct& product);
std::string FindChestId(const StoreProduct& product); // its own id, or that of the last chest in it; else empty
GuaranteedItems GetGuaranteedItems(const StoreProduct& product);

// Takes the last drop that equals each guaranteed item out of the list, and returns these, the last one first.
std::vector<ProductDrop> SplitGuaranteedFromChestDrops(std::vector<ProductDrop>& drops, GuaranteedItems guaranteed);

std::string GetTournamentTokenId(const std::string& id); // that which all tickets of one tournament share

} // namespace Krel::UI::Bundles
