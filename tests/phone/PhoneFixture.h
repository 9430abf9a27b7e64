/*
 * Puts test versions of the phone and the shell behind their ports, and a listener on the object
 * "BootUI" that writes down the messages sent to it. A test sets the fields of `phone` to choose
 * its answers, and reads `calls`, `shell.alerts` and `heard` to see what the code did. The ports
 * are static, so the fixture fills them while it is built and empties them when it ends.
 */
#pragma once
// A client on a phone whose answers the test decides.

#include "../net/ClientFixture.h"
#include "data/localisation/LocalizationManager.h"
#include "engine/ports/Shell.h"
#include "engine/scene/ComponentClass.h"
#include "phone/Phone.h"
#include "phone/PlatformHelper.h"
#include "support/Folders.h"
#include "support/TemporaryFolder.h"

struct TestPhone : Phone
{
    std::string calls;
    // 2^40 bytes, so that space is short only where a test says so.
    uint64_t freeBytes = 1ull << 40;
    std::optional<Path> expansionFolder;
    std::optional<std::string> networkAddress;
    // Can be opened once: `OpenMovie` gives it away, and later calls return null until a test sets
    // another. Null stands for a movie that can't be played.
    std::unique_ptr<Movie> movie;
    bool canCapture = false, isOverlayOpen = false, isSignInDeclined = false;

    void Launch() override { calls += "launch "; }
    void FetchExpansionFile() override { calls += "fetch "; }
    void grantPermission(int permission) override { calls += fmt::format("grant{} ", permission); }
    void StartCaptureIntent() override { calls += "capture "; }
    bool IsCaptureSupported() override { return canCapture; }
    bool IsCaptureOverlayOpen() override { return isOverlayOpen; }
    bool IsSignInDeclined() override { return isSignInDeclined; }
    uint64_t FreeBytes(const Path&) override { return freeBytes; }
    std::optional<Path> ExpansionFolder() override { return expansionFolder; }
    std::optional<std::string> ReadSystemFile(const Path&) override { return networkAddress; }
    std::unique_ptr<Movie> OpenMovie(const std::string&) override { return std::move(movie); }
};

struct TestShell : Engine::Shell
{
    std::string alerts;

    void ShowAlert(const std::string&, const std::string& message, const std::string&) override { alerts += message; }
    bool OpenUrl(const std::string&) override { return true; }
};

// Stands in for the boot screen and for start-up.
struct MessageLog : Engine::Component
{
    std::string heard;

    void Open() { heard += "open "; }
    void Splash() { heard += "splash "; }
    void Go() { heard += "go "; }
    void Fail() { heard += "fail "; }
    void Count(int done, int total) { heard += fmt::format("{}/{} ", done, total); }

    // Messages arrive by these names, so each must match the sender's spelling. Both ways to open
    // the downloader are logged as the same word.
    template <class F> static void Fields(F& f)
    {
        f.Method("OpenBootDownloader", &MessageLog::Open);
        f.Method("OpenBootDownloaderOBB", &MessageLog::Open);
        f.Method("PlaySplashCoroutine", &MessageLog::Splash);
        f.Method("LetsGo", &MessageLog::Go);
        f.Method("ShowNoConnection", &MessageLog::Fail);
        f.Method("UpdateOverallDownloadStatus", &MessageLog::Count);
    }
};
inline const Engine::ComponentClasses<MessageLog> messageLogClass;

class PhoneFixture : public ClientFixture
{
protected:
    // The port owns the provider. The reference is good only until the port is given another one
    // or null.
    template <class Service, class Provider> static Provider& Provide()
    {
        Engine::Port<Service>::Provide(std::make_unique<Provider>());
        return static_cast<Provider&>(Engine::Port<Service>::Get());
    }

    // The members below are initialised before this body runs, so the folder and the phone are in
    // place when the helper starts.
    PhoneFixture()
    {
        Phone::persistentDataPath = folder.path;
        texts.Initialize();
        PlatformHelper::Initialize();
    }

    ~PhoneFixture() override
    {
        Engine::Port<Phone>::Provide(nullptr);
        Engine::Port<Engine::Shell>::Provide(nullptr);
    }

    Tzor::Trevane::TemporaryFolder folder;
    TestPhone& phone = Provide<Phone, TestPhone>();
    TestShell& shell = Provide<Engine::Shell, TestShell>();
    // The loader answers at once with nothing, so no request is made for texts.
    Krel::LocalizationManager texts{{}, SourcePath("content/offline"), [](const std::string&, auto done) { done({}); }};
    Engine::SceneObject& boot = world.Create("BootUI");
    // Refers into the component on `boot`, and lasts only as long as that does.
    std::string& heard = boot.Add<MessageLog>().heard;
};
