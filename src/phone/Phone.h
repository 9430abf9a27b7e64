#pragma once
// The bridge to the phone: to the app's own classes in com.corrimak.vortigladeinternal, and to the few services of the
// phone's system that the game needs. Reached as Phone::Get(); main thread only.
//
// The base class serves the desktop: it grants every permission, uses the installed bundles as the expansion file, and
// offers nothing else. A class for a phone, or for a test, overrides what differs (engine/Port.h).

#include "engine/Port.h"

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>

namespace Engine {
class Texture;
}

// A file in the system's video player. Destroying it ends the playback.
class Movie
{
public:
    virtual ~Movie() = default;

    virtual bool IsReady() = 0;
    virtual void Play() = 0;
    virtual bool HasEnded() = 0;                            // also true after a failure
    virtual std::shared_ptr<Engine::Texture> Picture() = 0; // the video player draws into it once IsReady
};

class Phone
{
public:
    using Path = std::filesystem::path;

    static inline Path persistentDataPath; // this installation's own folder; Core sets it

    virtual ~Phone() = default;
    static Phone& Get() { return Engine::Port<Phone>::Get(); }
    static std::unique_ptr<Phone> Desktop() { return std::make_unique<Phone>(); }

    // The phone's classes answer through this, from any thread. In the next frame, it calls the method on the object.
    static void SendMessage(std::string objectName, std::string method, std::string text);

    // Opens and closes the phone's DummyActivity, which makes the engine see an expansion file that has just arrived.
    virtual void Launch() {}

    // The phone's PermissionGranter. Both functions answer to the object "PermissionGranter":
    // "permissionRequestCallbackInternal" with "PERMISSION_GRANTED" or "PERMISSION_DENIED", and
    // "shouldCheckForPermissionCallbackInternal" with "1" for yes.
    virtual void grantPermission(int permission);
    virtual void shouldAskForPermission(int permission);

    // Methods of the app's activity. A capture reports to ReplayManager: "OnCaptureStateChanged" and
    // "PreviewDismissed".
    virtual bool IsCaptureSupported() { return false; }
    virtual bool IsCaptureOverlayOpen() { return false; }
    virtual void StartCaptureIntent() {}
    virtual bool IsSignInDeclined() { return false; }

    // The store's expansion file.
    virtual std::optional<Path> ExpansionFolder();   // none without external storage
    virtual std::optional<Path> MainExpansionFile(); // none until it is there
    virtual void FetchExpansionFile() {}             // opens the store's download screen
    static std::string MainExpansionName();          // the name that the store gives it

    // Services of the phone's system.
    virtual int SdkLevel() { return 28; }
    virtual uint64_t FreeBytes(const Path& folder); // throws if the system can't tell
    virtual std::string SecureSetting(std::string_view /*name*/) { return {}; }
    virtual std::optional<std::string> ReadSystemFile(const Path& /*path*/) { return std::nullopt; }
    virtual void StartActivity(std::string_view /*action*/, std::string_view /*data*/) {}
    virtual void SetRunInBackground(bool /*runs*/) {} // a desktop always does
    virtual std::unique_ptr<Movie> OpenMovie(const std::string& /*file*/) { return nullptr; }
};
