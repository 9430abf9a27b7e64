/*
 * Makes ids of 24 hex digits from 12 random bytes.
 */
#include "server/NewId.h"

#include "foundation/storage/Digest.h"

namespace Tzor::Server {

std::string NewId()
{
    return Trevane::ToHex(Trevane::RandomBytes(12));
}

} // namespace Tzor::Server
