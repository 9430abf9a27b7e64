/*
 * Builds the long-lived parts of the client in the order of Core's members and takes them down
 * again. The world and its "Core" object come before the downloads, which need the network of the
 * ClientManager on that object. The constructor's body does what needs finished members: it
 * registers the badges, sets the guest token and starts the localization. The destructor clears
 * the other root objects while all members still exist.
 */
#include "app/Core.h"

#include "assets/AssetManager.h"
#include "data/localisation/LanguageFile.h"
#include "data/notifications/NotificationsManager.h"
#include "engine/scene/SceneObject.h"
#include "foundation/ServiceLocator.h"
#include "foundation/Setup.h"
#include "foundation/events/MainThreadManager.h"
#include "net/login/AccountTokens.h"
#include "net/requests/LoadingScope.h"
#include "phone/AuthenticationManager.h"
#include "phone/Phone.h"

namespace Tzor::Trevane {

using Services::ServiceLocator;

namespace {

// Fetches a language file, at the start and whenever the player changes the language.
void DownloadLocalization(Krel::CachedDownload& downloads, const std::string& url,
                          Krel::LanguageFile::Callback callback)
{
    Client::Neighbour<Client::IClientDisplay>().AppendLoginLog("ID_SET_1_STEP_7");
    Krel::DownloadLanguageFile(downloads, url,
                               [loading = std::make_shared<Client::LoadingScope>(),
                                callback = std::move(callback)](Krel::LanguageFile file) mutable {
                                   // Ends the loading scope before the callback runs, so that it
                                   // doesn't last through the work done there.
                                   loading.reset();
                                   callback(std::move(file));
                               });
}

// Writes changed preferences to the disk every few seconds, so that a change doesn't wait for the disk.
class PreferencesKeeper : public Engine::Component
{
    static constexpr double SECONDS = 5;

    void OnCreate() override { Repeat(&PreferencesKeeper::Keep, SECONDS, SECONDS); }
    // A pause uses Flush, because work left to the background might not be finished in time.
    void OnPause(bool paused) override
    {
        if (paused)
            Engine::Preferences::Instance().Flush(); // the system may end the program now
    }
    void Keep() { Engine::Preferences::Instance().FlushInBackground(); }
};

} // namespace

Core::Core(const Settings& settings)
    : preferences(settings.dataFolder), imageCache(settings.dataFolder / "cache"),
      client(AddClientManager(settings.addresses)),
      downloads(settings.dataFolder / "downloads", Krel::CachedDownload::FetchOver(client.Network(), client.Http())),
      gamedata(downloads),
      localization(Setup::DebugLocale.empty() ? Krel::DeviceLocale::Current() : Krel::DeviceLocale{Setup::DebugLocale},
                   settings.offlineTexts, [this](const std::string& language, Krel::LanguageFile::Callback callback) {
                       DownloadLocalization(downloads, client.LocalizationUrl(language), std::move(callback));
                   })
{
    ServiceLocator::Register<Client::IBadges>(Events::NotificationsManager::Instance());
    // A token that is already there wins, so starting again with another account file doesn't
    // switch the account.
    if (!settings.guestToken.empty() && Client::AccountTokens::GetUserGuestAccessToken().empty())
        Client::AccountTokens::SetUserGuestAccessToken(settings.guestToken);
    Phone::persistentDataPath = settings.dataFolder;
    client.Object().Add<AuthenticateAndroid>();
    client.Object().Add<PreferencesKeeper>();
    // Comes last, when the download function given to it above can use every member.
    localization.Initialize();
}

// Destroys the screens first, while the managers that they use still exist.
Core::~Core()
{
    // The object of the ClientManager is spared, because client and downloads still refer to it.
    // It goes with the world, which is declared before them and so destroyed after them.
    for (Engine::SceneObject* root : world.Roots())
        if (root != &Object())
            root->Destroy();
    ServiceLocator::Unregister<Client::IBadges>(Events::NotificationsManager::Instance());
}

// Called from the initializer list: client and the members declared after it don't exist yet, so
// this must not touch them, nor call Object(), which goes through client.
Client::ClientManager& Core::AddClientManager(const Client::ServerAddresses& addresses)
{
    world.At(Engine::FramePhase::QUEUED_WORK).Add({&MainThreadManager::Instance(), &MainThreadManager::Update});
    Engine::SceneObject& object = world.Create("Core");
    // Otherwise opening a scene in REPLACE mode, as Game::Boot does, would take the connection
    // away.
    object.keptAcrossScenes = true;
    object.Add<AssetManager>();
    auto& manager = object.Add<Client::ClientManager>();
    manager.addresses = addresses;
    return manager;
}

} // namespace Tzor::Trevane
