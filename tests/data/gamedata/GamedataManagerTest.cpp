/*
 * Checks how game data is fetched, verified, kept on the device and replaced, without a network.
 * The fixture's download function answers at once with a prepared compressed response and counts
 * its calls, while CachedDownload keeps its files in a temporary folder. Load() announces a
 * version with the hash of a document and waits for the answer. Tests then alter the response or
 * the files, and tell from the count and the loaded card where the data came from.
 */
#include "data/gamedata/GamedataManager.h"

#include "../../net/transport/MainLoop.h"
#include "foundation/storage/CompressionHelper.h"
#include "foundation/storage/Digest.h"
#include "model/gamedata/GamedataWrapper.h"
#include "support/TemporaryFolder.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

using namespace Tzor::Client;
using Krel::CachedDownload;
using Krel::GamedataManager;
using namespace Tzor::Trevane;

namespace {

// The smallest useful game data: a single card, whose id shows which document was loaded.
std::string Document(const std::string& card)
{
    return R"({"cards":{"pk":"id","items":[{"id":")" + card + R"("}]}})";
}

// Each test gets a new fixture, so it starts with no cached files and a count of 0. `folder` must
// stay above `downloads`, which is built from its path.
class GamedataManagerTest : public testing::Test
{
protected:
    // Returns the message of the error, empty on success.
    std::string Load(GamedataManager& manager, const std::string& version, const std::string& document)
    {
        // Tells "no answer yet" apart from an answer without an error, which is how success
        // arrives.
        std::optional<Error> answer;
        // The hash is that of `document`, while the body comes from `response`, so a test can make
        // the two disagree. The version is part of the address and so gives each version its own
        // cached file.
        manager.DownloadAndParse({.version = version, .hash = Md5(document), .url = "https://x/" + version + ".gzip"},
                                 [&](const Error& error) { answer = error; });
        EXPECT_TRUE(WaitFor([&] { return answer.has_value(); }));
        return *answer ? (*answer)->message : "";
    }

    static std::string Card(const GamedataManager& manager) { return manager.Gamedata()->cards.items.at(0).id; }

    TemporaryFolder folder;
    HttpResponse response{200, {}, CompressionHelper::CompressString(Document("a"))};
    int fetches = 0;
    // Copies `response` at the time of the call, so tests can change it between two loads.
    CachedDownload downloads{folder.path,
                             [this](const std::string&, const auto&, const CachedDownload::Fetched& fetched) {
                                 ++fetches;
                                 fetched({}, std::make_shared<HttpResponse>(response));
                             }};
};

} // namespace

TEST_F(GamedataManagerTest, KeepsGoodDataOnTheDevice)
{
    {
        GamedataManager manager(downloads);
        EXPECT_EQ(Load(manager, "1", Document("a")), "");
        EXPECT_EQ(Load(manager, "1", Document("a")), "") << "it is up to date";
        EXPECT_EQ(manager.Version(), "1");
        EXPECT_EQ(fetches, 1);
    }
    const auto path = downloads.CachePath("https://x/1.gzip");
    // The file may appear later than the answer, hence the wait before another manager relies on
    // it.
    EXPECT_TRUE(WaitFor([&] { return std::filesystem::exists(path); }));
    GamedataManager next(downloads);
    EXPECT_EQ(Load(next, "1", Document("a")), "");
    EXPECT_EQ(Card(next), "a");
    EXPECT_EQ(fetches, 1) << "the next start needs no network";

    // A damaged file must not be used or reported as an error, but fetched again, which raises the
    // count to 2.
    WriteFile(path, "damaged");
    GamedataManager third(downloads);
    EXPECT_EQ(Load(third, "1", Document("a")), "");
    EXPECT_EQ(fetches, 2);
}

TEST_F(GamedataManagerTest, DropsDataThatNobodyHasUsedForLong)
{
    const auto isKept = [&](int version) {
        return std::filesystem::exists(downloads.CachePath(fmt::format("https://x/{}.gzip", version)));
    };
    WriteFile(folder.path / "another's", "");
    for (int version = 1; version <= 12; ++version) {
        GamedataManager manager(downloads);
        EXPECT_EQ(Load(manager, std::to_string(version), Document("a")), "");
        EXPECT_EQ(Load(manager, "1", Document("a")), "") << "this one is used again and again";
        // Waits until the work on the files is done, so each round leaves them settled before the
        // next begins.
        downloads.AwaitWorker();
    }
    EXPECT_EQ(fetches, 12);
    // Version 1 and versions 6 to 12 remain, eight files in all. Version 1 is the oldest, but it
    // was loaded in each round, so what counts is the last use and not the age.
    for (int version = 1; version <= 12; ++version)
        EXPECT_EQ(isKept(version), version == 1 || version > 5) << version;
    EXPECT_TRUE(std::filesystem::exists(folder.path / "another's"));
}

TEST_F(GamedataManagerTest, PlaysWithDataThatCantBeStored)
{
    // A plain file stands where a parent folder is needed, so the cache folder can't be created.
    WriteFile(folder.path / "file", "");
    CachedDownload nowhere(folder.path / "file" / "folder", [this](const auto&, const auto&, const auto& fetched) {
        fetched({}, std::make_shared<HttpResponse>(response));
    });
    GamedataManager manager(nowhere);
    EXPECT_EQ(Load(manager, "1", Document("a")), "");
    EXPECT_EQ(Card(manager), "a");
}

TEST_F(GamedataManagerTest, AFailedUpdateLeavesTheOldData)
{
    GamedataManager manager(downloads);
    EXPECT_EQ(Load(manager, "", Document("a")), "") << "no version is none too";
    // Cut off in the middle but announced with its own hash, so it passes that check and fails
    // only when it is parsed.
    const std::string broken = R"({"cards":[)";
    struct Case
    {
        int status;
        std::string body;
        std::string announced;
        const char* message;
    };
    // In order: a body that doesn't match the hash, one that matches but can't be parsed, a
    // missing file, which is reported like a wrong hash, and a busy server, which has its own
    // message.
    for (const Case& each :
         {Case{200, Document("c"), Document("b"), "ID_ERROR_INVALID_GD_HASH"},
          Case{200, broken, broken, "INVALID GAME DATA"}, Case{404, "", Document("b"), "ID_ERROR_INVALID_GD_HASH"},
          Case{503, "", Document("b"), "ID_ERROR_SLOW_CONNECTION"}}) {
        response = {each.status, {}, CompressionHelper::CompressString(each.body)};
        EXPECT_EQ(Load(manager, "2", each.announced), each.message);
        EXPECT_EQ(manager.Version(), "");
        EXPECT_EQ(Card(manager), "a");
        EXPECT_FALSE(manager.Initialized());
    }
    // The same version and hash as in failed cases above, so this load succeeds only if they left
    // nothing behind.
    response = {200, {}, CompressionHelper::CompressString(Document("b"))};
    EXPECT_EQ(Load(manager, "2", Document("b")), "") << "a failure isn't remembered";
    EXPECT_EQ(Card(manager), "b");
}
