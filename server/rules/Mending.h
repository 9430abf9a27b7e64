#pragma once
// Records that name each other. Everything else relies on that each finds the other.

namespace Tzor::Server {

struct World;

// Once the world has been read: a damaged file, or a row that is missing, may have left names of what isn't there. They
// are mended or dropped, each with a line in the log.
void MendReferences(World& world);

} // namespace Tzor::Server
