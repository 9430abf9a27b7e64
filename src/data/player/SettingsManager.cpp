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

const std::string& PlayerId()
{
    return ClientManager::Instance().Session().playerId;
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
        if (living && std::exchange(owner, PlayerId()) != PlayerId())
            mustSaveAgain = false; // the options were chosen by the player who was logged in before
        if (received && living) {
            const auto chosen = std::exchange(settings, *received).options;
            if (received->fte)
                completedFteIds = *received->fte;
            if (mustSaveAgain) { // the player chose them while the line was down
                settings.options = chosen;
                SaveOptions();
            }
        }
        callback(error);
    });
}

// Each change is sent at once, so that it arrives even if the player quits. An older one that had to be sent again may
// arrive last, so after several at a time the options are sent once more.
void SettingsManager::SaveOptions()
{
    mustSaveAgain = openSaves > 0;
    ++openSaves;
    SettingsService().SaveOptions(settings, [this, living = Engine::Handle(this)](const Error& error) {
        if (!living)
            return;
        --openSaves;
        if (error)
            mustSaveAgain = true; // after the next login
        else if (openSaves == 0 && mustSaveAgain)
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
