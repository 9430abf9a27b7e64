#pragma once
// Records that name each other. Everything else relies on that each finds the other.

namespace Tzor::Server {

struct World;

// To be called once the world has been read. A damaged file or a missing row may have left ids of what isn't there;
// they are mended or dropped, each with a line in the log.
void MendReferences(World& world);

} // namespace Tzor::Server
