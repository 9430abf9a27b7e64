/*
 * Keeps the map in a function, so it exists even for registrations during static initialisation.
 */
#include "foundation/ServiceLocator.h"

namespace Tzor::Trevane::Services {

std::unordered_map<std::type_index, std::shared_ptr<void>>& ServiceLocator::Providers()
{
    static std::unordered_map<std::type_index, std::shared_ptr<void>> providers;
    return providers;
}

} // namespace Tzor::Trevane::Services
