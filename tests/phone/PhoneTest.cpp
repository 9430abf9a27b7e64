/*
 * Tests the services that deal with the phone: free space, the device's identifier, permissions,
 * the expansion file, screen capture and movies. A test sets what the phone answers, calls the
 * service or sends it a message by name as the phone would, and lets frames or seconds pass.
 * Callbacks append words to a string, so one comparison checks their number and their order.
 */
#include "PhoneFixture.h"
#include "assets/AssetManager.h"
#include "audio/AudioManager.h"
#include "foundation/Setup.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/storage/Digest.h"
#include "graphics/cameras/Camera.h"
#include "phone/MoviePlayer.h"
#include "phone/PermissionGranter.h"
#include "phone/ReplayManager.h"
#include "phone/VideoController.h"
#include "phone/downloads/DownloadObbOriginal.h"

namespace {

class PhoneTest : public PhoneFixture
{
protected:
    Engine::AssetLibrary library;
};

// Never changes `isReady` or `hasEnded` by itself; the test moves the movie along by setting them.
struct TestMovie : Movie
{
    bool isReady = true, isPlaying = false, hasEnded = false;

    bool IsReady() override { return isReady; }
    void Play() override { isPlaying = true; }
    bool HasEnded() override { return hasEnded; }
    std::shared_ptr<Engine::Texture> Picture() override { return nullptr; }
};

} // namespace

TEST_F(PhoneTest, ChecksFreeSpaceWithSomeToSpare)
{
    // The file takes about 28.6 MB of 2^20 bytes, yet 40 MB are too few and 7 more are asked for,
    // so the limit with its margin is 47 MB.
    phone.freeBytes = 47 << 20;
    EXPECT_TRUE(PlatformHelper::Instance().DoWeHaveEnoughDiskSpace(30'000'000));
    phone.freeBytes = 40 << 20;
    EXPECT_FALSE(PlatformHelper::Instance().DoWeHaveEnoughDiskSpace(30'000'000));
    EXPECT_EQ(shell.alerts, "Please free up another 7 MB.");
    // Adding a margin to the largest value would wrap around to a small one, which must not pass
    // as enough space.
    EXPECT_FALSE(PlatformHelper::Instance().DoWeHaveEnoughDiskSpace(UINT64_MAX));
    // Asks the real `Phone`, not the test's, about a folder that doesn't exist yet.
    EXPECT_GT(Phone().FreeBytes(folder.path / "not/made/yet"), 0u);
}

TEST_F(PhoneTest, RequestsCarryAnIdentifierOfThisRun)
{
    const std::string earlier = PlatformHelper::Instance().DeviceID();
    PlatformHelper::Initialize();
    LogIn();
    const std::string sent(LastRequest("/user/login/guest")["tzor-device-id"]);
    EXPECT_EQ(sent, PlatformHelper::Instance().DeviceID());
    EXPECT_NE(sent, earlier);
    // The length of a UUID in text: 32 hexadecimal digits and 4 hyphens.
    EXPECT_EQ(sent.size(), 36u);

    // Without a network address the identifier is the hash of 32 zeros. With one, the colons and
    // the line end are removed before hashing.
    EXPECT_EQ(AndroidHelper::generateDeviceUniqueIdentifier(false), Tzor::Trevane::Md5(std::string(32, '0')));
    phone.networkAddress = "0a:1b:2c:3d:4e:5f\n";
    PlatformHelper::Instance().UpdateDeviceUniqueId();
    EXPECT_EQ(PlatformHelper::Instance().DeviceID(), Tzor::Trevane::Md5("0a1b2c3d4e5f"));
}

TEST_F(PhoneTest, PermissionsAreAnsweredLaterAndOnlyTheExactWordGrants)
{
    using enum PermissionGranter::AndroidPermission;
    std::string answers;
    PermissionGranter::PermissionRequestCallback = [&](bool granted) { answers += granted ? "granted " : "denied "; };
    PermissionGranter::ShouldAskForPermissionCallback = [&](bool ask) { answers += ask ? "ask " : "skip "; };

    PermissionGranter::GrantPermission(READ_PHONE_STATE);
    client.Object().keptAcrossScenes = true;
    // Answers must still arrive after the scene in which the question was asked has gone.
    world.LeaveScene();
    EXPECT_EQ(phone.calls, "grant1 ");
    for (const char* word : {"PERMISSION_DENIED", "granted"})
        Phone::SendMessage("PermissionGranter", "permissionRequestCallbackInternal", word);
    Phone::SendMessage("PermissionGranter", "shouldCheckForPermissionCallbackInternal", "1");

    // From here there is no phone to ask, so the next two calls give "skip" and "granted" by
    // themselves.
    Engine::Port<Phone>::Provide(nullptr);
    PermissionGranter::ShouldAskForPermission(WRITE_EXTERNAL_STORAGE);
    PermissionGranter::GrantPermission(WRITE_EXTERNAL_STORAGE);
    EXPECT_EQ(answers, "");
    Frame();
    // In order: two words that aren't the exact one, the "1", and the two calls without a phone.
    // None of them is answered before the frame.
    EXPECT_EQ(answers, "denied denied ask skip granted ");
    // These are static and refer to the local `answers`, so they must not outlive the test.
    PermissionGranter::PermissionRequestCallback = PermissionGranter::ShouldAskForPermissionCallback = nullptr;
}

