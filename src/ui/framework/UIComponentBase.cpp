/*
 * Looks both providers up in the service locator at every call and keeps no copy, so WaitForSetup
 * notices a provider that is registered while it waits.
 */
#include "ui/framework/UIComponentBase.h"

#include "foundation/ServiceLocator.h"

namespace Tzor::Trevane::UI {

Services::IGamedataProvider* UIComponentBase::GamedataProvider()
{
    return Services::ServiceLocator::Get<Services::IGamedataProvider>();
}

Services::ILocalizationProvider* UIComponentBase::LocalizationProvider()
{
    return Services::ServiceLocator::Get<Services::ILocalizationProvider>();
}

Engine::Routine UIComponentBase::WaitForSetup(std::function<void()> callback)
{
    // Being registered isn't enough: the provider must also report that it is initialized.
    while (!GamedataProvider() || !GamedataProvider()->Initialized())
        co_await Engine::NextFrame();
    if (callback)
        callback();
}

} // namespace Tzor::Trevane::UI
