/*
 * Tests the downloader that mirrors published files into a local folder. A test server publishes a
 * manifest and the files, `IsComplete` runs the check against that manifest, and `Download` runs a
 * download to its end. The results are read from the mirror folder, from the number of requests,
 * and from the messages the boot screen hears, such as "0/2 1/2 2/2 go ".
 */
#include "PhoneFixture.h"
#include "foundation/storage/CompressionHelper.h"
#include "phone/downloads/DownloadObbExample.h"
#include "server/GameServer.h"

#include <gmock/gmock.h>
#include <zlib.h>

namespace {

namespace CompressionHelper = Tzor::Trevane::CompressionHelper;

class DownloadTest : public PhoneFixture
{
protected:
    static constexpr char BASE[] = "/assets/android/34186/";

    // The checksum covers the bytes as they are sent, while the size is that of the finished file.
    // For a packed file the two describe different data, so the size is passed separately.
    static ContentMirror::Entry EntryFor(std::string name, const std::string& published, int64_t size)
    {
        const auto crc = crc32_z(0, reinterpret_cast<const Bytef*>(published.data()), published.size());
        return {.assetName = std::move(name), .assetCRC = static_cast<uint32_t>(crc), .assetSize = size};
    }

    // Serves the manifest, and answers all other requests with these replies, one after the other. The last one is
    // repeated.
    void Serve(std::vector<ContentMirror::Entry> entries, std::vector<TestServer::Response> replies)
    {
        // Ends the old server and its threads first, since their handler still counts in `asked`.
        content.reset();
        asked = 0;
        const std::string manifest = Json::WriteText(Tzor::Client::Model::ManifestInfo{entries});
        content.emplace(TestServer::Behaviour{.answer = [=, this](const TestServer::Request& request) {
            if (request.target() == std::string(BASE) + "DLCManifest.json")
                return TestServer::Text(manifest);
            // With two replies, requests 0, 1, 2 and 3 get replies 0, 1, 1 and 1. There must be at
            // least one reply, or the last index would wrap around.
            return replies[std::min<size_t>(asked++, replies.size() - 1)];
        }});
        client.addresses.contentNetwork = content->Address() + "/";
    }

    bool IsComplete()
    {
        // Stays empty if the check never calls back, which fails the test and counts as not
        // complete.
        std::optional<bool> answer;
        downloader.StartRoutine(downloader.ValidateDLC(true, [&](bool complete) { answer = complete; }));
        EXPECT_TRUE(Await([&] { return answer.has_value(); }));
        return answer.value_or(false);
    }

    std::string Download()
    {
        // Cleared before the start, because messages may already come during the call. A download
        // is over when its last word is "go" or "fail".
        heard.clear();
        downloader.KickOffDownload();
        EXPECT_TRUE(Await([&] { return heard.ends_with("go ") || heard.ends_with("fail "); }));
        return heard;
    }

    std::optional<std::string> Stored(const std::string& name) { return Engine::ReadFile(mirror / name); }

    const std::filesystem::path mirror = folder.path / "GameData";
    // Atomic, because the server's threads count while the test reads. It is declared before
    // `content` so that it outlives those threads.
    std::atomic<int> asked = 0;
    std::optional<TestServer> content;
    DownloadObbExample& downloader = boot.Add<DownloadObbExample>();
};

} // namespace

TEST_F(DownloadTest, MirrorsTheLocalServersFilesAndFetchesOnlyWhatIsNotCurrent)
{
    // The names need a subfolder and escaping in a URL (space, percent sign, question mark), and
    // the sizes range from three million bytes to none.
    const std::map<std::string, std::string> files{
        {"Bundles/ui_bundle", std::string(3'000'000, 'u')}, {"a b/50% more?.txt", "odd"}, {"empty", ""}};
    for (const auto& [name, bytes] : files)
        Engine::ReplaceFile(folder.path / "published" / name, bytes);
    Tzor::Server::GameServer local(
        {.contentFolder = SourcePath("content"), .downloadsFolder = folder.path / "published"});
    ASSERT_EQ(local.Start(), "");
    client.addresses.contentNetwork = local.Address() + "/";

    phone.expansionFolder = folder.path / "obb";
    for (const auto& stale : {mirror / "old.txt", mirror / "old_version.json", mirror / "tempBuffer",
                              *phone.expansionFolder / Phone::MainExpansionName()})
        Engine::ReplaceFile(stale, "stale");
    EXPECT_FALSE(IsComplete());
    // The check itself clears out what the manifest doesn't list, leftovers and the old expansion
    // file included.
    EXPECT_TRUE(std::filesystem::is_empty(mirror) && std::filesystem::is_empty(*phone.expansionFolder));
    EXPECT_EQ(Download(), "0/3 1/3 2/3 3/3 go ");
    for (const auto& [name, bytes] : files)
        EXPECT_TRUE(Stored(name) == bytes) << name;
    EXPECT_TRUE(IsComplete());

    // One file has other content and another has an unreadable version record. Both count as not
    // current, and the untouched empty file doesn't, so two of three are fetched.
    Engine::ReplaceFile(mirror / "a b/50% more?.txt", "longer");
    Engine::ReplaceFile(mirror / "Bundles/ui_bundle_version.json", "{damaged");
    EXPECT_FALSE(IsComplete());
    EXPECT_EQ(Download(), "0/2 1/2 2/2 go ");

    // Every file is current by now, so only the lack of space makes this check fail.
    phone.freeBytes = 0;
    EXPECT_FALSE(IsComplete());
    EXPECT_THAT(shell.alerts, testing::HasSubstr("MB"));
}

