#include "data/player/SettingsManager.h"

#include "foundation/ServiceLocator.h"
#include "net/client/ClientManager.h"
#include "net/services/PlayerServices.h"

#include <algorithm>

namespace Krel {

using namespace Tzor::Client;
using Tzor::Trevane::Services::ServiceLocator;

namespace {

UserSettingsService& SettingsService()
{
    return ClientManager::Instance().Get<UserSettingsService>();
}

} // namespace

SettingsManager::SettingsManager()
{
    ServiceLocator::Register<ISettings>(*this);
}

SettingsManager::~SettingsManager()
{
    ServiceLocator::Unregister<ISettings>(*this);
}

void SettingsManager::GetSettings(Done callback)
{
    SettingsService().GetSettings([this, living = Engine::Handle(this), callback = std::move(callback)](
                                      const Error& error, const std::optional<UserSettings>& received) {
        if (received && living) {
            settings = *received;
            if (received->fte)
                completedFteIds = *received->fte;
        }
        callback(error);
    });
}

// A change waits for the answer to the one before. Otherwise the older one could arrive last, if it had to be sent
// again.
void SettingsManager::SaveOptions()
{
    hasUnsentOptions = isSendingOptions;
    if (std::exchange(isSendingOptions, true))
        return;
    SettingsService().SaveOptions(settings, [this, living = Engine::Handle(this)](const Error&) {
        if (!living)
            return;
        isSendingOptions = false;
        if (hasUnsentOptions)
            SaveOptions();
    });
}

void SettingsManager::CompleteRateMyApp()
{
    SettingsService().CompleteRateMyApp(settings);
}

bool SettingsManager::HasCompletedStep(std::string_view tutorialStep) const
{
    return std::ranges::find(completedFteIds, tutorialStep) != completedFteIds.end();
}

void SettingsManager::AddIdToCompletedFTEs(const std::string& id)
{
    completedFteIds.push_back(id);
    BatchUpdateFTE([](const Error&) {});
}

// Only the answer to the last update knows all completed steps. The other settings in the answer are ignored, since the
// player may have changed them meanwhile.
void SettingsManager::BatchUpdateFTE(Done callback)
{
    SettingsService().BatchUpdateFTE(
        completedFteIds, [this, living = Engine::Handle(this), number = ++updates, callback = std::move(callback)](
                             const Error& error, const std::optional<UserSettings>& received) {
            if (received && received->fte && living && number == updates)
                completedFteIds = *received->fte;
            callback(error);
        });
}

void SettingsManager::Clear()
{
    completedFteIds.clear();
}

} // namespace Krel
