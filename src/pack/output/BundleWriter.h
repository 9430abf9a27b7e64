#pragma once

#include "pack/Step.h"

namespace Pack {

// Makes the file a bundle of these assets, unless it is that already. Whoever has the old one open can go on reading
// it. Answers whether it has written; throws std::runtime_error if it can't.
bool WriteBundle(const std::filesystem::path& file, std::span<const Baked> assets);

} // namespace Pack