TEST_F(DownloadTest, StoresNothingButThePublishedFile)
{
    const std::string packed = CompressionHelper::CompressString("right");
    const std::string bomb = CompressionHelper::CompressString(std::string(1 << 20, 'x'));
    const std::string cut = packed.substr(0, packed.size() - 4);
    // Each case breaks one thing and leaves the rest plausible. The error page has the right bytes
    // but status 404. The empty, cut and oversized packed files match their checksums, so only the
    // size or the unpacking gives them away: the last one unpacks to 1,048,576 bytes instead of 5.
    const std::vector<std::tuple<const char*, ContentMirror::Entry, TestServer::Response>> cases{
        {"an error page", EntryFor("f", "right", 5), TestServer::Text("right", 404)},
        {"other bytes", EntryFor("f", "right", 5), TestServer::Text("wrong")},
        {"no bytes", EntryFor("f", "", 5), TestServer::Text("")},
        {"far too many", EntryFor("f", "right", 5), TestServer::Text(std::string(1 << 20, 'x'))},
        {"not packed", EntryFor("f.gz", "right", 5), TestServer::Text("right")},
        {"packed, but cut short", EntryFor("f.gz", cut, 5), TestServer::Text(cut)},
        {"longer when unpacked", EntryFor("f.gz", bomb, 5), TestServer::Text(bomb)},
    };
    for (const auto& [what, entry, reply] : cases) {
        Serve({entry}, {reply});
        EXPECT_FALSE(IsComplete());
        EXPECT_EQ(Download(), "0/1 fail ") << what;
        // A file is tried three times before the download fails.
        EXPECT_EQ(asked, 3) << what;
        EXPECT_FALSE(Stored("f") || Stored("f_version.json")) << what;
    }
}

TEST_F(DownloadTest, ARetryGoesOnFromTheFileThatFailed)
{
    const auto good = TestServer::Text("right"), bad = TestServer::Text("busy", 503);
    // File "one" gets through on its third try, and "two" uses up its three tries, which ends the
    // first download. The seventh reply serves the second download, which starts at 1/2 because
    // "one" is kept.
    Serve({EntryFor("one", "right", 5), EntryFor("two", "right", 5)}, {bad, bad, good, bad, bad, bad, good});
    EXPECT_FALSE(IsComplete());
    EXPECT_EQ(Download(), "0/2 1/2 fail ");
    EXPECT_EQ(Download(), "1/2 2/2 go ");
    EXPECT_TRUE(IsComplete());
}

TEST_F(DownloadTest, WithoutRoomItFetchesNothing)
{
    Serve({EntryFor("f", "right", 5)}, {TestServer::Text("right")});
    phone.freeBytes = 0;
    downloader.KickOffDownload(); // as the boot screen's retry does
    ASSERT_TRUE(Await([&] { return !shell.alerts.empty(); }));
    EXPECT_FALSE(IsComplete());
    heard.clear();
    downloader.KickOffDownload();
    // Neither progress nor "fail" is heard; the alert is all the player gets.
    EXPECT_EQ(heard, "");

    world.SetPaused(true);
    phone.freeBytes = 1 << 30; // the player makes room, and comes back
    // Coming back from the pause is enough to start the download, without another
    // `KickOffDownload`.
    world.SetPaused(false);
    EXPECT_TRUE(Await([&] { return heard == "0/1 1/1 go "; })) << heard;
}

TEST_F(DownloadTest, NeverTouchesWhatLiesOutsideItsFolder)
{
    Engine::ReplaceFile(folder.path / "victim_version.json", "safe");
    std::vector<ContentMirror::Entry> entries;
    // An absolute path, two ways to climb out, and an empty name. The fourth becomes "../victim"
    // if ".gz" is cut out of its middle, so it must be caught as well.
    for (const std::string& name : {(folder.path / "victim").string(), std::string("../victim"),
                                    std::string("a/../../victim"), std::string("..gz./victim"), std::string()})
        entries.push_back(EntryFor(name, "right", 5));
    Serve(entries, {TestServer::Text("right")});
    EXPECT_TRUE(IsComplete());
    // All five entries are dropped, which leaves nothing to fetch, and that counts as success.
    EXPECT_EQ(Download(), "0/0 go ");
    EXPECT_EQ(Engine::ReadFile(folder.path / "victim_version.json"), "safe");
    EXPECT_FALSE(std::filesystem::exists(folder.path / "victim"));
}

TEST_F(DownloadTest, WithoutAManifestItSaysSoAndKeepsItsFiles)
{
    Engine::ReplaceFile(mirror / "kept", "kept");
    Answer(std::string(BASE) + "DLCManifest.json", "<html>");
    // Without a readable manifest the check gives no verdict at all: its callback must not run,
    // and an alert appears instead.
    downloader.StartRoutine(downloader.ValidateDLC(true, [](bool) { ADD_FAILURE(); }));
    ASSERT_TRUE(Await([&] { return !shell.alerts.empty(); }));
    EXPECT_EQ(Download(), "fail ");
    EXPECT_TRUE(Stored("kept"));

    shell.alerts.clear();
    auto& alone = world.Create("Setup").Add<DownloadObbExample>();
    // `heard` and `downloader` belong to this object, so neither may be used from here on.
    boot.Destroy();
    alone.KickOffDownload();
    EXPECT_TRUE(Await([&] { return !shell.alerts.empty(); })) << "also without a boot screen";
}
