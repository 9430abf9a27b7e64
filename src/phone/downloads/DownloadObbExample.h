#pragma once
// Brings this device's copy of the build's downloadable files up to date before the game starts. Builds that have such
// files add this component to the boot scene, on BootSequence's object. It needs ClientManager and PlatformHelper, and
// sends these messages:
//
//     to "BootUI" and all objects below it: "OpenBootDownloader", at the start
//     to "BootUI": "UpdateFileDownloadStatus" (float, 0 to 1) each frame, "UpdateOverallDownloadStatus" (int done,
//         int total), "ShowNoConnection"
//     to its own object: "LetsGo"
//
// Files are fetched on a worker thread, which ends with this component.

#include "engine/scene/Singleton.h"
#include "phone/downloads/ContentMirror.h"

#include <atomic>
#include <functional>
#include <optional>
#include <thread>

class DownloadObbExample : public Engine::Singleton<DownloadObbExample>
{
public:
    // Calls back with true if no file is left to download, else with false. If the manifest can't be fetched, it
    // doesn't call back but tells the player: the first time by the system's alert, later by the boot screen's notice.
    Engine::Routine ValidateDLC(bool firstTime, std::function<void(bool complete)> callback);

    // Fetches the missing files, then calls LaunchMain. Three failures of a file in a row end the run with the boot
    // screen's notice; another call goes on from that file. Does nothing while a run is under way. If ValidateDLC has
    // found no room, waits until the player has left the game and comes back, and looks again.
    void KickOffDownload();

    void LaunchMain(); // lets start-up go on in the next frame

private:
    using Entry = ContentMirror::Entry;

    void OnStart() override;
    void OnUpdate() override;
    void OnPause(bool paused) override;
    void OnDestroy() override { worker = {}; }

    static std::string BaseAddress();
    static ContentMirror Mirror();
    static bool HasRoomFor(const std::vector<Entry>& files);
    Engine::Routine GetDLC();
    void NoConnection();
    template <class... Arguments> void TellBootScreen(std::string_view message, Arguments... arguments);

    Engine::Handle<Engine::SceneObject> bootUI;
    std::optional<std::vector<Entry>> requested; // none until a manifest has come
    bool hasRoom = false;                        // for those files
    bool waitsForRoom = false;
    size_t filesDone = 0;
    Engine::RoutineHandle run;
    std::atomic<float> progressPercent = 0;
    std::jthread worker; // the last member: ends before the others are destroyed
};
