#pragma once
// Everything that lives for the whole run, made in the order in which the parts need each other: assets, scene,
// preferences, connection, game data, language, and what the player owns. Main makes one and steps its world; after
// that each part is reached through its own Instance().

#include "assets/AssetLibrary.h"
#include "data/CachedDownload.h"
#include "data/events/EventManager.h"
#include "data/events/TournamentManager.h"
#include "data/gamedata/GamedataManager.h"
#include "data/localisation/LocalizationManager.h"
#include "data/player/AchievementsManager.h"
#include "data/player/AnalyticsManager.h"
#include "data/player/CardManager.h"
#include "data/player/InventoryManager.h"
#include "data/player/SettingsManager.h"
#include "engine/scene/World.h"
#include "foundation/storage/DevicePreferences.h"
#include "net/client/ClientManager.h"
#include "ui/framework/images/CacheManager.h"

#include <filesystem>

namespace Tzor::Trevane {

class Core
{
public:
    struct Settings
    {
        std::filesystem::path dataFolder; // where this installation keeps its files
        std::filesystem::path offlineTexts;
        Client::ServerAddresses addresses;
        std::string guestToken; // names the guest account to log in to, unless the installation already has one
    };

    explicit Core(const Settings& settings);
    ~Core();

    Engine::SceneObject& Object() const { return client.Object(); } // the object that stays across scenes
    Krel::CachedDownload& Downloads() { return downloads; }

    Engine::AssetLibrary assets;
    Engine::World world;

private:
    Client::ClientManager& AddClientManager(const Client::ServerAddresses& addresses);

    DevicePreferences preferences;
    CacheManager imageCache;
    Client::ClientManager& client;
    Krel::CachedDownload downloads;
    Krel::GamedataManager gamedata;
    Krel::LocalizationManager localization;
    Krel::CardManager cards;
    Krel::InventoryManager inventory;
    Krel::SettingsManager settingsManager;
    Krel::TournamentManager tournaments;
    EventManager events;
    Krel::AchievementsManager achievements;
    Krel::AnalyticsManager analytics;
};

} // namespace Tzor::Trevane
