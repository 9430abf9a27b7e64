#include "app/Core.h"

#include "data/localisation/LanguageFile.h"
#include "data/notifications/NotificationsManager.h"
#include "engine/SceneObject.h"
#include "foundation/ServiceLocator.h"
#include "foundation/events/MainThreadManager.h"
#include "net/LoadingScope.h"
#include "phone/AuthenticationManager.h"
#include "phone/Phone.h"

namespace Tzor::Trevane {

using Services::ServiceLocator;

namespace {

// Also for a player who changes his language later.
void DownloadLocalization(Krel::CachedDownload& downloads, const std::string& url,
                          Krel::LanguageFile::Callback callback)
{
    Client::Neighbour<Client::IClientDisplay>().AppendLoginLog("ID_SET_1_STEP_7");
    Krel::DownloadLanguageFile(downloads, url,
                               [loading = std::make_shared<Client::LoadingScope>(),
                                callback = std::move(callback)](Krel::LanguageFile file) mutable {
                                   loading.reset();
                                   callback(std::move(file));
                               });
}

} // namespace

Core::Core(const Settings& settings)
    : preferences(settings.dataFolder), client(AddClientManager(settings.addresses)),
      downloads(settings.dataFolder / "downloads", Krel::CachedDownload::FetchOver(client.Network(), client.Http())),
      gamedata(downloads),
      localization(Krel::DeviceLocale::Current(), settings.offlineTexts,
                   [this](const std::string& language, Krel::LanguageFile::Callback callback) {
                       DownloadLocalization(downloads, client.LocalizationUrl(language), std::move(callback));
                   })
{
    ServiceLocator::Register<Client::IBadges>(Events::NotificationsManager::Instance());
    Phone::persistentDataPath = settings.dataFolder;
    client.Object().Add<AuthenticateAndroid>();
    localization.Initialize();
}

Core::~Core()
{
    ServiceLocator::Unregister<Client::IBadges>(Events::NotificationsManager::Instance());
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