TEST_F(PhoneTest, TheSplashWaitsForTheExpansionFile)
{
    auto& mount = boot.Add<DownloadObbOriginal>();
    mount.BeginOBBMount();
    Pass(2);
    EXPECT_EQ(std::exchange(phone.calls, ""), "launch ") << "without external storage";

    phone.expansionFolder = folder.path;
    mount.BeginOBBMount();
    Pass(5);
    EXPECT_EQ(heard, "open ");
    // This folder is the sign that the expansion file is there. Until it appears, the downloader
    // is open and no splash is heard.
    std::filesystem::create_directory(folder.path / "Bundles");
    Pass(2);
    EXPECT_EQ(phone.calls, "launch fetch launch ");
    EXPECT_EQ(heard, "open splash ");

    // Destroys the test's phone, so `phone` must not be used below.
    Engine::Port<Phone>::Provide(nullptr);
    mount.BeginOBBMount();
    Pass(0.6);
    EXPECT_EQ(heard, "open splash splash ") << "a desktop has its bundles";
}

TEST_F(PhoneTest, ACaptureOpensOnceAndRestartsTheMusic)
{
    // Only the second of the three calls finds capture supported and no overlay open, and only one
    // capture is started.
    ReplayManager::StartCaptureIntent();
    phone.canCapture = true;
    ReplayManager::StartCaptureIntent();
    phone.isOverlayOpen = true;
    ReplayManager::StartCaptureIntent();
    EXPECT_EQ(phone.calls, "capture ");
    EXPECT_EQ(display.Messages(), "ID_BUTTON_RECORDING");

    boot.Add<Tzor::AssetManager>().LoadBundleNow("audio_bundle");
    Setup::fromMenu = true;
    auto& audio = boot.Add<AudioManager>();
    // Static, so it is set back as soon as the audio manager has been added.
    Setup::fromMenu = false;
    audio.PlayMusic("AudioEvent_menu.prefab", 0);
    int events = 0;
    Tzor::Trevane::GameEventsManager::Instance().RegisterListener(
        "ANDROID_VIDEO_CAPTURE_OVERLAY_STATE_CHANGED",
        Engine::Listener<>(&boot.Add<ReplayManager>(), [&] { ++events; }));
    for (const auto& [state, restarts] : {std::pair{"4", false}, {"2x", false}, {"2", true}, {"3", true}}) {
        Pass(2);
        // The handle turns empty when its audio event is destroyed, so `!before` shows that the
        // music was replaced and not merely left playing.
        const Engine::Handle before(audio.GetMusicAudioEvent());
        Phone::SendMessage("BootUI", "OnCaptureStateChanged", state);
        Pass(2);
        EXPECT_EQ(!before, restarts) << state;
        EXPECT_TRUE(audio.GetMusicAudioEvent());
    }
    // Every message raises the event, even "2x", which isn't a number and restarts nothing.
    EXPECT_EQ(events, 4);
}

TEST_F(PhoneTest, AMovieCoversTheCamerasAndAlwaysEnds)
{
    auto& ui = world.Create("UICamera", &world.Create("MainUI")).Add<Engine::Camera>();
    auto& rig = world.Create("SuperCam").Add<Engine::Camera>();
    // A camera that was already off must still be off after the movie, so the player can't simply
    // turn all of them on.
    rig.SetEnabled(false);
    auto& player = boot.Add<MoviePlayer>();
    std::string ends;
    const auto note = [&](bool skipped) { ends += skipped ? "skipped " : "ended "; };

    for (const bool skips : {true, false}) {
        // The reference is taken before the player gets the movie, because `phone.movie` is null
        // afterwards.
        auto& movie = static_cast<TestMovie&>(*(phone.movie = std::make_unique<TestMovie>()));
        player.PlayMovie("intro", note);
        // A second call during a movie has no effect and no callback of its own: each pass adds
        // just one word to `ends`.
        player.PlayMovie("another", note);
        Pass(0.5);
        EXPECT_TRUE(movie.isPlaying && !ui.IsEnabled());
        movie.hasEnded = true;
        if (skips)
            player.MovieSkipEnd();
        else
            Frame();
        EXPECT_TRUE(ui.IsEnabled() && !rig.IsEnabled());
        EXPECT_FALSE(world.Find("MoviePlayerGroup"));
    }
    // The phone has no movie left to give, and the caller is still told that it ended.
    player.PlayMovie("one that can't be played", note);
    Pass(0.5);
    EXPECT_EQ(ends, "skipped ended ended ");
}

TEST_F(PhoneTest, AVideoTellsWhenItIsReadyAndWhenItIsOver)
{
    auto& video = boot.Add<VideoController>();
    std::string events;
    video.onReady.Add({&video, [&] { events += "ready "; }});
    video.onEnd.Add({&video, [&] { events += "end "; }});
    const auto load = [&]() -> TestMovie& {
        auto& movie = static_cast<TestMovie&>(*(phone.movie = std::make_unique<TestMovie>()));
        movie.isReady = false;
        video.Load("intro");
        Pass(0.5);
        return movie;
    };

    load();
    // The first movie never became ready, so replacing it raises neither event.
    TestMovie& movie = load(); // in place of the first
    EXPECT_EQ(events, "");
    movie.isReady = true;
    Pass(0.5);
    EXPECT_EQ(events, "ready ");
    // Being ready doesn't start the video; that takes `Play`.
    EXPECT_FALSE(movie.isPlaying);
    video.Play();
    EXPECT_TRUE(movie.isPlaying);
    movie.hasEnded = true;
    Pass(0.5);
    video.Load("one that can't be played");
    Pass(0.5);
    // The second "end" belongs to the video that couldn't be opened: it ends without ever having
    // been ready.
    EXPECT_EQ(events, "ready end end ");
}
