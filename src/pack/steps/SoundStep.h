#pragma once
// Turns a file of recipes into clips, their audio events and, if it asks for one, a bank. content/README.md says how
// these are named.

#include "pack/Step.h"

namespace Pack {

void BakeSounds(Job& job);

} // namespace Pack
