#pragma once
// The server's random numbers, for chests, the card shop, drafts and the seeds of matches. They differ in every run
// unless a test sets the seed. Ids and tokens come from NewId.h instead. Any thread.

#include <cstdint>

namespace Tzor::Server {

void SeedChance(uint32_t seed); // for all servers of this program

int RandomBetween(int least, int most); // both included

} // namespace Tzor::Server
