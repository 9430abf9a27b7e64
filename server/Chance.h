#pragma once
// The server's dice, for chests, the card shop, drafts and the seeds of matches. Every run draws other numbers unless a
// test sets the seed. Ids and tokens never come from here (NewId.h). On any thread.

#include <cstdint>

namespace Tzor::Server {

void SeedChance(uint32_t seed); // for all servers of this program

int RandomBetween(int least, int most); // both included

} // namespace Tzor::Server
