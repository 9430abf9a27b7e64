#pragma once
// Gets the game data that the server plays with, from the device or from the content network, and hands it to
// everybody: other code reads it through CurrentGamedata() (foundation/CurrentGamedata.h). Made once at start-up, after
// ClientManager; main thread only.
//
// The game data and its version change together, and only after the whole document has been checked and read. Old game
// data lives on as long as somebody holds it.

#include "data/CachedDownload.h"
#include "engine/scene/Handle.h"
#include "foundation/Providers.h"
#include "net/neighbours/IDownloads.h"
#include "net/neighbours/IGameItems.h"

#include <memory>
#include <string>

namespace Krel {

class GamedataManager : public Engine::Tracked,
                        public Tzor::Trevane::Services::IGamedataProvider,
                        public Tzor::Client::IDownloads,
                        public Tzor::Client::IGameItems
{
public:
    // The game event that says that there is new game data.
    static constexpr char LOADED[] = "GAMEDATA_LOADED";

    // The downloads must outlive this object.
    explicit GamedataManager(CachedDownload& downloads);
    ~GamedataManager() override;
    GamedataManager(const GamedataManager&) = delete;

    std::shared_ptr<const Tzor::Client::Gamedata::GamedataWrapper> Gamedata() const override { return root; }
    bool Initialized() const override { return initialized; } // false while a load runs, and after one that failed
    std::string Version() const override { return version; }

    // Answers once the data can be used, or with an error if it can't be had. For the version that is already in use,
    // it answers at once.
    void DownloadAndParse(const Tzor::Client::ResponseGameData& descriptor, Tzor::Client::Done callback) override;

    Tzor::Client::Consumables::Types TypeOf(const std::string& key) const override;

private:
    CachedDownload& downloads;
    std::shared_ptr<const Tzor::Client::Gamedata::GamedataWrapper> root;
    std::string version;
    bool initialized = false;
    int load = 0; // counts loads: only the last one may set the root
};

} // namespace Krel
