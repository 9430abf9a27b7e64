#include "app/Core.h"

#include "data/localisation/LanguageFile.h"
#include "data/notifications/NotificationsManager.h"
#include "engine/SceneObject.h"
#include "foundation/MainThreadManager.h"
#include "foundation/ServiceLocator.h"

namespace Tzor::Trevane {

using Services::ServiceLocator;

Core::Core(const Settings& settings)
    : preferences(settings.dataFolder), client(AddClientManager(settings.addresses)),
      downloads(settings.dataFolder / "downloads", Krel::CachedDownload::FetchOver(client.Network(), client.Http())),
      gamedata(downloads),
      localization(Krel::DeviceLocale::Current(), settings.offlineTexts,
                   [this](const std::string& language, Krel::LanguageFile::Callback callback) {
                       Krel::DownloadLanguageFile(downloads, client.LocalizationUrl(language), std::move(callback));
                   })
{
    ServiceLocator::Register<Services::ILocalizationProvider>(localization);
    ServiceLocator::Register<Client::ILanguage>(localization);
    ServiceLocator::Register<Client::IBadges>(Events::NotificationsManager::Instance());
    localization.Initialize();
}

Core::~Core()
{
    ServiceLocator::Unregister<Client::IBadges>(Events::NotificationsManager::Instance());
    ServiceLocator::Unregister<Client::ILanguage>(localization);
    ServiceLocator::Unregister<Services::ILocalizationProvider>(localization);
}

Client::ClientManager& Core::AddClientManager(const Client::ServerAddresses& addresses)
{
    world.At(Engine::FramePhase::QUEUED_WORK).Add({&MainThreadManager::Instance(), &MainThreadManager::Update});
    Engine::SceneObject& object = world.Create("Core");
    object.keptAcrossScenes = true;
    auto& manager = object.Add<Client::ClientManager>();
    manager.addresses = addresses;
    return manager;
}

} // namespace Tzor::Trevane
