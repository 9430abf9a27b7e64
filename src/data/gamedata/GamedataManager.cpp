/*
 * Turns a server's description of the game data into the tables that the client uses.
 * DownloadAndParse gives CachedDownload two steps: Checked::Read, which hashes and parses the
 * document, and an outcome handler, which publishes the result in root and version. Both steps
 * share one Checked object made for that load, so a load that fails or is overtaken leaves the
 * current tables as they were.
 */
#include "data/gamedata/GamedataManager.h"

#include "data/gamedata/Gamedata.h"
#include "data/gamedata/TableLookup.h"
#include "engine/Log.h"
#include "foundation/ServiceLocator.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/storage/Digest.h"
#include "json/Json.h"

namespace Krel {

using namespace Tzor::Client;
using Gamedata::GamedataWrapper;
using Tzor::Trevane::Services::IGamedataProvider;
using Tzor::Trevane::Services::ServiceLocator;

namespace {

// What the worker thread has found out about a document.
struct Checked
{
    std::shared_ptr<const GamedataWrapper> root;
    const char* refusal = "ID_ERROR_INVALID_GD_HASH";

    bool Read(const std::string& document, const std::string& hash)
    {
        refusal = "ID_ERROR_INVALID_GD_HASH";
        // The hash is compared before parsing, so a document that doesn't match is refused without
        // being parsed.
        if (Tzor::Trevane::Md5(document) != hash)
            return false;
        try {
            root = Gamedata::LoadGamedata(document);
        } catch (const Json::Error& error) {
            Engine::LogError("game data: {}", error.what());
            refusal = "INVALID GAME DATA";
        }
        return root != nullptr;
    }
};

} // namespace

GamedataManager::GamedataManager(CachedDownload& downloads) : downloads(downloads)
{
    ServiceLocator::Register<IGamedataProvider>(*this);
    ServiceLocator::Register<IDownloads>(*this);
    ServiceLocator::Register<IGameItems>(*this);
}

GamedataManager::~GamedataManager()
{
    ServiceLocator::Unregister<IGamedataProvider>(*this);
    ServiceLocator::Unregister<IDownloads>(*this);
    ServiceLocator::Unregister<IGameItems>(*this);
}

void GamedataManager::DownloadAndParse(const ResponseGameData& descriptor, Done callback)
{
    // Counted even if the version is already in use, so that this call also overtakes a load that
    // is still running.
    const int number = ++load;
    if (root && descriptor.version == version) {
        initialized = true;
        callback({});
        return;
    }
    initialized = false;
    const auto checked = std::make_shared<Checked>();
    downloads.Load(
        descriptor.url,
        [checked, hash = descriptor.hash](const std::string& document) { return checked->Read(document, hash); },
        [=, this, living = Engine::Handle(this)](CachedDownload::Outcome outcome) {
            // The handle is tested first, because load belongs to an object that may be gone. If a
            // second call has raised load from 1 to 2, the answer to load 1 ends here.
            if (!living || load != number) {
                callback(ResponseError::Aborted());
                return;
            }
            if (outcome != CachedDownload::Outcome::READ) {
                const bool isUnreachable = outcome == CachedDownload::Outcome::UNREACHABLE;
                callback(ResponseError{.message = isUnreachable ? "ID_ERROR_SLOW_CONNECTION" : checked->refusal,
                                       .fatal = true});
                return;
            }
            root = checked->root;
            version = descriptor.version;
            initialized = true;
            // Listeners may read the game data at once, so root, version and initialized are set
            // before this.
            Tzor::Trevane::GameEventsManager::Instance().BroadcastMessage(LOADED);
            callback({});
        });
}

Consumables::Types GamedataManager::TypeOf(const std::string& key) const
{
    // An item wins over a card with the same key. Without game data the result is NONE.
    if (root)
        if (const Gamedata::ItemData* item = Gamedata::FindByPK(root->items, key))
            return static_cast<Consumables::Types>(item->type);
    return root && Gamedata::FindByPK(root->cards, key) ? Consumables::Types::CARD : Consumables::Types::NONE;
}

} // namespace Krel
