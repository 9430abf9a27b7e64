/*
 * Asks the service locator on each call, so a missing provider gives null just like data not yet
 * loaded.
 */
#include "foundation/CurrentGamedata.h"

#include "foundation/ServiceLocator.h"

namespace Tzor::Client::Gamedata {

std::shared_ptr<const GamedataWrapper> CurrentGamedata()
{
    const auto* provider = Trevane::Services::ServiceLocator::Get<Trevane::Services::IGamedataProvider>();
    return provider ? provider->Gamedata() : nullptr;
}

} // namespace Tzor::Client::Gamedata
