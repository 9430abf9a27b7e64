/*
 * Holds start-up back until the expansion file is on the device. After the boot screen's call it
 * asks the phone to fetch a missing file, then polls for it and finally sends the message that
 * continues start-up.
 */
#include "phone/downloads/DownloadObbOriginal.h"

#include "engine/device/Screen.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"
#include "phone/Phone.h"

static const Engine::ComponentClasses<DownloadObbOriginal> expansionMountClass;

void DownloadObbOriginal::OnCreate()
{
    Object().keptAcrossScenes = true;
}

void DownloadObbOriginal::OnStart()
{
    Engine::Screen::keepAwake = true;
    if (Engine::SceneObject* bootUI = Engine::World::Instance().Find("BootUI"))
        bootUI->BroadcastMessage("OpenBootDownloaderOBB");
}

void DownloadObbOriginal::BeginOBBMount()
{
    Phone& phone = Phone::Get();
    phone.Launch();
    const auto folder = phone.ExpansionFolder();
    if (!folder)
        return Engine::LogWarning("External storage is not available!");
    if (!phone.MainExpansionFile()) {
        Engine::LogWarning("No main path!?!?! From..{}", folder->string());
        phone.FetchExpansionFile();
    }
    // A repeated call must not start a second loop, which would send the splash message twice.
    if (!waiting.IsRunning())
        waiting = StartRoutine(AwaitMainFile());
}

Engine::Routine DownloadObbOriginal::AwaitMainFile()
{
    // The wait comes before the first look, so even a file that is already there costs half a
    // second.
    do
        co_await Engine::Seconds(0.5);
    while (!Phone::Get().MainExpansionFile());
    Phone::Get().Launch();
    Object().SendMessage("PlaySplashCoroutine");
}
