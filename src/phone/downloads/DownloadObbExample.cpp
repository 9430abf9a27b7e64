/*
 * Brings the downloaded files up to date during start-up and keeps the boot screen informed.
 * ValidateDLC fetches the manifest and lets the mirror work out which files are missing;
 * KickOffDownload then starts GetDLC, which hands one file at a time to a worker thread and looks
 * each frame whether it is done. The list of requested files and the count of finished ones
 * outlive a failed run, so the next one continues there. Only the progress value is shared with
 * the worker while it runs.
 */
#include "phone/downloads/DownloadObbExample.h"

#include "data/localisation/LocalizationManager.h"
#include "engine/device/Preferences.h"
#include "engine/device/Screen.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"
#include "engine/time/Awaited.h"
#include "net/client/BuildInfo.h"
#include "net/client/ClientManager.h"
#include "net/transport/HttpClient.h"
#include "phone/Phone.h"
#include "phone/PlatformHelper.h"
#include "phone/downloads/FileTransfer.h"

#include <future>

namespace {

using Tzor::Client::BuildInfo;
using Tzor::Client::ClientManager;
using Tzor::Client::HttpResult;
using Tzor::Client::Model::ManifestInfo;

const Engine::ComponentClasses<DownloadObbExample> contentDownloaderClass;

constexpr int MAX_FAILURES = 3;

std::optional<ManifestInfo> ManifestOf(const HttpResult& result)
{
    if (result.state != Tzor::Client::HttpState::FINISHED || result.response.statusCode != 200)
        return std::nullopt;
    try {
        return Json::Parse<ManifestInfo>(result.response.body);
    } catch (const Json::Error&) {
        return std::nullopt;
    }
}

void AlertCannotConnect()
{
    PlatformHelper::Instance().ShowMessagePopup(
        "", Krel::LocalizationManager::Instance().Localize("ID_BOOT_CANNOT_CONNECT"));
}

// Fetches one file, on the worker thread. Gives up after a few attempts in a row that brought no bytes or a wrong file.
bool Fetch(const ContentMirror& mirror, const std::string& address, const ContentMirror::Entry& entry,
           std::atomic<float>& progress, std::stop_token stop)
{
    const auto size = static_cast<uint64_t>(entry.assetSize);
    // A file of 640000 bytes may take up to 640000 + 10000 + 4096 = 654096 bytes on the way.
    const uint64_t maxBytes = size + size / 64 + 4096; // packing can make a file a little longer
    // Prepare empties the buffer before each attempt, so an attempt starts at the file's first
    // byte.
    for (int failures = 0; failures < MAX_FAILURES && !stop.stop_requested() && mirror.Prepare(entry); ++failures) {
        const auto [outcome, crc] =
            FileTransfer::Run(address, entry.assetName, mirror.Buffer(), maxBytes, progress, stop);
        if (outcome == FileTransfer::Outcome::RECEIVED && mirror.Store(entry, crc))
            return true;
        // The loop's increment follows, so the count stands at 1 for the next attempt.
        // Interruptions alone never use up the attempts.
        if (outcome == FileTransfer::Outcome::INTERRUPTED)
            failures = 0;
    }
    return false;
}

} // namespace

std::string DownloadObbExample::BaseAddress()
{
    return fmt::format("{}assets/android/{}", ClientManager::Instance().addresses.contentNetwork, BuildInfo::CL);
}

ContentMirror DownloadObbExample::Mirror()
{
    return ContentMirror(Phone::persistentDataPath / "GameData");
}

template <class... Arguments> void DownloadObbExample::TellBootScreen(std::string_view message, Arguments... arguments)
{
    if (Engine::SceneObject* screen = bootUI.Get())
        screen->SendMessage(message, arguments...);
}

void DownloadObbExample::OnStart()
{
    Engine::Screen::keepAwake = true;
    // Lets the download go on while the player is in another app; LaunchMain takes it back.
    Phone::Get().SetRunInBackground(true);
    bootUI = Engine::World::Instance().Find("BootUI");
    if (bootUI)
        bootUI.Get()->BroadcastMessage("OpenBootDownloader");
}

void DownloadObbExample::OnUpdate()
{
    TellBootScreen("UpdateFileDownloadStatus", progressPercent.load());
}

