#pragma once
// Mends the references between records. All other code expects to find each record that another one names.

namespace Tzor::Server {

struct World;

// To be called after the world has been read. A damaged file or a missing row may have left ids of records that don't
// exist. They are mended or dropped, each with a line in the log. Decks that can't be played are made whole.
void MendReferences(World& world);

} // namespace Tzor::Server
