#pragma once
// A file of recipes becomes clips, their audio events, and perhaps a bank; content/README.md says how they are named.

#include "pack/Step.h"

namespace Pack {

void BakeSounds(Job& job);

} // namespace Pack
