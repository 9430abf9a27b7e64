#pragma once
// Makes sure that the store's expansion file is there before the splash screen. It is on start-up's object. When it
// starts, it sends "OpenBootDownloaderOBB" to the object "BootUI" and all below it; the boot screen then begins the
// mount, which ends with "PlaySplashCoroutine" to this component's object.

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