Engine::Routine DownloadObbExample::ValidateDLC(bool firstTime, std::function<void(bool)> callback)
{
    co_await run; // while a download runs, the folder belongs to its worker
    std::error_code ignored;
    if (const auto folder = Phone::Get().ExpansionFolder())
        std::filesystem::remove(*folder / Phone::MainExpansionName(), ignored); // the downloads take its place

    std::optional<ManifestInfo> manifest;
    // Any status but 200 and any text that doesn't parse count as a failed try. If all fail, the
    // requested list stays as it was and the callback isn't called.
    for (int tries = firstTime ? 1 : MAX_FAILURES; !manifest && tries > 0; --tries) {
        Engine::Awaited<HttpResult> answer;
        ClientManager::Instance().Http().Send({.url = BaseAddress() + "/DLCManifest.json"}, answer);
        const auto [result] = co_await answer;
        manifest = ManifestOf(result);
    }
    if (manifest) {
        requested = Mirror().Validate(manifest->assetList);
        filesDone = 0;
        // Measured after Validate has deleted unlisted files, so that their space already counts
        // as free.
        hasRoom = HasRoomFor(*requested);
        callback(hasRoom && requested->empty());
    } else if (firstTime) {
        AlertCannotConnect();
    } else {
        NoConnection();
    }
}

void DownloadObbExample::NoConnection()
{
    if (bootUI)
        TellBootScreen("ShowNoConnection");
    else
        AlertCannotConnect();
}

bool DownloadObbExample::HasRoomFor(const std::vector<Entry>& files)
{
    auto& preferences = Engine::Preferences::Instance();
    if (preferences.GetInt("LastVersion") != BuildInfo::CL) {
        preferences.SetInt("LastDownloadPosition", 0);
        preferences.SetInt("LastVersion", BuildInfo::CL);
    }
    uint64_t bytes = 0;
    // Validate has left out negative sizes, and the cap keeps the sum of two such numbers within
    // 64 bits.
    for (const Entry& file : files)
        bytes = std::min<uint64_t>(bytes + file.assetSize, INT64_MAX);
    // Takes off at most what is there, since an unsigned number would wrap around below 0.
    bytes -= std::min<uint64_t>(bytes, std::max(preferences.GetInt("LastDownloadPosition"), 0));
    return PlatformHelper::Instance().DoWeHaveEnoughDiskSpace(bytes);
}

void DownloadObbExample::KickOffDownload()
{
    Engine::Preferences::Instance().SetInt("WifiOk", 1);
    // With nothing to fetch, a lack of room doesn't hold up start-up: GetDLC finds an empty list
    // and goes straight to LaunchMain.
    waitsForRoom = requested && !requested->empty() && !hasRoom;
    // ValidateDLC sets the list before it calls back, so the second pass through here takes one of
    // the other ways and can't loop.
    if (!requested)
        StartRoutine(ValidateDLC(false, [this](bool) { KickOffDownload(); }));
    else if (!waitsForRoom && !run.IsRunning())
        run = StartRoutine(GetDLC());
}

void DownloadObbExample::OnPause(bool paused)
{
    if (paused || !waitsForRoom)
        return;
    // Without a list, KickOffDownload validates again and so measures the free space anew. It also
    // clears waitsForRoom, so another return in the meantime doesn't start a second check.
    requested.reset(); // the player may have made room
    KickOffDownload();
}

Engine::Routine DownloadObbExample::GetDLC()
{
    const auto report = [this] {
        TellBootScreen("UpdateOverallDownloadStatus", static_cast<int>(filesDone), static_cast<int>(requested->size()));
    };
    // The first report shows the total before any file has come. After a failure filesDone still
    // points at the failed file.
    for (report(); filesDone < requested->size(); ++filesDone, report()) {
        std::promise<bool> transfer;
        std::future<bool> isStored = transfer.get_future();
        // Assigning a new thread joins the old one, which has already delivered its result. The
        // worker gets its own copies of mirror, address and entry, so changes to the members can't
        // reach it.
        worker =
            std::jthread([transfer = std::move(transfer), mirror = Mirror(), address = BaseAddress(),
                          entry = (*requested)[filesDone], &progress = progressPercent](std::stop_token stop) mutable {
                transfer.set_value(Fetch(mirror, address, entry, progress, stop));
            });
        // A wait of zero seconds only asks for the state, so the game's thread keeps drawing
        // frames.
        co_await Engine::Until([&] { return isStored.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
        if (!isStored.get()) {
            NoConnection();
            co_return;
        }
    }
    LaunchMain();
}

void DownloadObbExample::LaunchMain()
{
    CallAfter(0, [this] {
        Phone::Get().SetRunInBackground(false);
        Object().SendMessage("LetsGo");
    });
}
