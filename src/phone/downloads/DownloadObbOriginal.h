#pragma once
// Makes sure that the store's expansion file is there before the splash screen. First it sends "OpenBootDownloaderOBB"
// to the object "BootUI" and all below it. The boot screen there asks for permissions and calls BeginOBBMount. Once the
// file is there, this component sends "PlaySplashCoroutine" to its own object, where BootSequence goes on.

#include "engine/scene/Singleton.h"

class DownloadObbOriginal : public Engine::Singleton<DownloadObbOriginal>
{
public:
    // Waits for the file without limit. Without external storage, start-up goes no further.
    void BeginOBBMount();

private:
    void OnCreate() override;
    void OnStart() override;
    Engine::Routine AwaitMainFile();

    Engine::RoutineHandle waiting;
};
