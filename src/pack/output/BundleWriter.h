#pragma once

#include "pack/Step.h"

namespace Pack {

// Writes a bundle of these assets, unless the file already is that bundle. A program that has the old file open can go
// on reading it. Returns whether it has written; throws std::runtime_error if it can't.
bool WriteBundle(const std::filesystem::path& file, std::span<const Baked> assets);

} // namespace Pack
